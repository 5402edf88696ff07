#include "cxGridRecordDetails.h"

#include "Guards.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxGridLevel.h"
#include "cxGridRecordWay.h"

namespace {

TcxGridLevel* LevelOf(const TcxCustomDataRelation& relation) {
    return qobject_cast<TcxGridLevel*>(relation.Item());
}

TcxGridLevel* LevelAt(const TcxCustomGridTableView& view, int index) {
    const TcxCustomDataRelationList& relations = view.DataController()->Details().RelationList();
    return index >= 0 && index < relations.RelationCount() ? LevelOf(*relations.RelationAt(index)) : nullptr;
}

} // namespace

int TcxGridRecordDetails::Count() const {
    return Master_.IsMasterRow()
               ? Master_.GridView()->DataController()->Details().RelationList().RelationCount()
               : 0;
}

TcxCustomGridView* TcxGridRecordDetails::View(int index) const {
    if (index < 0 || index >= Count() || !Master_.HasValidDataRecord())
        return nullptr;
    auto* link = dynamic_cast<TcxGridDetailLink*>(
        Master_.GridView()->DataController()->Details().DetailObjectOf(Master_.DataRecordIndex(), index));
    return link ? link->View() : nullptr;
}

bool TcxGridRecordDetails::Exist() const {
    for (int i = 0; i < Count(); ++i) {
        TcxCustomDataController* data = Master_.GridView()->DataController();
        if (LevelOf(*data->Details().RelationList().RelationAt(i))->Visible() &&
            data->Details().DetailRecordsExist(Master_.DataRecordIndex(), i))
            return true;
    }
    return false;
}

bool TcxGridRecordDetails::AreShown() const {
    const int index = Master_.HasValidDataRecord() ? ActiveIndex() : -1;
    return index >= 0 && Master_.IsUnfolded() &&
           Master_.GridView()->DataController()->Details().HasDetailObjectOf(Master_.DataRecordIndex(),
                                                                             index);
}

int TcxGridRecordDetails::ActiveIndex() const {
    if (Count() == 0)
        return -1;
    TcxCustomGridTableView* view = Master_.GridView();
    const int shown = view->DataController()->Details().ShownDetailRelation(Master_.DataRecordIndex());
    if (shown < 0 || LevelOf(*view->DataController()->Details().RelationList().RelationAt(shown))->Visible())
        return shown;
    // The level that was shown is hidden now: the view's first visible one takes its place.
    const int usual = view->DetailLevelIndex();
    const DestroyGuard guard(view);
    TcxGridViewUpdate update(*view, /*isSilent*/ true);
    SetActiveIndex(usual);
    update.Close();
    return guard.Fired() ? -1 : usual;
}

void TcxGridRecordDetails::SetActiveIndex(int index) const {
    TcxCustomGridTableView* view = Master_.GridView();
    const int record = Master_.DataRecordIndex();
    if (Count() == 0 || index == view->DataController()->Details().ShownDetailRelation(record))
        return;
    const DestroyGuard guard(view);
    view->DataController()->Details().SelectDetailRelation(record, index);
    if (!guard.Fired() && view->Grid())
        view->Grid()->ActiveTabChanged(LevelAt(*view, index));
}

TcxCustomGridView* TcxGridRecordDetails::ActiveView() const {
    return View(ActiveIndex());
}

TcxGridLevel* TcxGridRecordDetails::ActiveLevel() const {
    return LevelAt(*Master_.GridView(), ActiveIndex());
}

// The way of the focus

TcxCustomGridRecord TcxGridRecordDetails::FirstRecord() const {
    auto* view = Master_.IsUnfolded() ? qobject_cast<TcxCustomGridTableView*>(ActiveView()) : nullptr;
    if (!view)
        return {};
    const TcxCustomGridRecord first = view->ViewData().NewItemRecord();
    return first ? first : view->ViewData().RecordAt(0);
}

TcxCustomGridRecord TcxGridRecordDetails::LastRecord() const {
    auto* view = Master_.IsUnfolded() ? qobject_cast<TcxCustomGridTableView*>(ActiveView()) : nullptr;
    return view ? LastOf(view->ViewData().LastRecord()) : TcxCustomGridRecord();
}
