#include "cxDropDownEditViews.h"

void TcxCustomDropDownEditViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                                    TcxCustomEditViewInfo& info,
                                                    const TcxEditMouse& mouse) const {
    TcxCustomTextEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    auto& text = static_cast<TcxCustomTextEditViewInfo&>(info);
    text.SelectedLook = text.EditingMode == temItem && Focused && !IsInplace() && !info.Transparent &&
                        !PopupShown && !SearchShown;
}
