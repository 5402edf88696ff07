#include "cxGroupBox.h"

#include "Captions.h"
#include "cxControlRoutines.h"
#include "cxFlushEditStyle.h"

ClassOf<TcxCustomEdit> TcxCustomGroupBoxProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxCustomGroupBox>();
}

std::unique_ptr<TcxCustomEditViewInfo> TcxCustomGroupBoxProperties::NewViewInfo() const {
    return std::make_unique<TcxGroupBoxViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomGroupBoxProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxGroupBoxViewData>(*this, style, isInplace);
}

ClassOf<TcxCustomEditProperties> TcxCustomGroupBox::EditPropertiesClass() const {
    return ClassOf<TcxCustomEditProperties>::Of<TcxCustomGroupBoxProperties>();
}

Owned<TcxContainerStyle> TcxCustomGroupBox::CreateStyle() {
    return NewOwned<TcxParentColorStyle>(this);
}

void TcxCustomGroupBox::Create(TComponent* owner) {
    TcxCustomEdit::Create(owner);
    SetControlStyle(ControlStyle() | csAcceptsControls | csCaptureMouse | csClickEvents);
    SetAutoSize(false);
    SetTabStop(false);
    SetParentColor(!IsInplace());
    SetBounds(Left(), Top(), 185, 105);
}

// The caption

void TcxCustomGroupBox::SetAlignment(TcxCaptionAlignment alignment) {
    if (std::exchange(Alignment_, alignment) == alignment)
        return;
    WhileAlive(
        this, [&] { CaptionChanged(); }, [&] { Realign(); });
}

void TcxCustomGroupBox::AfterTextChange() {
    WhileAlive(
        this, [&] { TcxCustomEdit::AfterTextChange(); }, [&] { CaptionChanged(); });
}

void TcxCustomGroupBox::CaptionChanged() {
    WhileAlive(
        this, [&] { RefreshState(); }, [&] { Invalidate(); });
}

void TcxCustomGroupBox::CMDialogChar(TMessage& message) {
    if (!IsAccelerator(message.Char, Caption()) || !CanFocus())
        return TcxCustomEdit::CMDialogChar(message);
    message.Result = 1;
    SelectFirst();
}

// Looks

void TcxCustomGroupBox::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomEdit::PrepareViewData(data);
    TcxGroupBoxSettings& box = static_cast<TcxGroupBoxViewData&>(data).Box;
    box.Caption = Text();
    box.Alignment = Alignment_;
    box.HasControl = true;
    box.Ctl3D = Ctl3D();
    if (Parent())
        box.ParentColor = Parent()->Color();
}

// A theme draws the frame on the parent, or on the colour of the box.
bool TcxCustomGroupBox::ErasesBackground() const {
    return !IsInplace() && ThemeObjectUsable(Style()->LookAndFeel()->NativeStyle(), totButton);
}

void TcxCustomGroupBox::LookAndFeelUpdated(TcxLookAndFeel& sender, TcxLookAndFeelValues changed) {
    TcxCustomEdit::LookAndFeelUpdated(sender, changed);
    Invalidate();
}

void TcxCustomGroupBox::AdjustClientRect(TRect& rect) {
    if (!IsContainerDestroying())
        rect = DeflateRectBy(GetControlLocalRect(this), NewEditViewData()->EditExtents(EditViewInfo()));
}
