#include "Blocks.h"

#include "Attributes.h"
#include "Backgrounds.h"
#include "BorderDrawing.h"
#include "DocumentRoot.h"

namespace {

constexpr int ParagraphSpacing = 14;
constexpr int MarkerRoom = 35;
constexpr int WidestByContent = 2000; // a block isn't widened more for its content, such as endless lines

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
        Background_ = std::make_unique<TBackgroundPicture>(Document, url, style.GetBackgroundPos());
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
    ClearSide_ = style.GetClear();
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

TBlock::TBlock(TInsteadOf place)
    : TSectionBase(place.Inner.Document), Content_(std::make_unique<TBlockCell>(Document, this)),
      OwnerCell_(place.Inner.OwnerCell_) {
    TBlock& inner = place.Inner;
    Title_ = inner.Title_;
    Units_ = inner.Units_;
    for (const TSide side : {sdLeft, sdRight})
        Source_.Margin(side) = inner.Source_.Margin(side);
    for (const TSide side : {sdTop, sdBottom})
        Box_.Margin(side) = std::exchange(inner.Box_.Margin(side), 0);
    BottomMarginIsDefault_ = inner.BottomMarginIsDefault_;
    FloatSide_ = std::exchange(inner.FloatSide_, acNone);
    ClearSide_ = inner.ClearSide_;
    Positioning_ = std::exchange(inner.Positioning_, poStatic);
    for (const TStyleProperty offset : {spTop, spLeft})
        Source_[offset] = inner.Source_[offset];
    ZOrder = inner.ZOrder;
    DisplayNone_ = inner.DisplayNone_;
    Invisible_ = inner.Invisible_;
}

TBlock::~TBlock() = default;

void TBlock::Settle(const TAttributeList& attributes) {
    constexpr int percentBase = 400; // for percentages: the height isn't known yet
    const TVerticalMargins margins = ConvertVerticalMargins(Source_, percentBase, Units_, Box_);
    BottomMarginIsDefault_ = margins.BottomIsAutomatic;
    CollapseTopMargin(margins.TopIsAutomatic);
    if (const QString id = attributes.ValueOf(SymId); !id.isEmpty())
        Document.IDNames.AddObject(id, *this);
}

// Where the bottom margin of the block before meets this top margin, only one remains, here. The first block
// of an element has no default top margin, which would only move the whole content down.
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
        top = 0; // no space between the text of an item and the list within it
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
    return DisplayNone_ || Absolute() ? TWidthRange() : ShownWidthRange();
}

TWidthRange TBlock::ShownWidthRange() {
    ConvertBox(Source_, 0, 0, Units_, Box_); // leaves out percentages, which WithSpaceBeside adds
    TWidthRange range = Content_->WidthRange();
    if (const int width = Box_[spWidth]; width > 0)
        range.Min = range.Max = std::max(width, range.Min);
    return WithSpaceBeside(range);
}

// Adds margins, borders and paddings. Those in percent refer to the very width that is worked out here.
TWidthRange TBlock::WithSpaceBeside(TWidthRange range) const {
    constexpr int whole = 1000;
    int taken = 0;
    for (const TSide side : {sdLeft, sdRight})
        for (const TStyleValue* value : {&Source_.Margin(side), &Source_.Padding(side)})
            if (IsPercentText(*value))
                taken += ConvertLength(std::get<QString>(*value), false, whole, 0, Units_);
    const int around = MarginsBeside() + BordersAndPaddings() + MissingMarkerRoom();
    return {WholeWidth(range.Min + around, taken), WholeWidth(range.Max + around, taken)};
}

bool TBlock::HasPercentHeight() const {
    return IsPercentText(Source_[spHeight]) || Content_->HasPercentHeight();
}

int TBlock::MissingMarkerRoom() const {
    if (!ListIndent_)
        return 0;
    int left = 0;
    for (const TBlock* block = this; block; block = block->OwnerCell_.OwnerBlock) {
        if (block != this && block->ListIndent_)
            return 0; // the list around it has already made room
        left += block->SpaceLeft();
        if (block->Box_.Margin(sdLeft) != AutoLength)
            left += block->Box_.Margin(sdLeft);
    }
    return std::max(0, MarkerRoom - left);
}

int TBlock::ResolveWidth(int availWidth, int autoCount) {
    int& left = Box_.Margin(sdLeft);
    int& right = Box_.Margin(sdRight);
    const bool leftIsAuto = left == AutoLength;
    const bool rightIsAuto = right == AutoLength;
    const bool widthIsAuto = Box_[spWidth] == AutoLength;
    const int room = availWidth - BordersAndPaddings();
    TWidthRange range = Content_->WidthRange();
    range.Min = std::min(range.Min, WidestByContent);

    if (widthIsAuto) {
        left = leftIsAuto ? 0 : left;
        right = rightIsAuto ? 0 : right;
        const int width = room - left - right;
        OwnWidth_ = std::max(0, Absolute() ? std::min(range.Max, width - Box_[spLeft]) : width);
        return std::max(OwnWidth_, range.Min);
    }
    OwnWidth_ = Box_[spWidth];
    const int width = std::max(OwnWidth_, range.Min);
    const int rest = std::max(0, room - width - (leftIsAuto ? 0 : left) - (rightIsAuto ? 0 : right));
    if (autoCount == 2)
        left = right = rest / 2;
    else if (leftIsAuto)
        left = rest;
    else if (rightIsAuto)
        right = Floats() ? 0 : rest;
    return width;
}

// Gives a block its place: each step uses what the steps before it have found.
class TBlock::TLayouter {
public:
    TLayouter(TBlock& block, const TLayoutSpace& given)
        : Block_(block), Box_(block.Box_), Given_(given), Space_(given), Indents_(given.Indents) {}

    void KeepBesideFloats();
    void ResolveBox();
    void FindRoom();
    void MakeRoomForMarkers();
    void LayContent(int& charPos);
    void CloseBox();
    bool AvoidLowerFloat();
    void TakeFloatPlace();
    TExtent Extent() const;

private:
    bool IsStatic() const { return Block_.Positioning_ == poStatic; }
    bool TakesFloatPlace() const { return Block_.Floats() && !Block_.Absolute(); }
    int OuterWidth() const {
        return Block_.MarginsBeside() + Block_.BordersAndPaddings() + Block_.ContentWidth_;
    }
    int ContentLeft() const;

    TBlock& Block_;
    TBoxPixels& Box_;
    const TLayoutSpace& Given_;
    TLayoutSpace Space_;
    IndentManager& Indents_;
    int MoveDown_ = 0; // by which a relative position moves what is seen, but not the sections below it
    int Top_ = 0;      // of its margin
    int ContentX_ = 0;
    int TextRight_ = 0;
    int BorderLeft_ = 0;
    TBlockCell::TContentExtent Content_;

    int Height_ = 1;                           // of a block that stands beside floats, as far as it is known
    std::optional<IndentManager> LowerFloats_; // Indents_ before this block, if floats begin below its top
};

TExtent TBlock::Layout(const TLayoutSpace& space, int& charPos) {
    FirstPos = charPos;
    OuterTop = space.Y;
    if (DisplayNone_) {
        Height = OuterBottom = HitTop = HitBottom = 0;
        CharCount = 0;
        return {};
    }
    TLayouter layout(*this, space);
    do {
        charPos = FirstPos;
        layout.KeepBesideFloats();
        layout.ResolveBox();
        layout.FindRoom();
        layout.MakeRoomForMarkers();
        layout.LayContent(charPos);
        layout.CloseBox();
    } while (layout.AvoidLowerFloat());
    layout.TakeFloatPlace();
    if (Background_)
        Background_->Load();
    OrderContent();
    return layout.Extent();
}

// Moves a table down to where it has room beside the floats.
void TBlock::TLayouter::KeepBesideFloats() {
    if (!Block_.StandsBesideFloats() || Block_.Floats() || Block_.Absolute())
        return;
    const int right = Given_.X + Given_.Width;
    Space_.Y = Indents_.ClearedY(Given_.Y, Block_.ClearSide_);
    if (Indents_.FloatBottom() > Space_.Y)
        Space_.Y = Indents_.NextWithRoom(Space_.Y, Given_.X, right, Block_.WidthRange().Min, Height_);
    Space_.X = std::max(Given_.X, Indents_.LeftOfFloatsAt(Space_.Y, Height_));
    Space_.Width = std::max(0, std::min(right, Indents_.RightOfFloatsAt(Space_.Y, Height_)) - Space_.X);
    if (Indents_.FloatTopFrom(Space_.Y) > Space_.Y)
        LowerFloats_ = Indents_;
}

// The block's height is known only now. True when floats beside its lower part leave it no room, so that it
// must be laid out again.
bool TBlock::TLayouter::AvoidLowerFloat() {
    const int height = Block_.OuterBottom - Box_.Margin(sdBottom) - Space_.Y;
    if (!LowerFloats_ || height <= Height_)
        return false;
    Height_ = height;
    const int right = ContentX_ + Block_.ContentWidth_ + Block_.SpaceRight();
    if (BorderLeft_ >= LowerFloats_->LeftOfFloatsAt(Space_.Y, height) &&
        right <= LowerFloats_->RightOfFloatsAt(Space_.Y, height))
        return false;
    Indents_ = *std::exchange(LowerFloats_, std::nullopt); // without the floats of the block's caption
    if (int* baseline = Block_.Document.Pass.FirstBaseline; baseline && *baseline > Space_.Y)
        *baseline = 0; // it came from this block, which sets it again
    return true;
}

void TBlock::TLayouter::ResolveBox() {
    const int autoCount = ConvertBox(Block_.Source_, Space_.Width, Space_.Height, Block_.Units_, Box_);
    for (const TStyleProperty offset : {spTop, spLeft})
        if (IsStatic() || Box_[offset] == AutoLength)
            Box_[offset] = 0;
    if (Block_.Absolute()) {
        Space_.X = Box_[spLeft];
        Space_.Y = Box_[spTop] + Given_.Reference.Y;
        Space_.Shift = Given_.Reference.X;
    } else {
        Space_.Shift = Given_.Shift + Box_[spLeft];
        MoveDown_ = Box_[spTop];
    }

    int& width = Block_.ContentWidth_;
    width = Block_.ResolveWidth(Space_.Width, autoCount);
    if (IsPercentText(Block_.Source_[spWidth]))
        width =
            std::max(0, std::min(width, Space_.Width - Block_.MarginsBeside() - Block_.BordersAndPaddings()));
}

void TBlock::TLayouter::FindRoom() {
    Top_ = Indents_.ClearedY(Space_.Y, Block_.ClearSide_);
    const int right = Space_.X + Space_.Width;
    if (TakesFloatPlace())
        Top_ = Indents_.NextWithRoom(Indents_.FloatTopFrom(Top_), Space_.X, right, OuterWidth());
    else if (Block_.ListIndent_ && Indents_.FloatBottom() > Top_)
        Top_ = Indents_.NextWithRoom(Top_, Space_.X, right, MarkerRoom + Block_.Content().WidthRange().Min);
    ContentX_ = ContentLeft();
    TextRight_ = ContentX_ + std::min(Block_.OwnWidth_, Block_.ContentWidth_);
    BorderLeft_ = ContentX_ - Block_.SpaceLeft();
}

int TBlock::TLayouter::ContentLeft() const {
    const int beside = Box_.Margin(sdLeft) + Block_.SpaceLeft();
    if (!Block_.Floats())
        return Space_.X + beside;
    const int left = std::max(Space_.X, Indents_.LeftOfFloatsAt(Top_)) + beside;
    const int right = std::min(Space_.X + Space_.Width, Indents_.RightOfFloatsAt(Top_));
    return Block_.FloatSide_ == acLeft ? left : std::max(left, right - OuterWidth() + beside);
}

void TBlock::TLayouter::MakeRoomForMarkers() {
    const int missing = Indents_.LeftOfFloatsAt(Top_) + MarkerRoom - ContentX_;
    if (!Block_.ListIndent_ || missing <= 0)
        return;
    int& width = Block_.ContentWidth_;
    width = std::min(width, std::max(Block_.Content().WidthRange().Min, width - missing));
    Box_.Padding(sdLeft) += missing;
    ContentX_ += missing;
}

void TBlock::TLayouter::LayContent(int& charPos) {
    Block_.ContentTop = Top_ + Box_.Margin(sdTop) + Block_.SpaceAbove();
    Block_.ContentX_ = ContentX_ + Space_.Shift;
    const int top = Block_.ContentTop + MoveDown_;
    const int width = std::max(0, TextRight_ - ContentX_);
    const IndentManager::TOpening opening(Indents_, ContentX_, ContentX_ + width,
                                          std::min(Block_.ContentTop, top));
    TLayoutSpace inner = Space_;
    inner.X = ContentX_;
    inner.Y = top;
    inner.Width = width;
    inner.Height = Box_[spHeight];
    inner.BlockHeight = inner.Height > 0    ? inner.Height
                        : Given_.Height > 0 ? Given_.Height
                                            : Given_.BlockHeight;
    if (!IsStatic())
        inner.Reference = {Block_.ContentX_ - Box_.Padding(sdLeft), top - Box_.Padding(sdTop)};
    Content_ = Block_.Content().LayoutContent(inner, charPos);
    Block_.CharCount = charPos - Block_.FirstPos;
}

void TBlock::TLayouter::CloseBox() {
    const int contentBottom =
        std::max(Content_.MaxBottom - MoveDown_, Block_.ContentTop + std::max(0, Box_[spHeight]));
    Block_.OuterBottom = contentBottom + Block_.SpaceBelow() + Box_.Margin(sdBottom);
    Block_.HitTop = std::min({Top_, Top_ + Box_.Margin(sdTop), Top_ + MoveDown_, Content_.MinHitTop});
    Block_.HitBottom = std::max(contentBottom + MoveDown_, Content_.MaxHitBottom) + Block_.SpaceBelow();
    Block_.Height = Block_.Floats() || Block_.Absolute() ? 0 : Block_.OuterBottom - Given_.Y;
    Block_.BorderBox_ = {BorderLeft_ + Space_.Shift, Top_ + Box_.Margin(sdTop) + MoveDown_,
                         ContentX_ + Block_.ContentWidth_ + Block_.SpaceRight() + Space_.Shift,
                         Block_.Floats() ? Block_.HitBottom
                                         : Block_.OuterBottom - Box_.Margin(sdBottom) + MoveDown_};
}

void TBlock::TLayouter::TakeFloatPlace() {
    if (!TakesFloatPlace())
        return;
    const int height = Block_.HitBottom + Box_.Margin(sdBottom) - Top_;
    const int left = BorderLeft_ - Box_.Margin(sdLeft);
    if (Block_.FloatSide_ == acLeft)
        Indents_.AddFloat(TMargin::Left, left + OuterWidth(), Top_, height);
    else
        Indents_.AddFloat(TMargin::Right, left, Top_, height);
}

TExtent TBlock::TLayouter::Extent() const {
    const int width = Block_.MarginsBeside() + Block_.BordersAndPaddings() + Content_.Width;
    return {Block_.Height, IsStatic() ? width : width + Box_[spLeft] - Box_.Margin(sdRight)};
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
    if (Invisible_)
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
    if (BorderBox_.Contains(point))
        query.Title = Title_;
    return std::any_of(PaintOrder_.rbegin(), PaintOrder_.rend(), [&](TSectionBase* section) {
        return point.Y >= section->HitTop && point.Y < section->HitBottom && section->VisitAt(point, query);
    });
}

void TBlock::VisitTexts(const std::function<void(TSection&)>& visit) {
    if (!DisplayNone_)
        Content_->VisitTexts(visit);
}

void TBlock::CopySelection(QString& buffer) const {
    if (DisplayNone_)
        return;
    Content_->CopySelection(buffer);
    if (TagClass_.startsWith(QLatin1String("p.")) && FirstPos + CharCount < Document.SelEnd)
        buffer += QLatin1String("\r\n");
}
