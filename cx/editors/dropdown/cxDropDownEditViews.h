#pragma once

#include "cxTextEditViews.h"

class TcxCustomDropDownEditProperties;

class TcxCustomDropDownEditViewData : public TcxCustomTextEditViewData {
public:
    using TcxCustomTextEditViewData::TcxCustomTextEditViewData;

    bool SearchShown = false;   // the typed part of the item is highlighted
    bool ClosedByClick = false; // by the press that is being handled

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;

protected:
    bool ButtonAcceptsHotTrack(int buttonIndex) const override;
};
