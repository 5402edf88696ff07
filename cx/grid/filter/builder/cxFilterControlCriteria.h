#pragma once

#include "cxFilterCriteria.h"

class TcxCustomFilterControl;

// What a filter builder reads and writes. It knows items by the numbers that files hold.
class TcxFilterControlCriteria : public TcxFilterCriteria {
    Q_OBJECT

public:
    virtual void Create(TcxCustomFilterControl* control);

    void CopyEvents(const TcxFilterCriteria&) override {}
    int ItemToStreamID(const TcxFilterItemLink& item) const override { return item.Number(); }
    TcxFilterItemLink StreamIDToItem(int id) const override { return TcxFilterItemLink::ByNumber(id); }

protected:
    std::unique_ptr<TcxFilterCriteriaItem> MakeItem() override;

private:
    TcxCustomFilterControl* Control_ = nullptr;
};
