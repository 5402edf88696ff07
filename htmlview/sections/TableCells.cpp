#include "TableCells.h"

#include "Attributes.h"
#include "Backgrounds.h"
#include "BorderDrawing.h"
#include "DocumentRoot.h"
#include "HtmlColors.h"

namespace {

constexpr int MaxColSpan = 1000;
constexpr int MaxRowSpan = 65534;

int SpanOf(const TAttributeList& attributes, THtmlSymbol symbol, int most) {
    const TAttribute* attribute = attributes.Find(symbol);
    return attribute ? std::clamp(attribute->Number, 1, most) : 1;
}

TColor BackgroundOf(const TProperties& style, const TAttributeList& attributes) {
    const TColor color = style.GetBackgroundColor();
    return color != TransparentColor ? color
                                     : ColorFromString(attributes.ValueOf(SymBgColor), false).value_or(color);
}

void ReadHeight(const TAttributeList& attributes, int& pixels, int& percent) {
    const TAttribute* height = attributes.Find(SymHeight);
    if (!height)
        return;
    if (height->IsPercent())
        percent = std::clamp(height->Number, 0, 100);
    else
        pixels = std::clamp(height->Number, 0, MaxLength);
}

} // namespace

TCellObj::TCellObj(TBuildContext& context, const TAttributeList& attributes, TAlignCode vAlign)
    : VAlign(vAlign), Cell_(std::make_unique<TCell>(context.Document)) {
    ColSpan = SpanOf(attributes, SymColSpan, MaxColSpan);
    RowSpan = SpanOf(attributes, SymRowSpan, MaxRowSpan);
    ReadHeight(attributes, SpecHeight, SpecHeightPercent);
    if (const TAttribute* width = attributes.Find(SymWidth))
        SpecWidth = TSpecWidth::FromAttribute(*width);

    const TProperties& style = context.Styles.Top();
    const TAlignCode align = style.GetVertAlign();
    if (align == acTop || align == acMiddle || align == acBottom)
        VAlign = align;
    const TBoxValues source = style.GetBoxVariants();
    ConvertBox(source, 100, 0, style.Units(), Box_);
    if (const TSpecWidth width = TSpecWidth::FromStyle(source[spWidth], Box_[spWidth]))
        SpecWidth = width;
    if (Box_[spHeight] > 0)
        SpecHeight = Box_[spHeight];
    ConvertPaddings(source, style.Units(), Box_);
    HasBorder_ = style.HasBorderStyle();
    if (!HasBorder_)
        for (const TSide side : {sdTop, sdRight, sdBottom, sdLeft})
            Box_.BorderWidth(side) = 0;

    Cell_->BackgroundColor = BackgroundOf(style, attributes);
    if (const QString url = style.GetBackgroundImage(); !url.isEmpty())
        Background_ = std::make_unique<TBackgroundPicture>(context.Document, url, style.GetBackgroundPos());
    else if (const QString attribute = BackgroundAttribute(style, attributes); !attribute.isEmpty())
        Background_ =
            std::make_unique<TBackgroundPicture>(context.Document, attribute, style.GetBackgroundPos());
}

TCellObj::~TCellObj() = default;

void TCellObj::ApplyTableDefaults(const TTableLook& look) {
    for (const TSide side : {sdTop, sdRight, sdBottom, sdLeft}) {
        if (Box_.Padding(side) < 0)
            Box_.Padding(side) = look.CellPadding;
        if (look.HasBorder && !HasBorder_)
            Box_.BorderWidth(side) = std::max(1, Box_.BorderWidth(side));
    }
}

int TCellObj::HzSpace() const {
    return Box_.Padding(sdLeft) + Box_.BorderWidth(sdLeft) + Box_.BorderWidth(sdRight) +
           Box_.Padding(sdRight);
}

int TCellObj::VrSpace() const {
    return Box_.Padding(sdTop) + Box_.BorderWidth(sdTop) + Box_.BorderWidth(sdBottom) +
           Box_.Padding(sdBottom);
}

TWidthRange TCellObj::WidthRange() {
    const TWidthRange range = Cell_->WidthRange();
    return {range.Min + HzSpace(), range.Max + HzSpace()};
}

int TCellObj::MeasureHeight(int width, int specHeight, const TTableLook& look) {
    Width_ = std::max(0, width - HzSpace() - look.CellSpacing);
    MeasureContent(std::max(0, specHeight - VrSpace()));
    return ContentHeight_ + VrSpace();
}

void TCellObj::MeasureContent(int height) {
    TLayoutPass& pass = Cell_->Document.Pass;
    const bool wasFinal = std::exchange(pass.Final, false);
    int charPos = 0;
    Height_ = height;
    ContentHeight_ = Cell_->Layout(0, Width_, Height_, 0, charPos).Height;
    pass.Final = wasFinal;
}

// Content with a height in percent may now fill the cell, unless all content together would become higher
// than the cell.
void TCellObj::Fill(int height) {
    const int measuredFor = Height_;
    if (height == measuredFor || !Cell_->HasPercentHeight())
        return;
    MeasureContent(height);
    if (ContentHeight_ > height)
        MeasureContent(measuredFor);
}

void TCellObj::LayoutCell(const TRect& place, const TTableLook& look, int& charPos) {
    Place_ = place;
    const int height = std::max(0, place.Height() - VrSpace() - look.CellSpacing);
    Fill(height);
    const int rest = std::max(0, height - ContentHeight_);
    const int indent = VAlign == acTop ? 0 : VAlign == acMiddle ? rest / 2 : rest;
    ContentPlace_ = {place.Left + look.CellSpacing + Box_.BorderWidth(sdLeft) + Box_.Padding(sdLeft),
                     place.Top + look.CellSpacing + Box_.BorderWidth(sdTop) + Box_.Padding(sdTop) + indent};
    Cell_->Layout(ContentPlace_.Y, Width_, Height_, 0, charPos);
    if (Background_)
        Background_->Load();
}

void TCellObj::PaintCell(const TPaintSpace& space, const TTableLook& look) {
    const TRect box =
        TRect{Place_.Left + look.CellSpacing, Place_.Top + look.CellSpacing, Place_.Right, Place_.Bottom}
            .Moved(space.Origin.X, space.Origin.Y);
    const TRect clip = box.Intersected(space.Clip);
    if (clip.Empty())
        return;
    const TRect inside{box.Left + Box_.BorderWidth(sdLeft), box.Top + Box_.BorderWidth(sdTop),
                       box.Right - Box_.BorderWidth(sdRight), box.Bottom - Box_.BorderWidth(sdBottom)};
    if (Cell_->BackgroundColor != TransparentColor) {
        // An empty cell has no bevel, so its colour fills the place of the dark sides. In other cells the
        // bevel is painted over it.
        const int more = look.HasBorder && !HasBorder_ ? 1 : 0;
        const TRect filled{inside.Left - more, inside.Top - more, inside.Right, inside.Bottom};
        space.Canvas.Brush.SetColor(Cell_->BackgroundColor);
        space.Canvas.FillRect(filled.Intersected(clip));
    }
    if (Background_)
        Background_->Draw(space.Canvas, inside, clip);

    TDeviceContext& context = space.Canvas.Context();
    const int saved = context.Save();
    context.IntersectClipRect(clip);
    Cell_->Paint({space.Canvas, clip, {space.Origin.X + ContentPlace_.X, space.Origin.Y}});
    context.Restore(saved);

    if (HasBorder_)
        DrawBorder(space.Canvas, box, inside, Cell_->BackgroundColor, BorderLookOf(Box_));
    else if (!look.HasBorder || Cell_->Empty())
        return;
    else if (look.BorderLight == clBtnHighlight && look.BorderDark == clBtnShadow)
        DrawBevel(Cell_->Document, space.Canvas, box, 1, false);
    else
        DrawBevelWithColors(space.Canvas, box, 1, false, look.BorderLight, look.BorderDark);
}

bool TCellObj::VisitAt(TPoint point, TPointQuery& query) {
    return Cell_->VisitAt({point.X - ContentPlace_.X, point.Y}, query);
}

TCellList::TCellList(TBuildContext& context, const TAttributeList& attributes) : Document_(context.Document) {
    const TProperties& style = context.Styles.Top();
    ReadHeight(attributes, SpecRowHeight_, SpecRowHeightPercent_);
    BgColor_ = BackgroundOf(style, attributes);
    BgImageURL_ = style.GetBackgroundImage();
    if (BgImageURL_.isEmpty())
        BgImageURL_ = BackgroundAttribute(style, attributes);
    BackgroundPos_ = style.GetBackgroundPos();
}

void TCellList::AddCell(std::unique_ptr<TCellObj> cell) {
    if (SpecRowHeight_ > 0)
        cell->SpecHeight = std::max(SpecRowHeight_, cell->SpecHeight);
    else
        cell->SpecHeightPercent = std::max(SpecRowHeightPercent_, cell->SpecHeightPercent);
    Cells_.push_back(std::move(cell));
}

void TCellList::ApplyBackground(TColor tableColor) {
    for (const auto& cell : Cells_) {
        if (cell->Cell_->BackgroundColor == TransparentColor)
            cell->Cell_->BackgroundColor = BgColor_ != TransparentColor ? BgColor_ : tableColor;
        if (!cell->Background_ && !BgImageURL_.isEmpty())
            cell->Background_ = std::make_unique<TBackgroundPicture>(Document_, BgImageURL_, BackgroundPos_);
    }
}
