#include "../core/ControlFixture.h"
#include "Application.h"
#include "ControlDeaths.h"
#include "Dice.h"
#include "Edits.h"
#include "Handlers.h"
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

TEST_F(SpinEditTest, AsksOnceForEachStep) {
    for (const bool allows : {false, true}) {
        int asked = 0;
        Edit->OnEditing = [&](QObject*, bool& allow) {
            ++asked;
            allow = allows;
        };
        desktop.Key(VK_UP);
        EXPECT_EQ(asked, 1);
        EXPECT_EQ(Edit->Text(), allows ? "1" : "0");
    }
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

// Though blanks do it in the user's region.
TEST_F(SpinEditTest, TakesDotsBetweenThousands) {
    SetRegional(TRegionalSettings(QLocale("pl_PL")));
    Settings().SetValueType(vtFloat);
    for (const auto& [typed, value] : {std::pair("1.234", 1.234),
                                       {"1.234.567", 1234567},
                                       {"1,234.5", 1234.5},
                                       {"1.234.567,5", 1234567.5},
                                       {"1.5<<<1,234.5", 1234.5},
                                       {"1.234.<.567", 1234567}}) {
        Edit->SetFocus();
        Edit->SelectAllText();
        for (const char* key = typed; *key; ++key)
            *key == '<' ? desktop.Key(VK_BACK) : desktop.Type(QString(QChar(*key)));
        Next->SetFocus();
        EXPECT_EQ(Edit->Value(), TVariant(value)) << typed;
    }
}

// Whatever its format adds to them.
TEST_F(SpinEditTest, KeepsABegunNumberWhenItsSettingsChange) {
    Edit->SelectAllText();
    desktop.Type("-");
    Settings().SetHideSelection(false);
    EXPECT_EQ(Edit->Text(), "-");
}

TEST_F(SpinEditTest, KeepsANumberThatIsTypedOverItselfAndTakenBack) {
    Edit->SetEditValue(0);
    desktop.Key('A', ssCtrl);
    desktop.Type("0");
    desktop.Key('Z', ssCtrl);
    Next->SetFocus();
    EXPECT_EQ(Edit->EditValue(), TVariant(0));
}

TEST_F(SpinEditTest, LetsPlainNumbersBeCorrected) {
    Settings().SetValueType(vtFloat);
    for (const auto& [format, shown] : {std::pair("0.00 kg", "11234.50 kg"), {",0.00", "11,234.50"}}) {
        Settings().SetDisplayFormat(format);
        Edit->SetValue(1234.5);
        Edit->SetFocus();
        Edit->SetSelStart(0);
        desktop.Type("1");
        Next->SetFocus();
        EXPECT_EQ(Edit->Value(), TVariant(11234.5));
        EXPECT_EQ(Edit->Text(), shown);
    }
}

// A whole number isn't made of a fraction by leaving out its point.
TEST_F(SpinEditTest, KnowsThousandsFromDecimals) {
    const struct {
        const char *Region, *Typed;
        double Whole, Float; // 7: none
    } cases[] = {{"en_US", "10,000", 10000, 10000}, {"en_US", "1.5", 7, 1.5},
                 {"en_US", "1,5", 7, 1.5},          {"de_DE", "2.500", 2500, 2500},
                 {"de_DE", "1.5", 7, 1.5},          {"de_DE", "1.234,0", 1234, 1234},
                 {"ja_JP", "10,000", 10000, 10000}, {"ja_JP", "(12)", -12, -12},
                 {"de_DE", "1,000", 7, 1},          {"fr_FR", "1,234.5", 7, 1234.5},
                 {"en_US", "1,234.000", 1234, 1234}};
    for (const auto& [region, typed, whole, fraction] : cases)
        for (const auto& [type, value] : {std::pair(vtInt, whole), std::pair(vtFloat, fraction)}) {
            SetRegional(TRegionalSettings(QLocale(region)));
            Settings().SetValueType(type);
            Next->SetFocus();
            Edit->SetValue(7);
            Edit->SetFocus();
            Edit->SelectAllText();
            desktop.Type(typed);
            if (value == 7)
                desktop.Answer(IDOK);
            desktop.Key(VK_TAB);
            if (value == 7)
                desktop.Key(VK_ESCAPE);
            EXPECT_EQ(Edit->Value().ToDouble(), value) << region << ": " << typed;
        }
}

TEST_F(SpinEditTest, StepsFractionsExactly) {
    Settings().SetValueType(vtFloat);
    const struct {
        double From;
        int Keys[2];
        const char* Text;
    } cases[] = {
        {0.8, {VK_NEXT, VK_PRIOR}, "0.8"}, {0.1, {VK_UP, VK_UP}, "2.1"}, {1.23, {VK_DOWN, VK_DOWN}, "-0.77"}};
    for (const auto& [from, keys, text] : cases) {
        Edit->SetValue(from);
        for (const int key : keys)
            desktop.Key(key);
        EXPECT_EQ(Edit->Text(), text);
        desktop.Key(VK_RETURN);
        EXPECT_EQ(VarToStr(Edit->EditValue()), text);
    }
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

// Whatever a handler does meanwhile, nothing steps on when it can't be seen that a button is held.
TEST_F(SpinEditTest, StopsWhenAHandlerTakesTheEditAway) {
    const TDeeds deeds = {
        {"hides", [&] { Edit->Hide(); }},
        {"disables", [&] { Edit->SetEnabled(false); }},
        {"moves the focus", [&] { Next->SetFocus(); }},
        {"forbids changes", [&] { Settings().SetReadOnly(true); }},
        {"takes the buttons",
         [&] { Edit->Style()->SetButtonTransparency(ebtHideInactive), Next->SetFocus(); }},
        {"shows a dialog",
         [&] {
             desktop.Answer(IDOK, [&] { desktop.Release(NoWindow, {1, 1}); });
             Application().MessageBox("", "");
         }},
    };
    const auto bindThird = [&](const TDo& act) {
        Settings().OnChange = [&, act](QObject*) {
            if (Edit->Text() == "3")
                act();
        };
    };
    TryHandlers({{"the third OnChange", bindThird}}, deeds, [&](TBadHandler& handler) {
        Edit->SetFocus();
        Edit->SetValue(0);
        handler.Bind();
        desktop.Press(Edit->Handle(), Middle(sdUp));
        desktop.Wait(2000);
        EXPECT_EQ(Edit->Text(), "3");
        desktop.Release(NoWindow, {1, 1});
        Settings().OnChange = {};
        Settings().SetReadOnly(false);
        Edit->Style()->SetButtonTransparency(ebtNone);
        Edit->SetEnabled(true);
        Edit->Show();
        desktop.Process();
        EXPECT_EQ(Step(sdUp), "4");
    });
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

TEST_F(SpinEditTest, StaysSelectedAtItsLimit) {
    SetRange(10, 100000);
    Edit->SetValue(10);
    Edit->SelectAllText();
    desktop.Key(VK_DOWN);
    desktop.Type("500");
    EXPECT_EQ(Edit->Text(), "500");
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
    EXPECT_EQ(desktop.ClipboardContent.Text, "7");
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

TEST_F(SpinEditTest, StepsOnlyWhenTheWheelIsMeantForIt) {
    auto* other = Add<TEdit>({10, 100, 131, 121});
    const auto turn = [](TWinControl* control) { desktop.Wheel(control->Handle(), {5, 5}, 120); };
    turn(other); // the edit has the focus
    EXPECT_EQ(Edit->Text(), "0");
    other->SetFocus();
    turn(Edit);
    EXPECT_EQ(Edit->Text(), "0");
    Edit->SetFocus();
    turn(Edit);
    EXPECT_EQ(Edit->Text(), "1");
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

TEST_F(SpinEditTest, KnowsItsButtonsAlsoWhenOneIsHidden) {
    Settings().Buttons()->ButtonByIndex(sdDown)->SetVisible(false);
    const auto& buttons = Edit->EditViewInfo().Buttons;
    ASSERT_EQ(buttons.size(), 1u);
    desktop.Press(Edit->Handle(), Middle(0));
    desktop.Wait(400);
    desktop.Release(Edit->Handle(), Middle(0));
    EXPECT_EQ(Edit->Text(), "2");
    for (const int key : {VK_UP, VK_DOWN}) {
        desktop.KeyDown(key);
        EXPECT_EQ(buttons.at(0).State == cxbsPressed, key == VK_UP);
        desktop.KeyUp(key);
    }
}

TEST(SpinButtons, HaveArrowsThatFit) {
    EXPECT_EQ(ComputeArrowSize({17, 17}, arUp), (TSize{9, 5}));
    EXPECT_EQ(ComputeArrowSize({19, 12}, arDown), (TSize{5, 3}));
    EXPECT_EQ(ComputeArrowSize({19, 12}, arLeft), (TSize{3, 5}));

    TPaper paper(12, 7);
    const auto drawn = [&](TcxArrowDir direction, bool isDouble) {
        paper.Canvas.FillColor({0, 0, 12, 7}, clWhite);
        DrawSpinArrows(paper.Canvas, {0, 0, 12, 7}, 3, clBlack, direction, isDouble);
        return paper.Rows({0, 0, 12, 7}, {{ColorToRGB(clWhite), '.'}, {ColorToRGB(clBlack), '#'}});
    };
    EXPECT_EQ(drawn(arDown, false),
              (QStringList{"............", "............", "...#####....", "....###.....", ".....#......",
                           "............", "............"}));
    EXPECT_EQ(drawn(arLeft, true),
              (QStringList{"............", ".....#..#...", "....##.##...", "...######...", "....##.##...",
                           ".....#..#...", "............"}));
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

// What a user and a program do in any order, against the plain rules of whole numbers in a range.
class RandomSpinEditTest : public SpinEditTest {
protected:
    struct TModel {
        QString Text = "0";
        qint64 Value = 0; // that was posted last
        bool Modified = false;
        qint64 Min = 0, Max = 0, Step = 1, LargeStep = 10;

        qint64 Clamped(qint64 number) const { return Max > Min ? std::clamp(number, Min, Max) : number; }
        bool IsNumber() const { return Text != "-"; }
        qint64 Number() const { return Text.isEmpty() ? Clamped(0) : Text.toLongLong(); }

        void StepBy(int direction) {
            const qint64 number = Text.isEmpty() ? 0 : Number();
            const bool up = direction == sdUp || direction == sdFastUp;
            const bool outside = number != Clamped(number);
            if (outside && up == (number > Max))
                return;
            const qint64 size = direction >= sdFastDown ? LargeStep : Step;
            const QString next = QString::number(Clamped(outside ? number
                                                         : up    ? number + size
                                                                 : number - size));
            Modified = Modified || next != Text;
            Text = next;
        }
        void Type(const QString& text) {
            Modified = Modified || text != Text;
            Text = text;
        }
        bool Post() { // false: refused
            if (!Modified)
                return true;
            if (!IsNumber())
                return false;
            const qint64 number = Number();
            Text = QString::number(number);
            if (number != Clamped(number))
                return false;
            Value = number;
            return true;
        }
        void RangeChanged() {
            if (!Modified)
                Text = QString::number(Value);
            else if (IsNumber() && Number() != Clamped(Number()))
                Text = QString::number(Value = Clamped(Number()));
        }
    };

    void StepInSomeWay() {
        static constexpr int keys[] = {VK_DOWN, VK_UP, VK_NEXT, VK_PRIOR};
        int direction = Any(4);
        if (!Model.IsNumber()) // would only be refused
            return;
        switch (Any(3)) {
        case 0:
            desktop.Key(keys[direction]);
            return Model.StepBy(direction);
        case 1: {
            direction %= 2;
            const int notches = 1 + Any(3);
            desktop.Wheel(Edit->Handle(), {5, 5}, (direction == sdUp ? 1 : -1) * notches * WheelNotch);
            for (int i = 0; i < notches; ++i)
                Model.StepBy(direction);
            return;
        }
        default: {
            direction %= 2;
            const int repeats = Any(3);
            desktop.Press(Edit->Handle(), Middle(direction));
            desktop.Wait(repeats == 0 ? 300 : 350 + 100 * repeats);
            desktop.Release(Edit->Handle(), Middle(direction));
            desktop.Wait(500);
            for (int i = 0; i <= repeats; ++i)
                Model.StepBy(direction);
        }
        }
    }

    void Act() {
        switch (Any(8)) {
        case 0:
            if (Model.Text.size() > 6)
                return;
            [[fallthrough]];
        case 1: {
            const QString typed = Any(6) == 0 ? "-" : QString::number(Any(10));
            const bool anew = typed == "-" || Model.Text.size() > 6 || Any(3) == 0;
            if (anew)
                Edit->SelectAllText();
            else
                desktop.Key(VK_END);
            desktop.Type(typed);
            return Model.Type(anew ? typed : Model.Text + typed);
        }
        case 2:
            desktop.Key(VK_END);
            desktop.Key(VK_BACK);
            return Model.Text.isEmpty() ? void() : Model.Type(Model.Text.chopped(1));
        case 3: {
            if (!TModel(Model).Post())
                desktop.Answer(IDOK);
            const bool leaves = Any(2);
            desktop.Key(leaves ? VK_TAB : VK_RETURN);
            const bool posted = Model.Post();
            EXPECT_EQ(Next->Focused(), leaves && posted);
            if (leaves && posted) {
                Edit->SetFocus();
                Model.Modified = false;
            }
            return;
        }
        case 4: {
            const int min = Any(100) - 50;
            const int max = min + (Any(4) == 0 ? 0 : Any(300));
            Settings().BeginChangeBatch();
            SetRange(min, max);
            Settings().EndChangeBatch();
            Model.Max = std::max<qint64>(max, Model.Min);
            Model.Min = std::min<qint64>(min, Model.Max);
            return Model.RangeChanged();
        }
        case 5:
            Settings().Increment = double(Model.Step = 1 + Any(20));
            Settings().LargeIncrement = double(Model.LargeStep = 1 + Any(200));
            return;
        default:
            return StepInSomeWay();
        }
    }

    TDice Any{1};
    TModel Model;
};

TEST_F(RandomSpinEditTest, FollowsThePlainRules) {
    SetRange(0, 0);
    const int steps = qMax(qEnvironmentVariableIntValue("STEPS"), 2000);
    for (int step = 0; step < steps; ++step) {
        const QString old = Model.Text;
        Act();
        SCOPED_TRACE("step " + std::to_string(step) + ", from " + old.toStdString());
        ASSERT_EQ(Edit->Text(), Model.Text);
        ASSERT_EQ(Edit->Modified(), Model.Modified);
        if (Model.IsNumber()) {
            ASSERT_EQ(Edit->Value(), TVariant(Model.Number()));
        }
    }
}

TEST_F(SpinEditTest, MayDieInItsEvents) {
    FreeInEachEvent<TcxSpinEdit>();
}

} // namespace
