#include "cxEditViewData.h"

#include "Bitmap.h"
#include "cxControlRoutines.h"
#include "dxThemeConsts.h"

void TcxCustomEditViewData::ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds,
                                            TcxCustomEditViewInfo& info, const TcxEditMouse& mouse) const {
    info.AreaRect = bounds;
    info.IsInplace = IsInplace_;
    info.InDesignMode = InDesignMode;
    info.Selected = Selected;
    info.Margins = ContentMargins;
    info.Font = Style_.Font();
    info.Sides = Style_.Edges();
    info.ShadowShown = HasShadow();
    info.ThemeUsed = IsThemed();
    info.ThemeObject = totEdit;
    info.ThemePartId = EP_EDITTEXT;
    info.EdgeRect = DeflateRectBy(bounds, BorderExtents());

    info.StateFlags = StateFlags(info, mouse);
    const bool active = info.StateFlags & (csfFocused | csfHot);
    info.HotLevel = InDesignMode || IsInplace_ || !Style_.HotTrack() ? TcxHotLevel::Off
                    : active                                         ? TcxHotLevel::Hot
                                                                     : TcxHotLevel::Cold;
    info.PaintedBorderStyle = BorderToPaint(info.HotLevel);
    info.LineWidth = BorderWidthOf(info.PaintedBorderStyle);
    info.ThemeStateId = info.ThemeUsed ? ThemeState(info) : 0;
    info.PopupBorderStyle = PopupBorderStyle(info.PaintedBorderStyle);
    ChooseColors(info);
    ComputeButtons(canvas, info, mouse);
    info.InnerRect = DeflateRectBy(bounds, EditExtents(info));
}

TcxContainerStateFlags TcxCustomEditViewData::StateFlags(const TcxCustomEditViewInfo& info,
                                                         const TcxEditMouse& mouse) const {
    if (!Enabled)
        return csfDisabled;
    if (InDesignMode)
        return csfNormal;
    const TRect sensitive = info.ThemeUsed && !IsInplace_ ? info.AreaRect : info.FrameRect();
    const bool hot = sensitive.Contains(mouse.Point) && (mouse.Button == ccmbNone || mouse.IsCaptured);
    return (Focused ? csfFocused : csfNormal) | TcxContainerStateFlags(hot ? int(csfHot) : 0);
}

int TcxCustomEditViewData::ThemeState(const TcxCustomEditViewInfo& info) const {
    enum { Normal = 1, Hot = 2, Disabled = 4, HasFocus = 5, IsReadOnly = 6 };
    return !Enabled                           ? Disabled
           : Properties_.ReadOnly()           ? IsReadOnly
           : Focused                          ? HasFocus
           : info.StateFlags.testFlag(csfHot) ? Hot
                                              : Normal;
}

void TcxCustomEditViewData::ChooseColors(TcxCustomEditViewInfo& info) const {
    const bool highlighted = info.IsFocused() || (InDesignMode && Enabled) ||
                             (info.StateFlags.testFlag(csfHot) && Style_.HotTrack());
    if (!IsInplace_)
        info.LineColor = Style_.BorderStyle() != cbsUltraFlat ? Style_.BorderColor()
                         : highlighted                        ? clHighlight
                                                              : clBtnShadow;
    info.TextColor = !Enabled                    ? clBtnShadow
                     : Style_.DirectAccessMode() ? Style_.DirectTextColor
                                                 : Style_.Font()->Color();
    TColor background = clBtnFace;
    if (Enabled)
        background = Style_.Color();
    else if (info.ThemeUsed)
        background = CallGetThemeColor({AcquireThemeHandle(totEdit), EP_EDITTEXT, info.ThemeStateId},
                                       TMT_FILLCOLOR, clBtnFace);
    info.ApplyBackgroundColor(background);
}

TcxEditPopupBorderStyle TcxCustomEditViewData::PopupBorderStyle(TcxContainerBorderStyle painted) const {
    static constexpr TcxEditPopupBorderStyle byLook[] = {epbsFlat, epbsFrame3D, epbsSingle};
    if (Style_.PopupBorderStyle() != epbsDefault)
        return Style_.PopupBorderStyle();
    if (IsInplace_)
        return byLook[Style_.LookAndFeel()->Kind()];
    return painted == cbsNone || painted == cbsFlat ? epbsFlat : epbsSingle;
}

// Extents

TInsets TcxCustomEditViewData::BorderExtents() const {
    if (IsInplace_)
        return ContentMargins;
    const bool changes = IsThemed() || Style_.TransparentBorder() || Style_.HotTrack();
    const int border = changes ? 2 : BorderWidthOf(PaintedBorder(TcxHotLevel::Off, Style_.BorderStyle()));
    const int shadow = HasShadow() ? ContainerShadowDepth : 0;
    return {border, border, border + shadow, border + shadow};
}

static TInsets ThemedInsets(TcxCanvas& canvas, TdxThemeObject object) {
    const TRect whole{0, 0, 100, 100};
    const TRect content =
        CallGetThemeBackgroundContentRect({AcquireThemeHandle(object), 1, 1}, canvas, whole, whole);
    return {content.Left, content.Top, 100 - content.Right, 100 - content.Bottom};
}

// Under a theme, buttons keep clear of the theme's frame.
TInsets TcxCustomEditViewData::ButtonAreaExtents(TcxCanvas& canvas) const {
    return IsThemed() && !IsInplace_ ? ThemedInsets(canvas, totEdit) : BorderExtents();
}

TSize TcxCustomEditViewData::TextSurround() const {
    return {3, !IsInplace_ ? 4 : IsThemed() ? 3 : 2};
}

TInsets TcxCustomEditViewData::EditExtents(const TcxCustomEditViewInfo& info) const {
    TInsets extents = BorderExtents();
    extents.Bottom += HScrollBarHeight;
    extents.Right += VScrollBarWidth;
    for (const TcxEditButtonViewInfo& button : info.Buttons)
        if (button.LeftAlignment)
            extents.Left = std::max(extents.Left, button.Bounds.Right - info.AreaRect.Left);
        else
            extents.Right = std::max(extents.Right, info.AreaRect.Right - button.Bounds.Left);
    return extents;
}

// Measuring

TSize TcxCustomEditViewData::MeasureEdit(TcxCanvas& canvas, const TVariant& editValue,
                                         TcxEditLimits limits) const {
    const std::unique_ptr<TcxCustomEditViewInfo> info = Properties_.NewViewInfo();
    ComputeViewInfo(canvas, {0, 0, TRect::Farthest, TRect::Farthest}, *info);
    const TSize frame{info->AreaRect.Width() - info->InnerRect.Width(),
                      info->AreaRect.Height() - info->InnerRect.Height()};
    const int givenWidth = limits.Width;
    if (givenWidth >= 0)
        limits.Width = std::max(givenWidth - frame.Width, 0);
    const TSize content = MeasureContent(canvas, editValue, limits);
    const int height = std::max(content.Height, ExtraHeight(canvas, *info, frame.Height));
    const bool tooNarrow = givenWidth >= 0 && givenWidth < frame.Width;
    return {tooNarrow ? givenWidth : frame.Width + content.Width, frame.Height + height};
}

TSize TcxCustomEditViewData::MeasureContent(TcxCanvas&, const TVariant&, TcxEditLimits) const {
    return {};
}

// What pictures on buttons need.
int TcxCustomEditViewData::ExtraHeight(TcxCanvas& canvas, const TcxCustomEditViewInfo& info,
                                       int frameHeight) const {
    static constexpr int frames[] = {0, 4, 2, 2, 2, 2}; // by style, above and below
    int height = 0;
    for (const TcxEditButtonViewInfo& button : info.Buttons)
        if (button.Kind == bkGlyph && IsGlyphAssigned(button.Glyph))
            height = std::max(height, button.Glyph->Height());
    if (height == 0 || !(IsInplace_ || AutoSize))
        return 0;
    const TInsets area = ButtonAreaExtents(canvas);
    const TInsets themed = ThemedInsets(canvas, totButton);
    const int frame = IsThemed() ? themed.Top + themed.Bottom : frames[info.Buttons.front().Style];
    return std::max(height + area.Top + area.Bottom + frame - frameHeight, 0);
}

// Buttons

bool TcxCustomEditViewData::ShowsButtons(const TcxCustomEditViewInfo& info) const {
    const TcxEditButtonTransparency transparency = Style_.ButtonTransparency();
    return !(transparency == ebtHideInactive && !info.IsFocused()) &&
           !(transparency == ebtHideUnselected && !(info.StateFlags & (csfFocused | csfHot)));
}

TcxEditButtonStyle TcxCustomEditViewData::ButtonStyle(TcxContainerBorderStyle painted) const {
    static constexpr TcxEditButtonStyle byBorder[] = {btsSimple, btsHotFlat, bts3D, btsFlat, bts3D, btsFlat};
    if (Style_.ButtonStyle() != btsDefault)
        return Style_.ButtonStyle();
    const bool thin = painted == cbsNone || painted == cbsSingle;
    return thin && Style_.BorderStyle() == cbsUltraFlat ? btsUltraFlat : byBorder[painted];
}

void TcxCustomEditViewData::ComputeButtons(TcxCanvas& canvas, TcxCustomEditViewInfo& info,
                                           const TcxEditMouse& mouse) const {
    const std::vector<TcxEditButtonViewInfo> oldButtons = std::exchange(info.Buttons, {});
    const TcxEditButtons& buttons = *Properties_.Buttons();
    if (buttons.VisibleCount() == 0 || !ShowsButtons(info)) {
        info.PressedButton = info.HotButton = -1;
        return;
    }
    const bool active = info.StateFlags & (csfFocused | csfHot);
    const TcxEditButtonTransparency transparency = Style_.ButtonTransparency();
    for (int i = 0; i < buttons.Count(); ++i) {
        const TcxEditButton& source = *buttons.ButtonByIndex(i);
        if (!source.Visible())
            continue;
        TcxEditButtonViewInfo& button = info.Buttons.emplace_back();
        button.ButtonIndex = i;
        button.Kind = Properties_.ButtonKindToShow(source);
        button.Glyph = source.Glyph();
        button.Default = source.Default();
        button.LeftAlignment = source.LeftAlignment();
        button.Width = source.Width();
        button.Style = ButtonStyle(info.PaintedBorderStyle);
        button.Transparent = transparency == ebtAlways || (transparency == ebtInactive && !active);
    }
    info.Buttons.front().IsDropDown = info.Buttons.size() == 1 && info.Buttons.front().Kind == bkDown;

    PlaceButtons(canvas, info, DeflateRectBy(info.AreaRect, ButtonAreaExtents(canvas)));
    ChooseButtonStates(info, mouse, oldButtons);
}

int EditButtonWidth(TcxCanvas& canvas, const TcxEditButtonViewInfo& button) {
    static constexpr int frames[] = {2, 4, 3, 3, 2, 2}; // by style, left and right
    int frame = frames[button.Style];
    if (button.IsThemed()) {
        const TInsets themed = ThemedInsets(canvas, button.IsDropDown ? totComboBox : totButton);
        frame = themed.Left + themed.Right;
    }
    if (button.Width > 0)
        return std::max(button.Width, frame);
    if (button.Kind == bkGlyph && IsGlyphAssigned(button.Glyph))
        return button.Glyph->Width() + frame;
    return GetSystemScrollBarSize().Height;
}

static void PlaceButton(TcxCanvas& canvas, TcxEditButtonViewInfo& button, TRect& room) {
    if (room.Empty())
        return;
    const int width = EditButtonWidth(canvas, button);
    const int visible = std::min(width, room.Width());
    button.Bounds = button.VisibleBounds = room;
    if (button.LeftAlignment) {
        button.Bounds.Right = room.Left + width;
        button.VisibleBounds.Right = room.Left += visible;
    } else {
        button.Bounds.Left = room.Right - width;
        button.VisibleBounds.Left = room.Right -= visible;
    }
}

void TcxCustomEditViewData::PlaceButtons(TcxCanvas& canvas, TcxCustomEditViewInfo& info, TRect room) const {
    for (size_t i = info.Buttons.size(); i-- > 0;) {
        TcxEditButtonViewInfo& button = info.Buttons[i];
        if (info.ThemeUsed)
            button.Theme = {AcquireThemeHandle(button.IsDropDown ? totComboBox : totButton), 1, 1};
        PlaceButton(canvas, button, room);
    }
    MarkGroupEnds(info, !room.Empty());
}

// A press counts while it is held over the button on which it began.
void TcxCustomEditViewData::ChooseButtonStates(TcxCustomEditViewInfo& info, const TcxEditMouse& mouse,
                                               const std::vector<TcxEditButtonViewInfo>& oldButtons) const {
    const int previouslyPressed = mouse.IsMouseEvent ? info.PressedButton : -1;
    const bool leftHeld = mouse.Shift.testFlag(ssLeft);
    const bool onlyLeft = (mouse.Shift & ~TShiftState(ssDouble)) == ssLeft;
    const auto isPressedByMouse = [&](int index) {
        const auto found = std::ranges::find(oldButtons, index, &TcxEditButtonViewInfo::ButtonIndex);
        const TcxButtonState old = found == oldButtons.end() ? cxbsNormal : found->State;
        const bool begins = onlyLeft && mouse.Button == ccmbLeft;
        const bool comesBack =
            leftHeld && mouse.Button == ccmbNone && old == cxbsNormal && index == mouse.PressedButton;
        const bool goesOn = (leftHeld && old == cxbsPressed) || (onlyLeft && index == previouslyPressed);
        return goesOn || ((begins || comesBack) && ButtonAcceptsHotTrack(index));
    };

    info.PressedButton = info.HotButton = -1;
    for (TcxEditButtonViewInfo& button : info.Buttons) {
        const int index = button.ButtonIndex;
        const bool over = !InDesignMode && button.VisibleBounds.Contains(mouse.Point);
        if (!Enabled)
            button.State = cxbsDisabled;
        else if (IsButtonPressed(index) || (over && isPressedByMouse(index)))
            button.State = cxbsPressed;
        else
            button.State = over && !mouse.Shift ? cxbsHot : cxbsNormal;
        if (button.State == cxbsPressed)
            info.PressedButton = index;
        else if (button.State == cxbsHot)
            info.HotButton = index;
        if (button.IsThemed())
            button.Theme.State = ThemeStateOfButtonState(button.State);
    }
}

// The innermost button of a group also covers the line between it and the text.
void TcxCustomEditViewData::MarkGroupEnds(TcxCustomEditViewInfo& info, bool hasRoom) const {
    struct TGroup {
        TcxEditButtonViewInfo* Outer = nullptr;
        TcxEditButtonViewInfo* Inner = nullptr;
    };
    TGroup left, right;
    for (size_t i = info.Buttons.size(); i-- > 0;) {
        TcxEditButtonViewInfo& button = info.Buttons[i];
        if (button.VisibleBounds.Empty())
            continue;
        TGroup& group = button.LeftAlignment ? left : right;
        group.Outer = group.Outer ? group.Outer : &button;
        group.Inner = &button;
    }
    const auto coverLine = [&](TcxEditButtonViewInfo& inner, int TRect::*side, int step) {
        if (inner.Style != btsHotFlat || inner.IsThemed())
            return;
        inner.Bounds.*side += step;
        if (hasRoom)
            inner.VisibleBounds.*side += step;
    };
    if (left.Outer) {
        left.Outer->LeftmostInGroup = left.Inner->RightmostInGroup = true;
        coverLine(*left.Inner, &TRect::Right, 1);
    }
    if (right.Outer) {
        right.Outer->RightmostInGroup = right.Inner->LeftmostInGroup = true;
        coverLine(*right.Inner, &TRect::Left, -1);
    }
}
