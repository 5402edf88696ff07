#pragma once

#include "cxGridColumn.h"
#include "cxGridCustomTableView.h"
#include "cxGridTableController.h"

// Records as rows, their fields as columns below headers.
class TcxGridTableView : public TcxCustomGridTableView {
    Q_OBJECT

public:
    Q_INVOKABLE TcxGridTableView() = default;

    TcxGridTableController& Controller() const override {
        return static_cast<TcxGridTableController&>(TcxCustomGridTableView::Controller());
    }
    TcxGridTableViewStyles* Styles() const {
        return static_cast<TcxGridTableViewStyles*>(TcxCustomGridTableView::Styles());
    }
    TcxGridColumn* CreateColumn();

    int RowsFittingUpTo(int rowIndex) override;
    void DescribeScrollBar(TScrollBarKind kind) override;
    void HandleScroll(TScrollBarKind kind, TScrollCode code, int& position) override;

protected:
    Owned<TcxCustomGridViewStyles> MakeStyles() override;
    void PaintOn(TcxCanvas& canvas) override;
    std::unique_ptr<TcxCustomGridTableController> MakeController() override;
    std::shared_ptr<const TcxGridLayout> MakeLayout(const TRect& room) override;
};
