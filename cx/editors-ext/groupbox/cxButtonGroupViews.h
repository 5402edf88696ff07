#pragma once

#include "cxButtonGroupProperties.h"

// A group of buttons as it is painted: each item is one of its buttons.
class TcxButtonGroupViewInfo : public TcxGroupBoxViewInfo {
public:
    std::vector<QString> ItemCaptions;
    TcxPainter ItemPainter = nullptr;
    bool WordWrap = false;
};

// What the buttons of a kind need beside their texts.
struct TcxButtonGroupMetrics {
    TSize Glyph;
    int CaptionMargins = 0;   // around the caption, beside the glyph
    int ColumnExtra = 0;      // of each column's width
    int TotalExtra = 0;       // of the whole width
    int LeftOffset = 0;       // of the first column
    int LayoutAdjustment = 0; // of the width that the columns share
};

class TcxButtonGroupViewData : public TcxGroupBoxViewData {
public:
    TcxButtonGroupViewData(const TcxCustomButtonGroupProperties& properties, const TcxCustomEditStyle& style,
                           bool isInplace)
        : TcxGroupBoxViewData(properties, style, isInplace), GroupProperties_(properties) {}

protected:
    virtual TcxButtonGroupMetrics GlyphMetrics() const = 0;
    TcxPainter ItemPainter(TcxHotLevel level = TcxHotLevel::Off) const;

    void ComputeButtons(TcxCanvas& canvas, TcxCustomEditViewInfo& info,
                        const TcxEditMouse& mouse) const override;
    TSize MeasureContent(TcxCanvas& canvas, const TVariant& editValue, TcxEditLimits limits) const override;

private:
    void PlaceItems(TcxCustomEditViewInfo& info) const;
    int MeasureRow(TcxCanvas& canvas, int textWidth) const;

    const TcxCustomButtonGroupProperties& GroupProperties_;
};
