#include "cxCustomDataController.h"

#include "Guards.h"
#include "cxSummaryCalculation.h"

ClassOf<TcxDataSummaryItem> TcxCustomDataController::SummaryItemClass() const {
    return ClassOf<TcxDataSummaryItem>::Of();
}

ClassOf<TcxDataSummaryGroupItemLink> TcxCustomDataController::SummaryGroupItemLinkClass() const {
    return ClassOf<TcxDataSummaryGroupItemLink>::Of();
}

TPersistent* TcxDataSummary::GetOwner() const {
    return Controller_;
}

void TcxDataSummary::Create(TcxCustomDataController* controller) {
    TPersistent::Create();
    Controller_ = controller;
    DefaultGroupSummaryItems_ = NewOwned<TcxDataGroupSummaryItems>(this);
    FooterSummaryItems_ = NewOwned<TcxDataFooterSummaryItems>(this);
    SummaryGroups_ = NewOwned<TcxDataSummaryGroups>(this);
}

void TcxDataSummary::Destroy() {
    DefaultGroupSummaryItems_.reset();
    FooterSummaryItems_.reset();
    SummaryGroups_.reset();
    TPersistent::Destroy();
}

void TcxDataSummary::Assign(const TPersistent* source) {
    const auto* summary = qobject_cast<const TcxDataSummary*>(source);
    if (!summary) {
        TPersistent::Assign(source);
        return;
    }
    BeginUpdate();
    SetDefaultGroupSummaryItems(summary->DefaultGroupSummaryItems());
    SetFooterSummaryItems(summary->FooterSummaryItems());
    SetSummaryGroups(summary->SummaryGroups());
    SetOptions(summary->Options());
    OnAfterSummary = summary->OnAfterSummary;
    EndUpdate();
}

void TcxDataSummary::SetOptions(TcxSummaryOptions options) {
    if (std::exchange(Options_, options) != options)
        Changed(false);
}

// Changes

void TcxDataSummary::BeginUpdate() {
    Controller_->BeginUpdate();
    ++LockCount_;
}

void TcxDataSummary::EndUpdate() {
    --LockCount_;
    Changed(false);
    Controller_->EndUpdate();
}

void TcxDataSummary::CancelUpdate() {
    --LockCount_;
    Controller_->EndUpdate();
}

void TcxDataSummary::Changed(bool onlyTexts) {
    if (LockCount_ == 0 && !TellingAfterSummary_ && !Controller_->IsDestroying())
        Controller_->RequestInfoUpdate(onlyTexts);
}

void TcxDataSummary::RemoveFieldReferences(const TcxCustomDataField* field) {
    bool found = false;
    BeginUpdate();
    const auto detach = [&](TCollection& items) {
        for (int i = 0; i < items.Count(); ++i)
            if (auto* item = static_cast<TcxCustomDataSummaryItem*>(items.Items(i)); item->Field() == field) {
                item->AttachToField(nullptr);
                found = true;
            }
    };
    detach(*FooterSummaryItems_);
    detach(*DefaultGroupSummaryItems_);
    for (int i = 0; i < SummaryGroups_->Count(); ++i) {
        detach(*SummaryGroups_->GroupAt(i)->SummaryItems());
        detach(*SummaryGroups_->GroupAt(i)->Links());
    }
    if (found)
        EndUpdate();
    else
        CancelUpdate();
}

// Calculating

void TcxDataSummary::Recalculate() {
    TcxSummaryCalculation calculation(*this);
    FooterValues_ = calculation.Summarize(*FooterSummaryItems_, 0, Controller_->Info().RecordListCount() - 1);
    TcxDataGroups& groups = Controller_->Info().Groups();
    for (int level = 0; level < groups.LevelCount(); ++level) {
        const TcxDataGroupSummaryItems& items = *GroupSummaryItems(level);
        for (int i = 0; i < groups.GroupCount(); ++i)
            if (groups.GroupAt(i).Level == level)
                groups.SetSummaryValues(
                    i, calculation.Summarize(items, groups.FirstPosition(i), groups.LastPosition(i)));
    }
    DoAfterSummary();
}

void TcxDataSummary::DoAfterSummary() {
    AfterSummaryPending_ = Controller_->OwnerLoading();
    if (AfterSummaryPending_ || Controller_->IsDetailLevelController() || Controller_->InGridModeUpdate())
        return;
    const TcxHeldValue<bool> telling(this, TellingAfterSummary_, true);
    OnAfterSummary(this);
}

void TcxDataSummary::OwnerLoaded() {
    if (AfterSummaryPending_)
        DoAfterSummary();
}

// Values and texts

TVariant TcxDataSummary::FooterValue(int index) const {
    return VarIsArray(FooterValues_) && index >= 0 && index <= FooterValues_.HighBound()
               ? FooterValues_[index]
               : TVariant::Null();
}

// These three may be asked for a sum or a level that a handler has just removed.

QString TcxDataSummary::FooterText(int index) const {
    return index < FooterSummaryItems_->Count()
               ? FooterSummaryItems_->ItemAt(index)->FormatSummaryValue(FooterValue(index), true)
               : QString();
}

int TcxDataSummary::GroupFooterItemIndex(int level, const QObject* item) const {
    if (level >= Controller_->Info().Groups().LevelCount())
        return -1;
    const TcxDataGroupSummaryItems& items = *GroupSummaryItems(level);
    for (int i = 0; i < items.Count(); ++i)
        if (items.ItemAt(i)->Position() == spFooter && items.ItemAt(i)->LinkedItem() == item)
            return i;
    return -1;
}

QString TcxDataSummary::GroupFooterText(int rowIndex, int level, int index) const {
    const TcxDataGroups& groups = Controller_->Info().Groups();
    if (level >= groups.LevelCount() || index < 0 || index >= GroupSummaryItems(level)->Count())
        return {};
    const TVariant values = GroupSummaryValues(groups.GroupIndexOfRow(rowIndex, level));
    return VarIsArray(values) && index <= values.HighBound()
               ? GroupSummaryItems(level)->ItemAt(index)->FormatSummaryValue(values[index], true)
               : QString();
}

TcxDataGroupSummaryItems* TcxDataSummary::GroupSummaryItems(int level) const {
    const TcxDataSummaryGroup* group =
        SummaryGroups_->FindByItem(Controller_->Info().Groups().FieldAt(level)->Item);
    return group ? group->SummaryItems() : DefaultGroupSummaryItems();
}

TVariant TcxDataSummary::GroupSummaryValues(int groupIndex) const {
    const TcxDataGroups& groups = Controller_->Info().Groups();
    return groups.LevelOfGroup(groupIndex) == -1 ? TVariant() : groups.GroupAt(groupIndex).SummaryValues;
}

QString TcxDataSummary::GroupRowText(int rowIndex) const {
    const TcxDataGroups& groups = Controller_->Info().Groups();
    const int index = groups.GroupIndexOfRow(rowIndex);
    return index == -1
               ? QString()
               : GroupSummaryItems(groups.LevelOfGroup(index))->GroupValuesText(GroupSummaryValues(index));
}
