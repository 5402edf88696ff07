#pragma once

#include "cxGridCustomTableController.h"
#include "cxGridCustomView.h"
#include "cxGridData.h"
#include "cxGridTableStyles.h"

class TcxCustomGridTableItem;

// The base of all views that show records with items: tables and cards.
class TcxCustomGridTableView : public TcxCustomGridView {
    Q_OBJECT
    Q_PROPERTY(TcxGridDataController* DataController READ DataController)

public:
    void Create(TComponent* owner) override;

    TcxGridDataController* DataController() const override { return DataController_.get(); }
    TcxCustomGridTableController& Controller() const { return *Controller_; }
    TcxCustomGridTableViewStyles* Styles() const {
        return static_cast<TcxCustomGridTableViewStyles*>(TcxCustomGridView::Styles());
    }

    // Items
    const std::vector<TcxCustomGridTableItem*>& Items() const { return Items_; }
    std::vector<TcxCustomGridTableItem*> VisibleItems() const;
    void AdoptItem(TcxCustomGridTableItem* item); // "Item already exists"
    void DiscardItem(TcxCustomGridTableItem* item);
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

    TcxCustomGridRecord RecordAt(int rowIndex) { return {this, rowIndex}; }
    virtual int RowsFittingUpTo(int rowIndex) = 0; // seen whole when it is the lowest; at least one

    bool HoldsFocusInEditor() const override { return Controller_->Editing().HasFocus(); }
    void HandleMouseDown(TMouseButton button, TShiftState shift, TPoint point) override;
    void HandleMouseUp(TMouseButton button, TShiftState shift, TPoint point) override;
    void HandleKeyDown(int& key, TShiftState shift) override { Controller_->HandleKeyDown(key, shift); }
    void HandleKeyPress(QChar& key) override { Controller_->HandleKeyPress(key); }

protected:
    void Destroy() override;
    void LayoutReplaced() override { Controller_->Editing().Place(); }
    virtual std::unique_ptr<TcxCustomGridTableController> MakeController();
    Owned<TcxCustomGridViewStyles> MakeStyles() override;
    virtual void DataChangedNotice(const TcxUpdateControlInfo& info);

private:
    std::vector<TcxCustomGridTableItem*> Items_;
    int NextID_ = 0;
    std::unique_ptr<TcxCustomGridTableController> Controller_;
    Owned<TcxGridDataController> DataController_;
};
