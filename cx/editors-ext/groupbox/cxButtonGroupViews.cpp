#include "cxButtonGroupViews.h"

#include "cxControlRoutines.h"

// The look of the buttons follows the group's frame or, in a cell, the host's look.
TcxPainter TcxButtonGroupViewData::ItemPainter(TcxHotLevel level) const {
    if (ThemeObjectUsable(Style().LookAndFeel()->NativeStyle(), totButton))
        return &TcxWinXPLookAndFeelPainter::Instance();
    if (IsInplace())
        return Style().LookAndFeel()->ActivePainterClass();
    if (Style().BorderStyle() == ebsUltraFlat)
        return &TcxUltraFlatLookAndFeelPainter::Instance();
    const TcxContainerBorderStyle border = BorderToPaint(level);
    if (border == cbsNone || border == cbs3D)
        return &TcxStandardLookAndFeelPainter::Instance();
    return &TcxFlatLookAndFeelPainter::Instance();
}

void TcxButtonGroupViewData::ComputeButtons(TcxCanvas&, TcxCustomEditViewInfo& info,
                                            const TcxEditMouse& mouse) const {
    auto& group = static_cast<TcxButtonGroupViewInfo&>(info);
    group.ItemPainter = ItemPainter(info.HotLevel);
    group.WordWrap = GroupProperties_.WordWrap();
    const std::vector<TcxEditButtonViewInfo> oldButtons = std::exchange(info.Buttons, {});
    const TcxButtonGroupItems& items = *GroupProperties_.Items();
    info.Buttons.resize(items.Count());
    group.ItemCaptions.clear();
    for (int i = 0; i < items.Count(); ++i) {
        info.Buttons[i].ButtonIndex = i;
        group.ItemCaptions.push_back(items.ItemAt(i)->Caption());
    }
    if (items.Count() > 0)
        PlaceItems(info);
    ChooseButtonStates(info, mouse, oldButtons);
}

void TcxButtonGroupViewData::PlaceItems(TcxCustomEditViewInfo& info) const {
    const TcxButtonGrid grid = GroupProperties_.Grid();
    const TcxButtonGroupMetrics metrics = GlyphMetrics();
    const TRect room = DeflateRectBy(info.AreaRect, EditExtents(info));
    const int width = (room.Width() + metrics.LayoutAdjustment) / grid.Columns;
    const int height = room.Height() / grid.Rows();
    const int rest = room.Height() % grid.Rows();
    const int closer = Box.Alignment <= alTopRight ? 2 : 0; // to a caption, but not over a line
    const int top = room.Top + (IsInplace() || Box.Caption.isEmpty() ? 0 : rest / 2 - closer);
    for (int i = 0; i < grid.Count; ++i) {
        TcxEditButtonViewInfo& button = info.Buttons[i];
        button.Bounds =
            Direction.Placed(TRect::Bounds(room.Left + metrics.LeftOffset + grid.ColumnOf(i) * width,
                                           top + grid.RowOf(i) * height, width, height),
                             room);
        button.VisibleBounds = button.Bounds;
    }
}

// Measuring

TSize TcxButtonGroupViewData::MeasureContent(TcxCanvas& canvas, const TVariant&, TcxEditLimits limits) const {
    const TcxButtonGrid grid = GroupProperties_.Grid();
    const TcxButtonGroupMetrics metrics = GlyphMetrics();
    canvas.ReplaceFont(*Style().Font());
    const int lowest = canvas.MeasureTextHeight("Zg") + TextSurround().Height;
    if (grid.Count == 0)
        return {std::max(limits.Width, 0), lowest};
    if (limits.Width >= 0) {
        const int column = (limits.Width + metrics.LayoutAdjustment) / grid.Columns;
        const int textWidth = std::max(column - metrics.Glyph.Width - metrics.CaptionMargins, 1);
        return {limits.Width, std::max(lowest, MeasureRow(canvas, textWidth)) * grid.Rows()};
    }
    int widest = 0;
    for (int i = 0; i < grid.Count; ++i)
        widest = std::max(
            widest, canvas.MeasureTextWidth(StripAccelChar(GroupProperties_.Items()->ItemAt(i)->Caption())));
    return {(widest + metrics.ColumnExtra + metrics.Glyph.Width) * grid.Columns + metrics.TotalExtra,
            std::max(lowest, metrics.Glyph.Height) * grid.Rows()};
}

int TcxButtonGroupViewData::MeasureRow(TcxCanvas& canvas, int textWidth) const {
    int height = 0;
    for (int i = 0; GroupProperties_.WordWrap() && i < GroupProperties_.Items()->Count(); ++i) {
        const QString& caption = GroupProperties_.Items()->ItemAt(i)->Caption();
        const TRect text = canvas.MeasureTextBounds(caption, {0, 0, textWidth, 0},
                                                    tfLeft | tfTop | tfShowPrefix | tfNoClip | tfWordBreak);
        height = std::max(height, text.Height() + TextSurround().Height);
    }
    return height;
}
