#pragma once

#include "cxEditViewData.h"
#include "cxTextEditProperties.h"
#include "cxTextRows.h"

// An editor's text as it is painted, wherever no control shows it.
class TcxCustomTextEditViewInfo : public TcxCustomEditViewInfo {
public:
    QString Text;
    TRect TextRect;
    quint32 TextFlags = 0; // TcxTextRowFlag
    int MaxLineCount = 0;  // 0: any
    TcxTextSelection Selection;
    TcxTextEditingMode EditingMode = temFree;
    bool SelectedLook = false; // the text looks selected from edge to edge
    bool UsesComboBoxLook = false;
    bool PopupShown = false;
    bool InnerEditVisible = false; // a control shows the text

    void RenderFrameAndBackground(TcxCanvas& canvas) override;
    void ShiftBy(int dx, int dy) override;
    std::optional<THint> TextHintAt(TcxCanvas& canvas, TPoint point, const TRect& clip) const override;

protected:
    TRect ThemedContentRect(TcxCanvas& canvas) const override;
    virtual void AdjustTextFont(TcxCanvas& canvas) { Q_UNUSED(canvas) }
    virtual void PaintContent(TcxCanvas& canvas);
};

class TcxCustomTextEditViewData : public TcxCustomEditViewData {
public:
    TcxCustomTextEditViewData(const TcxCustomTextEditProperties& properties, const TcxCustomEditStyle& style,
                              bool isInplace)
        : TcxCustomEditViewData(properties, style, isInplace), TextProperties_(properties) {}

    bool InnerEditVisible = false;
    bool PopupShown = false;
    bool WordWrap = false; // a cell breaks its text
    bool EndEllipsis = false;
    int MaxLineCount = 0;
    TcxTextSelection Selection;

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse = {}) const override;
    void ComputeDisplayContent(TcxCanvas& canvas, const TVariant& editValue,
                               TcxCustomEditViewInfo& info) const override;
    virtual void ShowDisplayText(TcxCanvas& canvas, const QString& text,
                                 TcxCustomTextEditViewInfo& info) const;

protected:
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;
    virtual bool UsesComboBoxLook() const { return false; }
    virtual quint32 TextDrawFlags() const;
    virtual TInsets TextMargins() const; // between the frame and the text
    virtual QString DisplayText(const TVariant& editValue) const;

private:
    bool HasItemLook() const; // the text can't be typed, so it stands clear of the focus rectangle
    quint32 FittedTextFlags(TcxCanvas& canvas, const TcxCustomTextEditViewInfo& info) const;

    const TcxCustomTextEditProperties& TextProperties_;
};
