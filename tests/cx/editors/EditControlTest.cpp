#include "../core/ControlFixture.h"
#include "Buttons.h"
#include "FormText.h"
#include "Handlers.h"
#include "ListBoxes.h"
#include "cxCheckBox.h"
#include "cxComboBox.h"
#include "cxInplaceEdits.h"
#include "cxSpinEdit.h"
#include "cxTextEdit.h"
#include "cxVariants.h"

// What all editors do with values, keys and focus, shown on those of text.

namespace {

class TAmountProperties : public TcxTextEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TAmountProperties() = default;
    bool HasNumericValue() const override { return true; }
    QString DefaultDisplayFormat() const override { return QStringLiteral("$0.00"); }
};

class TAmountEdit : public TcxTextEdit {
    Q_OBJECT

public:
    Q_INVOKABLE TAmountEdit() = default;
    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override {
        return ClassOf<TcxCustomEditProperties>::Of<TAmountProperties>();
    }
};

// Keeps a letter from the control inside.
class TChoosyEdit : public TcxTextEdit {
public:
    bool TakeInnerMessage(TMessage& message) override {
        return message.Msg == WM_CHAR && message.Char == 'x';
    }
};

// Knows only digits.
class TDigits : public TcxCustomEditDefaultValuesProvider {
public:
    bool DataIsValidChar(QChar character) const override { return character.isDigit(); }
    int DataTextSize() const override { return Size; }

    int Size = 0;
};

// Keeps a name, and may refuse another one.
class TNameBinding : public TcxEditDataBinding {
public:
    using TcxEditDataBinding::TcxEditDataBinding;
    bool AllowsEditing() override { return IsFree; }
    void UpdateDisplayValue() override { Edit_.SetEditValue(Name); }
    void StoreValue(const TVariant& value) override {
        if (!TakesValue)
            throw EAbort();
        Name = value;
    }

    TVariant Name = "Ann";
    bool IsFree = true;
    bool TakesValue = true;
};

class TNameEdit : public TcxTextEdit {
public:
    TNameBinding* Binding = nullptr;

protected:
    std::unique_ptr<TcxEditDataBinding> CreateDataBinding() override {
        auto binding = std::make_unique<TNameBinding>(*this);
        Binding = binding.get();
        return binding;
    }
};

// Its numbers are shown by a handler.
class THandledNumbers : public TcxCustomEditDefaultValuesProvider {
public:
    bool DataTakesAnyChar() const override { return true; }
};

class TTextItem : public TcxEditRepositoryItem {
    Q_OBJECT

public:
    Q_INVOKABLE TTextItem() = default;
    ClassOf<TcxCustomEditProperties> ItemPropertiesClass() const override {
        return ClassOf<TcxCustomEditProperties>::Of<TcxTextEditProperties>();
    }
};

class EditControlTest : public ControlTest {
protected:
    EditControlTest() {
        Next = Add<TcxTextEdit>({10, 60, 131, 90});
        Edit = Add<TcxTextEdit>({10, 10, 131, 40});
        Form->Show();
        Edit->SetFocus();
    }

    TcxTextEdit* Edit = nullptr;
    TcxTextEdit* Next = nullptr;
};

TEST_F(EditControlTest, ShowsNumbersInTheirFormatOnceItIsLeft) {
    auto* amount = Add<TAmountEdit>({10, 110, 131, 140});
    amount->SetEditValue(5);
    EXPECT_EQ(amount->Text(), "$5.00");
    amount->SetFocus();
    EXPECT_EQ(amount->Text(), "5");
    desktop.Type("12");
    Next->SetFocus();
    EXPECT_EQ(amount->Text(), "$12.00");
    EXPECT_FALSE(amount->Modified());
    amount->OnExit = [&](QObject*) { amount->SetEditValue(13); };
    amount->SetFocus();
    Next->SetFocus();
    EXPECT_EQ(amount->Text(), "$13.00");
    amount->OnExit = [](QObject*) { throw EAbort(); };
    amount->SetFocus();
    EXPECT_THROW(Next->SetFocus(), EAbort);
    EXPECT_TRUE(amount->Focused());
    EXPECT_EQ(amount->Text(), "13");
    amount->OnExit = nullptr;

    amount->Properties()->SetDisplayFormat("0.00");
    EXPECT_EQ(amount->Text(), "13.00");
    const auto data = NewOwned<THandledNumbers>(nullptr);
    amount->Properties()->AttachDefaultValuesProvider(data.get());
    EXPECT_EQ(amount->Text(), "13");
}

TEST_F(EditControlTest, ChangesTheDataThatItIsBoundTo) {
    auto* edit = Add<TNameEdit>({10, 110, 131, 140});
    TNameBinding& data = *edit->Binding;
    edit->SetFocus();
    data.IsFree = false;
    desktop.Type("x");
    EXPECT_EQ(edit->Text(), "Ann");
    data.IsFree = true;
    edit->SelectAllText();
    desktop.Type("Bob");
    data.TakesValue = false;
    edit->Properties()->BeepOnError = true;
    EXPECT_THROW(Next->SetFocus(), EAbort);
    desktop.Click(Next->Handle(), {5, 5});
    EXPECT_TRUE(edit->Focused());
    EXPECT_EQ(edit->SelText(), "Bob");
    EXPECT_EQ(desktop.Beeps, 2);
    data.TakesValue = true;
    Next->SetFocus();
    EXPECT_EQ(data.Name, "Bob");
    EXPECT_EQ(edit->Text(), "Bob");
}

TEST_F(EditControlTest, StoresWhatAHandlerMakesOfTheTypedText) {
    auto* edit = Add<TNameEdit>({10, 110, 131, 140});
    edit->Properties()->OnChange = [=](QObject*) { edit->SetText(edit->Text().toUpper()); };
    edit->SetFocus();
    desktop.Type("bob");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(edit->Text(), "ANN");
    Next->SetFocus();
    EXPECT_EQ(edit->Binding->Name, "Ann");
    edit->SetFocus();
    desktop.Type("bob");
    Next->SetFocus();
    EXPECT_EQ(edit->Binding->Name, "BOB");
    edit->Properties()->OnChange = [this](QObject*) { Next->SetFocus(); };
    edit->SetFocus();
    desktop.Type("x");
    EXPECT_EQ(edit->Binding->Name, "x");
    EXPECT_FALSE(edit->Modified());

    edit->Properties()->OnChange = nullptr;
    edit->Properties()->OnEditValueChanged = [=](QObject*) { // as the edit is left
        edit->SetEditValue(VarToStr(edit->EditValue()).toUpper());
    };
    edit->SetFocus();
    desktop.Type("eve");
    Next->SetFocus();
    EXPECT_EQ(edit->Binding->Name, "EVE");
    EXPECT_EQ(edit->Text(), "EVE");
}

// The dialog closes with a text that isn't valid, and nobody is told.
TEST_F(EditControlTest, ADialogCanBeCancelledWhateverWasTyped) {
    auto* cancel = Add<TButton>({150, 10, 230, 40});
    cancel->SetCaption("&Cancel");
    cancel->Cancel = true;
    cancel->ModalResult = mrCancel;
    Edit->Properties()->OnValidate = [](QObject*, TVariant&, QString& text, bool& error) {
        error = true;
        text = "not valid";
    };
    const std::function<void()> ways[] = {
        [&] {
            desktop.Click(cancel->Handle(), {5, 5});
        },
        [] { desktop.Key('C', ssAlt); },
        [] { desktop.Key(VK_ESCAPE); },
        [&] { desktop.CloseWindow(Form->Handle()); },
    };
    for (const auto& leave : ways) {
        Form->Hide();
        desktop.Then([&] {
            Edit->SetFocus();
            desktop.Type("x");
            leave();
        });
        EXPECT_EQ(Form->ShowModal(), mrCancel);
    }
}

// A refused value is replaced only by the handler's: in its argument, or in the edit itself.
TEST_F(EditControlTest, ShowsWhatTheValidationPutsInPlace) {
    const std::pair<std::function<void(TVariant&)>, const char*> handlers[] = {
        {[](TVariant&) {}, "bad"},
        {[](TVariant& value) { value = "argument"; }, "argument"},
        {[this](TVariant&) { Edit->ShowDisplayValue("edit"); }, "edit"},
    };
    for (const auto& [handle, shown] : handlers) {
        Edit->Properties()->OnValidate = [&, &act = handle](QObject*, TVariant& value, QString&,
                                                            bool& error) {
            error = true;
            act(value);
        };
        Edit->SelectAllText();
        desktop.Type("bad");
        desktop.Answer(IDOK);
        desktop.Key(VK_TAB);
        EXPECT_TRUE(Edit->Focused());
        EXPECT_EQ(Edit->Text(), shown);
        EXPECT_EQ(Edit->SelText(), shown);
    }
    Edit->Properties()->OnValidate = [](QObject*, TVariant&, QString& text, bool& error) {
        text.clear();
        error = true;
    };
    Edit->OnExit = [](QObject*) { ADD_FAILURE() << "left, though there is only nothing to say"; };
    Next->SetFocus();
    EXPECT_TRUE(Edit->Focused());
    Edit->OnExit = nullptr;
    Edit->Properties()->OnValidate = nullptr;
}

// Its click handler reads what the edit shows.
TEST_F(EditControlTest, AButtonEndsTheEntryAlsoWhenEnterPressesIt) {
    auto* ok = Add<TButton>({150, 10, 230, 40});
    ok->SetDefault(true);
    QString read;
    ok->OnClick = [&](QObject*) { read = Edit->Text(); };
    bool refuses = false;
    Edit->Properties()->OnValidate = [&](QObject*, TVariant& value, QString&, bool& error) {
        value = "50";
        error = refuses;
    };
    const std::function<void()> ways[] = {[&] {
                                              desktop.Click(ok->Handle(), {5, 5});
                                          },
                                          [] { desktop.Key(VK_RETURN); }};
    for (const auto& press : ways)
        for (const bool refused : {false, true}) {
            refuses = refused;
            read.clear();
            Edit->SetFocus();
            Edit->SelectAllText();
            desktop.Type("99");
            if (refused)
                desktop.Answer(IDOK);
            press();
            EXPECT_EQ(Edit->Text(), "50");
            EXPECT_EQ(read, refused ? "" : "50");
            EXPECT_TRUE(!refused || Edit->SelText() == "50");
        }
    Edit->Properties()->OnValidate = nullptr;
}

// The handler has told the user in its own way.
TEST_F(EditControlTest, NothingElseActsWhileARefusedTextKeepsTheFocus) {
    QStringList log;
    const auto note = [&](const char* what) { return [&log, what](auto&&...) { log << what; }; };
    auto* ok = Add<TButton>({150, 10, 230, 40});
    ok->SetCaption("&OK");
    ok->OnClick = note("click");
    auto* check = Add<TcxCheckBox>({150, 60, 230, 90});
    check->OnClick = note("check");
    auto* radio = Add<TRadioButton>({150, 110, 230, 140});
    radio->OnClick = note("radio");
    auto* list = Add<TListBox>({250, 10, 330, 90});
    list->Items()->Add("Ann");
    list->OnClick = note("list");
    auto* spin = Add<TcxSpinEdit>({10, 110, 131, 140});
    auto* combo = Add<TcxComboBox>({10, 160, 131, 190});
    combo->Properties()->Items()->Add("Ann");
    combo->Properties()->OnInitPopup = note("popup");
    Next->Properties()->Buttons()->Add();
    Next->Properties()->OnButtonClick = note("button");

    Edit->Properties()->OnValidate = [](QObject*, TVariant&, QString& text, bool& error) {
        text.clear();
        error = true;
    };
    desktop.Type("x");
    for (TWinControl* control :
         std::initializer_list<TWinControl*>{ok, check, radio, list, spin, combo, Next}) {
        desktop.Click(control->Handle(), {control->Width() - 8, 8});
        EXPECT_TRUE(Edit->Focused());
    }
    desktop.Key('O', ssAlt);
    EXPECT_EQ(log, QStringList());
    EXPECT_EQ(spin->Text(), "0");

    Edit->Properties()->OnValidate = nullptr;
    for (TWinControl* control :
         std::initializer_list<TWinControl*>{ok, check, radio, list, spin, combo, Next})
        desktop.Click(control->Handle(), {control->Width() - 8, 8});
    desktop.Key('O', ssAlt);
    EXPECT_EQ(log, (QStringList{"click", "check", "radio", "list", "popup", "button", "click"}));
    EXPECT_NE(spin->Text(), "0");
}

TEST_F(EditControlTest, EscGivesBackWhatTheProgramShowedLast) {
    for (const char* shown : {"Ann", "Bob"}) {
        if (Edit->Text().isEmpty())
            Edit->SetEditValue(shown);
        else
            Edit->SetText(shown);
        desktop.Type("x");
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Edit->Text(), shown);
    }
}

TEST_F(EditControlTest, ClearsWithItsKeyWhatNeedsNoValidation) {
    Edit->Properties()->ClearKey = {VK_F4, {}};
    Edit->Properties()->OnValidate = [](QObject*, TVariant&, QString&, bool& error) { error = true; };
    Edit->SetEditValue("old");
    desktop.Key(VK_F4);
    EXPECT_EQ(Edit->EditValue(), TVariant::Null());
    EXPECT_TRUE(Edit->Modified());
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Next->Focused());

    auto* list = Add<TcxComboBox>({10, 110, 131, 140});
    list->Properties()->Items()->Add("Ann");
    list->Properties()->ClearKey = {VK_DELETE, {}};
    list->SetFocus();
    for (const auto style : {lsEditFixedList, lsEditList, lsFixedList}) {
        list->Properties()->SetDropDownListStyle(style);
        list->SetEditValue("Ann");
        desktop.Key(VK_DELETE);
        EXPECT_EQ(list->EditValue(), TVariant::Null()) << style;
    }
}

TEST_F(EditControlTest, ClicksItsButtonsByKeyAndTwiceByDoubleClick) {
    auto* button = static_cast<TcxEditButton*>(Edit->Properties()->Buttons()->Add());
    button->SetDefault(true);
    int clicks = 0;
    QString keys;
    Edit->Properties()->OnButtonClick = [&](QObject*, int) { ++clicks; };
    Edit->OnKeyDown = [&](QObject*, int& key, TShiftState) { keys += QString::number(key) + ' '; };
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(keys, "");
    const TRect place = Edit->EditViewInfo().Buttons.at(0).Bounds;
    int doubleClicks = 0;
    Edit->OnDblClick = [&](QObject*) { ++doubleClicks; };
    desktop.DoubleClick(Edit->Handle(), {place.Left + 3, 10});
    EXPECT_EQ(clicks, 3);
    EXPECT_EQ(doubleClicks, 0);
    desktop.DoubleClick(Edit->Handle(), {10, 10});
    EXPECT_EQ(doubleClicks, 1);
}

TEST_F(EditControlTest, AsksOnlyForWhatChangesTheText) {
    Edit->SetEditValue("Ann");
    int asked = 0;
    Edit->OnEditing = [&](QObject*, bool& allow) {
        ++asked;
        allow = false;
    };
    for (const int key : {VK_LEFT, VK_HOME, VK_RETURN, VK_ESCAPE})
        desktop.Key(key);
    desktop.Key('C', ssCtrl);
    EXPECT_EQ(asked, 0);
    desktop.Key(VK_DELETE);
    desktop.Type("x");
    desktop.ClipboardContent.Text = "x";
    Edit->PasteByUser(); // by a menu
    EXPECT_EQ(std::exchange(asked, 0), 3);
    EXPECT_EQ(Edit->Text(), "Ann");
    Edit->OnEditing = [&](QObject*, bool&) {
        ++asked;
        Edit->SetEditValue("Bob"); // too early: it isn't decided yet
    };
    desktop.Key(VK_END);
    desktop.Type("xy");
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(Edit->Text(), "Annxy");
}

// Of a form that only hides he may go on later.
TEST_F(EditControlTest, IsCheckedWhenItsDialogCloses) {
    int checked = 0;
    Edit->Properties()->OnValidate = [&](auto&&...) { ++checked; };
    for (const TModalResult result : {mrNone, mrOk}) {
        Form->Show();
        desktop.Type("x");
        Form->ModalResult = result;
        Form->Hide();
        EXPECT_EQ(checked, result == mrOk ? 1 : 0);
    }
    Form->Show();
    const QString taken = Edit->Text();
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Edit->Text(), taken);
    desktop.Type("x");
    Form->ModalResult = mrOk; // stays after a click in a window that is no dialog
    desktop.Activate(NoWindow);
    EXPECT_EQ(checked, 1);
}

TEST_F(EditControlTest, TakesOnlyCharactersThatItsDataKnows) {
    const auto digits = NewOwned<TDigits>(nullptr);
    Edit->Properties()->AttachDefaultValuesProvider(digits.get());
    Edit->Properties()->ValidChars = "-";
    desktop.Type("a1-b2");
    EXPECT_EQ(Edit->Text(), "1-2");
    Next->Properties()->AttachDefaultValuesProvider(digits.get());
    digits->Size = 4;
    digits->DoChanged();
    desktop.Type("345");
    EXPECT_EQ(Edit->Text(), "1-23");
    auto* list = Add<TcxComboBox>({10, 110, 131, 140});
    list->Properties()->SetDropDownListStyle(lsFixedList);
    list->Properties()->Items()->Add("Ann");
    list->Properties()->AttachDefaultValuesProvider(digits.get());
    list->SetFocus();
    desktop.Type("a"); // looks for an item
    EXPECT_EQ(list->Text(), "Ann");
}

// Each with its own data.
TEST_F(EditControlTest, SharesItsSettings) {
    const auto item = NewOwned<TTextItem>(nullptr);
    const auto digits = NewOwned<TDigits>(nullptr);
    Edit->OwnProperties()->AttachDefaultValuesProvider(digits.get());
    for (TcxTextEdit* edit : {Edit, Next})
        edit->SetRepositoryItem(item.get());
    digits->Size = 2;
    digits->DoChanged();
    for (const auto& [edit, text] : {std::pair{Next, "a1b2c3"}, {Edit, "12"}}) {
        edit->SetFocus();
        desktop.Type("a1b2c3");
        EXPECT_EQ(edit->Text(), text);
    }
}

// A handler that has moved the focus for the key has done its work.
TEST_F(EditControlTest, GoesOnWithTheTabKeyAlone) {
    auto* last = Add<TcxTextEdit>({10, 110, 131, 140});
    Next->SetFocus();
    desktop.Key(VK_TAB, ssCtrl);
    EXPECT_TRUE(Next->Focused());
    Next->OnKeyDown = [&](QObject*, int&, TShiftState) { Edit->SetFocus(); };
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Edit->Focused());
    int tabs = 0;
    Edit->OnKeyDown = [&](QObject*, int& key, TShiftState) { tabs += key == VK_TAB; };
    desktop.Key(VK_TAB);
    EXPECT_TRUE(last->Focused());
    EXPECT_EQ(tabs, 1);
}

// The key types nothing itself.
TEST_F(EditControlTest, TakesWhatIsComposedBehindTheKeyOfItsButton) {
    Edit->Properties()->Buttons()->Add();
    Edit->Properties()->ClickKey = {VK_F2, {}};
    QueueKeyInput({.Key = VK_F2});
    QueueComposedText({.Typed = "x"});
    desktop.Process();
    EXPECT_EQ(Edit->Text(), "x");
}

TEST_F(EditControlTest, OutlivesTheSettingsThatItUses) {
    TTextItem* item = nullptr;
    const std::pair<const char*, std::function<void(const std::function<void()>&)>> events[] = {
        {"OnChange", [&](const auto& act) { ActIn(item->Properties()->OnChange, act); }},
        {"OnEditValueChanged", [&](const auto& act) { ActIn(item->Properties()->OnEditValueChanged, act); }},
        {"OnValidate", [&](const auto& act) { ActIn(item->Properties()->OnValidate, act); }},
        {"OnButtonClick", [&](const auto& act) { ActIn(item->Properties()->OnButtonClick, act); }},
        {"OnNewLookupDisplayText",
         [&](const auto& act) {
             ActIn(static_cast<TcxTextEditProperties*>(item->Properties())->OnNewLookupDisplayText, act);
         }},
        {"OnEditing", [&](const auto& act) { ActIn(Edit->OnEditing, act); }},
        {"OnKeyDown", [&](const auto& act) { ActIn(Edit->OnKeyDown, act); }},
        {"OnKeyPress", [&](const auto& act) { ActIn(Edit->OnKeyPress, act); }},
        {"OnClick", [&](const auto& act) { ActIn(Edit->OnClick, act); }},
    };
    for (const auto& [name, bind] : events) {
        SCOPED_TRACE(name);
        Edit->SetFocus();
        item = New<TTextItem>(nullptr);
        auto* properties = static_cast<TcxTextEditProperties*>(item->Properties());
        properties->Buttons()->Add();
        properties->ValidateOnEnter = true;
        properties->LookupItems()->Add("Alpha");
        Edit->SetRepositoryItem(item);
        bool done = false;
        bind([&] {
            if (!std::exchange(done, true))
                Free(item);
        });
        desktop.Type("abb");
        desktop.Key(VK_BACK);
        desktop.Key(VK_RETURN);
        desktop.Click(Edit->Handle(), {Edit->Width() - 8, 10});
        Next->SetFocus();
        EXPECT_TRUE(done);
        EXPECT_EQ(Edit->RepositoryItem(), nullptr);
        EXPECT_TRUE(Edit->EditViewInfo().Buttons.empty()); // its own settings count again
        Edit->Properties()->Buttons()->Add();
        EXPECT_EQ(Edit->EditViewInfo().Buttons.size(), 1u);
        Edit->Properties()->Buttons()->Clear();
        Edit->OnEditing = nullptr;
        Edit->OnKeyDown = nullptr;
        Edit->OnKeyPress = nullptr;
        Edit->OnClick = nullptr;
        Edit->SetEditValue("");
    }
}

// Nor is it left, as if the user had done so.
TEST_F(EditControlTest, TakesNoSettingsWhileItGoes) {
    const auto item = NewOwned<TTextItem>(nullptr);
    Edit->SetFocus();
    desktop.Type("x");
    Edit->Properties()->OnValidate = [](auto&&...) { ADD_FAILURE() << "checked"; };
    Edit->OnExit = Edit->OnFocusSwitched = [](QObject*) { ADD_FAILURE() << "left"; };
    Next->OnEnter = [&](QObject*) { Edit->SetRepositoryItem(item.get()); };
    Free(Edit);
    EXPECT_TRUE(Next->Focused());
    item->Properties()->SetReadOnly(true);
}

TEST_F(EditControlTest, TakesWhatIsMeantForTheControlInside) {
    auto* edit = Add<TChoosyEdit>({10, 100, 130, 125});
    Form->Show();
    edit->SetFocus();
    desktop.Type("axb");
    EXPECT_EQ(edit->Text(), "ab");
}

TEST_F(EditControlTest, TellsOnceOfEachTurnOfTheWheel) {
    int turns = 0;
    Edit->OnMouseWheel = [&](auto&&...) { ++turns; };
    desktop.Wheel(Edit->Handle(), {20, 10}, 120);
    EXPECT_EQ(turns, 1);
}

TEST_F(EditControlTest, TakesTheColorOfItsParentOnlyWhereItStandsAlone) {
    Form->SetColor(clRed);
    TcxInplaceEditList list;
    const auto properties = NewOwned<TcxTextEditProperties>(nullptr);
    TcxCustomEdit* cell = list.EditForProperties(properties.get());
    cell->SetParent(Form.get());
    for (TcxCustomEdit* edit : {static_cast<TcxCustomEdit*>(Edit), cell}) {
        edit->SetParentColor(true);
        EXPECT_EQ(edit->Style()->Color(), edit->IsInplace() ? clWindow : clRed);
    }
}

} // namespace

#include "EditControlTest.moc"
