#pragma once

#include "Collections.h"
#include "cxGroupBox.h"

// One of the buttons in a group.
class TcxButtonGroupItem : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)

public:
    Q_INVOKABLE TcxButtonGroupItem() = default;
    void Assign(const TPersistent* source) override;

    const QString& Caption() const { return Caption_; }
    void SetCaption(const QString& caption) { Store(Caption_, caption); }
    bool Enabled() const { return Enabled_; }
    void SetEnabled(bool enabled) { Store(Enabled_, enabled); }

protected:
    template <class T>
    void Store(T& field, const T& value) {
        if (field == value)
            return;
        field = value;
        Changed();
    }

private:
    QString Caption_;
    bool Enabled_ = true;
};

class TcxButtonGroupItems : public TOwnedCollection {
    Q_OBJECT

public:
    TcxButtonGroupItem* ItemAt(int index) const { return static_cast<TcxButtonGroupItem*>(Items(index)); }

protected:
    void Update(TCollectionItem* item) override;
};

// How many buttons stand in how many columns. They fill one column after the other from top to bottom.
struct TcxButtonGrid {
    int Count = 0;
    int Columns = 1;

    int Rows() const { return Count == 0 ? 0 : (Count - 1) / Columns + 1; }
    int ColumnOf(int index) const { return index / Rows(); }
    int RowOf(int index) const { return index % Rows(); }
};

class TcxCustomButtonGroupProperties : public TcxCustomGroupBoxProperties {
    Q_OBJECT
    Q_PROPERTY(int Columns READ Columns WRITE SetColumns)
    Q_PROPERTY(TcxButtonGroupItems* Items READ Items WRITE SetItems)
    Q_PROPERTY(bool WordWrap READ WordWrap WRITE SetWordWrap)

public:
    Q_INVOKABLE TcxCustomButtonGroupProperties() = default;
    using TcxCustomGroupBoxProperties::Create;
    void Create(TPersistent* owner) override;

    int Columns() const { return Columns_; } // at most
    void SetColumns(int columns) { Store(Columns_, std::max(columns, 1)); }
    TcxButtonGroupItems* Items() const { return Items_.get(); }
    void SetItems(const TcxButtonGroupItems* items) { Items_->Assign(items); }
    bool WordWrap() const { return WordWrap_; }
    void SetWordWrap(bool wrap) { Store(WordWrap_, wrap); }

    virtual int ColumnCount() const; // without empty ones: 5 items in 4 columns need 3
    TcxButtonGrid Grid() const { return {Items_->Count(), ColumnCount()}; }

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
    void Destroy() override;
    virtual Owned<TcxButtonGroupItems> CreateItems();

private:
    int Columns_ = 1;
    Owned<TcxButtonGroupItems> Items_;
    bool WordWrap_ = false;
};
