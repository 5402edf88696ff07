#include "cxComboBoxList.h"

#include "Asking.h"
#include "cxComboBox.h"

void TcxComboBoxListBox::Create(TComponent* owner, TcxCustomComboBox* comboBox) {
    ComboBox_ = comboBox;
    TcxCustomEditListBox::Create(owner);
    SetAlign(alClient);
}

// Heights and widths

int TcxComboBoxListBox::ItemHeightAt(int index) {
    const TcxCustomComboBoxProperties& properties = *ComboBox_->CurrentComboBoxProperties();
    if (index < 0)
        return properties.ItemHeight() > 0 ? properties.ItemHeight()
                                           : TcxCustomEditListBox::ItemHeightAt(index);
    int height = ItemHeightAt(-1);
    const TAsking asking(ComboBox_);
    properties.OnMeasureItem(ComboBox_, index, ListCanvas(), height);
    return height;
}

int TcxComboBoxListBox::WidestItem() {
    ListCanvas().ReplaceFont(CurrentFont());
    int width = 0;
    for (int i = 0; i < Count(); ++i)
        width = std::max(width, ListCanvas().MeasureTextWidth(Items()->Get(i)));
    return width + 4;
}

// A list that is being enlarged leaves out the row that doesn't fit, and one that shrinks keeps it. One row
// stays in any case.
TSize TcxComboBoxListBox::FitRows(TSize size) {
    const TSize bar = GetSystemScrollBarSize();
    const bool grows = size.Height >= Height();
    const auto heightWithBar = [&](int rowsHeight, bool moreFollow) {
        const int room = size.Width - (moreFollow ? bar.Width : 0);
        return rowsHeight + (ScrollWidth() > room ? bar.Height : 0);
    };
    int rows = 0;
    int rowsHeight = 0;
    int height = 0;
    while (rows < Count() && (rows == 0 || height < size.Height)) {
        const int next = rowsHeight + ItemHeightAt(rows);
        const int nextHeight = heightWithBar(next, rows + 1 < Count());
        if (nextHeight > size.Height && grows) {
            height = heightWithBar(rowsHeight, /*moreFollow*/ true);
            break;
        }
        ++rows;
        rowsHeight = next;
        height = nextHeight;
    }
    const int bars = (rows < Count()) + (height > rowsHeight);
    return {std::max(size.Width, bars * bar.Width), height};
}

// Drawing and choosing

bool TcxComboBoxListBox::DrawItemByEvent(int index, const TRect& rect, TOwnerDrawState state) {
    const TcxEditDrawItemEvent event = ComboBox_->CurrentComboBoxProperties()->OnDrawItem;
    const TAsking asking(ComboBox_);
    event(ComboBox_, ListCanvas(), index, rect, state);
    return event.Assigned();
}

void TcxComboBoxListBox::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomEditListBox::MouseUp(button, shift, x, y);
    if (!guard.Fired() && button == mbLeft && ItemAtPos({x, y}, /*existing*/ true) >= 0)
        ComboBox_->ClosePopup(/*accept*/ true);
}

// The lookup data

TcxComboBoxLookupData::TcxComboBoxLookupData(TcxCustomComboBox& comboBox)
    : TcxCustomTextEditLookupData(comboBox), ComboBox_(comboBox) {}

TcxCustomEditListBox* TcxComboBoxLookupData::CreateListBox(TComponent* owner) const {
    return New<TcxComboBoxListBox>(owner, &ComboBox_);
}

void TcxComboBoxLookupData::OpenList(TWinControl* window) {
    TcxCustomTextEditLookupData::OpenList(window);
    List().LookAndFeel()->AttachMaster(ComboBox_.PopupLookAndFeel());
    List().RefreshItemHeights();
    List().SetScrollWidth(0); // scrolls back to where the items begin
    List().SetScrollWidth(List().WidestItem());
}

// Only now it is known how far to scroll to the current item.
void TcxComboBoxLookupData::ListShown() {
    List().SetItemIndex(List().ItemIndex());
}

TSize TcxComboBoxLookupData::ListContentSize() {
    const TcxCustomComboBoxProperties& properties = *ComboBox_.CurrentComboBoxProperties();
    const TSize bar = GetSystemScrollBarSize();
    const int rows = std::min(ItemCount(), properties.DropDownRows());
    TSize size{List().ScrollWidth(), List().ItemsHeight(rows)};
    if (rows < ItemCount())
        size.Width += bar.Width;
    if (properties.PopupAutoSize || properties.PopupSizeable())
        return size;
    TcxCustomEditPopupWindow& window = *ComboBox_.PopupWindow();
    const TInsets extents = window.ViewInfo().BorderExtents();
    const int width =
        properties.PopupWidth() > 0 ? properties.PopupWidth() : window.OwnerScreenBounds().Width();
    if (size.Width > width - extents.Left - extents.Right)
        size.Height += bar.Height;
    return size;
}

// The window

TSize TcxComboBoxPopupWindow::WantedSize(TSize content) const {
    if (ViewInfo().Sizeable && ResizedByUser)
        return IsPoppedUp() ? BoundsRect().Size() : StoredSize;
    const TInsets extents = ViewInfo().BorderExtents();
    const int ownerWidth = OwnerScreenBounds().Width();
    const int width = content.Width + extents.Left + extents.Right;
    const int height = content.Height + extents.Top + extents.Bottom;
    const bool keepsHeight = StoredSize.Height > 0 && (ViewInfo().Sizeable || !FitsContent);
    return {FitsContent            ? std::max(width, ownerWidth)
            : StoredSize.Width > 0 ? StoredSize.Width
                                   : ownerWidth,
            keepsHeight ? StoredSize.Height : height};
}
