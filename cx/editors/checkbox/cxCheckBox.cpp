#include "cxCheckBox.h"

#include "Actions.h"
#include "Captions.h"
#include "FormText.h"
#include "FormValues.h"

Owned<TcxContainerStyle> TcxCustomCheckBox::CreateStyle() {
    return NewOwned<TcxCheckBoxStyle>(this);
}

void TcxCustomCheckBox::Create(TComponent* owner) {
    TcxCustomEdit::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csDoubleClicks | csSetCaption));
    if (!IsInplace()) {
        SetColor(clBtnFace); // until it has a parent
        SetParentColor(true);
    }
    EditValue_ = CheckProperties().ValueUnchecked();
    ShowState();
    SetBounds(Left(), Top(), 121, 21);
}

// No event reports the state that is read from a form.
void TcxCustomCheckBox::Loaded() {
    const auto showState = [this] {
        const auto* data = CheckProperties().DefaultValuesProvider();
        if (LoadedState_ || !data || !data->IsDataBound())
            SetEditValue(CheckProperties().ValueOf(LoadedState_.value_or(cbsUnchecked)));
    };
    WithoutEvents([&] {
        WhileAlive(
            this, [this] { TcxCustomEdit::Loaded(); }, showState, [this] { LoadedState_.reset(); });
    });
}

// State

TcxCheckBoxState TcxCustomCheckBox::State() const {
    return CheckProperties().StateOf(EditValue());
}

void TcxCustomCheckBox::SetState(TcxCheckBoxState state) {
    if (IsLoading()) {
        LoadedState_ = state;
        return;
    }
    if (state != State())
        ClickIfChanged([&] { SetEditValue(CheckProperties().ValueOf(state)); });
}

// The events of the value come after the click, as when the user toggles it.
template <class F>
void TcxCustomCheckBox::ClickIfChanged(F change) {
    const TcxCheckBoxState old = CheckViewInfo().Image.State;
    const bool clicks = !IsLoading() && !ChangeEventsHeld();
    const DestroyGuard guard(this);
    WithEventsHeld([&] {
        change();
        if (!guard.Fired() && clicks && CheckViewInfo().Image.State != old)
            Click();
    });
}

void TcxCustomCheckBox::Toggle() {
    const TcxCheckBoxState old = State();
    const TcxCheckBoxState next = old == cbsChecked                                      ? cbsUnchecked
                                  : old == cbsUnchecked && CheckProperties().AllowGrayed ? cbsGrayed
                                                                                         : cbsChecked;
    const DestroyGuard guard(this);
    WithEventsHeld([&] {
        AsUserChange([&] { SetState(next); });
        if (guard.Fired() || State() == old) // it may be read-only
            return;
        if (CheckProperties().ImmediatePost)
            PostValidValue();
        if (!guard.Fired())
            Click();
    });
}

void TcxCustomCheckBox::ShowState() {
    TcxCheckBoxState& shown = CheckViewInfo().Image.State;
    const TcxCheckBoxState state = State();
    if (std::exchange(shown, state) == state)
        return;
    InvalidateArea(CheckViewInfo().CheckRect, ErasesBackground());
    NotifyContentChange();
}

void TcxCustomCheckBox::HandlePropertiesChange() {
    WhileAlive(
        this, [this] { ClickIfChanged([this] { ShowState(); }); },
        [this] { TcxCustomEdit::HandlePropertiesChange(); });
}

// With an action, only a state that the action doesn't give is stored.
bool TcxCustomCheckBox::IsStateStored() const {
    const TCustomAction* action = Action();
    return action ? State() == cbsGrayed || Checked() != action->Checked() : State() != cbsUnchecked;
}

void TcxCustomCheckBox::DefineProperties(TFormFiler& filer) {
    TcxCustomEdit::DefineProperties(filer);
    filer.DefineProperty(
        QStringLiteral("State"), [](const TFormValue&) {}, // read as a property
        [this] { return ToFormValue(QVariant::fromValue(State())); }, IsStateStored());
}

// Caption

QString TcxCustomCheckBox::ShownCaption() const {
    return CheckProperties().HasCaption() ? CheckProperties().Caption() : TextInsteadOfCaption();
}

QString TcxCustomCheckBox::TextInsteadOfCaption() const {
    return Text().isEmpty() && !Action() ? Name() : Text();
}

void TcxCustomCheckBox::SetName(const QString& name) {
    TcxCustomEdit::SetName(name);
    RefreshState();
}

void TcxCustomCheckBox::AfterTextChange() {
    HandlePropertiesChange();
}

// Even an action without a caption replaces the name, though the text stays the same then.
void TcxCustomCheckBox::ActionChange(TCustomAction& action, bool keepOwn) {
    WhileAlive(
        this, [&] { TcxCustomEdit::ActionChange(action, keepOwn); }, [&] { AfterTextChange(); });
}

class TcxCustomCheckBox::TcxCheckBoxActionLink : public TActionLink {
public:
    explicit TcxCheckBoxActionLink(TcxCustomCheckBox& checkBox)
        : TActionLink(checkBox), CheckBox_(checkBox) {}
    ~TcxCheckBoxActionLink() override {
        if (!Client().IsDestroying())
            WhileAlive(
                &CheckBox_, [this] { CheckBox_.SetText({}); }, [this] { CheckBox_.AfterTextChange(); });
    }

protected:
    bool IsLinked(const QByteArray& property) const override {
        return TActionLink::IsLinked(property) && !(property == "Checked" && CheckBox_.State() == cbsGrayed);
    }
    // A form's text has a state only if it isn't that of the action.
    void SetValue(const QByteArray& property, const QVariant& value) override {
        if (property == "Checked" && CheckBox_.LoadedState_)
            return;
        CheckBox_.WithoutEvents([&] { TActionLink::SetValue(property, value); });
    }

private:
    TcxCustomCheckBox& CheckBox_;
};

std::unique_ptr<TActionLink> TcxCustomCheckBox::CreateActionLink() {
    return std::make_unique<TcxCheckBoxActionLink>(*this);
}

// Mouse and keys

// A press that is released over it toggles it.
bool TcxCustomCheckBox::RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                                         bool isMouseEvent) {
    const TcxButtonState old = CheckViewInfo().Image.ButtonState;
    const DestroyGuard guard(this);
    const bool changed = TcxCustomEdit::RecalcAndRepaint(mouse, button, shift, isMouseEvent);
    const bool isReleased = isMouseEvent && button == ccmbLeft && old == cxbsPressed && !guard.Fired() &&
                            CheckViewInfo().Image.ButtonState == cxbsHot;
    if (isReleased)
        Toggle();
    return changed;
}

void TcxCustomCheckBox::WMLButtonUp(TMessage& message) {
    SetControlState(csClicked, false); // Toggle() calls Click()
    TcxCustomEdit::WMLButtonUp(message);
}

void TcxCustomCheckBox::SetSpacePressed(bool pressed) {
    SpacePressed_ = pressed;
    RefreshState();
}

void TcxCustomCheckBox::HandleKeyDown(int& key, TShiftState shift) {
    if (key != VK_SPACE)
        return TcxCustomEdit::HandleKeyDown(key, shift);
    key = 0;
    if (!IsPressed())
        SetSpacePressed(true);
}

void TcxCustomCheckBox::KeyUp(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxCustomEdit::KeyUp(key, shift);
    if (guard.Fired() || key != VK_SPACE || !SpacePressed_)
        return;
    SetSpacePressed(false);
    if (!guard.Fired())
        Toggle();
}

// In a cell the key that began the editing comes only as a character.
void TcxCustomCheckBox::HandleKeyPress(QChar& key) {
    if (key != ' ')
        TcxCustomEdit::HandleKeyPress(key);
    else if (IsInplace() && !IsPressed())
        Toggle();
}

void TcxCustomCheckBox::FocusSwitched() {
    SpacePressed_ = SpacePressed_ && Focused();
    TcxCustomEdit::FocusSwitched();
}

void TcxCustomCheckBox::CMDialogChar(TMessage& message) {
    if (!IsAccelerator(message.Char, ShownCaption()) || !CanFocus())
        return TcxCustomEdit::CMDialogChar(message);
    message.Result = 1;
    const DestroyGuard guard(this);
    SetFocus();
    if (!guard.Fired() && Focused())
        Toggle();
}

// Looks

void TcxCustomCheckBox::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomEdit::PrepareViewData(data);
    auto& check = static_cast<TcxCustomCheckBoxViewData&>(data);
    check.Caption = ShownCaption();
    check.SpacePressed = SpacePressed_;
}

// A theme draws the check box on its parent, or on its own colour.
bool TcxCustomCheckBox::ErasesBackground() const {
    return !IsInplace() && ThemeObjectUsable(Style()->LookAndFeel()->NativeStyle(), totButton);
}

void TcxCustomCheckBox::AfterStyleChange(TcxContainerStyle* style) {
    const DestroyGuard guard(this);
    if (!IsCreating() && !IsLoading() && !IsInplace() && Parent() && !style->HasExplicitValue(svColor))
        SetParentColor(true);
    if (!guard.Fired())
        TcxCustomEdit::AfterStyleChange(style);
}

void TcxCustomCheckBox::Resize() {
    const DestroyGuard guard(this);
    TcxCustomEdit::Resize();
    if (!guard.Fired() && CheckProperties().MultiLine())
        AdjustSize();
}
