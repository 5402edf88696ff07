#pragma once

#include "cxData.h"

class TcxCustomGridTableView;

// The records of a table view. Its items are the view's.
class TcxGridDataController : public TcxDataController {
    Q_OBJECT

public:
    using TcxDataController::Create;
    void Create(TcxCustomGridTableView* view);

    TcxCustomGridTableView* OwnerGridView() const { return View_; }

    QObject* ItemObject(int index) const override;
    int ItemIDOf(const QObject* item) const override;
    void UpdateEditData() override;

    // Details are shown by clones that the levels make.
    std::unique_ptr<TcxDetailLinkObject> MakeDetailObject(TcxCustomDataRelation& relation,
                                                          int record) override;
    TcxCustomDataController* ControllerOfDetailObject(TcxDetailLinkObject* object) const override;

private:
    TcxCustomGridTableView* View_ = nullptr;
};
