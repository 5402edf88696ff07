#include "cxDropDownEditViews.h"

#include "cxDropDownEditProperties.h"

void TcxCustomDropDownEditViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                                    TcxCustomEditViewInfo& info,
                                                    const TcxEditMouse& mouse) const {
    TcxCustomTextEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    auto& text = static_cast<TcxCustomTextEditViewInfo&>(info);
    text.SelectedLook = text.EditingMode == temItem && Focused && !IsInplace() && !info.Transparent &&
                        !PopupShown && !SearchShown;
}

// A press that closes the window does nothing else.
bool TcxCustomDropDownEditViewData::ButtonAcceptsHotTrack(int buttonIndex) const {
    const auto& properties = static_cast<const TcxCustomDropDownEditProperties&>(Properties());
    return !ClosedByClick || buttonIndex != properties.DropDownButtonIndex();
}
