#pragma once

#include "cxDataFilter.h"
#include "cxEditDefaults.h"
#include "cxEditRepository.h"

class TcxCustomGridTableItem;
class TcxCustomDataController;
class TcxValueType;
class TStrings;

// Joins an item of a view with its field in the data, as long as it belongs to the view.
class TcxGridItemDataBinding : public TPersistent {
    Q_OBJECT

public:
    virtual void Create(TcxCustomGridTableItem* item);
    TPersistent* GetOwner() const override;
    void Assign(const TPersistent* source) override;

    TcxCustomGridTableItem* Item() const { return Item_; }
    TcxCustomDataController* DataController() const;

    const TcxValueType* ValueTypeClass() const;
    void ApplyValueTypeClass(const TcxValueType* type);

    // What the data say of an item where it says nothing itself
    virtual QString DefaultCaptionText() const { return {}; }
    virtual int DefaultItemWidth() const { return 64; }
    virtual TAlignment DefaultAlignment() const { return taLeftJustify; }
    virtual TcxEditRepositoryItem* DefaultRepositoryItem() const; // for its type of values
    // Answers what its editor asks of the data.
    virtual TcxCustomEditDefaultValuesProvider* ValuesProvider();

    // Whether its cells show a text of their own instead of one made of the value.
    bool HasCustomDisplayText() const;

    // The conditions of the view's filter on this item
    TcxFilterCriteriaItem* ItemFilterCriterion() const; // the first; null: none
    bool Filtered() const { return ItemFilterCriterion() != nullptr; }
    void ClearFilter();
    // No list: the root. An empty text: that of the value.
    TcxFilterCriteriaItem* AddFilterCriterion(TcxFilterCriteriaItemList* list, TcxFilterOperatorCode code,
                                              const TVariant& value, QString displayText,
                                              bool replaceExisting);
    // The texts for the filter's drop-down list, in the order of `values`.
    void FillFilterValueStrings(QStringList& strings, TcxDataFilterValueList& values);

    qintptr Data = 0; // free for the program's own use

protected:
    void Destroy() override;

private:
    TcxCustomGridTableItem* Item_ = nullptr;
    Owned<TcxCustomEditDefaultValuesProvider> Provider_; // made at need
};
