#pragma once

#include "Collections.h"
#include "Colors.h"

// A colour to choose, and what to call it.
class TcxColorComboBoxItem : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(Colors::TColor Color READ Color WRITE SetColor)
    Q_PROPERTY(QString Description READ Description WRITE SetDescription)

public:
    Q_INVOKABLE TcxColorComboBoxItem() = default;
    void Assign(const TPersistent* source) override;

    TColor Color() const { return Color_; }
    void SetColor(TColor color);
    const QString& Description() const { return Description_; }
    void SetDescription(const QString& description);

    bool IsCustom = true; // else it comes from a table, and forms don't keep it

private:
    TColor Color_ = clBlack;
    QString Description_;
};

class TcxColorComboBoxItems : public TOwnedCollection {
    Q_OBJECT

public:
    using TOwnedCollection::Create;
    virtual void Create(TPersistent* owner) {
        Create(owner, ClassOf<TCollectionItem>::Of<TcxColorComboBoxItem>());
    }

    TcxColorComboBoxItem* ItemAt(int index) const { return static_cast<TcxColorComboBoxItem*>(Items(index)); }
    int IndexOfColor(TColor color) const; // -1: none
    TcxColorComboBoxItem* FindColorItem(TColor color) const;
    TColor ColorAt(int index, TColor defaultColor) const;

    // Null when the colour is there already.
    TcxColorComboBoxItem* AddColor(TColor color, const QString& description) {
        return InsertColor(Count(), color, description);
    }
    TcxColorComboBoxItem* InsertColor(int index, TColor color, const QString& description);
    void MoveItem(int from, int to) { ItemAt(from)->SetIndex(to); }
    void ClearNonCustom();

protected:
    void Update(TCollectionItem* item) override;
};
