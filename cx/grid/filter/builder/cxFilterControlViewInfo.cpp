#include "cxFilterControlViewInfo.h"

#include "cxCustomFilterControl.h"

#include "Numbers.h"

TcxFilterControlViewInfo::TcxFilterControlViewInfo(TcxCustomFilterControl& control)
    : Control_(control), Style_(NewOwned<TcxEditStyle>(nullptr, /*directAccessMode*/ true)) {
    Style_->LookAndFeel()->AttachMaster(control.LookAndFeel());
}

TcxFilterControlViewInfo::~TcxFilterControlViewInfo() = default;

// Texts

QString TcxFilterControlViewInfo::AddConditionCaption() const {
    static constexpr TcxResourceString text{u"press the button to add a new condition"};
    return ResolveResourceString(text);
}

static QString ButtonTextOf(const TcxFilterRow& row) {
    static constexpr TcxResourceString filter{u"Filter"};
    return row.Parent() ? QStringLiteral("...") : ResolveResourceString(filter);
}

static QString GroupCaption(const TcxFilterGroup& group) {
    static constexpr TcxResourceString root{u"<root>"};
    static constexpr TcxResourceString inner{u"applies to the following conditions"};
    return ResolveResourceString(group.Parent() ? inner : root);
}

QString ValueSeparator(const TcxFilterCondition& condition) {
    if (condition.IsBetween())
        return GetFilterResourceString(FilterAnd);
    return condition.IsList() ? QStringLiteral(", ") : QString();
}

TSize TcxFilterControlViewInfo::TextSize(const TFont& font, const QString& text) {
    TcxCanvas& canvas = Control_.DrawingCanvas();
    canvas.ReplaceFont(font);
    return canvas.MeasureText(text);
}

// All rows

void TcxFilterControlViewInfo::MeasureRowHeight() {
    TcxCanvas& canvas = Control_.DrawingCanvas();
    int height = canvas.MeasureFontHeight(Control_.CurrentFont());
    for (const TcxFilterFont font : {ffBoolOperator, ffItem, ffCondition})
        height = std::max(height, canvas.MeasureFontHeight(*Control_.PartFont(font)));
    PrepareStyle(/*selected*/ false);
    const auto editor = Control_.DefaultEditProperties().NewViewData(*Style_, /*isInplace*/ true);
    height = std::max(height, editor->MeasureEdit(canvas, "Yy", {.LineCount = 1, .Width = 10}).Height);
    RowHeight_ = MulDiv(height, 3, 2);
}

void TcxFilterControlViewInfo::Calculate() {
    Enabled_ = Control_.LinkItemCount() > 0 && Control_.Enabled();
    MeasureRowHeight();
    const TRect inner = Control_.GetInnerArea();
    TRect bounds{inner.Left - Control_.LeftPos(), inner.Top - Control_.TopRow() * RowHeight_, inner.Right, 0};
    bounds.Bottom = bounds.Top + RowHeight_;
    Rows_.clear();
    MaxRowWidth_ = 0;
    for (TcxFilterRow* row : Control_.Rows()) {
        Rows_.push_back(MakeRow(row, bounds));
        MaxRowWidth_ = std::max(MaxRowWidth_, Rows_.back().Places.Width);
        bounds = bounds.Moved(0, RowHeight_);
    }
    const int indent = Control_.Rows().back()->Level() * RowHeight_ + FilterButtonIndent;
    const int width = TextWidth(Control_.CurrentFont(), AddConditionCaption() + "00");
    AddConditionRect_ = CenterRectVert(bounds, bounds.Left + indent, {width, RowHeight_ - 4});
    MaxRowWidth_ = std::max(MaxRowWidth_, width + indent);
    AddButtonState_ = ButtonState({fhpAddCondition});
}

void TcxFilterControlViewInfo::UpdateRow(const TcxFilterRow* row) {
    const auto shown = std::ranges::find(Rows_, row, &TcxFilterRowViewInfo::Row);
    if (shown == Rows_.end())
        return;
    *shown = MakeRow(shown->Row, shown->Places.Row);
    Control_.InvalidateArea(shown->Places.Row);
}

void TcxFilterControlViewInfo::UpdateAddButton() {
    const TcxButtonState state = ButtonState({fhpAddCondition});
    if (std::exchange(AddButtonState_, state) != state)
        Control_.InvalidateArea(AddConditionRect_);
}

// One row

static bool IsSameButton(const TcxFilterHitInfo& a, const TcxFilterHitInfo& b) {
    return a.Part == b.Part && (a.Part == fhpAddCondition || a.Row == b.Row);
}

TcxButtonState TcxFilterControlViewInfo::ButtonState(const TcxFilterHitInfo& button) const {
    if (!Enabled_)
        return cxbsDisabled;
    if (IsSameButton(Control_.FocusedPart(), button))
        return cxbsDefault;
    return Control_.HotTrackAllowed() && IsSameButton(Control_.HotPart(), button) ? cxbsHot : cxbsNormal;
}

TcxFilterRowViewInfo TcxFilterControlViewInfo::MakeRow(TcxFilterRow* row, const TRect& bounds) {
    TcxFilterRowViewInfo info;
    info.Row = row;
    info.ButtonText = ButtonTextOf(*row);
    info.ButtonState = ButtonState({fhpRowButton, row});
    const TFont& font = Control_.CurrentFont();
    TcxFilterRowSizes sizes;
    sizes.Level = row->Level();
    sizes.ButtonWidth = row->Parent() ? TextWidth(font, "0") * int(info.ButtonText.size())
                                      : TextWidth(font, info.ButtonText + "00");
    if (const TcxFilterGroup* group = row->AsGroup()) {
        info.First = BoolOperatorCaption(group->JoinKind);
        info.Second = GroupCaption(*group);
        sizes.First = TextSize(*Control_.PartFont(ffBoolOperator), info.First);
        sizes.Second = TextSize(font, info.Second);
        info.Places = PlaceFilterRow(bounds, sizes);
        return info;
    }
    TcxFilterCondition& condition = *row->AsCondition();
    info.First = Control_.ItemCaption(condition.Item);
    info.Second = OperatorDisplayName(condition.Operator);
    sizes.First = TextSize(*Control_.PartFont(ffItem), info.First);
    sizes.Second = TextSize(*Control_.PartFont(ffCondition), info.Second);
    AddValues(condition, info, sizes, bounds);
    return info;
}

void TcxFilterControlViewInfo::AddValues(TcxFilterCondition& condition, TcxFilterRowViewInfo& info,
                                         TcxFilterRowSizes& sizes, const TRect& bounds) {
    const TFont& font = *Control_.PartFont(ffValue);
    const std::vector<TShownValue> values = MeasureValues(condition);
    for (const TShownValue& value : values)
        sizes.Values.push_back(value.Size);
    const QString separator = ValueSeparator(condition);
    sizes.BetweenValues = separator.isEmpty() ? 4 : TextWidth(font, separator) + 8;
    if (condition.IsList()) {
        sizes.BeforeValues = TextWidth(font, "(");
        sizes.BeforeAddValue = TextWidth(font, ")0");
        sizes.AddValueWidth = TextWidth(font, "000");
        info.AddValueState = ButtonState({fhpAddValue, &condition});
    }
    info.Places = PlaceFilterRow(bounds, sizes);

    TcxCanvas& canvas = Control_.DrawingCanvas();
    for (size_t i = 0; i < values.size(); ++i) {
        const TShownValue& value = values[i];
        PrepareStyle(value.Selected);
        info.Values.push_back(value.Properties.NewViewInfo());
        value.ViewData->ComputeViewInfo(canvas, info.Places.Values[i], *info.Values[i]);
        value.ViewData->ComputeDisplayContent(canvas, value.Value, *info.Values[i]);
    }
}

// A value under the mouse or with the focus offers room to click and to type.
std::vector<TcxFilterControlViewInfo::TShownValue>
TcxFilterControlViewInfo::MeasureValues(TcxFilterCondition& condition) {
    std::vector<TShownValue> values;
    if (!condition.HasValues())
        return values;
    const TcxConditionEditing& editing = *condition.Editing;
    const int minWidth = 12 * TextWidth(Control_.CurrentFont(), "0");
    for (int i = 0; i < int(condition.Values.size()); ++i) {
        const auto& [value, text] = condition.Values[size_t(i)];
        const bool isNull = VarIsNull(value);
        const TcxCustomEditProperties& properties =
            isNull ? Control_.DefaultEditProperties() : *editing.Properties;
        const TVariant shown = isNull                                   ? TVariant(Control_.NullString())
                               : editing.Helper->FiltersByDisplayText() ? TVariant(text)
                                                                        : value;
        const bool selected = Control_.IsValueSelected({fhpValue, &condition, i});
        PrepareStyle(selected);
        auto viewData = properties.NewViewData(*Style_, /*isInplace*/ true);
        viewData->Enabled = Enabled_;
        TSize size = viewData->MeasureEdit(Control_.DrawingCanvas(), shown, {.LineCount = 1});
        if (selected)
            size.Width = std::max(size.Width, minWidth);
        values.push_back({shown, properties, selected, std::move(viewData), size});
    }
    return values;
}

void TcxFilterControlViewInfo::PrepareStyle(bool selected) {
    TFont* font = Control_.PartFont(ffValue);
    Style_->SetFont(font);
    Style_->DirectTextColor = font->Color();
    Style_->SetColor(selected ? clWindow : Control_.Color());
    Style_->SetButtonTransparency(selected ? ebtNone : ebtHideInactive);
}

// Places

static TcxFilterHitInfo PartAt(const TcxFilterRowViewInfo& info, TPoint point) {
    const TcxFilterRowPlaces& places = info.Places;
    const bool isGroup = info.Row->AsGroup();
    if (places.Button.Contains(point))
        return {fhpRowButton, info.Row};
    if (places.First.Contains(point))
        return {isGroup ? fhpBoolOperator : fhpItem, info.Row};
    if (!isGroup && places.Second.Contains(point))
        return {fhpOperator, info.Row};
    if (places.AddValue.Contains(point))
        return {fhpAddValue, info.Row};
    for (size_t i = 0; i < places.Values.size(); ++i)
        if (places.Values[i].Contains(point))
            return {fhpValue, info.Row, int(i)};
    return {fhpNone, info.Row};
}

TcxFilterHitInfo TcxFilterControlViewInfo::HitTest(TPoint point) const {
    if (!Control_.GetInnerArea().Contains(point) || Rows_.empty())
        return {};
    if (AddConditionRect_.Contains(point))
        return {fhpAddCondition, Rows_.back().Row};
    for (size_t i = size_t(Control_.TopRow()); i < Rows_.size(); ++i)
        if (Rows_[i].Places.Row.Contains(point))
            return PartAt(Rows_[i], point);
    return {};
}

TRect TcxFilterControlViewInfo::PartRect(const TcxFilterHitInfo& part) const {
    if (part.Part == fhpAddCondition)
        return AddConditionRect_;
    const auto shown = std::ranges::find(Rows_, part.Row, &TcxFilterRowViewInfo::Row);
    if (shown == Rows_.end())
        return {};
    const TcxFilterRowPlaces& places = shown->Places;
    switch (part.Part) {
    case fhpRowButton:
        return places.Button;
    case fhpBoolOperator:
    case fhpItem:
        return places.First;
    case fhpOperator:
        return places.Second;
    case fhpValue:
        return size_t(part.ValueIndex) < places.Values.size() ? places.Values[size_t(part.ValueIndex)]
                                                              : TRect();
    case fhpAddValue:
        return places.AddValue;
    case fhpAddCondition:
    case fhpNone:
        break;
    }
    return {};
}

TRect TcxFilterControlViewInfo::FocusRect() const {
    if (Control_.LinkItemCount() == 0)
        return Control_.GetInnerArea().Inflated(-2, -2);
    const TcxFilterHitInfo& focused = Control_.FocusedPart();
    const bool isButton =
        focused.Part == fhpRowButton || focused.Part == fhpAddValue || focused.Part == fhpAddCondition;
    const TRect rect = isButton ? TRect() : PartRect(focused);
    return rect.Empty() ? rect : rect.Inflated(1, 1);
}
