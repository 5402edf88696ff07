#include "Asking.h"
#include "Captions.h"
#include "Guards.h"
#include "ListBoxes.h"
#include "Metrics.h"
#include "WindowScrollBars.h"

// Where the items of a list box are, and how they look.

namespace {
constexpr int TextIndent = 2;
}

// Places

int TCustomListBox::ItemHeight() const {
    if (Style_ == lbStandard || Style_ == lbVirtual)
        return FontFace(CurrentFont()).Metrics().Height;
    return ItemHeight_;
}

void TCustomListBox::MeasureItem(int index, int& height) {
    const TAsking asking(this);
    OnMeasureItem(this, index, height);
}

int TCustomListBox::HeightOf(int index) const {
    int height = ItemHeight();
    if (Style_ == lbOwnerDrawVariable || Style_ == lbVirtualOwnerDraw)
        const_cast<TCustomListBox*>(this)->MeasureItem(index, height);
    return std::max(height, 1);
}

int TCustomListBox::RowsInColumn(int extraHeight) const {
    return std::max((ClientHeight() + extraHeight) / ItemHeight(), 1);
}

TRect TCustomListBox::ItemRect(int index) const {
    if (index < 0 || index > Count())
        return {};
    if (Columns_ > 0) {
        const int rows = RowsInColumn();
        const int column = index / rows - TopIndex_ / rows;
        const int width = std::max(ClientWidth() / Columns_, 1);
        return TRect::Bounds(column * width, index % rows * ItemHeight(), width, ItemHeight());
    }
    int top = 0;
    for (int i = TopIndex_; i < index; ++i)
        top += HeightOf(i);
    for (int i = index; i < TopIndex_; ++i)
        top -= HeightOf(i);
    return TRect::Bounds(-BarPlace(ScrollX_), top, std::max(ClientWidth(), ScrollWidth_),
                         index < Count() ? HeightOf(index) : ItemHeight());
}

int TCustomListBox::ItemAtPos(TPoint point, bool existing) const {
    if (!ClientRect().Contains(point))
        return -1;
    for (int i = TopIndex_; i < Count(); ++i) {
        const TRect rect = ItemRect(i);
        if (rect.Contains(point))
            return i;
        if (rect.Top > point.Y && Columns_ == 0)
            break;
    }
    return existing ? -1 : Count();
}

// Where Align gives the height, items may be cut off.
int TCustomListBox::IntegralHeightOf(int height) const {
    const bool free = Align() != alLeft && Align() != alRight && Align() != alClient;
    if (!IntegralHeight_ || !free || Style_ == lbOwnerDrawVariable)
        return height;
    const int around = Height() - ClientHeight();
    return height - std::max(height - around, 0) % ItemHeight();
}

void TCustomListBox::FitHeight() {
    if (IntegralHeight_ && !IsLoading())
        SetHeight(IntegralHeightOf(Height()));
}

void TCustomListBox::Loaded() {
    WhileAlive(
        this, [&] { TBorderedControl::Loaded(); }, [&] { FitHeight(); });
}

bool TCustomListBox::CanResize(int& width, int& height) {
    height = IntegralHeightOf(height);
    return TBorderedControl::CanResize(width, height);
}

// Scrolling

int TCustomListBox::LastTopIndex() const {
    if (Columns_ > 0) {
        const int rows = RowsInColumn();
        const int columns = (Count() + rows - 1) / rows;
        return std::max(columns - Columns_, 0) * rows;
    }
    int top = Count() - 1;
    for (int room = ClientHeight() - (top >= 0 ? HeightOf(top) : 0); top > 0; --top)
        if ((room -= HeightOf(top - 1)) < 0)
            break;
    return std::max(top, 0);
}

void TCustomListBox::SetTopIndex(int index) {
    TopIndex_ = std::clamp(index, 0, LastTopIndex());
    if (Columns_ > 0)
        TopIndex_ -= TopIndex_ % RowsInColumn();
    ScrollX_ = std::clamp(ScrollX_, 0, std::max(ScrollWidth_ - ClientWidth(), 0));
    Invalidate();
    ViewChanged();
}

void TCustomListBox::ShowItem(int index) {
    if (KeepsView_)
        return SetTopIndex(TopIndex_);
    int top = TopIndex_;
    if (index >= 0 && index < top) {
        top = index;
    } else if (index >= 0 && Columns_ > 0) {
        const int rows = RowsInColumn();
        top = std::max(top, (index / rows - Columns_ + 1) * rows);
    } else {
        for (int bottom = ItemRect(index).Bottom; top < index && bottom > ClientHeight(); ++top)
            bottom -= HeightOf(top);
    }
    SetTopIndex(top);
}

// Whether all items would fit without the scroll bars that are there: each may be needed only for the room
// that the other takes, and that of columns for its own.
bool TCustomListBox::FitsWithoutBars() {
    const auto isShown = [this](TScrollBarKind kind) {
        TScrollBarInfo bar;
        return GetScrollBarInfo(Handle(), kind, bar) && !(bar.State & STATE_SYSTEM_INVISIBLE);
    };
    const int size = Metrics().ScrollBarSize;
    if (!isShown(sbHorizontal))
        return false;
    if (Columns_ > 0)
        return Count() <= Columns_ * RowsInColumn(size);
    if (!isShown(sbVertical))
        return false;
    int room = ClientHeight() + size;
    for (int i = 0; i < Count() && room >= 0; ++i)
        room -= HeightOf(i);
    return room >= 0 && ScrollWidth_ <= ClientWidth() + size;
}

void TCustomListBox::ViewChanged() {
    if (!HandleAllocated())
        return;
    const TAsking asking(this); // a bar that comes or goes fires OnResize
    const HWND window = Handle();
    if (FitsWithoutBars())
        SetScrollInfo(window, sbHorizontal, {0, 0, 0}, 0); // then the vertical one goes, too
    if (Columns_ > 0) {
        const int rows = RowsInColumn();
        SetScrollInfo(window, sbVertical, {0, 0, 0}, 0);
        SetScrollInfo(window, sbHorizontal, {0, (Count() - 1) / rows, Columns_}, TopIndex_ / rows);
        return;
    }
    SetScrollInfo(window, sbVertical, {0, Count() - 1, Count() - LastTopIndex()}, TopIndex_);
    SetScrollInfo(window, sbHorizontal, {0, ScrollWidth_ - 1, ClientWidth()}, BarPlace(ScrollX_));
}

int TCustomListBox::BarPlace(int scrollX) const {
    return TextDirection().IsMirrored ? std::max(ScrollWidth_ - ClientWidth(), 0) - scrollX : scrollX;
}

void TCustomListBox::CreateWnd() {
    WhileAlive(
        this, [this] { TBorderedControl::CreateWnd(); }, [this] { ViewChanged(); });
}

bool TCustomListBox::ScrollRows(int rows) {
    if (LastTopIndex() == 0)
        return false;
    SetTopIndex(TopIndex_ + (Columns_ > 0 ? (rows > 0 ? 1 : -1) * RowsInColumn() : rows));
    return true;
}

void TCustomListBox::WMVScroll(TMessage& message) {
    SetTopIndex(ScrollTarget(sbVertical, message));
}

void TCustomListBox::WMHScroll(TMessage& message) {
    if (Columns_ > 0)
        return SetTopIndex(ScrollTarget(sbHorizontal, message) * RowsInColumn());
    ScrollX_ = BarPlace(ScrollTarget(sbHorizontal, message, ItemHeight()));
    SetTopIndex(TopIndex_);
}

void TCustomListBox::WMSize(TMessage& message) {
    SetTopIndex(TopIndex_);
    TBorderedControl::WMSize(message);
}

void TCustomListBox::CMFontChanged(TMessage& message) {
    SetTopIndex(TopIndex_);
    WhileAlive(
        this, [&] { TBorderedControl::CMFontChanged(message); }, [&] { FitHeight(); });
}

void TCustomListBox::CMBiDiModeChanged(TMessage& message) {
    SetTopIndex(TopIndex_); // and the bar that scrolls sideways
    TBorderedControl::CMBiDiModeChanged(message);
}

// Painting

void TCustomListBox::Paint() {
    const DestroyGuard guard(this);
    const TRect client = ClientRect();
    bool isOwn = false;
    for (int i = TopIndex_; !guard.Fired() && i < Count(); ++i) {
        const TRect rect = ItemRect(i);
        if (rect.Left >= client.Right || rect.Top >= client.Bottom)
            return;
        isOwn = PaintItem(i, rect);
    }
    if (isOwn && !guard.Fired())
        PaintRow(Count(), ItemRect(Count()), {}); // empty
}

bool TCustomListBox::PaintItem(int index, const TRect& rect) {
    const bool focused = Focused() && index == std::max(ItemIndex_, 0);
    TOwnerDrawState state;
    state.setFlag(odSelected, Selected(index));
    state.setFlag(odDisabled, !Enabled());
    state.setFlag(odFocused, focused);
    const DestroyGuard guard(this);
    SetColorsOf(state);
    const bool isOwn = !DrawItemByEvent(index, rect, state);
    if (isOwn && !guard.Fired())
        PaintRow(index, rect, state);
    if (focused && !guard.Fired() && !OnDrawItem)
        Canvas().DrawFocusRect(rect);
    return isOwn;
}

void TCustomListBox::SetColorsOf(TOwnerDrawState state) {
    TCanvas& canvas = Canvas();
    canvas.Font().Assign(&CurrentFont());
    canvas.Brush.SetColor(state.testFlag(odSelected) ? clHighlight : Color());
    if (state.testFlag(odSelected))
        canvas.Font().SetColor(clHighlightText);
    else if (!Enabled())
        canvas.Font().SetColor(clGrayText);
}

// Accents and vowel signs that reach into the row from its neighbours are seen in its own colours.
void TCustomListBox::PaintRow(int row, const TRect& rect, TOwnerDrawState state) {
    TDeviceContext& context = Canvas().Context();
    const int unclipped = context.Save();
    context.IntersectClipRect(rect);
    const DestroyGuard guard(this);
    for (const int i : {row, row - 1, row + 1}) {
        if (i < 0 || i >= Count() || (i != row && !LeavesItsRow(Items()->Get(i))))
            continue;
        SetColorsOf(state);
        DrawItem(i, i == row ? rect : ItemRect(i), state);
        if (guard.Fired())
            return;
    }
    context.Restore(unclipped);
}

bool TCustomListBox::DrawItemByEvent(int index, const TRect& rect, TOwnerDrawState state) {
    if (!OnDrawItem || Style_ == lbStandard || Style_ == lbVirtual)
        return false;
    OnDrawItem(this, index, rect, state);
    return true;
}

void TCustomListBox::DrawItem(int index, const TRect& rect, TOwnerDrawState) {
    DrawRow(Canvas(), Items()->Get(index), rect, rect.Top, TextIndent, TextDirection());
}
