#pragma once

#include "cxGridTableItem.h"
#include "cxGridTableViewStyles.h"

class TcxGridTableView;

class TcxGridColumn : public TcxCustomGridTableItem {
    Q_OBJECT

public:
    Q_INVOKABLE TcxGridColumn() = default;

    TcxGridColumnStyles* Styles() const {
        return static_cast<TcxGridColumnStyles*>(TcxCustomGridTableItem::Styles());
    }

protected:
    Owned<TcxCustomGridTableItemStyles> MakeStyles() override;
};
