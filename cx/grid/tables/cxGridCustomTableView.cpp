#include "cxGridCustomTableView.h"

#include "cxGridTableItem.h"

void TcxCustomGridTableView::Create(TComponent* owner) {
    TcxCustomGridView::Create(owner);
    Controller_ = MakeController();
    DataController_ = NewOwned<TcxGridDataController>(this);
    DataController_->OnUpdateControl = [this](const TcxUpdateControlInfo& info) { DataChangedNotice(info); };
}

std::unique_ptr<TcxCustomGridTableController> TcxCustomGridTableView::MakeController() {
    return std::make_unique<TcxCustomGridTableController>(*this);
}

Owned<TcxCustomGridViewStyles> TcxCustomGridTableView::MakeStyles() {
    return NewOwned<TcxCustomGridTableViewStyles>(this);
}

void TcxCustomGridTableView::Destroy() {
    Controller_->Editing().Close(/*accept*/ false);
    while (!Items_.empty())
        Free(Items_.back());
    DataController_.reset();
    TcxCustomGridView::Destroy();
}

// Items

std::vector<TcxCustomGridTableItem*> TcxCustomGridTableView::VisibleItems() const {
    std::vector<TcxCustomGridTableItem*> visible;
    std::copy_if(Items_.begin(), Items_.end(), std::back_inserter(visible),
                 [](const TcxCustomGridTableItem* item) { return item->Visible(); });
    return visible;
}

void TcxCustomGridTableView::AdoptItem(TcxCustomGridTableItem* item) {
    item->SetID(NextID_);
    DataController_->AddItem(item);
    ++NextID_;
    Items_.push_back(item);
    item->AttachToView(this);
    PostSizeChange();
}

void TcxCustomGridTableView::DiscardItem(TcxCustomGridTableItem* item) {
    Controller_->ItemLeaves(item);
    std::erase(Items_, item);
    item->AttachToView(nullptr);
    DataController_->DropItem(item);
    PostSizeChange();
}

void TcxCustomGridTableView::GetChildren(const std::function<void(TComponent*)>& visit,
                                         TComponent* root) const {
    for (TcxCustomGridTableItem* item : std::vector(Items_))
        if (item->Owner() == root)
            visit(item);
}

void TcxCustomGridTableView::DataChangedNotice(const TcxUpdateControlInfo& info) {
    if (IsBeingDestroyed())
        return;
    const bool sameRows = dynamic_cast<const TcxSelectionChangedInfo*>(&info) ||
                          dynamic_cast<const TcxUpdateRecordInfo*>(&info);
    NoteChange(sameRows ? gcRepaint : gcSize);
    if (dynamic_cast<const TcxFocusedRowChangedInfo*>(&info))
        Controller_->FocusedRowMoved();
}
