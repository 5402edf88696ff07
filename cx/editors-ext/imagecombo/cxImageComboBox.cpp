#include "cxImageComboBox.h"

#include "Captions.h"

ClassOf<TcxCustomEdit> TcxImageComboBoxProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxImageComboBox>();
}

// Items

namespace {

class TcxImageComboBoxLookupData : public TcxValueLookupData {
public:
    explicit TcxImageComboBoxLookupData(TcxCustomImageComboBox& edit)
        : TcxValueLookupData(edit), Edit_(edit) {}

    int ItemCount() const override { return Edit_.Properties()->Items()->Count(); }
    QString ItemText(int index) const override {
        return Edit_.Properties()->Items()->ItemAt(index)->Description();
    }

protected:
    TcxCustomEditListBox* CreateListBox(TComponent* owner) const override {
        return New<TcxImageComboBoxListBox>(owner, &Edit_);
    }

private:
    TcxCustomImageComboBox& Edit_;
};

} // namespace

std::unique_ptr<IcxTextEditLookupData> TcxCustomImageComboBox::CreateLookupData() {
    return std::make_unique<TcxImageComboBoxLookupData>(*this);
}

TVariant TcxCustomImageComboBox::LookupKeyToEditValue(const TVariant& key) const {
    const int index = key.ToInteger();
    const TcxImageComboBoxItems& items = *Properties()->Items();
    return index >= 0 && index < items.Count() ? items.ItemAt(index)->Value() : TVariant::Null();
}

// Several items may have the value: the chosen one is shown.
TVariant TcxCustomImageComboBox::EditValueToText(bool isEditing) const {
    const int current = SelectedItemIndex();
    const TcxImageComboBoxItems& items = *Properties()->Items();
    return current >= 0 && current < items.Count() ? TVariant(items.ItemAt(current)->Description())
                                                   : TcxValueComboBox::EditValueToText(isEditing);
}

void TcxCustomImageComboBox::RepaintDisplayText() {
    const DestroyGuard guard(this);
    TcxValueComboBox::RepaintDisplayText();
    if (guard.Fired() || !HandleAllocated() || IsContainerDestroying())
        return;
    const int current = SelectedItemIndex();
    const TcxImageComboBoxItems& items = *Properties()->Items();
    static_cast<TcxImageComboBoxViewInfo&>(EditViewInfo())
        .ShowItem(current >= 0 && current < items.Count() ? items.ItemAt(current) : nullptr, *Properties());
}

// The list

void TcxImageComboBoxListBox::Create(TComponent* owner, TcxCustomComboBox* comboBox) {
    Edit_ = comboBox;
    TcxComboBoxListBox::Create(owner, comboBox);
}

int TcxImageComboBoxListBox::ImageRoom() const {
    const TImageList* images = Properties().ListImages();
    return images ? images->Width() + 4 : 0;
}

// Lines that break fit into the window, whatever its width.
int TcxImageComboBoxListBox::WidestItem() {
    return Properties().MultiLineText() ? 0 : TcxComboBoxListBox::WidestItem() + ImageRoom();
}

int TcxImageComboBoxListBox::TextWidth() const {
    const TcxCustomEditPopupWindow& window = *Edit_->PopupWindow();
    const TInsets extents = window.ViewInfo().BorderExtents();
    const int bar = Count() > Properties().DropDownRows() ? GetSystemScrollBarSize().Width : 0;
    return window.OwnerScreenBounds().Width() - extents.Left - extents.Right - bar - ImageRoom() - 2;
}

int TcxImageComboBoxListBox::ItemHeightAt(int index) {
    const TImageList* images = Properties().ListImages();
    const int imageHeight = images ? images->Height() + 2 : 0;
    ListCanvas().ReplaceFont(CurrentFont());
    int textHeight = ListCanvas().MeasureTextHeight("Wg");
    if (Properties().MultiLineText() && index >= 0 && TextWidth() > 0) {
        const TRect room{0, 0, TextWidth(), TRect::Farthest};
        const TRect text =
            ListCanvas().MeasureTextBounds(Items()->Get(index), room, tfWordBreak | tfExpandTabs);
        textHeight = std::max(textHeight, text.Height());
    }
    return std::max(textHeight + 2, imageHeight);
}

void TcxImageComboBoxListBox::DrawItem(int index, const TRect& rect, TOwnerDrawState) {
    Canvas().FillRect(rect);
    const TcxImageComboBoxItems& items = *Properties().Items();
    if (index < 0 || index >= items.Count())
        return;
    const TcxImageComboBoxItem& item = *items.ItemAt(index);
    TRect text = TextDirection().Placed({rect.Left + 2, rect.Top, rect.Right, rect.Bottom}, rect);
    if (const TImageList* images = Properties().ListImages()) {
        const bool atRight = Properties().ImageAlign() == iaRight;
        const int left = atRight ? text.Right - ImageRoom() : text.Left;
        images->Draw(Canvas(), left + 1, (rect.Top + rect.Bottom - images->Height()) / 2, item.ImageIndex(),
                     Enabled());
        (atRight ? text.Right : text.Left) = atRight ? left : left + ImageRoom();
    }
    if (text.Empty())
        return;
    if (!Properties().MultiLineText())
        return PaintRowText(item.Description(), text);
    const quint32 clipping = LeavesItsRow(item.Description()) ? quint32(tfNoClip) : 0;
    ListCanvas().PaintText(item.Description(), text,
                           DirectionFlags(TextDirection()) | tfWordBreak | tfExpandTabs | clipping);
}
