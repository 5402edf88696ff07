#include "Buttons.h"

#include "Actions.h"
#include "Application.h"
#include "Input.h"
#include "Labels.h"
#include "SpeedButtons.h"
#include "TestControls.h"

#include <gtest/gtest.h>

namespace {

class TButtonTest : public testing::Test {
public:
    TLog Log;
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);

    template <class T = TButton>
    T* Logged(const char* name, int top) {
        T* button = Add<T>(Form.get(), name, TRect::Bounds(10, top, 100, 25));
        button->OnClick = [this](QObject* sender) { Log << qobject_cast<TControl*>(sender)->Name(); };
        return button;
    }
    QString Clicks() {
        const QString clicks = Log.join(' ');
        Log.clear();
        return clicks;
    }
};

} // namespace

using ButtonsOfForm = TButtonTest;

TEST_F(ButtonsOfForm, LookPressedOnlyUntilTheyAreDragged) {
    for (TControl* control :
         {static_cast<TControl*>(Logged("a", 10)), static_cast<TControl*>(Logged<TSpeedButton>("s", 50))}) {
        control->SetDragMode(dmAutomatic);
        Form->Show();
        desktop.Process();
        const QImage before = desktop.Picture(Form->Handle());
        desktop.Drag(Form->Handle(), {20, control->Top() + 5}, {20, 200});
        EXPECT_EQ(desktop.Picture(Form->Handle()), before) << control->Name().toStdString();
    }
    EXPECT_EQ(Clicks(), "");
}

TEST_F(ButtonsOfForm, AreClickedByReleasingOverThem) {
    auto* button = Logged("a", 10);
    auto* speedButton = Logged<TSpeedButton>("s", 50);
    Form->Show();
    desktop.Process();
    for (const TControl* control : {static_cast<TControl*>(button), static_cast<TControl*>(speedButton)}) {
        const HWND window = Form->Handle();
        const TPoint inside{20, control->Top() + 5};
        const TPoint outside{20, control->Top() - 5};
        const QColor face = desktop.Pixel(window, {20, control->Top() + 1});

        desktop.Press(window, inside);
        EXPECT_NE(desktop.Pixel(window, {20, control->Top() + 1}), face);
        desktop.MoveTo(window, outside);
        desktop.Release(window, outside);
        EXPECT_EQ(Clicks(), "");

        desktop.Press(window, inside);
        desktop.MoveTo(window, outside);
        desktop.MoveTo(window, inside);
        desktop.Release(window, inside);
        EXPECT_EQ(Clicks(), control->Name());

        desktop.Click(window, inside);
        desktop.Press(window, inside); // at once again
        desktop.Release(window, inside);
        EXPECT_EQ(Clicks(), control->Name() + ' ' + control->Name());
    }
}

TEST_F(ButtonsOfForm, AreNotClickedWhenThePressIsTakenFromThem) {
    auto* button = Logged("a", 10);
    auto* speedButton = Logged<TSpeedButton>("s", 50);
    auto* other = Add(Form.get(), "other", TRect::Bounds(10, 100, 100, 25));
    Form->Show();
    for (const TControl* control : {static_cast<TControl*>(button), static_cast<TControl*>(speedButton)}) {
        const TPoint inside{20, control->Top() + 5};
        desktop.Press(Form->Handle(), inside);
        SetCapture(other->Handle());
        ReleaseCapture();
        desktop.MoveTo(Form->Handle(), inside);
        desktop.Release(Form->Handle(), inside);
    }
    desktop.Press(Form->Handle(), {20, 55});
    speedButton->SetEnabled(false);
    desktop.Release(Form->Handle(), {20, 55});
    EXPECT_EQ(Clicks(), "");
}

TEST_F(ButtonsOfForm, AreNotClickedWhileTheFocusIsRefused) {
    auto* field = Add(Form.get(), "field", TRect::Bounds(10, 100, 100, 25));
    auto* button = Logged("a", 10);
    Form->Show();
    field->SetFocus();
    field->OnExit = [](QObject*) { throw EAbort(); };
    desktop.Click(button->Handle(), {5, 5});
    EXPECT_TRUE(field->Focused());
    EXPECT_EQ(Clicks(), "");
    field->OnExit = nullptr;
}

// Else it would also answer what the click has asked.
TEST_F(ButtonsOfForm, AreClickedOnceByAKeyThatIsHeldDown) {
    Logged("a", 10)->Cancel = true;
    Form->Show();
    for (const int key : {VK_RETURN, VK_ESCAPE, VK_SPACE, VK_RETURN}) {
        for (int i = 0; i < 3; ++i)
            desktop.KeyDown(key);
        desktop.KeyUp(key);
        EXPECT_EQ(Clicks(), "a") << key;
    }
}

TEST_F(ButtonsOfForm, MayGoInTheirClick) {
    for (const bool byKey : {false, true}) {
        const QPointer<TButton> button = Logged("a", 10);
        Form->Show();
        button->SetFocus();
        button->OnClick = [&](QObject*) { Free(button); };
        if (byKey)
            desktop.Key(VK_SPACE);
        else
            desktop.Click(button->Handle(), {5, 5});
        EXPECT_TRUE(button.isNull());
    }
}

TEST_F(ButtonsOfForm, SetTheModalResultBeforeTheirClick) {
    auto* button = Logged("a", 10);
    button->ModalResult = mrOk;
    button->OnClick = [&](QObject*) { Log << QString::number(std::exchange(Form->ModalResult, mrNone)); };
    button->Click();
    EXPECT_EQ(Clicks(), "1");
    EXPECT_EQ(Form->ModalResult, mrNone);
}

TEST_F(ButtonsOfForm, CheckBoxesGoRoundAndClickOnEachChange) {
    auto* box = Logged<TCheckBox>("c", 10);
    Form->Show();
    for (const TCheckBoxState expected : {cbChecked, cbUnchecked}) {
        desktop.Click(box->Handle(), {5, 5});
        EXPECT_EQ(box->State(), expected);
    }
    box->AllowGrayed = true;
    for (const TCheckBoxState expected : {cbGrayed, cbChecked, cbUnchecked}) {
        desktop.Key(VK_SPACE);
        EXPECT_EQ(box->State(), expected);
    }
    EXPECT_EQ(Clicks(), "c c c c c");
    box->SetChecked(false);
    EXPECT_EQ(Clicks(), "");
    box->ClicksDisabled = true;
    box->SetChecked(true);
    EXPECT_EQ(Clicks(), "");
}

TEST_F(ButtonsOfForm, LongTextsLeaveTheMarkFree) {
    auto* check = Logged<TCheckBox>("a", 10);
    check->SetAlignment(taLeftJustify);
    Form->Show();
    const auto mark = [&] {
        desktop.Process();
        return desktop.Picture(Form->Handle()).copy(97, 10, 13, 25);
    };
    check->SetCaption("");
    const QImage before = mark();
    check->SetCaption("a text that is wider than its control");
    EXPECT_EQ(mark(), before);
}

TEST_F(ButtonsOfForm, TextsStayBesideTheMarkWhereTheyAreCutOff) {
    auto* check = Logged<TCheckBox>("a", 10);
    check->SetTabStop(false);
    Form->Show();
    const auto middle = [&] {
        desktop.Process();
        return desktop.Picture(Form->Handle()).copy(27, 20, 83, 10); // without the mark
    };
    check->SetBounds(10, 10, 100, 30);
    const QImage whole = middle();
    check->SetBounds(10, 20, 100, 10);
    EXPECT_EQ(middle(), whole);
}

TEST_F(ButtonsOfForm, OneRadioButtonOfAParentIsChecked) {
    auto* first = Logged<TRadioButton>("first", 10);
    auto* second = Logged<TRadioButton>("second", 40);
    auto* panel = Add(Form.get(), "panel", TRect::Bounds(150, 10, 100, 100));
    auto* elsewhere = Add<TRadioButton>(panel, "elsewhere", TRect::Bounds(0, 0, 50, 20));
    elsewhere->SetChecked(true);
    Form->Show();

    desktop.Click(first->Handle(), {5, 5});
    desktop.Click(first->Handle(), {5, 5});
    EXPECT_EQ(Clicks(), "first");
    desktop.Key(VK_DOWN);
    EXPECT_TRUE(second->Checked());
    EXPECT_TRUE(second->Focused());
    EXPECT_FALSE(first->Checked());
    EXPECT_FALSE(first->TabStop());
    EXPECT_TRUE(elsewhere->Checked());
    EXPECT_EQ(Clicks(), "second");
}

TEST_F(ButtonsOfForm, TabReachesTheFirstRadioButtonWhileNoneIsChecked) {
    auto* before = Logged<TButton>("before", 10);
    Logged<TRadioButton>("disabled", 40)->SetEnabled(false);
    auto* first = Logged<TRadioButton>("first", 70);
    auto* second = Logged<TRadioButton>("second", 100);
    auto* after = Logged<TButton>("after", 130);
    Form->Show();
    before->SetFocus();
    for (TWinControl* next : std::initializer_list<TWinControl*>{first, after, before}) {
        desktop.Key(VK_TAB);
        EXPECT_EQ(Form->ActiveControl(), next);
    }
    second->SetChecked(true);
    desktop.Key(VK_TAB);
    EXPECT_EQ(Form->ActiveControl(), second);
}

TEST_F(ButtonsOfForm, FollowTheirAction) {
    const auto action = NewOwned<TAction>(nullptr);
    action->SetCaption("&Go");
    action->OnExecute = [&](QObject*) { Log << "executed"; };
    auto* box = Add<TCheckBox>(Form.get(), "c", TRect::Bounds(10, 10, 100, 20));
    box->SetAction(action.get());
    EXPECT_EQ(box->Caption(), "&Go");
    action->SetChecked(true);
    EXPECT_TRUE(box->Checked());
    EXPECT_EQ(Clicks(), "");
    box->Click();
    EXPECT_EQ(Clicks(), "executed");
}

TEST(Labels, TakeTheSizeOfTheirTextAndFocusTheirControl) {
    const auto form = NewOwned<TTestForm>(nullptr);
    auto* field = Add(form.get(), "field", TRect::Bounds(10, 100, 100, 25));
    auto* other = Add(form.get(), "other", TRect::Bounds(10, 130, 100, 25));
    auto* label = Add<TLabel>(form.get(), "label", TRect::Bounds(10, 10, 1, 1));
    label->SetCaption("&Size");
    EXPECT_EQ(label->BoundsRect(), TRect::Bounds(10, 10, 40, 20));
    label->SetWidth(110);
    label->SetAlignment(taCenter);
    EXPECT_EQ(label->Width(), 110);
    label->SetCaption("&Sizes");
    EXPECT_EQ(label->Width(), 50);
    label->SetWordWrap(true);
    label->SetCaption("&Sizes and more");
    for (const auto& [width, height] : {std::pair{100, 40}, {60, 60}, {200, 20}}) {
        label->SetWidth(width);
        EXPECT_EQ(label->BoundsRect().Size(), (TSize{width, height}));
    }

    label->SetFocusControl(field);
    form->Show();
    other->SetFocus();
    desktop.Key('S', ssAlt);
    EXPECT_TRUE(field->Focused());
    Free(field);
    EXPECT_EQ(label->FocusControl(), nullptr);
}
