#include "cxSpinEditViews.h"

#include "dxThemeConsts.h"

std::unique_ptr<TcxCustomEditViewData>
TcxCustomSpinEditProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxSpinEditViewData>(*this, style, isInplace);
}

// From the ends of the room inwards.
TcxSpinButtonsPlaces PlaceSpinButtons(const TcxSpinButtonsLayout& layout, TRect room) {
    TcxSpinButtonsPlaces places;
    auto& [down, up, fastDown, fastUp] = places.Buttons;
    const int gap = layout.IsThemed;
    const int line = layout.HasLineToText;
    const auto takeRight = [&room](int width) {
        TRect taken = room;
        taken.Left = room.Right -= width;
        return taken;
    };
    const auto takeLeft = [&room](int width) {
        TRect taken = room;
        taken.Right = room.Left += width;
        return taken;
    };

    if (layout.HasFastButtons)
        fastUp = takeRight(layout.FastWidth());
    switch (layout.Position) {
    case sbpVert:
        up = down = takeRight(layout.ColumnWidth);
        up.Bottom = up.Top + (up.Height() - gap) / 2;
        if (line && up.Height() < down.Bottom - up.Bottom)
            ++up.Bottom;
        down.Top = up.Bottom + gap;
        places.Separator = {up.Left, up.Bottom, up.Right, down.Top};
        break;
    case sbpHorzRight:
        up = takeRight(layout.ButtonWidth);
        places.Separator = takeRight(gap);
        down = takeRight(layout.ButtonWidth + (layout.HasFastButtons ? 0 : line));
        break;
    case sbpHorzLeftRight:
        up = takeRight(layout.ButtonWidth + line);
        if (layout.HasFastButtons)
            fastDown = takeLeft(layout.FastWidth());
        down = takeLeft(layout.ButtonWidth + line);
        return places;
    }
    if (layout.HasFastButtons)
        fastDown = takeRight(layout.FastWidth() + line);
    return places;
}

// Half as wide as the edit is high inside of its frame.
int TcxSpinEditViewData::ThemedButtonWidth(TcxCanvas& canvas, const TcxCustomEditViewInfo& info) const {
    canvas.ReplaceFont(*Style().Font());
    const TInsets all = EditExtents(info);
    const TInsets frame = ButtonAreaExtents(canvas);
    const int height = canvas.MeasureTextHeight(QStringLiteral("Zg")) + TextSurround().Height + all.Top +
                       all.Bottom - frame.Top - frame.Bottom - 1;
    return (height + 1) / 2;
}

void TcxSpinEditViewData::PlaceButtons(TcxCanvas& canvas, TcxCustomEditViewInfo& info, TRect room) const {
    static constexpr int beside[] = {SPNP_DOWNHORZ, SPNP_UPHORZ, SPNP_DOWNHORZ, SPNP_UPHORZ};
    static constexpr int above[] = {SPNP_DOWN, SPNP_UP, SPNP_DOWNHORZ, SPNP_UPHORZ};
    auto& spin = static_cast<TcxSpinEditViewInfo&>(info);
    const HTHEME theme = info.ThemeUsed ? AcquireThemeHandle(totSpin) : NoTheme;

    TcxSpinButtonsLayout layout;
    layout.Position = spin.Position = SpinButtons_.Position();
    layout.HasFastButtons = SpinButtons_.ShowFastButtons();
    layout.IsThemed = theme != NoTheme;
    layout.HasLineToText = !layout.IsThemed && info.Buttons.front().Style == btsHotFlat;
    layout.ColumnWidth = EditButtonWidth(canvas, info.Buttons.back());
    spin.ArrowSize = ComputeArrowSize({layout.ColumnWidth + 2, room.Height() / 2 + 2}, arUp).Height;
    layout.ButtonWidth = layout.IsThemed ? ThemedButtonWidth(canvas, info) : 4 * spin.ArrowSize - 3;

    const TcxSpinButtonsPlaces places = PlaceSpinButtons(layout, room);
    spin.SeparatorLine = places.Separator;
    for (TcxEditButtonViewInfo& button : info.Buttons) {
        if (button.ButtonIndex >= SpinButtonCount)
            continue;
        button.Bounds = places.Buttons[button.ButtonIndex];
        button.VisibleBounds = button.Bounds.Intersected(room);
        button.LeftAlignment = layout.Position == sbpHorzLeftRight && button.ButtonIndex % 2 == 0;
        if (layout.IsThemed)
            button.Theme = {theme, (layout.Position == sbpVert ? above : beside)[button.ButtonIndex], 1};
    }
}
