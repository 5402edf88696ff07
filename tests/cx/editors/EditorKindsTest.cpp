#include "EditorKinds.h"
#include "Application.h"
#include "Buttons.h"
#include "Dice.h"
#include "FormText.h"
#include "Handlers.h"
#include "Panels.h"
#include "cxDropDownEdit.h"
#include "cxMaskEdit.h"
#include "cxVariants.h"

// What holds for every kind of editors.

namespace {

class TSharedSettings : public TcxEditRepositoryItem {
public:
    using TcxEditRepositoryItem::Create;
    void Create(TComponent* owner, ClassOf<TcxCustomEditProperties> kind) {
        Kind_ = kind;
        Create(owner);
    }
    ClassOf<TcxCustomEditProperties> ItemPropertiesClass() const override { return Kind_; }

private:
    ClassOf<TcxCustomEditProperties> Kind_;
};

TEST_F(EditorKindsTest, AreKnownByName) {
    EXPECT_TRUE(RegisteredEditProperties().ClassNamed("TcxTextEditProperties"));
    EXPECT_FALSE(RegisteredEditProperties().ClassNamed("tcxtexteditproperties"));
}

TEST_F(EditorKindsTest, ComeBackFromAForm) {
    auto* controller = New<TcxEditStyleController>(Form.get());
    controller->SetName("Thick");
    controller->Style()->SetBorderStyle(ebsThick);
    for (const auto kind : Kinds()) {
        SCOPED_TRACE(kind.Name().toStdString());
        TcxCustomEdit* usual = AddEdit(kind);
        TcxCustomEdit* edit = AddEdit(kind);
        edit->SetName("Editor");
        edit->OwnProperties()->SetReadOnly(true);
        edit->OwnProperties()->Alignment()->SetHorz(taCenter);
        edit->SetAutoSize(false);
        edit->SetHeight(77);
        edit->Font()->SetHeight(-20);
        const bool storesButtons = edit->OwnProperties()->StoresProperty("Buttons");
        if (storesButtons)
            static_cast<TcxEditButton*>(edit->OwnProperties()->Buttons()->Add())->SetWidth(33);
        edit->Style()->SetStyleController(controller);
        edit->Style()->SetBorderStyle(usual->Style()->BorderStyle()); // not as the controller says
        const QString text = WriteFormText(Form.get());
        const Owned<TForm> copy = NewOwned<TForm>(nullptr);
        ReadFormText(text, copy.get());
        EXPECT_EQ(WriteFormText(copy.get()), text);
        const auto* read = qobject_cast<TcxCustomEdit*>(copy->FindComponent("Editor"));
        ASSERT_TRUE(read);
        EXPECT_TRUE(read->OwnProperties()->ReadOnly());
        EXPECT_EQ(read->Height(), 77);
        EXPECT_EQ(read->Font()->Height(), -20);
        EXPECT_EQ(read->OwnProperties()->Alignment()->Horz(), taCenter);
        const TcxEditButtons& buttons = *read->OwnProperties()->Buttons();
        EXPECT_EQ(buttons.Count(), edit->OwnProperties()->Buttons()->Count());
        EXPECT_TRUE(!storesButtons || buttons.ButtonByIndex(buttons.Count() - 1)->Width() == 33);
        EXPECT_EQ(read->Style()->StyleController()->Style()->BorderStyle(), ebsThick);
        EXPECT_EQ(read->Style()->BorderStyle(), usual->Style()->BorderStyle());
        Free(edit);
        Free(usual);
    }
}

TEST_F(EditorKindsTest, LookTheSameWhenTheirWindowsAreMadeAnew) {
    Form->SetColor(clSkyBlue);
    Add<TcxTextEdit>({10, 250, 130, 275}); // has the focus
    Form->Show();
    for (const auto kind : Kinds()) {
        TcxCustomEdit* edit = AddEdit(kind);
        desktop.Process();
        const QImage picture = desktop.Picture(Form->Handle());
        Form->RecreateWnd();
        desktop.Process();
        EXPECT_EQ(desktop.Picture(Form->Handle()), picture) << kind.Name().toStdString();
        Free(edit);
    }
}

// He types on where he was, and nobody has asked him about half a text.
TEST_F(EditorKindsTest, WaitWhileTheUserLooksIntoAnotherProgram) {
    TcxTextEdit* other = Add<TcxTextEdit>({10, 100, 130, 125});
    Form->Show();
    for (const bool posts : {false, true})
        for (const auto kind : Kinds()) {
            SCOPED_TRACE((kind.Name() + (posts ? " posts" : "")).toStdString());
            QString typed[2];
            for (const bool looksAway : {false, true}) {
                other->SetFocus();
                TcxCustomEdit* edit = AddEdit(kind);
                edit->OwnProperties()->ImmediatePost = posts;
                if (edit->CanFocus())
                    edit->SetFocus();
                desktop.Type("12");
                desktop.Key(VK_LEFT);
                int asked = 0;
                edit->OwnProperties()->OnValidate = [&](auto&&...) { ++asked; };
                edit->OnExit = [&](QObject*) { ++asked; };
                if (looksAway) {
                    const HWND own = GetActiveWindow(); // perhaps what has dropped down
                    desktop.Activate(NoWindow);
                    desktop.Activate(own);
                }
                EXPECT_EQ(asked, 0);
                EXPECT_TRUE(desktop.MessageBoxes.empty());
                desktop.Type("0");
                typed[looksAway] = edit->DisplayText();
                edit->SetEditValue(TVariant::Null());
                Free(edit);
            }
            EXPECT_EQ(typed[1], typed[0]);
        }
}

static bool TakesWords(const TcxCustomTextEdit& edit) {
    const auto* masked = qobject_cast<const TcxCustomMaskEditProperties*>(edit.CurrentTextProperties());
    return !edit.CurrentTextProperties()->NumberDecimals() && !(masked && masked->ReadsFreeText());
}

// "-12" isn't "12-", also where words are read from the right.
TEST_F(EditorKindsTest, ReadNumbersAndDatesFromTheLeft) {
    UseTestFont(false);
    Form->Font()->SetName("DejaVu Sans");
    auto* other = Add<TcxTextEdit>({10, 100, 130, 125});
    Form->Show();
    const auto textOf = [&](TcxCustomEdit* edit,
                            TcxCustomEdit* focused) { // a picture, without what is beside it
        focused->SetFocus();
        DestroyCaret(GetFocus());
        desktop.Process();
        const TRect inside = edit->EditViewInfo().InnerRect.Moved(edit->Left(), edit->Top());
        const QImage seen =
            desktop.Picture(Form->Handle()).copy(inside.Left, inside.Top, inside.Width(), inside.Height());
        QRect text;
        for (int y = 0; y < seen.height(); ++y)
            for (int x = 0; x < seen.width(); ++x)
                if (seen.pixel(x, y) != seen.pixel(0, 0))
                    text |= QRect(x, y, 1, 1);
        return seen.copy(text);
    };
    for (const auto kind : Kinds())
        for (const TVariant& value : {TVariant(-12), TVariant::Date(45322.4)}) {
            QList<QImage> looks[2];
            QString shown;
            for (const TBiDiMode mode : {bdLeftToRight, bdRightToLeft}) {
                Form->SetBiDiMode(mode);
                TcxCustomEdit* edit = AddEdit(kind, {10, 10});
                const auto* text = qobject_cast<TcxCustomTextEdit*>(edit);
                if (text && !TakesWords(*text)) {
                    edit->SetWidth(300);
                    edit->OwnProperties()->SetAutoSelect(false);
                    edit->SetEditValue(value);
                    shown = edit->DisplayText();
                    looks[mode] = {textOf(edit, other), textOf(edit, edit)};
                    desktop.Type("-3");
                    looks[mode] << textOf(edit, edit);
                }
                edit->SetEditValue(TVariant::Null());
                Free(edit);
            }
            EXPECT_EQ(looks[0], looks[1]) << (kind.Name() + ' ' + shown).toStdString();
        }
    UseTestFont(true);
}

// Whatever a handler does to the editor, the user can go on.
TEST_F(EditorKindsTest, HandlersMayDoAnything) {
    TcxTextEdit* other = Add<TcxTextEdit>({10, 100, 130, 125});
    QPointer<TcxCustomEdit> edit;
    const auto properties = [&] { return edit->OwnProperties(); };
    const THandledEvent events[] = {
        EventOf(properties, "OnChange", &TcxCustomEditProperties::OnChange),
        EventOf(properties, "OnEditValueChanged", &TcxCustomEditProperties::OnEditValueChanged),
        EventOf(properties, "OnPropertiesChanged", &TcxCustomEditProperties::OnPropertiesChanged),
        EventOf(edit, "OnEnter", &TWinControl::OnEnter),
        EventOf(edit, "OnExit", &TWinControl::OnExit),
        EventOf(properties, "OnValidate", &TcxCustomEditProperties::OnValidate),
        EventOf(properties, "OnButtonClick", &TcxCustomEditProperties::OnButtonClick),
        EventOf(edit, "OnEditing", &TcxCustomEdit::OnEditing),
        EventOf(edit, "OnKeyDown", &TWinControl::OnKeyDown),
        EventOf(edit, "OnKeyPress", &TWinControl::OnKeyPress),
    };
    const TDeeds more = {
        {"sets the value", [&] { edit->SetEditValue("7"); }},
        {"sets the properties", [&] { edit->OwnProperties()->SetReadOnly(true); }},
    };
    QImage image(2, 2, QImage::Format_RGB32);
    image.fill(Qt::red);
    Form->Show();
    std::vector<std::tuple<ClassOf<TcxCustomEditProperties>, int, QString>> masked;
    for (const auto kind : Kinds()) {
        masked.emplace_back(kind, emkStandard, "");
        if (kind.Name() == "TcxMaskEditProperties")
            masked.insert(masked.end(), {{kind, emkStandard, "(ccc)"}, {kind, emkRegExprEx, "'('.+"}});
    }
    const auto attempt = [&](const TDo& use) {
        if (edit)
            Attempt(use);
    };
    for (const auto& [kind, maskKind, mask] : masked)
        for (const THandledEvent& event : events) {
            SCOPED_TRACE((kind.Name() + ' ' + mask).toStdString());
            TryHandlers({event}, DeedsTo(edit, other, more), [&](TBadHandler& handler) {
                other->SetFocus();
                edit = AddEdit(kind);
                edit->OwnProperties()->setProperty("MaskKind", maskKind);
                edit->OwnProperties()->setProperty("EditMask", mask);
                if (edit->OwnProperties()->inherits("TcxLookupComboBoxProperties")) // without rows
                    edit->OwnProperties()->setProperty("DropDownListStyle", "lsEditList");
                edit->OwnProperties()->Buttons()->Add();
                edit->OwnProperties()->ValidateOnEnter = true;
                const bool hasOwnButtonEvent = // without a number
                    edit->OwnProperties()->property("OnButtonClick").metaType() ==
                    QMetaType::fromType<TNotifyEvent>();
                if ((event.Name == "OnValidate" && !FiresOnValidate(*edit->OwnProperties())) ||
                    (event.Name == "OnButtonClick" &&
                     (hasOwnButtonEvent || edit->EditViewInfo().ButtonAt({110, 10}) < 0)) ||
                    !edit->CanFocus() || event.Name == "OnPropertiesChanged")
                    handler.MayStaySilent();
                handler.Bind();
                attempt([&] { edit->SetEditValue("1"); });
                attempt([&] { edit->SetFocus(); });
                desktop.Type("12");
                desktop.Key(VK_BACK);
                desktop.ClipboardContent = {.Text = "5", .Image = image, .Picture = {}};
                desktop.Key('V', ssCtrl);
                desktop.Key(VK_UP);
                desktop.Key(VK_RETURN);
                desktop.Type("3");
                desktop.Key(VK_ESCAPE);
                desktop.Click(Form->Handle(), {120, 20});
                attempt([&] { edit->OwnProperties()->SetAutoSelect(false); });
                desktop.Type("4");
                attempt([&] { other->SetFocus(); });
                attempt([&] { edit->SetEditValue(TVariant::Null()); }); // half a date keeps the focus
                other->SetEditValue("");
                other->SetFocus();
                desktop.Type("x");
                EXPECT_EQ(other->Text(), "x");
                Free(edit);
            });
        }
}

// What drops down, and who has opened it, may go while the window closes.
TEST_F(EditorKindsTest, MayBeFreedWhenTheirFormIsActiveAgain) {
    Form->Show();
    for (const auto kind : Kinds()) {
        SCOPED_TRACE(kind.Name().toStdString());
        const QPointer<TcxCustomDropDownEdit> edit = qobject_cast<TcxCustomDropDownEdit*>(AddEdit(kind));
        if (!edit)
            continue;
        const QPointer<TPanel> panel = Add<TPanel>({10, 100, 130, 200});
        edit->OwnProperties()->setProperty("PopupControl", QVariant::fromValue<TControl*>(panel));
        edit->OwnProperties()->setProperty("BlobEditKind", "bekMemo");
        edit->SetFocus();
        Form->OnActivate = [&](QObject*) { Free(edit); };
        desktop.Then([] { desktop.Key(VK_ESCAPE); });
        edit->ShowPopup();
        desktop.Wait(100);
        EXPECT_TRUE(panel && panel->Parent() == Form.get());
        Form->OnActivate = nullptr;
        Free(edit);
        Free(panel);
    }
}

// What was typed into an open window, such as 7 + 5 or a memo, is given up.
TEST_F(EditorKindsTest, TellNobodyWhileTheyGo) {
    Form->Show();
    for (const auto kind : Kinds()) {
        SCOPED_TRACE(kind.Name().toStdString());
        TcxCustomEdit* edit = AddEdit(kind);
        edit->OwnProperties()->setProperty("BlobEditKind", "bekMemo");
        if (edit->CanFocus())
            edit->SetFocus();
        desktop.Key(VK_F4);
        desktop.Type("7+5");
        const auto fail = [](auto&&...) { ADD_FAILURE() << "told"; };
        edit->OnEditing = fail;
        edit->OwnProperties()->OnChange = edit->OwnProperties()->OnEditValueChanged = fail;
        edit->OwnProperties()->OnValidate = fail;
        Free(edit);
    }
}

// Whoever follows the events knows the value.
TEST_F(EditorKindsTest, TellOfEachNewValue) {
    const TSilentErrors silent;
    TDice any(11);
    auto* other = Add<TcxTextEdit>({10, 100, 130, 125});
    Form->Show();
    for (const auto kind : Kinds()) {
        SCOPED_TRACE(kind.Name().toStdString());
        TcxCustomEdit& edit = *AddEdit(kind);
        TcxCustomEditProperties& properties = *edit.OwnProperties();
        if (!properties.DetectsValueChange()) {
            Free(&edit);
            continue;
        }
        properties.ValidateOnEnter = any(2);
        int told = 0;
        bool changed = false;
        properties.OnEditValueChanged = [&](QObject*) { ++told; };
        properties.OnChange = [&](QObject*) { changed = true; };
        for (int step = 0; step < 400 && !HasFailure(); ++step) {
            const TVariant old = edit.EditValue();
            const int act = any(9);
            SCOPED_TRACE(
                QString("step %1: %2, value \"%3\"").arg(step).arg(act).arg(VarToStr(old)).toStdString());
            const QString oldText = edit.DisplayText();
            told = 0;
            changed = false;
            try {
                if (act == 0)
                    edit.SetEditValue(any(3) ? TVariant(QString::number(any(4))) : TVariant::Null());
                else if (act == 1)
                    other->SetFocus();
                else if (act == 2)
                    edit.SetFocus();
                else if (act == 3)
                    desktop.Key(std::array{VK_UP, VK_DOWN, VK_HOME, VK_PRIOR, VK_RIGHT}[any(5)]);
                else if (act == 4)
                    desktop.Key(std::array{VK_ESCAPE, VK_BACK, VK_DELETE, VK_RETURN}[any(4)]);
                else if (act == 5)
                    desktop.Click(edit.Handle(), {any(edit.Width()), any(edit.Height())});
                else if (act == 6)
                    desktop.Wheel(edit.Handle(), {20, 10}, any(2) ? 120 : -120);
                else
                    desktop.Type(QChar("01 5"[any(4)]));
            } catch (const Exception&) { // not valid
            }
            EXPECT_TRUE(changed || act < 3 || edit.DisplayText() == oldText);
            EXPECT_EQ(told > 0, !VariantsIdentical(edit.EditValue(), old))
                << VarToStr(edit.EditValue()).toStdString();
        }
        properties.OnEditValueChanged = properties.OnChange = nullptr;
        Free(&edit);
    }
}

// Enter presses the default button, which finds what was typed in the value.
TEST_F(EditorKindsTest, LeaveEnterAndEscapeToTheirDialog) {
    const TSilentErrors silent;
    auto* ok = Add<TButton>({10, 100, 80, 125});
    auto* cancel = Add<TButton>({90, 100, 160, 125});
    ok->SetDefault(true);
    cancel->Cancel = true;
    cancel->SetCaption("&Cancel");
    TcxCustomEdit* edit = nullptr;
    QString pressed;
    ok->OnClick = [&](QObject*) {
        pressed += "ok ";
        EXPECT_FALSE(edit->NeedsValidation());
        EXPECT_TRUE(edit->Focused());
    };
    cancel->OnClick = [&](QObject*) { pressed += "cancel "; };
    Form->Show();
    for (const auto kind : Kinds()) {
        SCOPED_TRACE(kind.Name().toStdString());
        edit = AddEdit(kind);
        edit->OwnProperties()->setProperty("ImmediateDropDown", false); // the list would take Enter
        const auto* text = qobject_cast<TcxCustomTextEditProperties*>(edit->OwnProperties());
        if (edit->CanFocus() && edit->TabStop() && !(text && text->IsMultiLine())) {
            edit->SetFocus();
            edit->OnExit = [](QObject*) { ADD_FAILURE() << "left"; };
            for (const bool validates : {false, true}) {
                edit->OwnProperties()->ValidateOnEnter = validates;
                desktop.Type("1");
                desktop.Key(VK_RETURN);
                desktop.Key(VK_ESCAPE);
                EXPECT_EQ(std::exchange(pressed, {}), "ok cancel ");
            }
            edit->OwnProperties()->OnValidate = [](QObject*, TVariant&, QString&, bool& error) {
                error = true;
            };
            desktop.Type("2");
            const bool refuses = edit->Modified() && FiresOnValidate(*edit->OwnProperties());
            desktop.Key(VK_RETURN);
            EXPECT_EQ(std::exchange(pressed, {}), refuses ? "" : "ok ");
            desktop.Click(cancel->Handle(), {5, 5});
            desktop.Key('C', ssAlt);
            EXPECT_EQ(std::exchange(pressed, {}), "cancel cancel ");
            edit->OnExit = nullptr;
        }
        Free(edit);
    }
}

// Properties that a repository shares are those that the control has.
TEST_F(EditorKindsTest, AnswerTheSettingsThatTheyUse) {
    for (const auto kind : Kinds()) {
        SCOPED_TRACE(kind.Name().toStdString());
        TcxCustomEdit* edit = AddEdit(kind);
        const auto item = NewOwned<TSharedSettings>(nullptr, edit->EditPropertiesClass());
        const auto properties = [edit] { return edit->property("Properties").value<QObject*>(); };
        EXPECT_EQ(properties(), edit->OwnProperties());
        auto other = NewOwned<TSharedSettings>(nullptr, edit->EditPropertiesClass());
        edit->SetRepositoryItem(other.get());
        edit->SetRepositoryItem(item.get());
        other.reset(); // it has been left
        EXPECT_EQ(properties(), item->Properties());
        item->Properties()->SetReadOnly(true);
        EXPECT_FALSE(WriteFormText(Form.get()).contains("ReadOnly")); // that is the repository's
        edit->SetRepositoryItem(nullptr);
        EXPECT_EQ(properties(), edit->OwnProperties());
        Free(edit);
    }
}

} // namespace
