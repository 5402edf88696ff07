#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "Edits.h"
#include "Regional.h"
#include "cxSpinEdit.h"
#include "cxSpinEditViews.h"

namespace {

class SpinEditTest : public ControlTest {
protected:
    SpinEditTest() {
        Edit = Add<TcxSpinEdit>({10, 10, 131, 31});
        Next = Add<TcxSpinEdit>({10, 60, 131, 81});
        Edit->Properties()->OnChange = [this](QObject*) { ++Changes; };
        Form->Show();
        Edit->SetFocus();
    }
    TcxSpinEditProperties& Settings() { return *Edit->Properties(); }
    void SetRange(double min, double max) {
        Settings().SetMaxValue(max);
        Settings().SetMinValue(min);
    }
    TPoint Middle(int button) {
        const TRect bounds = Edit->EditViewInfo().Buttons.at(button).Bounds;
        return {(bounds.Left + bounds.Right) / 2, (bounds.Top + bounds.Bottom) / 2};
    }
    QString Step(int direction) {
        desktop.Click(Edit->Handle(), Middle(direction));
        return Edit->Text();
    }

    TcxSpinEdit* Edit = nullptr;
    TcxSpinEdit* Next = nullptr;
    int Changes = 0;
};

TEST_F(SpinEditTest, StepsWithinItsRange) {
    EXPECT_EQ(Edit->Text(), "0");
    SetRange(10, 100000);
    EXPECT_EQ(Step(sdDown), "0");
    EXPECT_EQ(Changes, 0);
    EXPECT_EQ(Step(sdUp), "10");
    EXPECT_EQ(Changes, 1);
    EXPECT_TRUE(Edit->Modified());

    SetRange(0, 100);
    Settings().Increment = 10;
    Edit->SetValue(95);
    Changes = 0;
    EXPECT_EQ(Step(sdUp), "100");
    EXPECT_EQ(Step(sdUp), "100");
    EXPECT_EQ(Changes, 1);
}

TEST_F(SpinEditTest, StepsByWhatItsValueTypeAllows) {
    const struct {
        TcxSpinEditValueType Type;
        double Increment;
        QStringList Texts;
    } cases[] = {{vtInt, 2.5, {"2", "4", "6"}}, {vtInt, 3.5, {"4", "8"}}, {vtFloat, 2.5, {"2.5", "5"}}};
    for (const auto& [type, increment, texts] : cases) {
        Settings().SetValueType(type);
        Settings().Increment = increment;
        Edit->SetValue(0);
        for (const QString& text : texts)
            EXPECT_EQ(Step(sdUp), text);
    }
}

TEST_F(SpinEditTest, KeepsAllDigitsOfWholeNumbers) {
    Edit->SelectAllText();
    desktop.Type("9007199254740993");
    EXPECT_EQ(Step(sdUp), "9007199254740994");
    Next->SetFocus();
    EXPECT_EQ(Edit->EditValue(), TVariant(qint64(9007199254740994)));
    Edit->SetValue(std::numeric_limits<qint64>::max());
    Edit->SetFocus();
    EXPECT_EQ(Step(sdUp), "9223372036854775807");
    Edit->SetValue(1e300);
    EXPECT_EQ(Edit->Text(), "9223372036854775807");
}

TEST_F(SpinEditTest, TakesNumbersOnly) {
    Edit->SelectAllText();
    desktop.Type("x");
    EXPECT_EQ(Edit->Text(), "0");
    EXPECT_EQ(desktop.Beeps, 1);
    desktop.Type("1e3.");
    EXPECT_EQ(desktop.Beeps, 2);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Edit->Text(), "1000");
    EXPECT_EQ(Edit->Value(), TVariant(1000));

    TRegionalSettings settings = Regional();
    settings.DecimalSeparator = ',';
    SetRegional(settings);
    Settings().SetValueType(vtFloat);
    Edit->SelectAllText();
    desktop.Type("1.5");
    EXPECT_EQ(Edit->Text(), "1,5");
    EXPECT_EQ(Edit->Value(), TVariant(1.5));
}

TEST_F(SpinEditTest, KeepsTheFocusWhileItsTextIsNoValue) {
    const struct {
        const char* Typed;
        const char* Error;
    } cases[] = {{"-", "Invalid numeric value"},
                 {"5", "Value out of bounds"},
                 {"99999999999999999999", "Value out of bounds"}};
    SetRange(10, 100);
    for (const auto& [typed, error] : cases) {
        desktop.MessageBoxes.clear();
        desktop.Answer(IDOK);
        Edit->SelectAllText();
        desktop.Type(typed);
        desktop.Key(VK_TAB);
        ASSERT_EQ(desktop.MessageBoxes.size(), 1u) << typed;
        EXPECT_EQ(desktop.MessageBoxes[0].Text, error);
        EXPECT_TRUE(Edit->Focused());
        EXPECT_EQ(Edit->SelText(), typed);
    }
    desktop.Key(VK_DELETE);
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Next->Focused());
    EXPECT_EQ(Edit->Text(), "10");
}

TEST_F(SpinEditTest, RepeatsWhileAButtonIsHeld) {
    int clicks = 0;
    Settings().OnButtonClick = [&](QObject*, int) { ++clicks; };
    desktop.Press(Edit->Handle(), Middle(sdUp));
    EXPECT_EQ(Edit->Text(), "1");
    const struct {
        int Wait;
        const char* Text;
    } course[] = {{399, "1"}, {1, "2"}, {99, "2"}, {1, "3"}, {100, "4"}};
    for (const auto& [wait, text] : course) {
        desktop.Wait(wait);
        EXPECT_EQ(Edit->Text(), text);
    }
    desktop.MoveTo(Edit->Handle(), {5, 5});
    desktop.Wait(300);
    EXPECT_EQ(Edit->Text(), "4");
    desktop.MoveTo(Edit->Handle(), Middle(sdUp));
    desktop.Wait(100);
    EXPECT_EQ(Edit->Text(), "5");
    desktop.MoveTo(Edit->Handle(), {5, 5});
    desktop.Release(Edit->Handle(), {5, 5});
    desktop.Wait(1000);
    EXPECT_EQ(Edit->Text(), "5");
    EXPECT_EQ(clicks, 0);
}

TEST_F(SpinEditTest, StepsByKeysAndWheel) {
    const auto isPressed = [&](int button) {
        return Edit->EditViewInfo().Buttons.at(button).State == cxbsPressed;
    };
    desktop.KeyDown(VK_UP);
    EXPECT_TRUE(isPressed(sdUp));
    desktop.KeyUp(VK_UP);
    EXPECT_FALSE(isPressed(sdUp));
    desktop.Key(VK_PRIOR);
    EXPECT_EQ(Edit->Text(), "11");
    desktop.Key(VK_DOWN);
    desktop.Key(VK_NEXT);
    EXPECT_EQ(Edit->Text(), "0");
    desktop.Wheel(Edit->Handle(), {5, 5}, 120);
    EXPECT_EQ(Edit->Text(), "1");

    Settings().UseCtrlIncrement = true;
    desktop.Key(VK_UP);
    EXPECT_EQ(Edit->Text(), "1");
    desktop.Key(VK_UP, ssCtrl);
    EXPECT_EQ(Edit->Text(), "2");
    Edit->SetValue(2);
    Settings().SetReadOnly(true);
    desktop.Key(VK_UP, ssCtrl);
    EXPECT_EQ(Step(sdUp), "2");
}

TEST_F(SpinEditTest, OnlyStepsWhenItsTextCantBeTyped) {
    Settings().SetCanEdit(false);
    Edit->SelectAllText();
    desktop.ClipboardContent.Text = "7";
    desktop.Type("5");
    desktop.Key(VK_BACK);
    desktop.Key(VK_DELETE);
    desktop.Key('V', ssCtrl);
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(Edit->Text(), "0");
    desktop.Key(VK_UP);
    EXPECT_EQ(Edit->Text(), "1");
}

// Pasted text counts as typed, whichever way it came.
TEST_F(SpinEditTest, TakesPastedNumbers) {
    for (const auto& [text, shown] : {std::pair{"42", "42"}, std::pair{"4x", "42"}}) {
        desktop.ClipboardContent.Text = text;
        Edit->SelectAllText();
        Edit->PasteByUser();
        EXPECT_EQ(Edit->Text(), shown);
    }
    Next->SetFocus();
    EXPECT_EQ(Edit->EditValue(), TVariant(42));
}

TEST_F(SpinEditTest, StepsWithoutTheFocusWhenTheWheelTurnsOverIt) {
    Add<TEdit>({10, 100, 131, 121})->SetFocus();
    for (const char* text : {"1", "2"}) {
        desktop.Wheel(Edit->Handle(), {5, 5}, 120);
        EXPECT_EQ(Edit->Text(), text);
        EXPECT_EQ(VarToStr(Edit->EditValue()), text);
    }
}

TEST_F(SpinEditTest, PostsEachStepAtOnce) {
    int posted = 0;
    const Owned<TcxSpinEdit> inplace(New<TcxSpinEdit>(nullptr, /*isInplace*/ true));
    inplace->SetParent(Form.get());
    inplace->Properties()->ImmediatePost = true;
    inplace->OnPostEditValue = [&](QObject*) { posted = inplace->EditValue().ToInteger(); };
    inplace->SetFocus();
    desktop.Key(VK_UP);
    desktop.Key(VK_UP);
    EXPECT_EQ(posted, 2);
}

TEST_F(SpinEditTest, HasFastButtonsWhenAsked) {
    Settings().SpinButtons()->SetShowFastButtons(true);
    ASSERT_EQ(Settings().Buttons()->Count(), 4);
    EXPECT_EQ(Step(sdFastUp), "10");
    EXPECT_EQ(Step(sdFastDown), "0");
    Next->Properties()->Assign(&Settings());
    EXPECT_EQ(Next->Properties()->Buttons()->Count(), 4);
    Settings().SpinButtons()->SetShowFastButtons(false);
    EXPECT_EQ(Settings().Buttons()->Count(), 2);
    Next->Properties()->Assign(&Settings());
    EXPECT_EQ(Next->Properties()->Buttons()->Count(), 2);
}

TEST(SpinButtons, HaveArrowsThatFit) {
    EXPECT_EQ(ComputeArrowSize({17, 17}, arUp), (TSize{9, 5}));
    EXPECT_EQ(ComputeArrowSize({19, 12}, arDown), (TSize{5, 3}));
    EXPECT_EQ(ComputeArrowSize({19, 12}, arLeft), (TSize{3, 5}));

    TPaper paper(12, 7);
    const auto drawn = [&](TcxArrowDir direction, bool isDouble) {
        paper.Canvas.FillColor({0, 0, 12, 7}, clWhite);
        DrawSpinArrows(paper.Canvas, {0, 0, 12, 7}, 3, clBlack, direction, isDouble);
        return paper.Rows({0, 0, 12, 7}, {{ColorToRGB(clWhite), '.'}, {ColorToRGB(clBlack), 'X'}});
    };
    EXPECT_EQ(drawn(arDown, false),
              (QStringList{"............", "............", "...XXXXX....", "....XXX.....", ".....X......",
                           "............", "............"}));
    EXPECT_EQ(drawn(arLeft, true),
              (QStringList{"............", ".....X..X...", "....XX.XX...", "...XXXXXX...", "....XX.XX...",
                           ".....X..X...", "............"}));
}

// Down, up, fast down, fast up.
TEST(SpinButtons, LieAtTheEndsOfTheRoom) {
    const struct {
        TcxSpinButtonsLayout Layout;
        std::vector<TRect> Places;
    } cases[] = {
        {{.Position = sbpVert, .ColumnWidth = 17}, {{83, 8, 100, 17}, {83, 0, 100, 8}}},
        {{.Position = sbpVert, .IsThemed = true, .ColumnWidth = 17}, {{83, 9, 100, 17}, {83, 0, 100, 8}}},
        {{.Position = sbpVert, .HasLineToText = true, .ColumnWidth = 17},
         {{83, 9, 100, 17}, {83, 0, 100, 9}}},
        {{.Position = sbpHorzRight, .IsThemed = true, .ButtonWidth = 9}, {{81, 0, 90, 17}, {91, 0, 100, 17}}},
        {{.Position = sbpHorzLeftRight, .HasFastButtons = true, .HasLineToText = true, .ButtonWidth = 9},
         {{14, 0, 24, 17}, {76, 0, 86, 17}, {0, 0, 14, 17}, {86, 0, 100, 17}}},
        {{.Position = sbpVert, .HasFastButtons = true, .ColumnWidth = 17, .ButtonWidth = 9},
         {{69, 8, 86, 17}, {69, 0, 86, 8}, {55, 0, 69, 17}, {86, 0, 100, 17}}},
    };
    for (const auto& [layout, places] : cases) {
        const TcxSpinButtonsPlaces placed = PlaceSpinButtons(layout, {0, 0, 100, 17});
        for (size_t i = 0; i < places.size(); ++i)
            EXPECT_EQ(placed.Buttons[i], places[i]) << (&layout - &cases[0].Layout) << ", button " << i;
    }
}

TEST_F(SpinEditTest, MayDieInItsEvents) {
    FreeInEachEvent<TcxSpinEdit>();
}

} // namespace
