#pragma once

#include "cxTextEditViews.h"

class TcxCustomDropDownEditProperties;

class TcxCustomDropDownEditViewData : public TcxCustomTextEditViewData {
public:
    using TcxCustomTextEditViewData::TcxCustomTextEditViewData;

    bool SearchShown = false; // the typed part of the item is highlighted

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
};
