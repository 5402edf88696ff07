#include "cxHyperLinkEdit.h"

#include "Desktop.h"
#include "MessageQueue.h"

namespace {

class TcxHyperLinkEditViewInfo : public TcxCustomTextEditViewInfo {
public:
    TColor LinkColor = clBlue;

    std::unique_ptr<TcxCustomEditViewInfo> Clone() const override {
        return std::make_unique<TcxHyperLinkEditViewInfo>(*this);
    }
    QRegion ChangedArea(const TcxContainerViewInfo& old) const override {
        const bool isSame = LinkColor == static_cast<const TcxHyperLinkEditViewInfo&>(old).LinkColor;
        return isSame ? TcxCustomTextEditViewInfo::ChangedArea(old) : QRegion(AreaRect);
    }

protected:
    void AdjustTextFont(TcxCanvas& canvas) override {
        TFont& font = canvas.WrappedFont();
        font.SetStyle(font.Style() | fsUnderline);
        const bool isSelectedCell = IsInplace && Selected && !IsFocused();
        font.SetColor(isSelectedCell ? TextColor : LinkColor);
    }
};

class TcxHyperLinkEditViewData : public TcxCustomTextEditViewData {
public:
    TcxHyperLinkEditViewData(const TcxHyperLinkEditProperties& properties, const TcxCustomEditStyle& style,
                             bool isInplace)
        : TcxCustomTextEditViewData(properties, style, isInplace), LinkProperties_(properties) {}

    void ComputeViewInfo(TcxCanvas& canvas, const TRect& bounds, TcxCustomEditViewInfo& info,
                         const TcxEditMouse& mouse) const override {
        static_cast<TcxHyperLinkEditViewInfo&>(info).LinkColor = LinkProperties_.LinkColor();
        TcxCustomTextEditViewData::ComputeViewInfo(canvas, bounds, info, mouse);
    }

private:
    const TcxHyperLinkEditProperties& LinkProperties_;
};

} // namespace

// Settings

void TcxHyperLinkEditProperties::Create(TPersistent* owner) {
    TcxCustomTextEditProperties::Create(owner);
    SetAutoSelect(false);
}

void TcxHyperLinkEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomTextEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxHyperLinkEditProperties*>(&source);
    if (!other)
        return;
    LinkColor_ = other->LinkColor_;
    SingleClick_ = other->SingleClick_;
    StartKey = other->StartKey;
    OnStartClick = other->OnStartClick;
}

TcxEditFeatures TcxHyperLinkEditProperties::SupportedFeatures() const {
    const TcxEditFeatures features = TcxCustomTextEditProperties::SupportedFeatures();
    return SingleClick_ ? features | efMouseActivation : features;
}

ClassOf<TcxCustomEdit> TcxHyperLinkEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxHyperLinkEdit>();
}

std::unique_ptr<TcxCustomEditViewInfo> TcxHyperLinkEditProperties::NewViewInfo() const {
    return std::make_unique<TcxHyperLinkEditViewInfo>();
}

std::unique_ptr<TcxCustomEditViewData>
TcxHyperLinkEditProperties::NewViewData(const TcxCustomEditStyle& style, bool isInplace) const {
    return std::make_unique<TcxHyperLinkEditViewData>(*this, style, isInplace);
}

// The link

void TcxHyperLinkEdit::DoStartClick() {
    const TNotifyEvent event = Properties()->OnStartClick;
    if (event)
        return event(this);
    const QString link = DisplayText();
    if (!link.trimmed().isEmpty())
        Desktop().OpenLink(link);
}

void TcxHyperLinkEdit::KeyDown(int& key, TShiftState shift) {
    if (TShortCut{key, shift & (ssShift | ssAlt | ssCtrl)} != Properties()->StartKey)
        return TcxCustomTextEdit::KeyDown(key, shift);
    key = 0;
    DropCharacters();
    DoStartClick();
}

bool TcxHyperLinkEdit::StartsAt(TMouseButton button, int x, int y) const {
    return button == mbLeft && EditViewInfo().InnerRect.Contains({x, y});
}

void TcxHyperLinkEdit::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomTextEdit::MouseDown(button, shift, x, y);
    if (!guard.Fired() && StartsAt(button, x, y) && !Properties()->SingleClick() && shift.testFlag(ssDouble))
        DoStartClick();
}

// A drag that selects text starts nothing.
void TcxHyperLinkEdit::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TcxCustomTextEdit::MouseUp(button, shift, x, y);
    if (!guard.Fired() && StartsAt(button, x, y) && Properties()->SingleClick() && SelLength() == 0)
        DoStartClick();
}

void TcxHyperLinkEdit::SelectAllText() {
    if (!IsInplace() || !Properties()->SingleClick())
        TcxCustomTextEdit::SelectAllText();
}

// Look

void TcxHyperLinkEdit::ApplyInnerControlLook() {
    const DestroyGuard guard(this);
    TcxCustomTextEdit::ApplyInnerControlLook();
    if (guard.Fired() || !InnerEdit())
        return;
    TFont* font = InnerEdit()->Font();
    font->SetStyle(font->Style() | fsUnderline);
    font->SetColor(Properties()->LinkColor());
}

void TcxHyperLinkEdit::ShowPointer(TCursor cursor) {
    InnerEdit()->SetCursor(cursor);
    SetCursor(cursor);
}

void TcxHyperLinkEdit::ShowHand() {
    if (!Properties()->SingleClick() || Cursor() == crHandPoint)
        return;
    SavedCursor_ = Cursor();
    ShowPointer(crHandPoint);
}

void TcxHyperLinkEdit::PointerEntered(TControl* control) {
    if (WhileAlive(this, [&] { TcxCustomTextEdit::PointerEntered(control); }))
        ShowHand();
}

void TcxHyperLinkEdit::PointerLeft(TControl* control) {
    if (WhileAlive(this, [&] { TcxCustomTextEdit::PointerLeft(control); }) && Properties()->SingleClick())
        ShowPointer(SavedCursor_);
}

void TcxHyperLinkEdit::ActivateInplaceByMouse(TShiftState shift, TPoint point,
                                              std::shared_ptr<TcxCustomEditData>& editData) {
    ShowHand();
    TcxCustomTextEdit::ActivateInplaceByMouse(shift, point, editData);
}
