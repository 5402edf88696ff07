#include "BlockKinds.h"

#include "Backgrounds.h"
#include "BorderDrawing.h"
#include "DocumentImages.h"
#include "DocumentRoot.h"
#include "HtmlColors.h"
#include "ImageObjects.h"
#include "SmallSections.h"

namespace {

// ALIGN of a table: LEFT and RIGHT let it float, CENTER only centres it.
void ReadAlign(const TAttributeList& attributes, TAlignCode& align, TAlignCode& floatSide) {
    const TAlignCode code = AlignmentFromName(attributes.ValueOf(SymAlign));
    if (code == acMiddle)
        align = acMiddle;
    else if ((code == acLeft || code == acRight) && floatSide == acNone)
        floatSide = code;
}

// "a" to "z", then "aa", "ab"
QString LettersOf(int number) {
    if (number < 1)
        return QString::number(number);
    QString letters;
    for (; number > 0; number = (number - 1) / 26)
        letters.prepend(QChar('a' + (number - 1) % 26));
    return letters;
}

QString RomanNumeral(int number) {
    constexpr int most = 3999;
    if (number < 1 || number > most)
        return QString::number(number);
    constexpr std::pair<int, const char*> signs[] = {
        {1000, "m"}, {900, "cm"}, {500, "d"}, {400, "cd"}, {100, "c"}, {90, "xc"}, {50, "l"},
        {40, "xl"},  {10, "x"},   {9, "ix"},  {5, "v"},    {4, "iv"},  {1, "i"}};
    QString numeral;
    for (const auto& [value, sign] : signs)
        for (; number >= value; number -= value)
            numeral += QLatin1String(sign);
    return numeral;
}

} // namespace

// The body

TBodyBlock::TBodyBlock(TBuildContext& context, TCellBasic& owner, const TAttributeList& attributes)
    : TBlock(context, owner, TByHand()) {
    Settle(attributes);
    const TProperties& style = context.Styles.Top();
    if (const QString url = style.GetBackgroundImage(); !url.isEmpty())
        Document.Images().SetBackgroundImage(url, style.GetBackgroundPos());
    if (const TColor color = style.GetBackgroundColor(); color != TransparentColor)
        Document.SetBackgroundColor(color);
}

TExtent TBodyBlock::Layout(const TLayoutSpace& given, int& charPos) {
    FirstPos = charPos;
    OuterTop = given.Y;
    ConvertBox(Source_, given.Width, given.Height, Units_, Box_);
    for (const TSide side : {sdLeft, sdRight})
        if (Box_.Margin(side) == AutoLength)
            Box_.Margin(side) = 0;

    TLayoutSpace space = given;
    space.Width = ContentWidth_ = std::max(0, given.Indents.Width() - MarginsBeside() - BordersAndPaddings());
    space.X = ContentX_ = Box_.Margin(sdLeft) + SpaceLeft();
    space.Y = ContentTop = given.Y + Box_.Margin(sdTop) + SpaceAbove();
    space.Height = std::max(0, given.Height - Box_.Margin(sdTop) - Box_.Margin(sdBottom));
    TBlockCell::TContentExtent content;
    {
        const IndentManager::TOpening opening(given.Indents, space.X, space.X + space.Width, space.Y);
        content = Content().LayoutContent(space, charPos);
    }
    CharCount = charPos - FirstPos;

    OuterBottom = content.MaxBottom + SpaceBelow() + Box_.Margin(sdBottom);
    HitTop = std::min(given.Y, content.MinHitTop);
    HitBottom =
        std::max({content.MaxBottom, content.MaxHitBottom, given.Indents.FloatBottom()}) + SpaceBelow();
    BorderBox_ = {0, HitTop, given.Indents.Width(), HitBottom};
    OrderContent();
    Height = HitBottom + Box_.Margin(sdBottom) - given.Y;
    return {Height, std::max(given.Indents.Width(), std::max(content.Width, ContentWidth_) + MarginsBeside() +
                                                        BordersAndPaddings())};
}

// Tables

TTableBlock::TTableBlock(TBuildContext& context, TCellBasic& owner, std::unique_ptr<ThtmlTable> table,
                         const TAttributeList& attributes, TAlignCode align)
    : TBlock(context, owner, TByHand()), Table_(*table) {
    const TProperties& style = context.Styles.Top();
    Content().AddSection(std::move(table));
    ReadAttributes(attributes);
    if (Align_ == acNone && !Floats())
        Align_ = align;

    if (const QString url = style.GetBackgroundImage(); !url.isEmpty())
        Background_ = std::make_unique<TBackgroundPicture>(Document, url, style.GetBackgroundPos());
    else if (const QString attribute = BackgroundAttribute(style, attributes); !attribute.isEmpty())
        Background_ = std::make_unique<TBackgroundPicture>(Document, attribute, TBackgroundPosition());

    if (style.GetBackgroundColor() == TransparentColor)
        if (const auto color = ColorFromString(attributes.ValueOf(SymBgColor), false))
            Source_[spBackgroundColor] = int(*color);

    ConvertBox(Source_, 100, 0, Units_, Box_);
    if (Table_.BorderWidth() > 0 && !style.HasBorderStyle()) {
        HtmlBorder_ = true;
        for (const TSide side : {sdTop, sdRight, sdBottom, sdLeft}) {
            Source_.BorderWidth(side) = Table_.BorderWidth();
            Source_.BorderStyle(side) = int(blOutset);
        }
        ConvertBox(Source_, 100, 0, Units_, Box_);
    }
    if (const TSpecWidth width = TSpecWidth::FromStyle(Source_[spWidth], Box_[spWidth]))
        Width_ = width;
    Source_[spWidth] = NotSet; // from now on, Width_ counts
    if (!Background_)
        Table_.BgColor = TColor(Box_[spBackgroundColor]);
    if (Floats() && ZOrder == 0)
        ZOrder = 1;
    Settle(attributes);
}

void TTableBlock::ReadAttributes(const TAttributeList& attributes) {
    ReadAlign(attributes, Align_, FloatSide_);
    if (const TAttribute* width = attributes.Find(SymWidth))
        Width_ = TSpecWidth::FromAttribute(*width);
    const TAttribute* height = attributes.Find(SymHeight);
    if (height && !std::get_if<QString>(&Source_[spHeight]))
        Source_[spHeight] = height->Value;
    const auto space = [&](THtmlSymbol symbol, int most) {
        const TAttribute* attribute = attributes.Find(symbol);
        return attribute ? int(std::min<qint64>(most, std::abs(qint64(attribute->Number)))) : 0;
    };
    HSpace_ = space(SymHSpace, 40);
    VSpace_ = space(SymVSpace, 200);
}

int TTableBlock::RequestedWidth(int base, int around) const {
    const int width = Width_.IsPercent ? int(qint64(base) * Width_.Value / 1000) : Width_.Value;
    return std::max(0, width - around);
}

void TTableBlock::TakeSpaceBeside() {
    if (!Floats())
        return;
    for (const TSide side : {sdLeft, sdRight})
        if (Box_.Margin(side) == 0)
            Box_.Margin(side) = HSpace_;
}

TWidthRange TTableBlock::ShownWidthRange() {
    ConvertBox(Source_, 0, 0, Units_, Box_);
    TakeSpaceBeside();
    const int around = BordersAndPaddings();
    const int width = Width_.IsPercent ? 0 : RequestedWidth(0, around);
    Table_.RequestedWidth = width;
    TWidthRange range = Table_.WidthRange();
    if (width > 0)
        range.Min = range.Max = std::max(range.Min, width);
    return WithSpaceBeside(range);
}

int TTableBlock::ResolveWidth(int availWidth, int) {
    for (const TSide side : {sdLeft, sdRight})
        if (HasCaption_ || Box_.Margin(side) == AutoLength)
            Box_.Margin(side) = 0;
    TakeSpaceBeside();
    if (Floats())
        for (const TSide side : {sdTop, sdBottom})
            if (Box_.Margin(side) == 0)
                Box_.Margin(side) = VSpace_;

    const int around = MarginsBeside() + BordersAndPaddings();
    if (!HasCaption_)
        ChooseWidth(availWidth - around,
                    RequestedWidth(availWidth, Width_.IsPercent ? around : BordersAndPaddings()));
    const int width = ChosenWidth_;
    const int rest = availWidth - width - around;
    if (MarginsBeside() == 0 && rest > 0 && !Floats())
        Box_.Margin(sdLeft) = Align_ == acMiddle ? rest / 2 : Align_ == acRight ? rest : 0;
    return width;
}

int TTableBlock::OuterWidth(int availWidth, int marginsAround) {
    ConvertBox(Source_, availWidth, 0, Units_, Box_);
    const int around = BordersAndPaddings();
    const int room = availWidth - marginsAround - around;
    const int requested = RequestedWidth(availWidth, around);
    ChooseWidth(room, Width_.IsPercent ? std::clamp(requested, 0, std::max(0, room)) : requested);
    return ChosenWidth_ + around;
}

void TTableBlock::ChooseWidth(int room, int requested) {
    if (Width_) {
        Table_.RequestedWidth = requested;
        Table_.RequestedWidth = ChosenWidth_ = Table_.WidthRange().Min;
    } else {
        ChosenWidth_ = Table_.NaturalWidth(room);
    }
}

void TTableBlock::PaintBorder(TCanvas& canvas, const TRect& borderBox, const TRect& paddingBox) {
    if (!HtmlBorder_)
        return TBlock::PaintBorder(canvas, borderBox, paddingBox);
    const TTableLook& look = Table_.Look();
    if (look.BorderLight == clBtnHighlight && look.BorderDark == clBtnShadow)
        DrawBevel(Document, canvas, borderBox, Table_.BorderWidth(), true);
    else
        DrawBevelWithColors(canvas, borderBox, Table_.BorderWidth(), true, look.BorderLight, look.BorderDark);
}

TTableAndCaptionBlock::TTableAndCaptionBlock(std::unique_ptr<TTableBlock> table,
                                             std::unique_ptr<TBlock> caption, bool captionOnTop,
                                             const TAttributeList& attributes)
    : TBlock(TInsteadOf{*table}), Table_(*table), Caption_(*caption),
      Align_(std::exchange(table->Align_, acMiddle)) {
    Table_.HasCaption_ = true;
    if (const QString id = attributes.ValueOf(SymId); !id.isEmpty())
        Document.IDNames.AddObject(id, *this);

    if (captionOnTop)
        Content().AddSection(std::move(caption));
    Content().AddSection(std::move(table));
    if (caption)
        Content().AddSection(std::move(caption));
}

TWidthRange TTableAndCaptionBlock::ShownWidthRange() {
    const TWidthRange table = Table_.WidthRange();
    const int caption = Caption_.WidthRange().Min;
    return {std::max(table.Min, caption), std::max(table.Max, caption)};
}

int TTableAndCaptionBlock::ResolveWidth(int availWidth, int) {
    for (const TSide side : {sdLeft, sdRight})
        if (Box_.Margin(side) == AutoLength)
            Box_.Margin(side) = 0;

    const int width = std::max(Table_.OuterWidth(availWidth, MarginsBeside()), Caption_.WidthRange().Min);
    const int rest = availWidth - width;
    if (MarginsBeside() == 0 && rest > 0 && !Floats())
        Box_.Margin(sdLeft) = Align_ == acMiddle ? rest / 2 : Align_ == acRight ? rest : 0;
    return width;
}

// Rules

THRBlock::THRBlock(TBuildContext& context, TCellBasic& owner, std::unique_ptr<THorzLine> line,
                   const TAttributeList& attributes)
    : TBlock(context, owner, attributes), Line_(*line) {
    Content().AddSection(std::move(line));
}

int THRBlock::ResolveWidth(int availWidth, int) {
    for (const TSide side : {sdLeft, sdRight})
        if (Box_.Margin(side) == AutoLength)
            Box_.Margin(side) = 0;
    const int room = availWidth - MarginsBeside() - BordersAndPaddings();
    const int width = Box_[spWidth] > 0 ? std::min(Box_[spWidth], room) : std::max(15, room);
    const int rest = std::max(0, room - width);
    if (!Absolute())
        Box_.Margin(sdLeft) += Line_.Alignment() == acMiddle  ? rest / 2
                               : Line_.Alignment() == acRight ? rest
                                                              : 0;
    Line_.SetThickness(Box_[spHeight]);
    return width;
}

// List items

TBlockLI::TBlockLI(TBuildContext& context, TCellBasic& owner, const TListItem& item,
                   const TAttributeList& attributes)
    : TBlock(context, owner, attributes), Number_(item.Number) {
    const TProperties& style = context.Styles.Top();
    switch (item.Kind) {
    case TListKind::Ordered:
        Marker_ = item.Numbering == 'A'   ? lsUpperAlpha
                  : item.Numbering == 'I' ? lsUpperRoman
                  : item.Numbering == 'a' ? lsLowerAlpha
                  : item.Numbering == 'i' ? lsLowerRoman
                                          : lsDecimal;
        break;
    case TListKind::Unordered: {
        constexpr TListStyle byLevel[] = {lsSquare, lsDisc, lsCircle};
        Marker_ = item.Plain ? lsNone : byLevel[item.Level % 3];
        break;
    }
    case TListKind::Definitions:
        Marker_ = lsNone;
        break;
    case TListKind::None:
        Marker_ = lsDisc;
        if (Source_.Margin(sdLeft) == TStyleValue(NotSet))
            Source_.Margin(sdLeft) = 16;
        break;
    }
    if (const TListStyle own = style.GetListStyleType();
        own != lsBlank && item.Kind != TListKind::Definitions)
        Marker_ = own;
    MarkerFont_ = style.GetFont();
    if (const QString url = style.GetListStyleImage(); !url.isEmpty())
        MarkerImage_ = std::make_unique<TImageObj>(Document, url);
}

TBlockLI::~TBlockLI() = default;

TExtent TBlockLI::Layout(const TLayoutSpace& space, int& charPos) {
    if (MarkerImage_ && !MarkerImage_->Load() && MarkerImage_->Broken())
        MarkerImage_.reset();
    FirstBaseline_ = 0;
    int* const outer = std::exchange(Document.Pass.FirstBaseline, &FirstBaseline_);
    const TExtent extent = TBlock::Layout(space, charPos);
    Document.Pass.FirstBaseline = outer;
    if (outer && *outer == 0) // the outer item has no line before this list
        *outer = FirstBaseline_;
    return extent;
}

QString TBlockLI::MarkerText() const {
    switch (Marker_) {
    case lsBlank:
    case lsNone:
    case lsCircle:
    case lsDisc:
    case lsSquare:
        return {};
    case lsLowerAlpha:
        return LettersOf(Number_) + QLatin1Char('.');
    case lsUpperAlpha:
        return LettersOf(Number_).toUpper() + QLatin1Char('.');
    case lsLowerRoman:
        return RomanNumeral(Number_) + QLatin1Char('.');
    case lsUpperRoman:
        return RomanNumeral(Number_).toUpper() + QLatin1Char('.');
    case lsDecimal:
        break;
    }
    return QString::number(Number_) + QLatin1Char('.');
}

void TBlockLI::Paint(const TPaintSpace& space) {
    TBlock::Paint(space);
    if (FirstBaseline_ <= 0 || Invisible_)
        return;
    const TPoint baseline = space.Origin + TPoint{ContentX_, FirstBaseline_};
    TCanvas& canvas = space.Canvas;
    const QImage picture = MarkerImage_ && Document.Images().ShowImages ? MarkerImage_->Picture() : QImage();
    if (!picture.isNull()) {
        canvas.DrawImage(
            TRect::Bounds(baseline.X - 16, baseline.Y - picture.height(), picture.width(), picture.height()),
            picture, picture.rect(), TRasterOp::Copy);
    } else if (const QString text = MarkerText(); !text.isEmpty()) {
        MarkerFont_->ApplyTo(canvas);
        canvas.Brush.SetStyle(bsClear);
        canvas.AlignToBaseline = true;
        canvas.TextOut(baseline.X - 10 - canvas.TextWidth(text), baseline.Y, text);
        canvas.AlignToBaseline = false;
        canvas.CharacterExtra = 0;
    } else {
        PaintBullet(canvas, baseline);
    }
}

void TBlockLI::PaintBullet(TCanvas& canvas, TPoint baseline) const {
    const auto box = [&](int left, int top, int right, int bottom) {
        return TRect{baseline.X + left, baseline.Y + top, baseline.X + right, baseline.Y + bottom};
    };
    canvas.Pen = {.Color = MarkerFont_->Color()};
    canvas.Brush.SetColor(MarkerFont_->Color());
    if (Marker_ == lsCircle) {
        canvas.Brush.SetStyle(bsClear);
        canvas.Ellipse(box(-16, -7, -9, 0));
    } else if (Marker_ == lsDisc) {
        canvas.Ellipse(box(-15, -6, -10, -1));
    } else if (Marker_ == lsSquare) {
        canvas.Rectangle(box(-15, -6, -10, -1));
    }
}
