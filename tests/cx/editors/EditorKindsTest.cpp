#include "EditorKinds.h"
#include "Application.h"
#include "Buttons.h"
#include "Dice.h"
#include "FormText.h"
#include "Handlers.h"
#include "cxMaskEdit.h"
#include "cxVariants.h"

// What holds for every kind of editors.

namespace {

TEST_F(EditorKindsTest, AreKnownByName) {
    EXPECT_TRUE(RegisteredEditProperties().ClassNamed("TcxTextEditProperties"));
    EXPECT_FALSE(RegisteredEditProperties().ClassNamed("tcxtexteditproperties"));
}

TEST_F(EditorKindsTest, ComeBackFromAForm) {
    for (const auto kind : Kinds()) {
        SCOPED_TRACE(kind.Name().toStdString());
        TcxCustomEdit* edit = AddEdit(kind);
        edit->SetName("Editor");
        edit->OwnProperties()->SetReadOnly(true);
        edit->OwnProperties()->Alignment()->SetHorz(taCenter);
        const bool storesButtons = edit->OwnProperties()->StoresProperty("Buttons");
        if (storesButtons)
            static_cast<TcxEditButton*>(edit->OwnProperties()->Buttons()->Add())->SetWidth(33);
        edit->Style()->SetBorderStyle(ebsThick);
        const QString text = WriteFormText(Form.get());
        const Owned<TForm> copy = NewOwned<TForm>(nullptr);
        ReadFormText(text, copy.get());
        EXPECT_EQ(WriteFormText(copy.get()), text);
        const auto* read = qobject_cast<TcxCustomEdit*>(copy->FindComponent("Editor"));
        ASSERT_TRUE(read);
        EXPECT_TRUE(read->OwnProperties()->ReadOnly());
        EXPECT_EQ(read->OwnProperties()->Alignment()->Horz(), taCenter);
        const TcxEditButtons& buttons = *read->OwnProperties()->Buttons();
        EXPECT_EQ(buttons.Count(), edit->OwnProperties()->Buttons()->Count());
        EXPECT_TRUE(!storesButtons || buttons.ButtonByIndex(buttons.Count() - 1)->Width() == 33);
        EXPECT_EQ(read->Style()->BorderStyle(), ebsThick);
        Free(edit);
    }
}

// Whatever a handler does to the editor, the user can go on.
TEST_F(EditorKindsTest, HandlersMayDoAnything) {
    using TDo = std::function<void()>;
    using TBind = std::function<void(TcxCustomEdit&, const TDo&)>;
    const auto ofEdit = [](auto event) {
        return TBind([event](TcxCustomEdit& edit, const TDo& act) { ActIn(edit.*event, act); });
    };
    const auto ofProperties = [](auto event) {
        return TBind(
            [event](TcxCustomEdit& edit, const TDo& act) { ActIn(edit.OwnProperties()->*event, act); });
    };
    const std::pair<const char*, TBind> events[] = {
        {"OnChange", ofProperties(&TcxCustomEditProperties::OnChange)},
        {"OnEditValueChanged", ofProperties(&TcxCustomEditProperties::OnEditValueChanged)},
        {"OnPropertiesChanged", ofProperties(&TcxCustomEditProperties::OnPropertiesChanged)},
        {"OnEnter", ofEdit(&TWinControl::OnEnter)},
        {"OnExit", ofEdit(&TWinControl::OnExit)},
        {"OnValidate", ofProperties(&TcxCustomEditProperties::OnValidate)},
        {"OnButtonClick", ofProperties(&TcxCustomEditProperties::OnButtonClick)},
        {"OnEditing", ofEdit(&TcxCustomEdit::OnEditing)},
        {"OnKeyDown", ofEdit(&TWinControl::OnKeyDown)},
        {"OnKeyPress", ofEdit(&TWinControl::OnKeyPress)},
    };
    TcxTextEdit* other = Add<TcxTextEdit>({10, 100, 130, 125});
    const std::pair<const char*, std::function<void(TcxCustomEdit*)>> deeds[] = {
        {"frees", [](TcxCustomEdit* edit) { Free(edit); }},
        {"hides", [](TcxCustomEdit* edit) { edit->SetVisible(false); }},
        {"disables", [](TcxCustomEdit* edit) { edit->SetEnabled(false); }},
        {"moves the focus", [&](TcxCustomEdit*) { other->SetFocus(); }},
        {"shows a dialog",
         [](TcxCustomEdit*) {
             desktop.Answer(IDOK);
             Application().MessageBox("", "");
         }},
        {"raises", [](TcxCustomEdit*) { throw EAbort(); }},
        {"sets the value", [](TcxCustomEdit* edit) { edit->SetEditValue("7"); }},
        {"sets the properties", [](TcxCustomEdit* edit) { edit->OwnProperties()->SetReadOnly(true); }},
    };
    Form->Show();
    std::vector<std::tuple<ClassOf<TcxCustomEditProperties>, int, QString>> masked;
    for (const auto kind : Kinds()) {
        masked.emplace_back(kind, emkStandard, "");
        if (kind.Name() == "TcxMaskEditProperties")
            masked.insert(masked.end(), {{kind, emkStandard, "(ccc)"}, {kind, emkRegExprEx, "'('.+"}});
    }
    for (const auto& [kind, maskKind, mask] : masked)
        for (const auto& [eventName, bind] : events)
            for (const auto& [deedName, deed] : deeds) {
                SCOPED_TRACE(
                    QString("%1 %2 %3 in %4").arg(kind.Name(), mask, deedName, eventName).toStdString());
                other->SetFocus();
                const QPointer<TcxCustomEdit> edit = AddEdit(kind);
                edit->OwnProperties()->setProperty("MaskKind", maskKind);
                edit->OwnProperties()->setProperty("EditMask", mask);
                edit->OwnProperties()->Buttons()->Add();
                edit->OwnProperties()->ValidateOnEnter = true;
                const bool validates = edit->OwnProperties()->CanValidate();
                const bool hasButton = edit->EditViewInfo().ButtonAt({110, 10}) >= 0;
                const bool takesFocus = edit->CanFocus();
                bool done = false;
                bind(*edit, [&, &act = deed] {
                    if (!std::exchange(done, true) && edit)
                        act(edit);
                });
                const auto attempt = [&](const std::function<void()>& use) {
                    try {
                        if (edit)
                            use();
                    } catch (const std::exception&) {
                    }
                };
                attempt([&] { edit->SetEditValue("1"); });
                attempt([&] { edit->SetFocus(); });
                desktop.Type("12");
                desktop.Key(VK_BACK);
                desktop.Key(VK_UP);
                desktop.Key(VK_RETURN);
                desktop.Type("3");
                desktop.Key(VK_ESCAPE);
                desktop.Click(Form->Handle(), {120, 20});
                attempt([&] { edit->OwnProperties()->SetAutoSelect(false); });
                desktop.Type("4");
                attempt([&] { other->SetFocus(); });
                const bool neverComes = (QString(eventName) == "OnValidate" && !validates) ||
                                        (QString(eventName) == "OnButtonClick" && !hasButton) || !takesFocus;
                EXPECT_TRUE(done || neverComes || QString(eventName) == "OnPropertiesChanged");
                other->SetFocus();
                desktop.Type("x");
                EXPECT_TRUE(other->Text().contains('x'));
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

TEST_F(EditorKindsTest, LeaveEnterAndEscapeToTheirDialog) {
    auto* ok = Add<TButton>({10, 100, 80, 125});
    auto* cancel = Add<TButton>({90, 100, 160, 125});
    ok->SetDefault(true);
    cancel->Cancel = true;
    QString pressed;
    ok->OnClick = [&](QObject*) { pressed += "ok "; };
    cancel->OnClick = [&](QObject*) { pressed += "cancel "; };
    Form->Show();
    for (const auto kind : Kinds()) {
        SCOPED_TRACE(kind.Name().toStdString());
        TcxCustomEdit* edit = AddEdit(kind);
        const auto* text = qobject_cast<TcxCustomTextEditProperties*>(edit->OwnProperties());
        if (edit->CanFocus() && edit->TabStop() && !(text && text->IsMultiLine())) {
            edit->SetFocus();
            for (const bool validates : {false, true}) {
                edit->OwnProperties()->ValidateOnEnter = validates;
                desktop.Type("1");
                desktop.Key(VK_RETURN); // may only check what was typed
                desktop.Key(VK_RETURN);
                desktop.Key(VK_ESCAPE);
                EXPECT_TRUE(pressed.endsWith("ok cancel ")) << pressed.toStdString();
                pressed.clear();
            }
        }
        Free(edit);
    }
}

} // namespace
