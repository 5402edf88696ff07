#pragma once

#include "cxDataStorage.h"
#include "cxDataTypes.h"

class TComponent;
class TcxCustomDataController;
class TcxCustomDataFieldList;
class TcxDataControllerNotifier;

// What a controller knows of one of its items: the object it serves, the type of its values and where the
// storage keeps them. Several fields may share the values of one.
class TcxCustomDataField {
public:
    explicit TcxCustomDataField(TcxCustomDataFieldList& list) : List_(list) {}
    virtual ~TcxCustomDataField();
    TcxCustomDataField(const TcxCustomDataField&) = delete;
    TcxCustomDataField& operator=(const TcxCustomDataField&) = delete;

    TcxCustomDataController& Controller() const;
    TcxDataControllerNotifier& ControllerNotifier() const;
    TcxCustomDataFieldList& List() const { return List_; }
    int FieldIndex() const { return Index_; } // the item's index

    QObject* Item = nullptr; // null for internal fields
    bool CompareAsText = false;
    bool Linked = false;

    bool InternalFlag() const { return Internal_; }
    void SetInternal(bool value);
    virtual bool IsInternalField() const { return Internal_; } // a helper column that no view shows

    virtual bool IsFieldAvailable(TcxEditedForm form) const; // whether it can be edited in this form
    virtual bool SharesGroupValue() const; // whether a new record gets the value of the group it is made in
    virtual void ComponentRemoved(TComponent* component) { Q_UNUSED(component) }

    // Those of the field whose values this one shares, if it shares any.
    TcxValueDef* ActualValueDef() const { return Origin().ValueDef_; }
    const TcxValueType* ActualValueType() const { return Origin().ValueType_; }
    bool IsTextStored() const { return Origin().TextStored_; }

    void AssignTextStored(bool value);
    // Each drops the field's values.
    void AssignValueType(const TcxValueType* type);
    void StartRecreate();
    void FinishRecreate();

    TcxCustomDataField* ReferenceField() const { return Reference_; }
    void LinkReferenceField(TcxCustomDataField* field); // from now on this one shows the values of `field`
    virtual void TakeOverData(TcxCustomDataField& source);

    void MoveTo(int index);
    void NotifyStructureChanged();

private:
    friend class TcxCustomDataFieldList;

    const TcxCustomDataField& Origin() const;
    void DropValueDef();

    TcxCustomDataFieldList& List_;
    int Index_ = -1;
    bool Internal_ = false;
    bool TextStored_ = false;
    int RecreateLock_ = 0;
    const TcxValueType* ValueType_ = nullptr;
    TcxValueDef* ValueDef_ = nullptr;
    TcxCustomDataField* Reference_ = nullptr;
};

// The fields of the items in their order, then the internal ones.
class TcxCustomDataFieldList {
public:
    explicit TcxCustomDataFieldList(TcxCustomDataController& controller) : Controller_(controller) {}
    ~TcxCustomDataFieldList() { Clear(); }

    TcxCustomDataController& Controller() const { return Controller_; }

    int FieldCount() const { return int(Fields_.size()); }
    int ItemFieldCount() const { return ItemFieldCount_; }
    TcxCustomDataField* FieldAt(int index) const { return Fields_[index].get(); }
    TcxCustomDataField* FieldByItem(const QObject* item) const; // null when there is none
    bool Has(const TcxCustomDataField& field) const;

    TcxCustomDataField* AddField(std::unique_ptr<TcxCustomDataField> field);
    void FreeField(TcxCustomDataField* field);
    void Clear();
    void RedirectReferences(TcxCustomDataField& gone); // fields that share its values take them over

    void ComponentRemoved(TComponent* component);

    bool FieldDestroyed = false; // set whenever a field goes

private:
    friend class TcxCustomDataField;

    void Renumber();

    TcxCustomDataController& Controller_;
    std::vector<std::unique_ptr<TcxCustomDataField>> Fields_;
    int ItemFieldCount_ = 0;
};
