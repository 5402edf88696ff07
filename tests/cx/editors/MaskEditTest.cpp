#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "Edits.h"
#include "Regional.h"
#include "cxComboBox.h"
#include "cxFormatController.h"
#include "cxMaskEdit.h"

namespace {

class MaskEditTest : public ControlTest {
protected:
    MaskEditTest() {
        Edit = Add<TcxMaskEdit>({10, 10, 131, 40});
        Next = Add<TcxMaskEdit>({10, 60, 131, 90});
        Edit->Properties()->BeepOnError = true;
        Edit->Properties()->OnChange = [this](QObject*) { ++Changes; };
        Form->Show();
        Edit->SetFocus();
    }
    void SetMask(const QString& mask, TcxEditMaskKind kind = emkStandard) {
        Edit->Properties()->SetMaskKind(kind);
        Edit->Properties()->SetEditMask(mask);
        Changes = 0;
    }
    void Leave() { desktop.Key(VK_TAB); }

    TcxMaskEdit* Edit = nullptr;
    TcxMaskEdit* Next = nullptr;
    int Changes = 0;
};

TEST_F(MaskEditTest, ShowsItsMaskWhileItIsEdited) {
    const struct {
        const char* Mask;
        bool AlwaysShows;
        const char *Editing, *Value, *Left;
    } cases[] = {
        {"00:00;1;_", false, "12:__", "12:  ", "12:  "},
        {"00:00;1;_", true, "12:__", "12:  ", "12:__"},
        {"+1 (90);0;_", false, "+1 (12)", "12", "12"},
    };
    Edit->Properties()->OnValidate = [](QObject*, TVariant&, QString&, bool& error) { error = false; };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Mask);
        SetMask(test.Mask);
        Edit->Properties()->SetAlwaysShowBlanksAndLiterals(test.AlwaysShows);
        Edit->SetEditValue(TVariant::Null());
        Edit->SetFocus();
        desktop.Type("12");
        EXPECT_EQ(Edit->DisplayText(), test.Editing);
        EXPECT_EQ(Edit->Text(), test.Value);
        Leave();
        EXPECT_EQ(Edit->EditValue(), TVariant(test.Value));
        EXPECT_EQ(Edit->DisplayText(), test.Left);
        EXPECT_EQ(Edit->Properties()->DisplayTextOf(Edit->EditValue()), test.Left);
        EXPECT_EQ(Edit->Text(), test.Value);
    }
}

TEST_F(MaskEditTest, TellsOnceForEachKey) {
    SetMask("'+1-'\\d\\d\\d'-'\\d\\d", emkRegExprEx);
    EXPECT_EQ(Edit->Text(), "+1-");
    desktop.Type("555");
    EXPECT_EQ(Edit->Text(), "+1-555-");
    EXPECT_EQ(Changes, 3);
    desktop.Type("x");
    EXPECT_EQ(desktop.Beeps, 1);
    EXPECT_EQ(Changes, 3);
    EXPECT_TRUE(Edit->Modified());
    desktop.Key(VK_BACK); // takes back the slip
    EXPECT_EQ(Edit->Text(), "+1-555-");
    desktop.Key(VK_BACK);
    EXPECT_EQ(Edit->Text(), "+1-55");
    desktop.Key('Z', ssCtrl); // all that was typed at once
    EXPECT_EQ(Edit->Text(), "+1-");
}

// < is Backspace, and x Delete.
TEST_F(MaskEditTest, BringsBackWhatWasTypedOverAmongFixedPlaces) {
    const struct {
        const char *Old, *Typed, *Text;
    } cases[] = {{"12:34", "9<", "12:34"},   {"12:34", "98<<", "12:34"}, {"12:34", "98<<7", "72:34"},
                 {"12:34", "987<", "98:34"}, {"", "12x", "12:__"},       {"12:34", "98x", "98:_4"},
                 {"12:34", "9<-", "12:34"},  {"12:34", "a9<", "12:34"}};
    SetMask("00:00;1;_");
    for (const auto& [old, typed, text] : cases) {
        Edit->SetEditValue(old);
        desktop.Key(VK_HOME);
        for (const QChar key : QString(typed))
            key == '<' ? desktop.Key(VK_BACK) : key == 'x' ? desktop.Key(VK_DELETE) : desktop.Type(key);
        EXPECT_EQ(Edit->DisplayText(), text) << typed;
    }
}

// A handler may show a button as soon as there is a text.
TEST_F(MaskEditTest, GoesOnWhenAHandlerChangesItsSettings) {
    auto* button = static_cast<TcxEditButton*>(Edit->Properties()->Buttons()->Add());
    SetMask("00:00;1;_");
    Edit->Properties()->OnChange = [&](QObject*) { button->SetVisible(!button->Visible()); };
    Edit->SetEditValue("12:34");
    desktop.Key(VK_HOME);
    desktop.Type("9");
    desktop.Key(VK_BACK);
    EXPECT_EQ(Edit->DisplayText(), "12:34");
    Edit->SelectAllText();
    desktop.Key(VK_DELETE);
    EXPECT_EQ(Edit->SelStart(), 0);
}

TEST_F(MaskEditTest, OutlivesAHandlerThatChangesTheMaskWhileItChanges) {
    SetMask("00:00;1;_");
    desktop.Type("12");
    Edit->Properties()->OnChange = [this](QObject*) {
        if (Edit->DisplayText() == "12-__")
            Edit->Properties()->SetEditMask("");
    };
    Edit->Properties()->SetEditMask("00-00;1;_");
    EXPECT_EQ(Edit->DisplayText(), "12-__");
}

// Nor comes back by a key that is refused.
TEST_F(MaskEditTest, ForgetsWhatWasTypedOver) {
    for (const auto kind : {emkStandard, emkRegExprEx}) {
        SetMask(kind == emkStandard ? "00;1;_" : "\\d\\d", kind);
        Edit->SetEditValue("12");
        Edit->SelectAllText();
        desktop.Type("9");
        desktop.Key(VK_BACK);
        desktop.Type("x");
        EXPECT_EQ(Edit->DisplayText(), kind == emkStandard ? "__" : "");
    }
}

// Who doesn't look at it types all of a number, also what stands there.
TEST_F(MaskEditTest, TakesItsOwnStart) {
    const struct {
        TcxEditMaskKind Kind;
        const char *Mask, *Typed, *Text;
    } cases[] = {
        {emkStandard, "+1 (000) 000-0000;1;_", "+1 (555) 123-4567", "+1 (555) 123-4567"},
        {emkStandard, "+1 (000) 000-0000;1;_", "555 123 4567", "+1 (555) 123-4567"},
        {emkStandard, "1 (000) 000-0000;1;_", "1 (555) 123-4567", "1 (555) 123-4567"},
        {emkStandard, "+1 (000) 000-0000;1;_", "+1155", "+1 (155) ___-____"},
        {emkStandard, "(000) 000-0000;1;_", "(212", "(212) ___-____"},
        {emkStandard, "(000) 000-0000;1;_", "x212", "(212) ___-____"}, // after a slip
        {emkStandard, "11-00-00;1;_", "11234", "11-11-23"},            // one too many
        {emkStandard, "(000) 000-0000;1;_", "२१२", "(212) ___-____"},
        {emkRegExprEx, "'+1-'\\d\\d\\d'-'\\d\\d", "२१२", "+1-212-"},
        {emkRegExprEx, "'+1-'\\d\\d\\d'-'\\d\\d", "+1-555-12", "+1-555-12"},
        {emkRegExprEx, "'+1-'\\d\\d\\d'-'\\d\\d", "15512", "+1-155-12"},
    };
    for (const auto& [kind, mask, typed, text] : cases)
        for (const char* old : {"", "+1 (999) 999-9999"}) {
            SCOPED_TRACE(QString("%1 %2 %3").arg(mask, typed, old).toStdString());
            SetMask(mask, kind);
            Edit->SetEditValue(old);
            Edit->SelectAllText();
            desktop.Type(typed);
            EXPECT_EQ(Edit->DisplayText(), text);
        }
    SetMask("+1 (000) 000-0000;1;_");
    Edit->SetEditValue("+1 (999) 999-9999");
    desktop.Key(VK_HOME);
    desktop.Type("+1 (555) 123-4567");
    EXPECT_EQ(Edit->DisplayText(), "+1 (555) 123-4567");

    SetMask("1 (000) 000-0000;1;_");
    Edit->SetEditValue("1 (555) 123-4567");
    Edit->SetSelStart(9); // whose number goes on there doesn't begin anew
    desktop.Type("1 23");
    EXPECT_EQ(Edit->DisplayText(), "1 (555) 112-3567");
}

TEST_F(MaskEditTest, TakesDatesAndTheirWords) {
    const struct {
        const char *Typed, *Text, *Completed;
    } cases[] = {
        {"7/4/2025", "7/4/2025", "7/4/2025"},
        {"07/04/2025", "07/04/2025", "07/04/2025"},
        {"JUL/4/2025", "Jul/4/2025", "Jul/4/2025"},
        {"today+3", "today+3", "today+3"},
        {"eom", "eom", "eom"},
        {"today-99999", "today-9999", "today-9999"},
        {"13/1/2024", "1/1/2024", "1/1/2024"},
        {"1/32/2024", "1/3/2024", "1/3/2024"},
        {"7042025", "7", "7/04/2025"},
        {"12", "12", "12/"},
    };
    const QString mask = FormatControllerInstance().RegExprDateEditMask();
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Typed);
        for (const TcxEditMaskKind kind : {emkRegExpr, emkRegExprEx}) {
            SetMask(mask, kind);
            Edit->SetEditValue(TVariant::Null());
            desktop.Type(test.Typed);
            EXPECT_EQ(Edit->Text(), kind == emkRegExpr ? test.Text : test.Completed);
        }
    }
}

TEST_F(MaskEditTest, IsLeftWhenItsTextIsComplete) {
    SetMask("00-00");
    Leave();
    EXPECT_TRUE(Next->Focused()); // nothing was typed
    Edit->SetFocus();
    desktop.Key('A', ssCtrl);
    desktop.Key(VK_DELETE);
    Leave();
    EXPECT_TRUE(Next->Focused()); // nor deleted
    Edit->SetFocus();
    desktop.Type("123");
    desktop.Answer(IDOK);
    Leave();
    ASSERT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_EQ(desktop.MessageBoxes[0].Text, "The edit value is invalid");
    EXPECT_TRUE(Edit->Focused());
    desktop.Type("9876");
    Leave();
    EXPECT_TRUE(Next->Focused());
    EXPECT_EQ(Edit->EditValue(), TVariant("98-76"));
}

TEST_F(MaskEditTest, MovesWithKeysAndMouse) {
    SetMask("00-00");
    Edit->SetEditValue("12-34");
    QString host;
    Edit->OnHostKeyDown = [&](QObject*, int& key, TShiftState) { host += QString::number(key) + ' '; };
    const auto state = [&] {
        return QString("%1 %2").arg(Edit->SelStart()).arg(Edit->SelText()) +
               (host.isEmpty() ? "" : " " + host);
    };
    const struct {
        int Key;
        TShiftState Shift;
        QString State;
    } steps[] = {
        {VK_HOME, {}, "0 1 36 "}, {VK_LEFT, ssCtrl, "0 1 37 "}, {VK_RIGHT, {}, "1 2"},
        {VK_RIGHT, {}, "3 3"},    {VK_LEFT, ssShift, "2 -3"},   {VK_LEFT, ssShift, "1 2-3"},
        {VK_LEFT, {}, "1 2"},     {VK_RIGHT, ssShift, "1 2-"},  {VK_RIGHT, ssCtrl, "5 "},
        {VK_LEFT, ssCtrl, "0 1"}, {VK_LEFT, {}, "0 1 37 "},     {VK_DOWN, {}, "0 1 40 "},
        {VK_DELETE, {}, "0 _"},   {'A', ssCtrl, "0 _2-34 65 "}, {VK_DELETE, ssShift, "0 _"},
    };
    for (const auto& step : steps) {
        host.clear();
        desktop.Key(step.Key, step.Shift);
        EXPECT_EQ(state(), step.State) << step.Key;
    }
    EXPECT_EQ(desktop.ClipboardContent.Text, "_2-34");
    Edit->SetEditValue("12-34");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(desktop.Beeps, 0);
    Edit->SetSelStart(0);
    desktop.Key(VK_RIGHT);
    desktop.Key(VK_BACK);
    EXPECT_EQ(Edit->DisplayText(), "_2-34");
    Edit->SetEditValue("12-34");
    desktop.Press(Edit->InnerControl()->Handle(), {2, 5});
    EXPECT_EQ(Edit->SelText(), "1");
    desktop.Release(Edit->InnerControl()->Handle(), {2, 5});
    Edit->SetEditValue("1 -  ");
    desktop.Click(Edit->InnerControl()->Handle(), {100, 5}); // behind the text
    desktop.Type("23");
    EXPECT_EQ(Edit->DisplayText(), "12-3_");
    Edit->SetEditValue("");
    desktop.Click(Edit->InnerControl()->Handle(), {32, 5}); // in the middle of nothing
    desktop.Type("1234");
    EXPECT_EQ(Edit->DisplayText(), "12-34");
    SetMask("(99) 00;1;_");
    Edit->SetEditValue("");
    desktop.Click(Edit->InnerControl()->Handle(), {62, 5}); // though the first part may stay blank
    desktop.Type("1234");
    EXPECT_EQ(Edit->DisplayText(), "(12) 34");
    SetMask("00-00");
    Edit->SetSelStart(0);
    desktop.ClipboardContent.Text = "9876";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Edit->Text(), "98-76");
}

// Where letters are read from the right, the same arrows do what their opposites do elsewhere.
TEST_F(MaskEditTest, ArrowsGoToTheirSide) {
    for (const auto& [mask, kind] : {std::pair("cccc", emkStandard), {".+", emkRegExpr}}) {
        SetMask(mask, kind);
        QStringList selected[2];
        for (const bool isHebrew : {false, true}) {
            Edit->SetEditValue(isHebrew ? "אבגד" : "abcd");
            Edit->SetSelStart(2);
            for (const TShiftState shift : {TShiftState(), TShiftState(ssShift), TShiftState(ssCtrl)})
                for (const bool isBack : {true, false, false}) {
                    desktop.Key(isBack != isHebrew ? VK_LEFT : VK_RIGHT, shift);
                    selected[isHebrew] << QString("%1+%2").arg(Edit->SelStart()).arg(Edit->SelLength());
                }
        }
        EXPECT_EQ(selected[0].join(' '), selected[1].join(' ')) << mask;
    }
}

// Without the mask it is read from the right, and scrolled from there.
TEST_F(MaskEditTest, ShowsHowALongTextBeginsWhenTheMaskComesLater) {
    Form->SetBiDiMode(bdRightToLeft);
    auto* inner = static_cast<TCustomEdit*>(Edit->InnerControl());
    for (TcxMaskEdit* focused : {Edit, Next}) {
        SetMask("");
        Edit->SetText("abcdefghijklmnop");
        focused->SetFocus();
        Edit->SetSelStart(0);
        SetMask("\\w*", emkRegExpr);
        EXPECT_EQ(inner->PosFromChar(0).X, inner->TextRect().Left) << Edit->Focused();
    }
}

TEST_F(MaskEditTest, SpreadsWhatCodeSetsAndLeavesTheCaretWhenItIsTheSame) {
    SetMask("00/00");
    Edit->SetText("1234");
    EXPECT_EQ(Edit->DisplayText(), "12/34");
    Edit->SetSelStart(3);
    Edit->SetEditValue("12/34");
    desktop.Type("9");
    EXPECT_EQ(Edit->DisplayText(), "12/94");
    desktop.Key(VK_HOME);
    desktop.Key(VK_RIGHT, ssCtrl | ssShift);
    EXPECT_EQ(Edit->SelText(), "12/94");
    SetMask("\\d*", emkRegExpr);
    Edit->SetEditValue("123");
    desktop.Key(VK_END);
    desktop.Key(VK_DELETE, ssShift); // as Backspace
    EXPECT_EQ(Edit->DisplayText(), "12");
}

// A press between places where typing goes on alike, as beside a separator, is a click though it trembles.
TEST_F(MaskEditTest, SelectsWhatIsDraggedOver) {
    const struct {
        TcxEditMaskKind Kind;
        const char *Mask, *Text;
        int From, To;
        const char *Selected, *Typed; // a 5
    } cases[] = {
        {emkRegExprEx, "\\d/\\d{1,3}", "6/13", 1, 1, "", "6/513"},
        {emkRegExprEx, "\\d/\\d{1,3}", "6/13", 2, 1, "", "6/513"},
        {emkRegExprEx, "\\d/\\d{1,3}", "6/13", 1, 0, "6", "5/13"},
        {emkRegExprEx, "\\d/\\d{1,3}", "6/13", 2, 3, "1", "6/53"},
        {emkStandard, "00/00", "12/34", 1, 1, "2", "15/34"},
        {emkStandard, "00/00", "12/34", 1, 0, "1", "52/34"},
        {emkStandard, "00/00", "12/34", 3, 5, "34", "12/5_"},
        {emkStandard, "00/00", "1", 5, 5, "_", "15/__"},
        {emkStandard, "00/00", "1", 4, 2, "_", "15/__"}, // there is nothing yet
    };
    for (const auto& [kind, mask, text, from, to, selected, typed] : cases) {
        SCOPED_TRACE(QString("%1 %2 %3").arg(text).arg(from).arg(to).toStdString());
        SetMask(mask, kind);
        Edit->SetEditValue(text);
        Edit->SetFocus();
        desktop.Clock.Advance(1000); // no double click
        auto& inner = static_cast<TCustomEdit&>(*Edit->InnerControl());
        desktop.Press(inner.Handle(), inner.PosFromChar(from));
        desktop.MoveTo(inner.Handle(), inner.PosFromChar(5)); // and back
        desktop.MoveTo(inner.Handle(), inner.PosFromChar(to) + TPoint{1, 1});
        desktop.Release(inner.Handle(), inner.PosFromChar(to));
        EXPECT_EQ(Edit->SelText(), selected);
        desktop.Type("5");
        EXPECT_EQ(Edit->DisplayText(), typed);
    }
}

TEST_F(MaskEditTest, ChangesOnlyWhatMayBeChanged) {
    SetMask("\\d\\d-\\d\\d", emkRegExpr);
    Edit->SetEditValue("12-34");
    desktop.Key(VK_HOME);
    Edit->OnEditing = [](QObject*, bool& allowed) { allowed = false; };
    desktop.ClipboardContent.Text = "56-78";
    static_cast<TCustomEdit&>(*Edit->InnerControl()).PasteFromClipboard();
    EXPECT_EQ(Edit->Text(), "12-34");
    Edit->OnEditing = {};
    desktop.Type("9");
    desktop.Key('X', ssCtrl); // nothing is selected
    desktop.Key(VK_BACK);
    EXPECT_EQ(Edit->Text(), "12-34");
}

// As behind what stands there always.
TEST_F(MaskEditTest, PutsTheCaretWhereTypingGoesOnAlsoBesideAGap) {
    SetMask("'+1-'\\d\\d-\\d\\d", emkRegExprEx);
    Edit->SetEditValue("+1-12-34");
    desktop.Key(VK_HOME);
    desktop.Key(VK_DELETE);
    desktop.Key(VK_END);
    desktop.Key(VK_HOME);
    EXPECT_EQ(Edit->SelStart(), 3);
}

// The mask decides instead of the items.
TEST_F(MaskEditTest, DoesNotCompleteItsTextFromItems) {
    auto* edit = Add<TcxComboBox>({10, 110, 131, 140});
    edit->Properties()->SetEditMask("00-00;1;_");
    edit->Properties()->Items()->AddStrings({"12-34", "56-78"});
    edit->SetFocus();
    desktop.Key(VK_DOWN);
    EXPECT_EQ(edit->DisplayText(), "__-__");
    desktop.Type("123");
    desktop.Key(VK_DELETE);
    EXPECT_EQ(edit->DisplayText(), "12-3_");
}

TEST_F(MaskEditTest, GoesOnInWhatAHandlerHasSet) {
    for (const auto kind : {emkStandard, emkRegExprEx}) {
        SetMask(kind == emkStandard ? "00-00;1;_" : "\\d\\d-\\d\\d", kind);
        Edit->Properties()->OnChange = [this](QObject*) {
            if (Edit->Text().startsWith("9"))
                Edit->SetText("12-3");
        };
        Edit->SelectAllText();
        desktop.Type("9");
        static_cast<TCustomEdit&>(*Edit->InnerControl()).SetSelStart(4);
        desktop.Type("4");
        EXPECT_EQ(Edit->Text(), "12-34") << kind;
    }
}

TEST_F(MaskEditTest, ChangesOfItsSettings) {
    TcxMaskEditProperties& properties = *Edit->Properties();
    SetMask("\\d+", emkRegExpr);
    try {
        properties.SetEditMask("(a");
        FAIL();
    } catch (const EcxMaskEditError& error) {
        EXPECT_EQ(error.Message(), "Regular expression errors:\r\nMissing ')'");
    }
    EXPECT_EQ(properties.EditMask(), "\\d+");
    properties.SetMaskKind(emkRegExprEx);
    EXPECT_EQ(properties.EditMask(), "\\d+");
    properties.SetMaskKind(emkStandard);
    EXPECT_EQ(properties.EditMask(), "");
    properties.SetEditMask("00/00");
    desktop.Type("1234");
    properties.SetEditMask("00-00"); // while it is edited
    EXPECT_EQ(Edit->Text(), "12-34");
    desktop.Key(VK_HOME);
    properties.SetAlwaysShowBlanksAndLiterals(true);
    EXPECT_EQ(Edit->SelText(), "1");
    properties.SetEditMask("  ");
    properties.SetMaxLength(6);
    desktop.Key(VK_END);
    desktop.Type("xyz");
    EXPECT_EQ(Edit->Text(), "12-34x");
}

TEST_F(MaskEditTest, TakesMaskAndKindInAnyOrderAtOnce) {
    TcxMaskEditProperties& properties = *Edit->Properties();
    for (const auto& [mask, kind] : {std::pair("\\d+", emkRegExpr), std::pair("(000) 00", emkStandard)}) {
        properties.BeginChangeBatch();
        properties.SetEditMask(mask);
        properties.SetMaskKind(kind);
        properties.EndChangeBatch();
        EXPECT_EQ(properties.EditMask(), mask);
        EXPECT_EQ(properties.MaskKind(), kind);
    }
    properties.BeginChangeBatch();
    properties.SetEditMask("(0");
    EXPECT_THROW(properties.SetMaskKind(emkRegExpr), EcxMaskEditError);
    properties.EndChangeBatch();
    properties.BeginChangeBatch();
    properties.SetAlwaysShowBlanksAndLiterals(true);
    properties.SetMaskKind(emkRegExpr); // the mask that it had before is none of this kind
    properties.EndChangeBatch();
    EXPECT_EQ(properties.EditMask(), "");
}

// Letters that the case of the edit has changed still follow the expression.
TEST_F(MaskEditTest, KeepsItsCaseWhenItIsLeft) {
    SetMask("'jan-'\\d\\d", emkRegExpr);
    Edit->Properties()->SetCharCase(ecUpperCase);
    Edit->Properties()->SetCaseInsensitive(false); // which can't be then
    desktop.Type("jan-12");
    EXPECT_EQ(Edit->Text(), "JAN-12");
    Leave();
    EXPECT_TRUE(Next->Focused());
    EXPECT_EQ(Edit->EditValue(), TVariant("JAN-12"));
}

// Where a mask takes only A to Z, İ would be refused.
TEST_F(MaskEditTest, TakesEnglishLettersInTurkish) {
    const QLocale before;
    QLocale::setDefault(QLocale("tr_TR"));
    const struct {
        const char* Mask;
        TcxEditMaskKind Kind;
        TEditCharCase Case;
        const char* Text;
    } cases[] = {{"LL-00", emkStandard, ecUpperCase, "TI-34"},
                 {"[A-Za-z]+-\\d\\d", emkRegExpr, ecUpperCase, "TI-34"},
                 {">LL-00", emkStandard, ecNormal, "TI-34"},
                 {">CC-00", emkStandard, ecNormal, "Tİ-34"}};
    for (const auto& [mask, kind, charCase, text] : cases) {
        Edit->Properties()->SetCharCase(charCase);
        SetMask(mask, kind);
        for (const bool isTyped : {true, false}) {
            Edit->SetEditValue(isTyped ? "" : "ti-34");
            Edit->SetFocus();
            if (isTyped)
                desktop.Type("ti-34");
            EXPECT_EQ(Edit->Text(), text) << mask;
            Leave();
            EXPECT_TRUE(Next->Focused());
        }
    }
    QLocale::setDefault(before);
}

TEST_F(MaskEditTest, FollowsTheRegionalSeparators) {
    SetMask("00/00");
    const Owned<TcxMaskEditProperties> copy = NewOwned<TcxMaskEditProperties>(nullptr);
    copy->Assign(Edit->Properties());
    EXPECT_EQ(copy->DisplayTextOf("1234"), "12/34");
    const TRegionalSettings old = Regional();
    TRegionalSettings settings = old;
    settings.DateSeparator = '.';
    SetRegional(settings);
    EXPECT_EQ(copy->DisplayTextOf("1234"), "12.34");
    SetRegional(old);
}

TEST_F(MaskEditTest, MayBeFreedInEachEvent) {
    for (const TcxEditMaskKind kind : {emkStandard, emkRegExprEx})
        FreeInEachEvent<TcxMaskEdit>([kind](TcxMaskEdit& edit) {
            edit.Properties()->SetMaskKind(kind);
            edit.Properties()->SetEditMask(kind == emkStandard ? "cccc" : ".+");
        });
}

} // namespace
