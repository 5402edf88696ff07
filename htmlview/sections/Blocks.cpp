#include "Blocks.h"

#include "Attributes.h"
#include "Backgrounds.h"
#include "BorderDrawing.h"
#include "DocumentRoot.h"

namespace {

constexpr int ParagraphSpacing = 14;
constexpr int MarkerRoom = 35;

int Collapsed(int a, int b) {
    if (a >= 0 && b >= 0)
        return std::max(a, b);
    return a < 0 && b < 0 ? std::min(a, b) : a + b;
}

} // namespace

TBlock::TBlock(TBuildContext& context, TCellBasic& owner, const TAttributeList& attributes)
    : TBlock(context, owner, TByHand()) {
    const TProperties& style = context.Styles.Top();
    if (const QString url = style.GetBackgroundImage(); !url.isEmpty())
        Background_ = std::make_unique<BackgroundPicture>(Document, url, style.GetBackgroundPos());
    Settle(attributes);
}

TBlock::TBlock(TBuildContext& context, TCellBasic& owner, TByHand)
    : TSectionBase(context.Document), Content_(std::make_unique<TBlockCell>(context.Document, this)),
      OwnerCell_(owner) {
    const TProperties& style = context.Styles.Top();
    const TElement& element = style.Element();
    Content_->ClassName = element.Tag;
    TagClass_ = element.Tag + QLatin1Char('.') + element.ClassName;
    Title_ = element.Title;

    Source_ = style.GetBoxVariants();
    Units_ = style.Units();
    HasBorder_ = style.HasBorderStyle();
    FloatSide_ = style.GetFloat();
    ClearSide_ = style.GetClear().value_or(csNone);
    Positioning_ = style.GetPosition();
    DisplayNone_ = style.IsDisplayNone();
    Invisible_ = !style.IsVisible();

    if (Positioning_ != poStatic)
        ZOrder = style.GetZIndex() * 10;
    if (Absolute())
        ZOrder = std::max(ZOrder, 1);
    if (Floats() && ZOrder == 0)
        ZOrder = 1;
}

TBlock::~TBlock() = default;

void TBlock::Settle(const TAttributeList& attributes) {
    constexpr int percentBase = 400; // nothing is known of the height yet
    const TVerticalMargins margins = ConvertVerticalMargins(Source_, percentBase, Units_, Box_);
    BottomMarginIsDefault_ = margins.BottomIsAutomatic;
    CollapseTopMargin(margins.TopIsAutomatic);
    if (const QString id = attributes.ValueOf(SymId); !id.isEmpty())
        Document.IDNames.AddObject(id, *this);
}

// Of two margins that meet, one is left: here, or none when it would only move the whole content down.
void TBlock::CollapseTopMargin(bool topIsDefault) {
    int& top = Box_.Margin(sdTop);
    if (Absolute()) {
        if (topIsDefault)
            top = 0;
        return;
    }
    if (Floats())
        return;

    const auto& sections = OwnerCell_.Sections();
    const auto previous = std::find_if(sections.rbegin(), sections.rend(), [](const auto& section) {
        const TBlock* block = section->AsBlock();
        return !block || !block->Absolute();
    });
    if (previous == sections.rend()) {
        if (topIsDefault)
            top = 0;
        else if (OwnerCell_.ClassName == QLatin1String("default") ||
                 OwnerCell_.ClassName == QLatin1String("body"))
            top = std::max(0, top - OwnerCell_.OwnerBlock->Box_.Margin(sdTop));
    } else if (TBlock* block = (*previous)->AsBlock()) {
        if (block->IsTable() && block->Floats()) {
            if (topIsDefault)
                top = 0;
        } else {
            top = Collapsed(top, std::exchange(block->Box_.Margin(sdBottom), 0));
        }
    } else if (OwnerCell_.ClassName == QLatin1String("li") && topIsDefault &&
               (TagClass_.startsWith(QLatin1String("ul.")) || TagClass_.startsWith(QLatin1String("ol.")))) {
        top = 0; // a list within an item goes on with it
    }
}

void TBlock::TakeBottomMargin() {
    Box_.Margin(sdBottom) = ParagraphSpacing;
    BottomMarginIsDefault_ = true;
}

bool TBlock::GiveUpBottomMargin() {
    if (BottomMarginIsDefault_)
        Box_.Margin(sdBottom) = 0;
    return BottomMarginIsDefault_;
}

int TBlock::BordersAndPaddings() const {
    return SpaceLeft() + SpaceRight();
}

int TBlock::MarginsBeside() const {
    const auto pixels = [&](TSide side) { return Box_.Margin(side) == AutoLength ? 0 : Box_.Margin(side); };
    return pixels(sdLeft) + pixels(sdRight);
}

TWidthRange TBlock::WidthRange() {
    if (DisplayNone_ || Absolute())
        return {};
    ConvertBox(Source_, 0, 0, Units_, Box_); // what is told in percent needs nothing by itself
    TWidthRange range = Content_->WidthRange();
    if (const int width = Box_[spWidth]; width > 0)
        range.Min = range.Max = std::max(width, range.Min);
    const int around = MarginsBeside() + BordersAndPaddings();
    return {range.Min + around, range.Max + around};
}

int TBlock::ResolveWidth(int availWidth, int autoCount) {
    int& left = Box_.Margin(sdLeft);
    int& right = Box_.Margin(sdRight);
    const bool leftIsAuto = left == AutoLength;
    const bool rightIsAuto = right == AutoLength;
    const bool widthIsAuto = Box_[spWidth] == AutoLength;
    const int room = availWidth - BordersAndPaddings();
    const TWidthRange range = Content_->WidthRange();

    if (widthIsAuto) {
        left = leftIsAuto ? 0 : left;
        right = rightIsAuto ? 0 : right;
        const int width = room - left - right;
        return std::max(range.Min, Absolute() ? std::min(range.Max, width - Box_[spLeft]) : width);
    }
    const int width = std::max(Box_[spWidth], range.Min);
    const int rest = std::max(0, room - width - (leftIsAuto ? 0 : left) - (rightIsAuto ? 0 : right));
    if (autoCount == 2)
        left = right = rest / 2;
    else if (leftIsAuto)
        left = rest;
    else if (rightIsAuto)
        right = Floats() ? 0 : rest;
    return width;
}

int TBlock::ContentLeft(const TLayoutSpace& space, int y) const {
    if (FloatSide_ == acLeft)
        return std::max(space.X, space.Indents.LeftOfFloatsAt(y)) + Box_.Margin(sdLeft) + SpaceLeft();
    if (FloatSide_ == acRight)
        return std::min(space.X + space.Width, space.Indents.RightOfFloatsAt(y)) - Box_.Margin(sdRight) -
               SpaceRight() - ContentWidth_;
    return space.X + Box_.Margin(sdLeft) + SpaceLeft();
}

TExtent TBlock::Layout(const TLayoutSpace& given, int& charPos) {
    FirstPos = charPos;
    OuterTop = given.Y;
    if (DisplayNone_) {
        Height = OuterBottom = HitTop = HitBottom = 0;
        CharCount = 0;
        return {};
    }

    const int autoCount = ConvertBox(Source_, given.Width, given.Height, Units_, Box_);
    for (const TStyleProperty offset : {spTop, spLeft})
        if (Positioning_ == poStatic || Box_[offset] == AutoLength)
            Box_[offset] = 0;
    TLayoutSpace space = given;
    if (Absolute()) {
        space.X = Box_[spLeft];
        space.Y = Box_[spTop] + given.Reference.Y;
        space.Shift = given.Reference.X;
    } else {
        space.Shift += Box_[spLeft];
    }
    const int moveDown = Positioning_ == poRelative ? Box_[spTop] : 0;

    ContentWidth_ = ResolveWidth(space.Width, autoCount);
    const QString* widthText = std::get_if<QString>(&Source_[spWidth]);
    if (widthText && widthText->contains(QLatin1Char('%')))
        ContentWidth_ =
            std::max(0, std::min(ContentWidth_, space.Width - MarginsBeside() - BordersAndPaddings()));

    int top = space.Indents.ClearedY(space.Y, ClearSide_);
    if (Floats() && !Absolute()) {
        const int width = MarginsBeside() + BordersAndPaddings() + ContentWidth_;
        const int free = space.Indents.NextWithRoom(top, space.X, space.X + space.Width, width);
        if (free > top)
            space.Y = top = free;
    }
    int contentX = ContentLeft(space, top);
    const int borderLeft = Floats() ? contentX - SpaceLeft() : space.X + Box_.Margin(sdLeft);
    if (ListIndent_) {
        const int missing = space.Indents.LeftOfFloatsAt(top) + MarkerRoom - contentX;
        if (missing > 0) {
            contentX += missing;
            ContentWidth_ = std::max(0, ContentWidth_ - missing);
        }
    }

    ContentTop = top + Box_.Margin(sdTop) + SpaceAbove();
    ContentX_ = contentX + space.Shift;
    TBlockCell::TContentExtent content;
    {
        const IndentManager::TOpening opening(space.Indents, contentX, contentX + ContentWidth_,
                                              std::min(ContentTop, ContentTop + moveDown));
        TLayoutSpace inner = space;
        inner.X = contentX;
        inner.Y = ContentTop + moveDown;
        inner.Width = ContentWidth_;
        inner.Height = Box_[spHeight];
        inner.BlockHeight = inner.Height > 0   ? inner.Height
                            : given.Height > 0 ? given.Height
                                               : given.BlockHeight;
        if (Positioning_ != poStatic)
            inner.Reference = {ContentX_ - Box_.Padding(sdLeft), inner.Y - Box_.Padding(sdTop)};
        content = Content_->LayoutContent(inner, charPos);
    }
    CharCount = charPos - FirstPos;

    int contentBottom = std::max(ContentTop, content.MaxBottom - moveDown);
    contentBottom = std::max(contentBottom, ContentTop + Box_[spHeight]);
    OuterBottom = contentBottom + SpaceBelow() + Box_.Margin(sdBottom);
    HitTop = std::min({top, top + Box_.Margin(sdTop), top + moveDown, content.MinHitTop});
    HitBottom = std::max(contentBottom + moveDown, content.MaxHitBottom) + SpaceBelow();
    const int borderBottom = Floats() ? HitBottom : OuterBottom - Box_.Margin(sdBottom);
    BorderBox_ =
        TRect{borderLeft, top + Box_.Margin(sdTop), contentX + ContentWidth_ + SpaceRight(), borderBottom}
            .Moved(space.Shift, moveDown);
    if (Background_)
        Background_->Load();
    OrderContent();

    const int width = MarginsBeside() + BordersAndPaddings() + content.Width +
                      (Positioning_ == poStatic ? 0 : Box_[spLeft] - Box_.Margin(sdRight));
    if (Floats() && !Absolute()) {
        const int height = HitBottom + Box_.Margin(sdBottom) - space.Y;
        if (FloatSide_ == acLeft)
            space.Indents.AddFloat(TMargin::Left,
                                   contentX + ContentWidth_ + SpaceRight() + Box_.Margin(sdRight), space.Y,
                                   height);
        else
            space.Indents.AddFloat(TMargin::Right, borderLeft - Box_.Margin(sdLeft), space.Y, height);
    }
    Height = Floats() || Absolute() ? 0 : OuterBottom - space.Y;
    return {Height, width};
}

void TBlock::OrderContent() {
    if (!PaintOrder_.empty())
        return;
    for (const auto& section : Content_->Sections())
        PaintOrder_.push_back(section.get());
    std::stable_sort(PaintOrder_.begin(), PaintOrder_.end(),
                     [](const TSectionBase* a, const TSectionBase* b) { return a->ZOrder < b->ZOrder; });
}

void TBlock::Paint(const TPaintSpace& space) {
    if (DisplayNone_ || Invisible_)
        return;
    PaintBox(space);
    PaintContent(space);
}

void TBlock::PaintBox(const TPaintSpace& space) {
    const TRect borderBox = BorderBox_.Moved(space.Origin.X, space.Origin.Y);
    if (borderBox.Intersected(space.Clip).Empty())
        return;
    const TRect paddingBox{borderBox.Left + Box_.BorderWidth(sdLeft), borderBox.Top + Box_.BorderWidth(sdTop),
                           borderBox.Right - Box_.BorderWidth(sdRight),
                           borderBox.Bottom - Box_.BorderWidth(sdBottom)};
    if (const TColor color = TColor(Box_[spBackgroundColor]); color != TransparentColor) {
        space.Canvas.Brush.SetColor(color);
        space.Canvas.FillRect(paddingBox.Intersected(space.Clip));
    }
    if (Background_)
        Background_->Draw(space.Canvas, paddingBox, space.Clip);
    PaintBorder(space.Canvas, borderBox, paddingBox);
}

void TBlock::PaintBorder(TCanvas& canvas, const TRect& borderBox, const TRect& paddingBox) {
    if (HasBorder_)
        DrawBorder(canvas, borderBox, paddingBox, TColor(Box_[spBackgroundColor]), BorderLookOf(Box_));
}

void TBlock::PaintContent(const TPaintSpace& space) {
    const int top = space.Clip.Top - space.Origin.Y;
    const int bottom = space.Clip.Bottom - space.Origin.Y;
    for (TSectionBase* section : PaintOrder_)
        if (section->HitTop < bottom && section->HitBottom > top)
            section->Paint(space);
}

bool TBlock::VisitAt(TPoint point, TPointQuery& query) {
    if (DisplayNone_)
        return false;
    if (BorderBox_.Contains(point))
        query.Title = Title_;
    return std::any_of(PaintOrder_.rbegin(), PaintOrder_.rend(), [&](TSectionBase* section) {
        return point.Y >= section->HitTop && point.Y < section->HitBottom && section->VisitAt(point, query);
    });
}

void TBlock::VisitLeaves(const TVisitor& visit) {
    Content_->VisitLeaves(visit);
}

void TBlock::VisitTexts(const std::function<void(TSection&)>& visit) {
    if (!DisplayNone_)
        Content_->VisitTexts(visit);
}

void TBlock::CopySelection(QString& buffer) const {
    Content_->CopySelection(buffer);
    if (TagClass_.startsWith(QLatin1String("p.")) && FirstPos + CharCount < Document.SelEnd)
        buffer += QLatin1String("\r\n");
}
