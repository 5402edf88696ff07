#pragma once

#include "cxGridTableItem.h"

class TcxGridTableView;

class TcxGridColumn : public TcxCustomGridTableItem {
    Q_OBJECT

public:
    Q_INVOKABLE TcxGridColumn() = default;
};
