#include "cxDropDownEditProperties.h"

#include "cxDropDownEditViews.h"

void TcxCustomDropDownEditProperties::Create(TPersistent* owner) {
    TcxCustomMaskEditProperties::Create(owner);
    GlyphButtonIndex_ = DropDownButtonIndex();
    static_cast<TcxEditButton*>(Buttons()->Add())->SetKind(bkDown);
}

void TcxCustomDropDownEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomMaskEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomDropDownEditProperties*>(&source);
    if (!other)
        return;
    GlyphButtonIndex_ = other->GlyphButtonIndex_;
    ImmediateDropDown = other->ImmediateDropDown;
    ImmediatePopup = other->ImmediatePopup;
    PopupAlignment_ = other->PopupAlignment_;
    PopupAutoSize = other->PopupAutoSize;
    PopupClientEdge_ = other->PopupClientEdge_;
    PopupSizeable_ = other->PopupSizeable_;
    PopupSysPanelStyle_ = other->PopupSysPanelStyle_;
    PopupHeight_ = other->PopupHeight_;
    PopupWidth_ = other->PopupWidth_;
    PopupMinHeight_ = other->PopupMinHeight_;
    PopupMinWidth_ = other->PopupMinWidth_;
    OnCloseQuery = other->OnCloseQuery;
    OnCloseUp = other->OnCloseUp;
    OnInitPopup = other->OnInitPopup;
    OnPopup = other->OnPopup;
}

std::unique_ptr<TcxCustomEditViewData>
TcxCustomDropDownEditProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxCustomDropDownEditViewData>(*this, style, isInplace);
}

// The button's picture

TcxEditButton* TcxCustomDropDownEditProperties::GlyphButton() const {
    return GlyphButtonIndex_ < Buttons()->Count() ? Buttons()->ButtonByIndex(GlyphButtonIndex_) : nullptr;
}

TBitmap* TcxCustomDropDownEditProperties::ButtonGlyph() const {
    const TcxEditButton* button = GlyphButton();
    return button ? button->Glyph() : nullptr;
}

void TcxCustomDropDownEditProperties::SetButtonGlyph(const TBitmap* glyph) {
    TcxEditButton* button = GlyphButton();
    if (!button)
        return;
    BeginChangeBatch();
    button->SetGlyph(glyph);
    ShowGlyph(*button);
    EndChangeBatch();
}

// Without a picture the button gets its usual kind back.
void TcxCustomDropDownEditProperties::ShowGlyph(TcxEditButton& button) {
    if (!button.Glyph()->Empty())
        button.SetKind(bkGlyph);
    else if (button.Kind() == bkGlyph)
        button.SetKind(KindWithoutGlyph(button.Index()));
}

void TcxCustomDropDownEditProperties::MoveGlyphToButton(int index) {
    if (index == GlyphButtonIndex_ || index >= Buttons()->Count())
        return;
    BeginChangeBatch();
    TcxEditButton* target = Buttons()->ButtonByIndex(index);
    // While a form is read, the target may have its picture already.
    if (TcxEditButton* old = GlyphButton(); old && !old->Glyph()->Empty()) {
        target->SetGlyph(old->Glyph());
        old->SetGlyph(nullptr);
        ShowGlyph(*old);
    }
    target->SetKind(bkGlyph);
    ShowGlyph(*target);
    GlyphButtonIndex_ = index;
    EndChangeBatch();
}

void TcxCustomDropDownEditProperties::NotifyChanged() {
    if (TcxEditButton* button = GlyphButton()) // whose picture may have been drawn or loaded anew
        ShowGlyph(*button);
    TcxCustomMaskEditProperties::NotifyChanged();
}
