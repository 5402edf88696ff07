#pragma once

#include "cxFilterCriteria.h"
#include "cxFilterValueList.h"

class TcxCustomDataController;

// The filter of a data controller: while it is active, records that do not match it are not shown.
class TcxDataFilterCriteria : public TcxFilterCriteria {
    Q_OBJECT
    Q_PROPERTY(bool Active READ Active WRITE SetActive)
    Q_PROPERTY(TcxDataFilterGetValueListEvent OnGetValueList MEMBER OnGetValueList)

public:
    using TcxDataFilterGetValueListEvent = TEvent<TcxFilterCriteria*, int, TcxDataFilterValueList*>;

    virtual void Create(TcxCustomDataController* controller);
    void Assign(const TPersistent* source) override;
    void DefineProperties(TFormFiler& filer) override;
    void OwnerLoaded();      // its columns are there now
    void ReadAheadOfOwner(); // for who is loaded before the owner: nothing is filtered yet

    TcxCustomDataController& Controller() const { return *Controller_; }
    TPersistent* GetOwner() const override;

    bool Active() const { return Active_; }
    void SetActive(bool value);
    virtual bool IsFilterApplied() const;

    std::unique_ptr<TcxDataFilterValueList> CreateValueList();
    TcxDataFilterGetValueListEvent OnGetValueList; // may change what a drop-down offers

    TcxFilterCriteriaItem* CreateItemIn(TcxFilterCriteriaItemList* list, const TcxFilterItemLink& item,
                                        TcxFilterOperatorCode code, const TVariant& value,
                                        const QString& displayValue) override;
    TcxFilterCriteriaItem* FindCriterionFor(const TcxFilterItemLink& item) const override;
    void CopyEvents(const TcxFilterCriteria& source) override;

    int ItemToStreamID(const TcxFilterItemLink& item) const override;
    TcxFilterItemLink StreamIDToItem(int id) const override;

protected:
    void BeforeDestruction() override;

    std::unique_ptr<TcxFilterCriteriaItem> MakeItem() override;
    void CriteriaChanged() override;
    void OrTakeBack(const std::function<void()>& step); // when the step raises, the old filter comes back

private:
    bool IsQuiet() const; // a change neither saves the edit nor filters now
    void PostEditing();
    void KeepSettled();
    void TakeBack();
    TcxFilterItemLink FieldLink(const TcxFilterItemLink& item) const;

    TcxCustomDataController* Controller_ = nullptr;
    QByteArray StoredCriteria_; // read from a form, until all of the form is loaded
    struct TSettled {           // the filter by which the present rows were chosen
        QByteArray Items;
        TcxFilterCriteriaOptions Options;
        QChar PercentWildcard = '%';
        QChar UnderscoreWildcard = '_';
        bool Active = false;
    };
    bool NamesItemsByPlace_ = false;
    TSettled Settled_;
    bool Active_ = false;
    bool Destroying_ = false;
};

// A condition on a field of the controller.
class TcxDataFilterCriteriaItem : public TcxFilterCriteriaItem {
public:
    TcxFilterItemLink TargetItem() const override;
    TVariant RecordValue(int record) const override;
    TcxFilterColumn Column() const override;
    QString ItemCaption() const override;
    QString ItemName() const override;

protected:
    TcxCustomDataController& Controller() const;
};
