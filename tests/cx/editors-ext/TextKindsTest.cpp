#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "FormText.h"
#include "Regional.h"
#include "cxButtonEdit.h"
#include "cxCalcEdit.h"
#include "cxComboBox.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxHyperLinkEdit.h"
#include "cxMRUEdit.h"
#include "cxMemo.h"
#include "cxTimeEdit.h"

// Kinds of texts that add little to a plain one.

namespace {

class ButtonEditTest : public ControlTest {
protected:
    ButtonEditTest() { RegisterClasses<TcxButtonEdit>(); }
};

TEST_F(ButtonEditTest, HasTheButtonsThatItsFormNames) {
    const Owned<TcxButtonEditProperties> alone = NewOwned<TcxButtonEditProperties>(nullptr);
    ASSERT_EQ(alone->Buttons()->Count(), 1);
    EXPECT_EQ(alone->Buttons()->ButtonByIndex(0)->Kind(), bkEllipsis);

    for (const int count : {0, 2}) {
        auto* edit = Add<TcxButtonEdit>({10, 10, 131, 31});
        edit->SetName("Edit");
        edit->Properties()->Buttons()->Clear();
        for (int i = 0; i < count; ++i)
            edit->Properties()->Buttons()->Add();
        const Owned<TForm> copy = NewOwned<TForm>(nullptr);
        ReadFormText(WriteFormText(Form.get()), copy.get());
        const auto* read = qobject_cast<TcxButtonEdit*>(copy->FindComponent("Edit"));
        ASSERT_TRUE(read);
        EXPECT_EQ(read->Properties()->Buttons()->Count(), count);
        Free(edit);
    }
}

TEST_F(ButtonEditTest, ItsKeyClicksTheDefaultButton) {
    auto* edit = Add<TcxButtonEdit>({10, 10, 131, 31});
    QList<int> clicked;
    edit->Properties()->OnButtonClick = [&](QObject*, int button) { clicked << button; };
    Form->Show();
    edit->SetFocus();
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(clicked, QList<int>());
    edit->Properties()->Buttons()->ButtonByIndex(0)->SetDefault(true);
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(clicked, QList<int>{0});
}

TEST_F(ButtonEditTest, ItsHandlerFillsWhatCanOnlyBeChosen) {
    auto* edit = Add<TcxButtonEdit>({10, 10, 131, 31});
    edit->Properties()->SetReadOnly(true);
    edit->Properties()->Buttons()->ButtonByIndex(0)->SetDefault(true);
    edit->Properties()->OnButtonClick = [&](QObject*, int) { edit->SetEditValue("Ann"); };
    Form->Show();
    edit->SetFocus();
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(edit->Text(), "Ann");
}

TEST_F(ButtonEditTest, FormsNameItsKeys) {
    RegisterClasses<TcxHyperLinkEdit>();
    const struct {
        const char* Read;
        TShortCut Key;
        const char* Written;
    } cases[] = {{"'Ctrl+D'", {'D', ssCtrl}, "'Ctrl+D'"},
                 {"'Shift+Alt+F12'", {VK_F1 + 11, ssShift | ssAlt}, "'Shift+Alt+F12'"},
                 {"16452", {'D', ssCtrl}, "'Ctrl+D'"},
                 {"32954", {0xBA, ssAlt}, "32954"}, // it has no name
                 {"''", {}, "''"},
                 {"0", {}, "''"}};
    for (const auto& [read, key, written] : cases)
        for (const char* name : {"ClickKey", "ClearKey", "StartKey"}) {
            const QString text =
                QStringLiteral("object Form: TForm object Edit: TcxHyperLinkEdit Properties.%1 = %2 end end");
            const Owned<TForm> form = NewOwned<TForm>(nullptr);
            ReadFormText(text.arg(name, read), form.get());
            const auto* edit = qobject_cast<TcxHyperLinkEdit*>(form->FindComponent("Edit"));
            EXPECT_EQ(edit->Properties()->property(name).value<TShortCut>(), key) << read;
            if (key.Key != 0 || name != std::string("ClearKey")) { // which is none of itself
                EXPECT_TRUE(
                    WriteFormText(form.get()).contains(QStringLiteral("%1 = %2\n").arg(name, written)))
                    << WriteFormText(form.get()).toStdString();
            }
        }
    for (const char* wrong : {"'Ctrl+'", "'nope'", "-1", "1.5", "True"}) {
        const Owned<TForm> form = NewOwned<TForm>(nullptr);
        EXPECT_THROW(
            ReadFormText(QStringLiteral(
                             "object Form: TForm object Edit: TcxButtonEdit Properties.ClickKey = %1 end end")
                             .arg(wrong),
                         form.get()),
            EReadError)
            << wrong;
    }
}

class HyperLinkEditTest : public ControlTest {
protected:
    HyperLinkEditTest() {
        Edit = Add<TcxHyperLinkEdit>({10, 10, 131, 31});
        Edit->SetText(Link);
        Form->Show();
        Edit->SetFocus();
    }
    const QString Link = "https://x.y ";
    TcxHyperLinkEdit* Edit = nullptr;
};

TEST_F(HyperLinkEditTest, OpensWhatItShows) {
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(desktop.Links, QStringList{Link});
    desktop.Click(Edit->Handle(), {20, 10});
    EXPECT_EQ(desktop.Links.size(), 1);
    desktop.DoubleClick(Edit->Handle(), {20, 10});
    EXPECT_EQ(desktop.Links.size(), 2);
    Edit->SetText("  ");
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(desktop.Links.size(), 2);

    int started = 0;
    Edit->SetText(Link);
    Edit->Properties()->OnStartClick = [&](QObject*) { ++started; };
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(started, 1);
    EXPECT_EQ(desktop.Links.size(), 2);
}

TEST_F(HyperLinkEditTest, ChangesItsFontWhileItIsEdited) {
    Edit->Style()->Font()->SetStyle(fsBold);
    EXPECT_EQ(Edit->InnerControl()->CurrentFont().Style(), fsBold | fsUnderline);
}

TEST_F(HyperLinkEditTest, OneClickMayBeEnough) {
    Edit->Properties()->SetSingleClick(true);
    Edit->SetCursor(crHelp);
    desktop.MoveTo(Edit->Handle(), {20, 10});
    EXPECT_EQ(Edit->Cursor(), crHandPoint);
    desktop.Drag(Edit->Handle(), {20, 10}, {70, 10});
    EXPECT_EQ(desktop.Links.size(), 0);
    desktop.Click(Edit->Handle(), {20, 10});
    EXPECT_EQ(desktop.Links.size(), 1);
    desktop.LeaveWithMouse();
    EXPECT_EQ(Edit->Cursor(), crHelp);
}

TEST_F(HyperLinkEditTest, ACellShowsTheHandFromTheClickOn) {
    const Owned<TcxHyperLinkEdit> cell = NewOwned<TcxHyperLinkEdit>(nullptr, /*isInplace*/ true);
    cell->SetVisible(false);
    cell->Properties()->SetSingleClick(true);
    cell->SetBounds(10, 60, 121, 21);
    cell->SetParent(Form.get());
    desktop.MoveTo(Form->Handle(), {30, 70});
    std::shared_ptr<TcxCustomEditData> data;
    cell->ActivateInplaceByMouse(ssLeft, {30, 70}, data);
    EXPECT_EQ(desktop.Pointer, crHandPoint);
}

class CurrencyEditTest : public ControlTest {
protected:
    CurrencyEditTest() {
        Edit = Add<TcxCurrencyEdit>({10, 10, 131, 31});
        Next = Add<TcxTextEdit>({10, 60, 131, 81});
        Form->Show();
        Edit->SetFocus();
    }
    TcxCurrencyEdit* Edit = nullptr;
    TcxTextEdit* Next = nullptr;
};

TEST_F(CurrencyEditTest, TakesOnlyAmounts) {
    const struct {
        const char* Text;
        int Place;
        const char* Typed;
        const char* Result;
        int Beeps;
    } cases[] = {{"1.23", 4, "4", "1.23", 1},    {"1.23", 0, "4", "41.23", 0},
                 {"", 0, "1E5", "1E5", 0},       {"", 0, "-5", "-5", 0},
                 {"5", 1, "-", "5", 1},          {"", 0, "+", "", 1},
                 {"1.23", 4, "e2", "1.23e2", 0}, {"", 0, "1.234,50", "1.234,50", 1},
                 {"0.125", 0, "1", "10.125", 0}, {"", 0, "1.234.567", "1.234.567", 1},
                 {"", 0, "1.2345,6", "1.23", 4}};
    for (const auto& [text, place, typed, result, beeps] : cases) {
        desktop.Beeps = 0;
        Edit->ShowDisplayValue(text);
        Edit->SetSelStart(place);
        desktop.Type(typed);
        EXPECT_EQ(Edit->DisplayText(), result);
        EXPECT_EQ(desktop.Beeps, beeps) << text << typed;
    }
}

// Typed and pasted. What is none is refused, and the old amount stands.
TEST_F(CurrencyEditTest, TakesAmountsAsTheyWereWritten) {
    const struct {
        const char *Region, *Text;
        double Value; // 7: none
        int DecimalPlaces = 2;
    } cases[] = {
        {"en_US", "1,234.50", 1234.5},     {"en_US", "1,5", 1.5},           {"en_US", "$ 12.50", 12.5},
        {"en_US", "($1,234.50)", -1234.5}, {"en_US", "1,23,4", 7},          {"en_US", "5.5", 7, 0},
        {"de_DE", "1.234,50", 1234.5},     {"de_DE", "1.5", 1.5},           {"de_DE", "12 €", 12},
        {"de_DE", "-1.234,50 €", -1234.5}, {"de_DE", "5,5", 7, 0},          {"de_DE", "5.500", 5500, 0},
        {"ja_JP", "1,234", 1234},          {"fr_FR", "1 234,50 €", 1234.5}, {"mk_MK", "12,50 ден.", 12.5},
        {"ar_EG", "٥٫٥٠ ج.م.", 5.5},       {"fr_TN", "0,125 DT", 0.125},    {"ja_JP", "¥1,234", 1234},
        {"zh_CN", "￥1,234", 1234}};
    for (const bool isPasted : {false, true})
        for (const auto& [region, text, value, decimalPlaces] : cases) {
            SCOPED_TRACE(QString("%1: %2 %3").arg(region, text).arg(isPasted).toStdString());
            SetRegional(TRegionalSettings(QLocale(region)));
            Edit->Properties()->DecimalPlaces = decimalPlaces;
            Next->SetFocus();
            Edit->SetValue(7);
            Edit->SetFocus();
            Edit->SelectAllText();
            desktop.Beeps = 0;
            desktop.ClipboardContent.Text = text;
            if (isPasted)
                desktop.Key('V', ssCtrl);
            else
                desktop.Type(text);
            EXPECT_EQ(desktop.Beeps > 0, value == 7 && (isPasted || decimalPlaces == 0));
            const bool isTold = !isPasted && value == 7;
            if (isTold)
                desktop.Answer(IDOK);
            desktop.Key(VK_TAB);
            if (isTold)
                desktop.Key(VK_ESCAPE);
            EXPECT_EQ(Edit->Value(), value);
        }
}

// With whatever their format adds.
TEST_F(CurrencyEditTest, PastesWhatItsOwnCellsShow) {
    for (const char* format : {"", ",0.00 EUR", "0.00 kg;'minus '0.00 kg"})
        for (const double value : {1234.5, -0.25}) {
            Edit->Properties()->SetDisplayFormat(format);
            Edit->SetValue(value);
            Next->SetFocus();
            desktop.ClipboardContent.Text = Edit->DisplayText();
            Edit->SetValue(7);
            Edit->SetFocus();
            Edit->SelectAllText();
            desktop.Key('V', ssCtrl);
            Next->SetFocus();
            EXPECT_EQ(Edit->Value(), value) << desktop.ClipboardContent.Text.toStdString();
        }
}

TEST_F(CurrencyEditTest, PastesOnlyAmounts) {
    Edit->SetValue(5);
    Edit->SelectAllText();
    desktop.ClipboardContent.Text = "12x";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Edit->DisplayText(), "5");
    EXPECT_EQ(Edit->SelText(), "5");
    desktop.ClipboardContent.Text = "";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Edit->SelText(), "5");
    desktop.ClipboardContent.Text = "12";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Edit->DisplayText(), "12");
    Next->SetFocus();
    EXPECT_EQ(Edit->Value(), 12);
}

TEST_F(CurrencyEditTest, ShowsMoneyWhileItIsNotEdited) {
    Edit->SetValue(-1234.5);
    EXPECT_EQ(Edit->DisplayText(), "-1234.5");
    Next->SetFocus();
    EXPECT_EQ(Edit->DisplayText(), "($1,234.50)");

    Edit->Properties()->SetDisplayFormat(",0.00 EUR"); // that can't be typed
    EXPECT_EQ(Edit->DisplayText(), "-1,234.50 EUR");
    Edit->SetFocus();
    EXPECT_EQ(Edit->DisplayText(), "-1234.5");
}

// "$1,234.50" becomes "1234.5", and may stand at another side. The digit that was seen under the mouse
// counts.
TEST_F(CurrencyEditTest, TypesAtTheDigitThatWasClicked) {
    const auto& inner = static_cast<TCustomEdit&>(*Edit->InnerControl());
    for (const TAlignment side : {taLeftJustify, taRightJustify, taCenter}) {
        Next->SetFocus();
        Edit->Properties()->Alignment()->SetHorz(side);
        Edit->SetValue(1234.5);
        const int room = inner.TextRect().Width() - 90;
        const int left = side == taLeftJustify ? 0 : side == taRightJustify ? room : room / 2;
        desktop.Click(Edit->Handle(), {inner.Left() + left + 41, 10});
        desktop.Type("9");
        desktop.Key(VK_TAB);
        EXPECT_EQ(Edit->Value(), 12934.5) << side;
    }
}

// Though the currency, the format or what can be typed has no place for them.
TEST_F(CurrencyEditTest, KeepsAllDecimals) {
    SetRegional(TRegionalSettings(QLocale("ja_JP")));
    for (const char* shown : {"￥12.345", "12.3"}) {
        Edit->SetValue(2.345);
        Next->SetFocus();
        Edit->SetFocus();
        Edit->SetSelStart(0);
        desktop.Type("1");
        Next->SetFocus();
        EXPECT_EQ(Edit->Value(), 12.345);
        EXPECT_EQ(Edit->DisplayText(), shown);
        Edit->Properties()->SetDisplayFormat("0.0");
        Edit->Properties()->DecimalPlaces = 0;
    }
}

TEST_F(CurrencyEditTest, MayBeEmpty) {
    Edit->Properties()->SetNullString("none");
    for (const bool nullable : {true, false}) {
        Edit->Properties()->SetNullable(nullable);
        Edit->SetValue(7);
        Edit->SetFocus();
        Edit->SelectAllText();
        desktop.Key(VK_DELETE);
        Next->SetFocus();
        EXPECT_EQ(Edit->EditValue().Kind(), nullable ? TVarKind::Null : TVarKind::Currency);
    }
    Edit->SetEditValue(TVariant::Null());
    EXPECT_EQ(Edit->DisplayText(), "0");
    Edit->Properties()->SetNullable(true);
    EXPECT_EQ(Edit->DisplayText(), "none");
    Edit->SetEditValue("letters");
    EXPECT_EQ(Edit->Value(), 0);

    Edit->Properties()->SetMaxValue(100);
    Edit->SetValue(500);
    EXPECT_EQ(Edit->Value(), 100);
}

class MRUEditTest : public ControlTest {
protected:
    MRUEditTest() {
        Edit = Add<TcxCustomMRUEdit>({10, 10, 131, 31});
        Next = Add<TcxTextEdit>({10, 60, 131, 81});
        Form->Show();
    }
    const std::vector<TcxEditButtonViewInfo>& EditButtons() const { return Edit->EditViewInfo().Buttons; }
    QStringList Post(const QString& text) {
        Edit->SetFocus();
        Edit->SelectAllText();
        desktop.Type(text);
        Next->SetFocus();
        return Edit->Properties()->LookupItems()->ToStringList();
    }

    TcxCustomMRUEdit* Edit = nullptr;
    TcxTextEdit* Next = nullptr;
};

TEST_F(MRUEditTest, RemembersWhatWasEntered) {
    Edit->Properties()->ImmediateDropDown = false;
    Edit->Properties()->SetMaxItemCount(2);
    for (const char* text : {"one", "two", "three"})
        Post(text);
    EXPECT_EQ(Post("ONE"), (QStringList{"ONE", "three"}));
    Edit->Properties()->LookupItems()->PutObject(1, Next);
    EXPECT_EQ(Post("THREE"), (QStringList{"three", "ONE"}));
    EXPECT_EQ(Edit->Properties()->LookupItems()->GetObject(0), Next);
    Edit->Properties()->SetMaxItemCount(-5);
    EXPECT_EQ(Edit->Properties()->MaxItemCount(), 0);
    EXPECT_EQ(Post("four"), (QStringList{"four", "three", "ONE"}));
}

TEST_F(MRUEditTest, SteppingDoesNotReorder) {
    Edit->Properties()->ImmediatePost = true;
    Edit->Properties()->LookupItems()->AddStrings({"a", "b", "c"});
    Edit->SetFocus();
    for (const char* text : {"a", "b"}) {
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Edit->Text(), text);
    }
    EXPECT_EQ(Edit->Properties()->LookupItems()->ToStringList(), (QStringList{"a", "b", "c"}));
}

TEST_F(MRUEditTest, ACellPutsAChosenEntryOnTop) {
    const Owned<TcxCustomMRUEdit> cell = NewOwned<TcxCustomMRUEdit>(nullptr, /*isInplace*/ true);
    cell->Properties()->ImmediatePost = true;
    cell->Properties()->LookupItems()->AddStrings({"a", "b", "c"});
    cell->SetBounds(10, 110, 121, 21);
    cell->SetParent(Form.get());
    std::shared_ptr<TcxCustomEditData> data;
    cell->ActivateInplace(data);
    for (const int key : {VK_F4, VK_DOWN, VK_DOWN, VK_RETURN})
        desktop.Key(key);
    EXPECT_EQ(cell->Text(), "b");
    EXPECT_EQ(cell->Properties()->LookupItems()->ToStringList(), (QStringList{"b", "a", "c"}));
}

TEST_F(MRUEditTest, HasAButtonOfItsOwn) {
    int clicks = 0;
    Edit->Properties()->OnButtonClick = [&](QObject*) { ++clicks; };
    Edit->SetFocus();
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(clicks, 1);
    const std::vector<TcxEditButtonViewInfo> buttons = EditButtons(); // which the mouse computes anew
    for (const TcxEditButtonViewInfo& button : buttons)
        desktop.Click(Edit->Handle(), button.Bounds.TopLeft() + TPoint{4, 4});
    EXPECT_EQ(clicks, 2);
    Edit->Properties()->SetShowEllipsis(false);
    EXPECT_EQ(EditButtons().size(), 1u);
    Edit->Properties()->SetShowEllipsis(true);
    ASSERT_EQ(EditButtons().size(), 2u);
    EXPECT_EQ(EditButtons()[1].Kind, bkEllipsis);
}

TEST_F(MRUEditTest, AFormKeepsThePictureOfItsButton) {
    RegisterClasses<TcxCustomMRUEdit, TcxTextEdit>();
    Edit->SetName("Edit");
    const Owned<TBitmap> picture = NewOwned<TBitmap>();
    picture->SetSize(8, 8);
    Edit->Properties()->SetButtonGlyph(picture.get());
    for (const bool showsEllipsis : {true, false}) { // it is on the button that drops the list down else
        Edit->Properties()->SetShowEllipsis(showsEllipsis);
        const Owned<TForm> copy = NewOwned<TForm>(nullptr);
        ReadFormText(WriteFormText(Form.get()), copy.get());
        const auto* read = qobject_cast<TcxCustomMRUEdit*>(copy->FindComponent("Edit"));
        ASSERT_TRUE(read);
        EXPECT_EQ(read->Properties()->ButtonGlyph()->Width(), 8) << showsEllipsis;
    }
}

class TextKindsTest : public ControlTest {
protected:
    // By `set`, which takes a number.
    template <class TEdit, class TSet>
    void ExpectEscReturnsToWhatIsSet(TSet set) {
        SCOPED_TRACE(TEdit::staticMetaObject.className());
        auto* edit = Add<TEdit>({10, 10, 131, 31});
        set(*edit, 1);
        edit->SetFocus();
        for (const int number : {2, 4}) { // the second time over what the user has typed
            set(*edit, number);
            const QString shown = edit->DisplayText();
            for (const char* typed : {"3", "5"}) {
                edit->SelectAllText();
                desktop.Type(typed);
                EXPECT_NE(edit->DisplayText(), shown);
                desktop.Key(VK_ESCAPE);
                EXPECT_EQ(edit->DisplayText(), shown);
            }
            desktop.Type("6");
        }
        Free(edit);
    }
};

TEST_F(TextKindsTest, EscReturnsToWhatTheProgramHasSetByAnyProperty) {
    Form->Show();
    ExpectEscReturnsToWhatIsSet<TcxDateEdit>(
        [](TcxDateEdit& edit, int number) { edit.SetDate(EncodeDate(2024, number, 1)); });
    ExpectEscReturnsToWhatIsSet<TcxTimeEdit>(
        [](TcxTimeEdit& edit, int number) { edit.SetTime(number / 24.0); });
    ExpectEscReturnsToWhatIsSet<TcxSpinEdit>([](TcxSpinEdit& edit, int number) { edit.SetValue(number); });
    ExpectEscReturnsToWhatIsSet<TcxCalcEdit>([](TcxCalcEdit& edit, int number) { edit.SetValue(number); });
    ExpectEscReturnsToWhatIsSet<TcxCurrencyEdit>(
        [](TcxCurrencyEdit& edit, int number) { edit.SetValue(number); });
    ExpectEscReturnsToWhatIsSet<TcxMemo>(
        [](TcxMemo& edit, int number) { edit.Lines()->Add(QString::number(number)); });
    ExpectEscReturnsToWhatIsSet<TcxTextEdit>(
        [](TcxTextEdit& edit, int number) { edit.InsertTextAtSelection(QString::number(number)); });
    ExpectEscReturnsToWhatIsSet<TcxComboBox>([](TcxComboBox& edit, int number) {
        edit.Properties()->ImmediateDropDown = false;
        edit.Properties()->Items()->SetText("a\nb\nc\nd\ne");
        edit.SelectItemIndex(number);
    });
}

TEST_F(TextKindsTest, MayDieInTheirEvents) {
    FreeInEachEvent<TcxButtonEdit>();
    FreeInEachEvent<TcxHyperLinkEdit>([](TcxHyperLinkEdit& edit) { edit.SetText("x"); });
    FreeInEachEvent<TcxCurrencyEdit>();
    FreeInEachEvent<TcxCustomMRUEdit>(
        [](TcxCustomMRUEdit& edit) { edit.Properties()->LookupItems()->Add("x"); });
}

} // namespace
