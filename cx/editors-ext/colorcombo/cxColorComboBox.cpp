#include "cxColorComboBox.h"

#include "Dialogs.h"
#include "cxColorComboBoxViews.h"
#include "cxExtendedPainting.h"

// Value

void TcxCustomColorComboBox::Create(TComponent* owner) {
    TcxValueComboBox::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csSetCaption)); // else its Name would be the value
}

void TcxCustomColorComboBox::Loaded() {
    const DestroyGuard guard(this);
    TcxValueComboBox::Loaded();
    if (!guard.Fired() && Properties()->Items()->FindColorItem(ColorValue()))
        SetEditValue(int(ColorValue()));
}

TColor TcxCustomColorComboBox::ColorValue() const {
    const auto shown = Properties()->ShownValue(EditValue());
    const bool isColor =
        shown.IsListed || (!VarIsNull(EditValue()) && Properties()->ColorComboStyle() == cxccsComboEdit);
    return isColor ? shown.Color : SetColor_;
}

void TcxCustomColorComboBox::SetColorValue(TColor color) {
    if (color == ColorValue())
        return;
    SetColor_ = color;
    SetEditValue(int(color));
}

void TcxCustomColorComboBox::ClearValue() {
    const DestroyGuard guard(this);
    WithEventsHeld([&] {
        TakeEditValue(TVariant::Null());
        if (guard.Fired())
            return;
        SetModified(true);
        if (Properties()->ImmediatePost)
            PostEditValue();
    });
}

TVariant TcxCustomColorComboBox::LookupKeyToEditValue(const TVariant& key) const {
    const int index = key.ToInteger();
    return index < 0 ? TVariant::Null() : TVariant(int(Properties()->ColorOf(index)));
}

// A colour that isn't listed stays the value as long as the text is its name.
TVariant TcxCustomColorComboBox::DisplayToEditValue(const TVariant& displayValue) const {
    const TVariant chosen = TcxValueComboBox::DisplayToEditValue(displayValue);
    const bool stays =
        VarIsNull(chosen) && Properties()->ShownValue(EditValue()).Text == VarToStr(displayValue);
    return stays ? EditValue() : chosen;
}

// Look

namespace {

class TcxColorComboBoxLookupData : public TcxValueLookupData {
public:
    explicit TcxColorComboBoxLookupData(TcxCustomColorComboBox& edit)
        : TcxValueLookupData(edit), Edit_(edit) {}

    int ItemCount() const override { return Edit_.Properties()->ColorCount(); }
    QString ItemText(int index) const override { return Edit_.Properties()->DescriptionOf(index); }

protected:
    TcxCustomEditListBox* CreateListBox(TComponent* owner) const override {
        return New<TcxCustomColorComboBoxListBox>(owner, &Edit_);
    }

private:
    TcxCustomColorComboBox& Edit_;
};

} // namespace

std::unique_ptr<IcxTextEditLookupData> TcxCustomColorComboBox::CreateLookupData() {
    return std::make_unique<TcxColorComboBoxLookupData>(*this);
}

void TcxCustomColorComboBox::RepaintDisplayText() {
    const DestroyGuard guard(this);
    TcxValueComboBox::RepaintDisplayText();
    if (guard.Fired() || !HandleAllocated() || IsContainerDestroying())
        return;
    static_cast<TcxCustomColorComboBoxViewInfo&>(EditViewInfo())
        .ShowColor(Properties()->ShownValue(EditValue(), SelectedItemIndex()), *Properties());
}

// Keys and buttons

void TcxCustomColorComboBox::HandleKeyDown(int& key, TShiftState shift) {
    if (key != VK_DELETE || shift & (ssShift | ssAlt | ssCtrl) || !EditingAllowed())
        return TcxValueComboBox::HandleKeyDown(key, shift);
    key = 0;
    if (RequestEditing())
        AsUserChange([this] { ClearValue(); });
}

void TcxCustomColorComboBox::FireButtonClick(int index) {
    if (WhileAlive(this, [&] { TcxValueComboBox::FireButtonClick(index); }) &&
        index == TcxColorComboBoxProperties::DialogButton)
        SelectCustomColor();
}

// Colours chosen last

void TcxCustomColorComboBox::ClosePopup(bool accept) {
    const bool chooses = accept && PopupShown() && EditingAllowed();
    const DestroyGuard guard(this);
    TcxValueComboBox::ClosePopup(accept);
    if (!guard.Fired() && chooses && SelectedItemIndex() >= 0)
        AddColorToMRU(Properties()->ColorOf(SelectedItemIndex()));
}

void TcxCustomColorComboBox::AddColorToMRU(TColor color) {
    const DestroyGuard guard(this);
    const auto change = Properties()->AddMRUColor(color);
    if (guard.Fired() || change == TcxColorComboBoxProperties::TMRUChange::None)
        return;
    LookupData().ItemsChanged();
    ValueLookup().FindEditValue(); // at its new place
}

// The dialog

void TcxCustomColorComboBox::SelectCustomColor() {
    if (!EditingAllowed() || !RequestEditing())
        return;
    const DestroyGuard guard(this);
    TColor color = clNone;
    if (Properties()->ColorDialogType == cxcdtDefault) {
        const auto dialog = NewOwned<TColorDialog>(nullptr);
        dialog->Color = ColorValue();
        if (!RunDialog(*dialog))
            return;
        color = dialog->Color;
    }
    QString description;
    bool addToList = true;
    Properties()->OnSelectCustomColor(this, color, description, addToList);
    if (!guard.Fired() && color != clNone) // a dialog of the handler's may have been cancelled
        AsUserChange([&] { TakeCustomColor(color, description, addToList); });
}

void TcxCustomColorComboBox::TakeCustomColor(TColor color, const QString& description, bool addToList) {
    TcxColorComboBoxProperties& properties = *Properties();
    if (addToList)
        properties.Items()->AddColor(color, description);
    else if (properties.IndexOfColor(color) < 0 && properties.ColorComboStyle() == cxccsComboList)
        return;
    const DestroyGuard guard(this);
    WithEventsHeld([&] {
        TakeEditValue(int(color));
        if (!guard.Fired())
            AddColorToMRU(color);
        if (!guard.Fired() && HasValueToPost())
            PostEditValue();
    });
}

// The list

void TcxCustomColorComboBoxListBox::Create(TComponent* owner, TcxCustomComboBox* comboBox) {
    Edit_ = comboBox;
    TcxComboBoxListBox::Create(owner, comboBox);
}

bool TcxCustomColorComboBoxListBox::EndsMRUColors(int index) const {
    return index >= 0 && index == Properties().MRUColors()->Count() - 1;
}

int TcxCustomColorComboBoxListBox::WidestItem() {
    const int texts = TcxComboBoxListBox::WidestItem();
    return Properties().ColorBoxWidth() +
           (Properties().ShowDescriptions() ? texts + ListCanvas().MeasureTextWidth(" ") : 0);
}

int TcxCustomColorComboBoxListBox::ItemHeightAt(int index) {
    constexpr int leastHeight = 16;
    constexpr int separator = 3;
    const int height = TcxComboBoxListBox::ItemHeightAt(index);
    if (index < 0)
        return std::max(height, leastHeight);
    return height + (EndsMRUColors(index) ? separator : 0);
}

void TcxCustomColorComboBoxListBox::DrawItem(int index, const TRect& rect, TOwnerDrawState state) {
    const TcxCustomColorComboBoxProperties& properties = Properties();
    const TColor background = Canvas().Brush.Color();
    TRect row = rect;
    if (EndsMRUColors(index))
        row.Bottom -= 3;
    Canvas().FillRect(rect);
    TRect box = row;
    if (properties.ShowDescriptions()) {
        TRect text = row;
        if (properties.ColorBoxAlign() == cbaLeft)
            box.Right = text.Left = row.Left + properties.ColorBoxWidth();
        else
            box.Left = text.Right = row.Right - properties.ColorBoxWidth();
        PaintRowText(' ' + Items()->Get(index), text);
    }
    DrawColorBox(ListCanvas(), box, properties.ColorBoxFrameColor(), TcxColorBoxContent::Color, background,
                 properties.ColorOf(index));
    if (EndsMRUColors(index)) {
        const TColor line = state.testFlag(odSelected) ? clWindow : clWindowText;
        for (const int y : {rect.Bottom - 3, rect.Bottom - 1})
            ListCanvas().FillColor({rect.Left, y, rect.Right, y + 1}, line);
    }
    Canvas().Brush.SetColor(background);
}
