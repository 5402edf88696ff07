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
    TcxCustomGridTableViewStyles* Styles() const {
        return static_cast<TcxCustomGridTableViewStyles*>(TcxCustomGridView::Styles());
    }
    TcxCustomGridTableController& Controller() const override { return *Controller_; }

    // Items
    const std::vector<TcxCustomGridTableItem*>& Items() const { return Items_; }
    std::vector<TcxCustomGridTableItem*> VisibleItems() const;
    void AdoptItem(TcxCustomGridTableItem* item); // "Item already exists"
    void DiscardItem(TcxCustomGridTableItem* item);
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

    TcxCustomGridRecord RecordAt(int rowIndex) { return {this, rowIndex}; }
    virtual int RowsFittingUpTo(int rowIndex) = 0; // seen whole when it is the lowest; at least one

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
