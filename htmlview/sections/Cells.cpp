#include "Blocks.h"
#include "DocumentRoot.h"

TExtent TSectionBase::Layout(const TLayoutSpace& space, int& charPos) {
    FirstPos = charPos;
    OuterTop = ContentTop = HitTop = space.Y;
    OuterBottom = HitBottom = space.Y + Height;
    return {Height, 0};
}

bool TSectionBase::VisitAt(TPoint, TPointQuery&) {
    return false;
}

void TCellBasic::Clear() {
    Sections_.clear();
}

void TCellBasic::AddSection(std::unique_ptr<TSectionBase> section) {
    if (section->Finish())
        Sections_.push_back(std::move(section));
}

bool TCellBasic::DropLastBottomMargin() {
    for (auto section = Sections_.rbegin(); section != Sections_.rend(); ++section) {
        TBlock* block = (*section)->AsBlock();
        if (block && !block->Absolute())
            return block->GiveUpBottomMargin();
    }
    return false;
}

TWidthRange TCellBasic::WidthRange() {
    if (RangePass_ == Document.Pass.Number)
        return Range_;
    Range_ = {};
    for (const auto& section : Sections_) {
        const TWidthRange range = section->WidthRange();
        Range_.Min = std::max(Range_.Min, range.Min);
        Range_.Max = std::max(Range_.Max, range.Max);
    }
    RangePass_ = Document.Pass.Number;
    return Range_;
}

bool TCellBasic::HasPercentHeight() const {
    return std::ranges::any_of(Sections_, [](const auto& section) { return section->HasPercentHeight(); });
}

void TCellBasic::CopySelection(QString& buffer) const {
    for (const auto& section : Sections_) {
        if (section->FirstPos >= Document.SelEnd)
            break;
        if (section->FirstPos + section->CharCount > Document.SelStart)
            section->CopySelection(buffer);
    }
}

void TCellBasic::VisitTexts(const std::function<void(TSection&)>& visit) const {
    for (const auto& section : Sections_)
        section->VisitTexts(visit);
}

TBlockCell::TContentExtent TBlockCell::LayoutContent(const TLayoutSpace& space, int& charPos) {
    TContentExtent extent{.MaxBottom = space.Y};
    TLayoutSpace next = space;
    for (const auto& section : Sections_) {
        const TExtent taken = section->Layout(next, charPos);
        next.Y += taken.Height;
        extent.Width = std::max(extent.Width, taken.Width);
        extent.MinHitTop = std::min(extent.MinHitTop, section->HitTop);
        extent.MaxHitBottom = std::max(extent.MaxHitBottom, section->HitBottom);
        const TBlock* block = section->AsBlock();
        if (!block || !block->Absolute())
            extent.MaxBottom = std::max(extent.MaxBottom, section->OuterBottom);
    }
    return extent;
}

TExtent TCell::Layout(int y, int width, int height, int blockHeight, int& charPos) {
    Indents_.Reset(width);
    const IndentManager::TOpening opening(Indents_, 0, width, y);
    TLayoutSpace space{
        .Indents = Indents_, .Y = y, .Width = width, .Height = height, .BlockHeight = blockHeight};
    int widest = 0;
    for (const auto& section : Sections_) {
        const TExtent taken = section->Layout(space, charPos);
        space.Y += taken.Height;
        widest = std::max(widest, taken.Width);
    }
    return {std::max(space.Y, Indents_.FloatBottom()) - y, widest};
}

void TCell::Paint(const TPaintSpace& space) const {
    const int top = space.Clip.Top - space.Origin.Y;
    const int bottom = space.Clip.Bottom - space.Origin.Y;
    for (const auto& section : Sections_)
        if (section->HitTop < bottom && section->HitBottom > top)
            section->Paint(space);
}

bool TCell::VisitAt(TPoint point, TPointQuery& query) const {
    return std::any_of(Sections_.rbegin(), Sections_.rend(), [&](const auto& section) {
        return point.Y >= section->HitTop && point.Y < section->HitBottom && section->VisitAt(point, query);
    });
}
