#include "FormControls.h"

#include "DocumentForms.h"
#include "DocumentRoot.h"
#include "FormControlKinds.h"
#include "Forms.h"
#include "Guards.h"
#include "ImageObjects.h"
#include "Input.h"
#include "TextLayout.h"

namespace {

constexpr int Outside = -4000;

ThtmlForm& FormOf(TBuildContext& context) {
    if (!context.CurrentForm)
        context.CurrentForm = &context.Document.Forms().AddForm(nullptr);
    return *context.CurrentForm;
}

template <class T>
TFormControlObj& Added(std::unique_ptr<T> control) {
    TFormControlObj& result = *control;
    result.Form().AddControl(std::move(control));
    return result;
}

} // namespace

TFormControlObj::TFormControlObj(TBuildContext& context, const TAttributeList& attributes, int position)
    : Pos(position), Document_(context.Document), Form_(FormOf(context)), Attributes_(attributes),
      Name_(attributes.ValueOf(SymName)), Value_(attributes.ValueOf(SymValue)),
      Disabled_(attributes.Find(SymDisabled) != nullptr), Font_(context.Styles.Top().GetFont()) {
    Document_.Forms().Register(*this);
    if (const QString id = attributes.ValueOf(SymId); !id.isEmpty())
        Document_.IDNames.AddObject(id, *this);
}

void TFormControlObj::SetControl(Owned<TWinControl> control, TSize size) {
    control->SetBounds(Outside, 0, size.Width, size.Height);
    control->SetFont(Font_.get());
    control->SetEnabled(!Disabled_);
    control->SetTabStop(true);
    control->OnEnter = [this](QObject*) { FocusEnter(); };
    control->OnExit = [this](QObject*) { FocusExit(); };
    control->SetParent(Document_.Host.PaintPanel());
    Control_ = std::move(control);
}

void TFormControlObj::ApplyStyle(const TProperties& style) {
    const TBoxValues values = style.GetBoxVariants();
    TBoxPixels box;
    ConvertMarginsAndSize(values, 100, style.Units(), box);
    if (box.Margin(sdLeft) != NotSet)
        HSpaceLeft = box.Margin(sdLeft);
    if (box.Margin(sdRight) != NotSet)
        HSpaceRight = box.Margin(sdRight);
    const QString* width = std::get_if<QString>(&values[spWidth]);
    SpecWidth = std::max(0, box[spWidth]);
    WidthIsPercent = width && width->contains(QLatin1Char('%'));
    if (WidthIsPercent && SpecWidth > 100) { // more than 100 percent is ignored
        SpecWidth = 0;
        WidthIsPercent = false;
    }
    SpecHeight = std::max(0, box[spHeight]);
    if (const TAlignCode align = style.GetVertAlign(); align != acNone)
        VAlign = align;
    if (const TColor color = style.GetBackgroundColor(); color != TransparentColor && Control_)
        Control_->SetColor(color);
}

bool TFormControlObj::GetSubmission(int, QString&) const {
    return false;
}

bool TFormControlObj::HasFocus() const {
    const TForm* form = GetParentForm(Control_.get());
    return form && form->ActiveControl() == Control_.get();
}

// Place

void TFormControlObj::SetWidth(int width) {
    Control_->SetWidth(width);
}

void TFormControlObj::NotePlace(int docPos, int docY) {
    DocPos = docPos;
    DocY = docY;
    LaidOut = true;
}

void TFormControlObj::Place(TPoint point) {
    Shown = true;
    Control_->SetBounds(point.X, point.Y, Control_->Width(), Control_->Height());
    Control_->SetVisible(true);
}

void TFormControlObj::Hide() {
    if (Control_)
        Control_->SetLeft(Outside);
}

// Events

// What a handler of OnObjectFocus puts into the control is no change by the user.
void TFormControlObj::FocusEnter() {
    Document_.Host.InvalidateDocument();
    Document_.Host.ControlEntered(*this);
    const DestroyGuard guard(Control_.get());
    if (const QString text = Attributes_.ValueOf(SymOnFocus); !text.isEmpty())
        Document_.Host.ObjectFocus(*this, text);
    if (!guard.Fired() && Attributes_.Find(SymOnChange))
        SaveContents();
}

void TFormControlObj::FocusExit() {
    Document_.Host.InvalidateDocument();
    const DestroyGuard guard(Control_.get());
    if (HasChanged())
        TellChange();
    if (guard.Fired())
        return;
    if (const QString text = Attributes_.ValueOf(SymOnBlur); !text.isEmpty())
        Document_.Host.ObjectBlur(*this, text);
}

void TFormControlObj::TellChange() {
    if (const QString text = Attributes_.ValueOf(SymOnChange); !text.isEmpty())
        Document_.Host.ObjectChange(*this, text);
}

void TFormControlObj::ControlClick() {
    Document_.Host.ObjectClick(*this, Attributes_.ValueOf(SymOnClick));
}

// INPUT of the type hidden

bool THiddenFormControlObj::GetSubmission(int index, QString& text) const {
    text = NameAnd(Value_);
    return index == 0;
}

// A line of text

TEditFormControlObj::TEditFormControlObj(TBuildContext& context, const TAttributeList& attributes,
                                         int position, bool isPassword)
    : TFormControlObj(context, attributes, position) {
    if (const TAttribute* size = attributes.Find(SymSize)) {
        static const QString separators = QStringLiteral(" ,"); // "20, 3" is for rows, too
        qsizetype end = 0;
        while (end < size->Value.size() && !separators.contains(size->Value[end]))
            ++end;
        const int number = size->Value.left(end).toInt();
        Characters_ = number >= 1 ? std::min(number, 1000) : end < size->Value.size() ? 20 : Characters_;
    }
    if (attributes.ValueOf(SymType).compare(QLatin1String("file"), Qt::CaseInsensitive) == 0)
        Value_.clear(); // a page must not choose the file
    SetControl(NewOwned<TEdit>(nullptr), {120, 20});
    TEdit& edit = Edit();
    edit.SetText(Value_);
    if (const TAttribute* most = attributes.Find(SymMaxLength))
        edit.MaxLength = std::max(0, most->Number);
    if (isPassword)
        edit.SetPasswordChar('*');
    edit.OnClick = [this](QObject*) { ControlClick(); };
    edit.OnKeyPress = [this](QObject*, QChar& key) {
        if (key != '\r')
            return;
        key = QChar();
        Form_.Submit({});
    };
}

void TEditFormControlObj::SizeControl() {
    const int width = WidthIsPercent    ? 10
                      : SpecWidth >= 10 ? SpecWidth
                                        : Font_->Face().CharWidth('0') * Characters_ + 20;
    Edit().SetBounds(Edit().Left(), Edit().Top(), width, std::max({Height(), HeightForLine(), SpecHeight}));
}

bool TEditFormControlObj::GetSubmission(int index, QString& text) const {
    text = NameAnd(Edit().Text());
    return index == 0;
}

// Buttons

TButtonFormControlObj::TButtonFormControlObj(TBuildContext& context, const TAttributeList& attributes,
                                             int position, TButtonKind kind, TFormControlObj* edit)
    : TFormControlObj(context, attributes, position), Kind_(kind), Edit_(edit) {
    QString caption = Value_;
    if (kind == TButtonKind::Browse) {
        caption = QStringLiteral("Browse...");
        Name_.clear();
        Value_.clear();
    } else if (caption.isEmpty()) {
        caption = kind == TButtonKind::Submit  ? QStringLiteral("Submit")
                  : kind == TButtonKind::Reset ? QStringLiteral("Reset")
                                               : QStringLiteral("Button");
        Value_ = caption;
    }
    auto button = NewOwned<TButton>(nullptr);
    button->SetCaption(caption.replace(QLatin1Char('&'), QLatin1String("&&"))); // pages mark no keys
    button->OnClick = [this](QObject*) { ButtonClick(); };
    SetControl(std::move(button), {75, 25});
}

void TButtonFormControlObj::SizeControl() {
    const int textWidth = TCharWidths(Font_->Face(), StripHotkey(GetControl()->Caption())).Sum() + 20;
    GetControl()->SetBounds(GetControl()->Left(), GetControl()->Top(),
                            SpecWidth < 10 || WidthIsPercent ? textWidth : SpecWidth,
                            std::max(HeightForLine(), SpecHeight));
}

void TButtonFormControlObj::ButtonClick() {
    const DestroyGuard guard(GetControl());
    ControlClick();
    if (guard.Fired())
        return;
    switch (Kind_) {
    case TButtonKind::Reset:
        return Form_.ResetControls(guard);
    case TButtonKind::Submit:
        return Form_.Submit(Name_.isEmpty() ? QString() : NameAnd(Value_));
    case TButtonKind::Browse: {
        TWinControl* edit = Edit_->GetControl();
        QString fileName = edit->Text();
        Document_.Host.FileBrowse(*Edit_, fileName);
        if (!guard.Fired())
            edit->SetText(fileName);
        break;
    }
    case TButtonKind::Button:
        break;
    }
}

// Check boxes and radio buttons

TCheckFormControlObj::TCheckFormControlObj(TBuildContext& context, const TAttributeList& attributes,
                                           int position)
    : TFormControlObj(context, attributes, position),
      InitiallyChecked_(attributes.Find(SymChecked) != nullptr) {
    if (Value_.isEmpty())
        Value_ = QStringLiteral("on");
    VAlign = acBaseline;
}

void TCheckFormControlObj::Begin(Owned<TCheckControl> control, TSize size) {
    control->SetCaption({});
    control->SetParentBackground(true);
    SetControl(std::move(control), size);
    ResetValue(); // before OnClick is set
}

bool TCheckFormControlObj::GetSubmission(int index, QString& text) const {
    text = NameAnd(Value_);
    return index == 0 && Checked();
}

TCheckBoxFormControlObj::TCheckBoxFormControlObj(TBuildContext& context, const TAttributeList& attributes,
                                                 int position)
    : TCheckFormControlObj(context, attributes, position) {
    Begin(NewOwned<TFormCheckBox>(nullptr), {13, 13});
    GetControl()->OnClick = [this](QObject*) { ControlClick(); };
    GetControl()->OnKeyDown = [this](QObject*, int& key, TShiftState shift) {
        if (key != VK_SPACE)
            Document_.Host.DocumentKeyDown(key, shift);
    };
}

bool TCheckBoxFormControlObj::Checked() const {
    return static_cast<TCheckBox*>(GetControl())->Checked();
}

void TCheckBoxFormControlObj::SetChecked(bool checked) {
    static_cast<TCheckBox*>(GetControl())->SetChecked(checked);
}

std::optional<TRect> TCheckBoxFormControlObj::FocusRect() const {
    return HasFocus() ? std::optional(TRect{-3, -3, 16, 16}) : std::nullopt;
}

TRadioButtonFormControlObj::TRadioButtonFormControlObj(TBuildContext& context,
                                                       const TAttributeList& attributes, int position)
    : TCheckFormControlObj(context, attributes, position) {
    TRadioButtonFormControlObj* const before = Group().TabStop;
    Group().Buttons.push_back(this);
    Begin(NewOwned<TFormRadioButton>(nullptr), {13, 14});
    if (before && InitiallyChecked_) { // of several checked ones the last one counts
        before->InitiallyChecked_ = false;
        before->SetChecked(false);
    }
    GetControl()->OnClick = [this](QObject*) { ButtonClick(); };
    GetControl()->OnKeyDown = [this](QObject*, int& key, TShiftState shift) { ArrowKey(key, shift); };
}

// The Tab key reaches a group at its checked button or, without one, at the first that is enabled.
void TRadioButtonFormControlObj::PlaceTabStop() {
    if (Name_.isEmpty())
        return GetControl()->SetTabStop(true);
    const std::vector<TRadioButtonFormControlObj*>& buttons = Group().Buttons;
    TRadioButtonFormControlObj*& stop = Group().TabStop;
    TRadioButtonFormControlObj* const old = stop;
    if (Checked() && !Disabled()) {
        stop = this;
    } else if (!stop || stop == this) {
        const auto first = std::find_if(buttons.begin(), buttons.end(),
                                        [](const auto* radio) { return !radio->Disabled(); });
        stop = first == buttons.end() ? nullptr : *first;
    }
    for (TRadioButtonFormControlObj* radio : {old, this, stop})
        if (radio)
            radio->GetControl()->SetTabStop(radio == stop);
}

bool TRadioButtonFormControlObj::Checked() const {
    return static_cast<TRadioButton*>(GetControl())->Checked();
}

void TRadioButtonFormControlObj::SetChecked(bool checked) {
    const auto set = [&] { static_cast<TRadioButton*>(GetControl())->SetChecked(checked); };
    WhileAlive(GetControl(), set, [&] { PlaceTabStop(); });
}

std::optional<TRect> TRadioButtonFormControlObj::FocusRect() const {
    return HasFocus() ? std::optional(TRect{-3, -2, 16, 17}) : std::nullopt;
}

void TRadioButtonFormControlObj::ButtonClick() {
    const DestroyGuard guard(GetControl());
    PlaceTabStop();
    const auto others = Name_.isEmpty() ? decltype(TRadioGroup::Buttons)() : Group().Buttons;
    for (TRadioButtonFormControlObj* radio : others) {
        if (radio == this || !radio->Checked())
            continue;
        radio->SetChecked(false);
        if (!guard.Fired())
            radio->TellChange();
        if (guard.Fired())
            return;
    }
    ControlClick();
}

void TRadioButtonFormControlObj::ArrowKey(int& key, TShiftState shift) {
    const int step = key == VK_LEFT || key == VK_UP ? -1 : key == VK_RIGHT || key == VK_DOWN ? 1 : 0;
    if (step == 0) {
        if (key != VK_SPACE)
            Document_.Host.DocumentKeyDown(key, shift);
        return;
    }
    key = 0;
    const std::vector<TRadioButtonFormControlObj*>& group = Group().Buttons;
    const auto isOutside = [&](qsizetype i) { return i < 0 || i >= qsizetype(group.size()); };
    qsizetype next = std::find(group.begin(), group.end(), this) - group.begin() + step;
    while (!isOutside(next) && !group[size_t(next)]->GetControl()->CanFocus())
        next += step;
    if (isOutside(next))
        return;
    auto* radio = static_cast<TRadioButton*>(group[size_t(next)]->GetControl());
    WhileAlive(
        radio, [&] { radio->TakeFocus(TFocusReason::Key); },
        [&] {
            if (!Name_.isEmpty()) // else the buttons don't exclude each other
                radio->SetChecked(true);
        });
}

// A picture that submits

TImageFormControlObj::TImageFormControlObj(TBuildContext& context, const TAttributeList& attributes,
                                           int position, TImageObj& image)
    : TFormControlObj(context, attributes, position), Image_(image) {
    auto button = NewOwned<TButton>(nullptr); // only takes the focus
    button->OnClick = [this](QObject*) { ClickAt(Image_.LastPoint); };
    SetControl(std::move(button), {1, 1});
}

void TImageFormControlObj::ApplyStyle(const TProperties& style) {
    TFormControlObj::ApplyStyle(style);
    Image_.ApplyStyle(style);
}

bool TImageFormControlObj::GetSubmission(int index, QString& text) const {
    if (!Place_ || index > 1)
        return false;
    const QString prefix = Name_.isEmpty() ? QString() : Name_ + QLatin1Char('.');
    text =
        prefix + (index == 0 ? QStringLiteral("x=%1").arg(Place_->X) : QStringLiteral("y=%1").arg(Place_->Y));
    return true;
}

void TImageFormControlObj::ClickAt(TPoint place) {
    const DestroyGuard guard(GetControl());
    if (GetControl()->CanFocus())
        GetControl()->SetFocus();
    if (!guard.Fired())
        ControlClick();
    if (guard.Fired() || Disabled_)
        return;
    Place_ = place;
    Form_.Submit({});
    if (!guard.Fired())
        Place_.reset();
}

// Making controls

TFormControlObj& NewFormControl(TBuildContext& context, TFormControlKind kind,
                                const TAttributeList& attributes, int position) {
    using TKind = TFormControlKind;
    using TButtonKind = TButtonFormControlObj::TButtonKind;
    switch (kind) {
    case TKind::Submit:
    case TKind::Reset:
    case TKind::Button:
        return Added(std::make_unique<TButtonFormControlObj>(context, attributes, position,
                                                             kind == TKind::Submit  ? TButtonKind::Submit
                                                             : kind == TKind::Reset ? TButtonKind::Reset
                                                                                    : TButtonKind::Button));
    case TKind::CheckBox:
        return Added(std::make_unique<TCheckBoxFormControlObj>(context, attributes, position));
    case TKind::Radio:
        return Added(std::make_unique<TRadioButtonFormControlObj>(context, attributes, position));
    case TKind::Hidden:
        return Added(std::make_unique<THiddenFormControlObj>(context, attributes, position));
    case TKind::ListBox:
    case TKind::ComboBox:
        return Added(
            std::make_unique<TListFormControlObj>(context, attributes, position, kind == TKind::ComboBox));
    case TKind::TextArea:
        return Added(std::make_unique<TTextAreaFormControlObj>(context, attributes, position));
    default:
        return Added(
            std::make_unique<TEditFormControlObj>(context, attributes, position, kind == TKind::Password));
    }
}

TFormControlObj& NewBrowseButton(TBuildContext& context, const TAttributeList& attributes, int position,
                                 TFormControlObj& edit) {
    return Added(std::make_unique<TButtonFormControlObj>(context, attributes, position,
                                                         TButtonFormControlObj::TButtonKind::Browse, &edit));
}

TFormControlObj& NewImageControl(TBuildContext& context, const TAttributeList& attributes, int position,
                                 TImageObj& image) {
    return Added(std::make_unique<TImageFormControlObj>(context, attributes, position, image));
}

void ClickImageControl(TFormControlObj& control, TPoint place) {
    static_cast<TImageFormControlObj&>(control).ClickAt(place);
}
