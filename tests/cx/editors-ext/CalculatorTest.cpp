#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "Dice.h"
#include "Numbers.h"
#include "Regional.h"
#include "ResourceStrings.h"
#include "cxCalcEdit.h"

#include <map>

namespace {

TcxCalcButton ButtonNamed(const QString& name) {
    static const std::map<QString, TcxCalcButton> names = {
        {"Back", cbBack},       {"CE", cbClearEntry},  {"C", cbClear},      {"MC", cbMemoryClear},
        {"MR", cbMemoryRecall}, {"MS", cbMemoryStore}, {"M+", cbMemoryAdd}, {"+/-", cbSign},
        {".", cbDecimal},       {"/", cbDivide},       {"*", cbMultiply},   {"-", cbSubtract},
        {"+", cbAdd},           {"sqrt", cbSqrt},      {"%", cbPercent},    {"1/x", cbReciprocal},
        {"=", cbEqual},
    };
    return names.at(name);
}

// Numbers are typed digit by digit.
void Press(TcxCalculation& calculation, const QString& buttons) {
    for (const QString& each : buttons.split(' '))
        if (each[0].isDigit() && each != "1/x")
            for (const QChar letter : each)
                calculation.Press(letter == '.' ? cbDecimal : CalcDigit(letter.digitValue()));
        else
            calculation.Press(ButtonNamed(each));
}

TEST(CalculationTest, GivesWhatAPocketCalculatorDoes) {
    const std::pair<const char*, const char*> cases[] = {
        {"2 + 3 * 4 =", "20"},    {"5 + 10 %", "5.5"},
        {"5 + 10 % =", "5.5"},    {"100 - 20 %", "80"},
        {"50 * 10 %", "5"},       {"9 + 16 sqrt =", "13"},
        {"3 + + 4 =", "7"},       {"4 1/x", "0.25"},
        {"4 M+ C 5 + MR =", "9"}, {"4 M+ C MC MR", "0"},
        {"5 +/- Back", "0"},      {"12 Back", "1"},
        {"12 CE", "0"},           {". 5 + . 5 =", "1"},
        {"1.2.3", "1.23"},        {"1 / 0 =", "Error"},
        {"1 / 0 = 5", "Error"},   {"1 / 0 = C", "0"},
        {"1 / 0 = CE 7", "7"},    {"2 +/- sqrt", "Error"},
        {"0 1/x", "Error"},       {"1234567890123456", "123456789012345"},
    };
    for (const auto& [buttons, shown] : cases) {
        TcxCalculation calculation;
        Press(calculation, buttons);
        EXPECT_EQ(calculation.Display, shown) << buttons;
    }
}

TEST(CalculationTest, EndsWhereNumbersEnd) {
    TcxCalculation calculation;
    calculation.Enter(1e200);
    Press(calculation, "* MS MR * MR =");
    EXPECT_EQ(calculation.Display, "Error");
    calculation.Restart();
    EXPECT_EQ(calculation.Display, "0");
    Press(calculation, "+ 1 =");
    EXPECT_EQ(calculation.Display, "1");
}

// Whatever is pressed, the display shows a number or the error.
TEST(CalculationTest, NeverShowsWhatItCantRead) {
    TDice any(5);
    for (int round = 0; round < 300; ++round) {
        TcxCalculation calculation;
        calculation.Display = "0";
        QStringList pressed;
        for (int step = 0; step < 60; ++step) {
            const auto button = TcxCalcButton(any(cbNone));
            pressed << QString::number(button);
            calculation.Press(button);
            double number = 0;
            ASSERT_TRUE(calculation.Display == "Error" || TextToFloat(calculation.Display, number))
                << calculation.Display.toStdString() << " after " << pressed.join(' ').toStdString();
        }
    }
}

TEST(CalculatorLayoutTest, FollowsFromTheHeightOfAButton) {
    const TcxCalculatorLayout layout = TcxCalculatorLayout::Fitting({198, 131});
    EXPECT_EQ(layout.ButtonHeight, 23);
    EXPECT_EQ(layout.Size(), (TSize{202, 133}));
    EXPECT_EQ(layout.ButtonRect(cbMemoryClear), (TRect{3, 29, 32, 52}));
    EXPECT_EQ(layout.ButtonRect(cbEqual).Right, layout.ButtonRect(cbClear).Right);
    EXPECT_EQ(TcxCalculatorLayout::Fitting({400, 266}).ButtonHeight, 46);
    EXPECT_EQ(TcxCalculatorLayout::Fitting({20, 20}).ButtonHeight, 22);
    for (int button = 0; button < cbNone; ++button) {
        const TRect rect = layout.ButtonRect(TcxCalcButton(button));
        EXPECT_EQ(layout.ButtonAt(rect.TopLeft()), button);
        EXPECT_EQ(layout.ButtonAt({rect.Right - 1, rect.Bottom - 1}), button);
    }
    EXPECT_EQ(layout.ButtonAt({0, 0}), cbNone);
}

class CalcEditTest : public ControlTest {
protected:
    CalcEditTest() {
        Edit = Add<TcxCalcEdit>({10, 10, 131, 31});
        Add<TcxTextEdit>({10, 60, 131, 81});
        Form->Show();
        Edit->SetFocus();
    }
    void Open() {
        desktop.Key(VK_F4);
        ASSERT_TRUE(Edit->PopupShown());
    }
    static TPoint PlaceOf(TcxCalcButton button) {
        return TcxCalculatorLayout{40}.ButtonRect(button).TopLeft() + TPoint{3, 3};
    }
    void Click(TcxCalcButton button) { desktop.Click(Edit->Calculator()->Handle(), PlaceOf(button)); }

    TcxCalcEdit* Edit = nullptr;
};

TEST_F(CalcEditTest, CalculatesInItsText) {
    EXPECT_EQ(Edit->Text(), "0");
    Open();
    desktop.Type("2+３*4=");
    EXPECT_TRUE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "20");
    Click(cbDivide);
    Click(CalcDigit(8));
    desktop.Key(VK_RETURN);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "2.5");
    EXPECT_EQ(Edit->SelText(), "2.5");
    desktop.Key(VK_TAB);
    EXPECT_EQ(Edit->Value(), 2.5);
}

TEST_F(CalcEditTest, ItsButtonsSpeakTheUsersLanguage) {
    const auto english = qScopeGuard([] { ReplaceResourceString("sqrt", "sqrt"); });
    Open();
    const HWND popup = Edit->PopupWindow()->Handle();
    Edit->Calculator()->Repaint();
    const QImage before = desktop.Picture(popup);
    ReplaceResourceString("sqrt", "W");
    Edit->Calculator()->Repaint();
    EXPECT_NE(desktop.Picture(popup), before);
}

TEST_F(CalcEditTest, ClosesTheCalculatorByItsKeys) {
    for (const auto& [key, text] : {std::pair(VK_ESCAPE, "0"), {VK_F4, "7"}, {VK_ESCAPE, "7"}}) {
        Open();
        desktop.Type("7");
        desktop.Key(key);
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_EQ(Edit->Text(), text);
        EXPECT_TRUE(Edit->Focused());
    }
    Edit->Properties()->SetQuickClose(true);
    Open();
    desktop.Type("1+1=");
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Text(), "2");
}

TEST_F(CalcEditTest, AnErrorLeavesZero) {
    Open();
    desktop.Type("1/0=,5");
    EXPECT_EQ(Edit->Text(), "Error");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Edit->Text(), "0");
    desktop.Key(VK_TAB);
    EXPECT_EQ(Edit->Value(), 0);
}

TEST_F(CalcEditTest, TakesUpItsNumberAfterAnError) {
    Open();
    desktop.Type("1/0");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Edit->Text(), "0");
    desktop.Type("25");
    Open();
    EXPECT_EQ(Edit->Text(), "25");
    desktop.Type("+5=");
    EXPECT_EQ(Edit->Text(), "30");
}

TEST_F(CalcEditTest, OpensWithoutAPressedOrLitButton) {
    Edit->PopupLookAndFeel()->SetKind(lfUltraFlat);
    const auto open = [this] {
        Open();
        desktop.Process();
        return desktop.Picture(Edit->PopupWindow()->Handle());
    };
    const QImage untouched = open();
    desktop.MoveTo(Edit->Calculator()->Handle(), PlaceOf(cbSqrt));
    desktop.Process();
    EXPECT_NE(desktop.Picture(Edit->PopupWindow()->Handle()), untouched);
    desktop.Key(VK_RETURN);
    desktop.MoveTo(Form->Handle(), {390, 290});
    EXPECT_EQ(open(), untouched);
}

TEST_F(CalcEditTest, BeepsAtErrorsIfItShall) {
    for (const bool beeps : {false, true}) {
        Edit->Properties()->BeepOnError = beeps;
        Open();
        desktop.Type("1/0=");
        EXPECT_EQ(desktop.Beeps, beeps);
        desktop.Key(VK_ESCAPE);
    }
}

TEST_F(CalcEditTest, KeysRepeatOnlyForBackspace) {
    Open();
    desktop.Type("1234");
    desktop.KeyDown(VK_BACK);
    desktop.KeyDown(VK_BACK);
    desktop.KeyUp(VK_BACK);
    EXPECT_EQ(Edit->Text(), "12");
}

TEST_F(CalcEditTest, ChangesNothingThatIsReadOnly) {
    Edit->Properties()->SetReadOnly(true);
    desktop.Key(VK_F4);
    EXPECT_FALSE(Edit->PopupShown());
    desktop.Type("5");
    EXPECT_EQ(Edit->Text(), "0");
}

TEST_F(CalcEditTest, TabTakesTheResultAndGoesOn) {
    Open();
    desktop.Type("7+8");
    desktop.Key(VK_TAB);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Value(), 15);
    EXPECT_FALSE(Edit->Focused());
}

TEST_F(CalcEditTest, AClickElsewhereTakesTheResultAndEscDoesNot) {
    Open();
    desktop.Type("7+5");
    desktop.Click(static_cast<TWinControl*>(Form->Controls(1))->Handle(), {10, 10});
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->Value(), 12);
    Edit->SetFocus();
    Open();
    desktop.Type("1+1");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Edit->Text(), "12");
}

TEST_F(CalcEditTest, AsksBeforeEachKey) {
    Edit->SetValue(5);
    Edit->OnEditing = [](QObject*, bool& allowed) { allowed = false; };
    Open();
    desktop.Type("58");
    desktop.Key(VK_RETURN);
    EXPECT_FALSE(Edit->Modified());
    desktop.Type("58");
    desktop.Key(VK_TAB);
    EXPECT_EQ(Edit->Value(), 5);
}

TEST_F(CalcEditTest, TakesOnlyWhatStaysANumber) {
    TRegionalSettings settings = Regional();
    settings.DecimalSeparator = ',';
    SetRegional(settings);
    const struct {
        const char* Typed;
        const char* Text;
        double Value;
    } cases[] = {{"-5", "-5", -5}, {"5-", "5", 5}, {"1.5", "1,5", 1.5}, {"1e5", "1e5", 1e5}, {"x", "", 0}};
    for (const auto& [typed, text, value] : cases) {
        Edit->SetFocus();
        Edit->SelectAllText();
        desktop.Key(VK_DELETE);
        desktop.Type(typed);
        EXPECT_EQ(Edit->DisplayText(), text);
        desktop.Key(VK_TAB);
        EXPECT_EQ(Edit->Value(), value) << typed;
    }
    EXPECT_EQ(Edit->EditValue().Kind(), TVarKind::Null);
}

TEST_F(CalcEditTest, PastesAmounts) {
    const struct {
        const char *Pasted, *Shown;
    } cases[] = {
        {"$ 12.5", "12.5"}, {"word", "12.5"}, {"1e400", "12.5"}, {"1,234.50", "1234.5"}, {"(12)", "-12"}};
    for (const bool isOpen : {false, true}) {
        if (isOpen)
            Open();
        for (const auto& [pasted, shown] : cases) {
            Edit->SelectAllText();
            desktop.ClipboardContent.Text = pasted;
            desktop.Key('V', ssCtrl);
            EXPECT_EQ(Edit->DisplayText(), shown);
        }
    }
}

// Also in the calculator that has dropped down.
TEST_F(CalcEditTest, KnowsThousandsFromDecimals) {
    const struct {
        const char *Region, *Typed;
        double Value;
    } cases[] = {{"en_US", "1,234.50", 1234.5}, {"en_US", "1,5", 1.5},     {"en_US", "10,000", 10000},
                 {"de_DE", "1.234,50", 1234.5}, {"de_DE", "1.5", 1.5},     {"de_DE", "2.500", 2500},
                 {"ja_JP", "1,234.50", 1234.5}, {"sv_SE", "1.234", 1.234}, {"fa_IR", "1٬234٫50", 1234.5}};
    for (const bool isOpen : {false, true})
        for (const auto& [region, typed, value] : cases) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Edit->SetFocus();
            Edit->SetValue(7);
            Edit->SelectAllText();
            if (isOpen)
                Open();
            desktop.Type(typed);
            if (isOpen)
                desktop.Key(VK_RETURN);
            desktop.Key(VK_TAB);
            EXPECT_EQ(Edit->Value(), value) << region << ": " << typed << ' ' << isOpen;
        }
}

TEST_F(CalcEditTest, MayDieInItsEvents) {
    FreeInEachEvent<TcxCalcEdit>();
}

} // namespace
