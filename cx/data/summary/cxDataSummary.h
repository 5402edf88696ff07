#pragma once

#include "cxDataSummaryItems.h"

// The sums, counts and so on of a controller's columns, over all rows and for each group.
class TcxDataSummary : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(TcxDataGroupSummaryItems* DefaultGroupSummaryItems READ DefaultGroupSummaryItems WRITE
                   SetDefaultGroupSummaryItems)
    Q_PROPERTY(
        TcxDataFooterSummaryItems* FooterSummaryItems READ FooterSummaryItems WRITE SetFooterSummaryItems)
    Q_PROPERTY(TcxDataSummaryGroups* SummaryGroups READ SummaryGroups WRITE SetSummaryGroups)
    Q_PROPERTY(TcxSummaryOptions Options READ Options WRITE SetOptions)
    Q_PROPERTY(TcxAfterSummaryEvent OnAfterSummary MEMBER OnAfterSummary)

public:
    using TcxAfterSummaryEvent = TEvent<TcxDataSummary*>;

    virtual void Create(TcxCustomDataController* controller);
    void Assign(const TPersistent* source) override;

    TcxCustomDataController& Controller() const { return *Controller_; }
    TPersistent* GetOwner() const override;

    TcxDataFooterSummaryItems* FooterSummaryItems() const { return FooterSummaryItems_.get(); }
    void SetFooterSummaryItems(TcxDataFooterSummaryItems* source) { FooterSummaryItems_->Assign(source); }
    // For groups by columns that are in none of the SummaryGroups.
    TcxDataGroupSummaryItems* DefaultGroupSummaryItems() const { return DefaultGroupSummaryItems_.get(); }
    void SetDefaultGroupSummaryItems(TcxDataGroupSummaryItems* source) {
        DefaultGroupSummaryItems_->Assign(source);
    }
    TcxDataSummaryGroups* SummaryGroups() const { return SummaryGroups_.get(); }
    void SetSummaryGroups(TcxDataSummaryGroups* source) { SummaryGroups_->Assign(source); }
    TcxSummaryOptions Options() const { return Options_; }
    void SetOptions(TcxSummaryOptions options);
    TcxAfterSummaryEvent OnAfterSummary; // called when all values have been computed

    // Changes between the two are told once, at the end.
    void BeginUpdate();
    void EndUpdate();
    void CancelUpdate();
    void Changed(bool onlyTexts); // else the values, too

    TVariant FooterValue(int index) const;
    QString FooterText(int index) const;
    QString GroupRowText(int rowIndex) const;
    int GroupFooterItemIndex(int level, const QObject* item) const; // -1 when it has no footer there
    QString GroupFooterText(int rowIndex, int level, int index) const;
    TcxDataGroupSummaryItems* GroupSummaryItems(int level) const;
    TVariant GroupSummaryValues(int groupIndex) const; // an array, by item

    void Recalculate(); // at the end of each pass that changed data
    void OwnerLoaded(); // calls OnAfterSummary if that was held back while the owner was loading
    void RemoveFieldReferences(const TcxCustomDataField* field);

protected:
    void Destroy() override;

private:
    void DoAfterSummary();

    TcxCustomDataController* Controller_ = nullptr;
    Owned<TcxDataGroupSummaryItems> DefaultGroupSummaryItems_;
    Owned<TcxDataFooterSummaryItems> FooterSummaryItems_;
    Owned<TcxDataSummaryGroups> SummaryGroups_;
    TcxSummaryOptions Options_;
    TVariant FooterValues_;
    int LockCount_ = 0;
    bool TellingAfterSummary_ = false;
    bool AfterSummaryPending_ = false;
};
