#include "cxGridData.h"

#include "cxGridCustomTableView.h"
#include "cxGridTableItem.h"

void TcxGridDataController::Create(TcxCustomGridTableView* view) {
    View_ = view;
    Create(static_cast<TComponent*>(view));
}

QObject* TcxGridDataController::ItemObject(int index) const {
    return View_->Items().at(index);
}

int TcxGridDataController::ItemIDOf(const QObject* item) const {
    const auto* tableItem = qobject_cast<const TcxCustomGridTableItem*>(item);
    return tableItem ? tableItem->ID() : -1;
}

void TcxGridDataController::UpdateEditData() {
    const DestroyGuard guard(this);
    TcxDataController::UpdateEditData();
    if (!guard.Fired())
        View_->Controller().Editing().PostValue();
}

std::unique_ptr<TcxDetailLinkObject> TcxGridDataController::MakeDetailObject(TcxCustomDataRelation& relation,
                                                                             int record) {
    auto* level = qobject_cast<TcxGridLevel*>(relation.Item());
    return level ? level->ViewForMasterRecord(relation, record) : nullptr;
}

TcxCustomDataController* TcxGridDataController::ControllerOfDetailObject(TcxDetailLinkObject* object) const {
    TcxCustomGridView* view = object ? static_cast<TcxGridDetailLink*>(object)->View() : nullptr;
    return view ? view->DataController() : nullptr;
}
