#pragma once

#include "Collections.h"
#include "cxDataTypes.h"
#include "cxEditRepository.h"

class TcxCustomLookupGrid;
class TcxValueType;

// One column of a lookup grid: an item of its data, with the editor that shows it.
class TcxLookupGridColumn : public TCollectionItem, private IcxEditRepositoryItemListener {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(bool Fixed READ Fixed WRITE SetFixed)
    Q_PROPERTY(ControlTypes::TAlignment HeaderAlignment READ HeaderAlignment WRITE SetHeaderAlignment)
    Q_PROPERTY(int MinWidth READ MinWidth WRITE SetMinWidth)
    Q_PROPERTY(bool Sorting READ Sorting WRITE SetSorting)
    Q_PROPERTY(DataTypes::TcxDataSortOrder SortOrder READ SortOrder WRITE SetSortOrder)
    Q_PROPERTY(TcxEditRepositoryItem* RepositoryItem READ RepositoryItem WRITE SetRepositoryItem)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)

public:
    Q_INVOKABLE TcxLookupGridColumn() = default;
    void Create(TCollection* collection) override;
    void Assign(const TPersistent* source) override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;
    void SetIndex(int index) override;

    TcxCustomLookupGrid* Grid() const { return Grid_; } // null: in none

    // A caption or width that isn't set comes from the data.
    QString Caption() const { return Caption_.value_or(DefaultCaption()); }
    void SetCaption(const QString& caption);
    bool Fixed() const { return Fixed_; } // keeps its width when the others fill the grid
    void SetFixed(bool fixed) { Store(Fixed_, fixed); }
    TAlignment HeaderAlignment() const { return HeaderAlignment_; }
    void SetHeaderAlignment(TAlignment alignment) { Store(HeaderAlignment_, alignment); }
    int MinWidth() const { return MinWidth_; }
    void SetMinWidth(int width);
    bool Sorting() const { return Sorting_; } // by a click on its header
    void SetSorting(bool sorting) { Store(Sorting_, sorting); }
    int Width() const { return Width_ ? *Width_ : CheckedWidth(DefaultWidth()); }
    void SetWidth(int width);
    virtual void RestoreDefaults();

    // In the data
    TcxDataSortOrder SortOrder() const;
    void SetSortOrder(TcxDataSortOrder order);
    const TcxValueType* ValueTypeClass() const; // null without a grid
    void SetValueTypeClass(const TcxValueType* type);

    // The editor that shows its values: the one that is set, else the usual one for its data.
    TcxEditRepositoryItem* RepositoryItem() const { return RepositoryItem_; }
    void SetRepositoryItem(TcxEditRepositoryItem* item);
    TcxCustomEditProperties* Properties() const;
    TcxCustomEditDefaultValuesProvider* DefaultValuesProvider() const { return DefaultValues_.get(); }

protected:
    void Destroy() override;

    // What its kind of data decides
    virtual QString DefaultCaption() const { return {}; }
    virtual int DefaultWidth() const { return 64; }
    virtual TcxEditRepositoryItem* DefaultRepositoryItem() const; // null: none
    virtual Owned<TcxCustomEditDefaultValuesProvider> CreateDefaultValuesProvider();

private:
    void ItemRemoved(TcxEditRepositoryItem& item) override;
    void PropertiesChanged(TcxEditRepositoryItem& item) override;
    int CheckedWidth(int width) const { return std::max(width, MinWidth_); }
    template <class T>
    void Store(T& field, const T& value) {
        if (std::exchange(field, value) != value)
            Changed();
    }

    TcxCustomLookupGrid* Grid_ = nullptr;
    std::optional<QString> Caption_;
    bool Fixed_ = false;
    TAlignment HeaderAlignment_ = taLeftJustify;
    int MinWidth_ = 20;
    bool Sorting_ = true;
    std::optional<int> Width_;
    TcxEditRepositoryItem* RepositoryItem_ = nullptr;
    mutable Owned<TcxEditRepositoryItem> TextItem_; // if there is no other
    Owned<TcxCustomEditDefaultValuesProvider> DefaultValues_;
};

class TcxLookupGridColumns : public TCollection {
    Q_OBJECT

public:
    using TCollection::Create;
    virtual void Create(TcxCustomLookupGrid* grid, ClassOf<TcxLookupGridColumn> columnClass);

    TPersistent* Owner() const override;
    TcxCustomLookupGrid* Grid() const { return Grid_; }
    TcxLookupGridColumn* Items(int index) const {
        return static_cast<TcxLookupGridColumn*>(TCollection::Items(index));
    }
    TcxLookupGridColumn* Add() { return static_cast<TcxLookupGridColumn*>(TCollection::Add()); }
    void RestoreDefaults();

protected:
    void Update(TCollectionItem* item) override;

private:
    TcxCustomLookupGrid* Grid_ = nullptr;
};
