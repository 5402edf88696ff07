#pragma once

#include "cxTextEditViews.h"

class TcxCustomDropDownEditProperties;

class TcxCustomDropDownEditViewData : public TcxCustomTextEditViewData {
public:
    using TcxCustomTextEditViewData::TcxCustomTextEditViewData;

    bool SearchShown = false; // what the user has typed stands out of the item

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
};
