#include "../core/ControlFixture.h"
#include "Actions.h"
#include "ControlDeaths.h"
#include "FormText.h"
#include "cxCheckBox.h"
#include "cxControlRoutines.h"
#include "cxEditors.h"
#include "cxPlainStyles.h"

namespace {

class CheckBoxTest : public ControlTest {
protected:
    CheckBoxTest() {
        InitEditors();
        Box = Add<TcxCheckBox>({10, 10, 131, 31});
        Other = Add<TcxCheckBox>({10, 60, 131, 81});
        Box->Properties()->OnChange = [this](QObject*) { Log += "change "; };
        Box->Properties()->OnEditValueChanged = [this](QObject*) { Log += "value "; };
        Box->OnClick = [this](QObject*) { Log += "click "; };
        Form->Show();
        Box->SetFocus();
    }
    ~CheckBoxTest() override { DoneEditors(); }
    QString Told() { return std::exchange(Log, {}).trimmed(); }

    TcxCheckBox* Box = nullptr;
    TcxCheckBox* Other = nullptr;
    QString Log;
};

TEST_F(CheckBoxTest, IsToggledByTheUser) {
    EXPECT_EQ(Box->EditValue(), TVariant(false));
    desktop.Click(Box->Handle(), {8, 10});
    EXPECT_EQ(Box->EditValue(), TVariant(true));
    EXPECT_EQ(Told(), "click change value");
    EXPECT_TRUE(Box->Modified());
    desktop.Drag(Box->Handle(), {8, 10}, {8, 200});
    EXPECT_TRUE(Box->Checked());
    desktop.Key(VK_SPACE);
    EXPECT_FALSE(Box->Checked());
    EXPECT_EQ(Told(), "click change value");

    Box->Properties()->AllowGrayed = true;
    for (const TcxCheckBoxState state : {cbsGrayed, cbsChecked, cbsUnchecked}) {
        desktop.Key(VK_SPACE);
        EXPECT_EQ(Box->State(), state);
    }
    Other->SetFocus();
    Box->Properties()->SetReadOnly(true);
    Box->SetFocus();
    Told();
    desktop.Key(VK_SPACE);
    desktop.Click(Box->Handle(), {8, 10});
    EXPECT_FALSE(Box->Checked());
    EXPECT_EQ(Told(), "");
}

// A handler that corrects what the program has set clicks as little.
TEST_F(CheckBoxTest, IsNotClickedByItsValue) {
    Box->Properties()->OnEditValueChanged = [&](QObject*) { Box->SetState(cbsUnchecked); };
    Box->SetEditValue(true);
    EXPECT_FALSE(Box->Checked());
    EXPECT_EQ(Told().count("click"), 0);
}

TEST_F(CheckBoxTest, SpaceCountsOnlyWhileItHasTheFocus) {
    desktop.KeyDown(VK_SPACE);
    EXPECT_FALSE(Box->Checked());
    Other->SetFocus();
    desktop.KeyUp(VK_SPACE);
    EXPECT_FALSE(Box->Checked());
    EXPECT_FALSE(Other->Checked());
}

TEST_F(CheckBoxTest, SpaceDoesNothingWhileTheMouseHoldsIt) {
    desktop.Press(Box->Handle(), {8, 10});
    desktop.Key(VK_SPACE);
    desktop.Release(Box->Handle(), {8, 10});
    EXPECT_EQ(Told(), "click change value");
}

TEST_F(CheckBoxTest, StandsForAnyValues) {
    Box->Properties()->SetValueChecked("Y");
    Box->Properties()->SetValueUnchecked("N");
    Box->SetEditValue("Y");
    EXPECT_TRUE(Box->Checked());
    Told();
    Box->SetEditValue(7);
    EXPECT_EQ(Box->State(), cbsGrayed);
    EXPECT_FALSE(Box->Properties()->IsEditValueValid(7, false));
    EXPECT_EQ(Told(), "change value"); // a value is no click
    Box->SetChecked(false);
    EXPECT_EQ(Box->EditValue(), TVariant("N"));
    EXPECT_EQ(Told(), "click change value"); // in the same order as for the user

    Box->SetEditValue(7);
    Told();
    Box->Properties()->SetValueGrayed(8);
    Box->Properties()->SetValueChecked(7); // which makes the value another state
    EXPECT_EQ(Told(), "click change");
    Box->Properties()->SetValueChecked("Y");

    Box->Properties()->SetValueChecked(TVariant::Null());
    Box->Properties()->SetValueChecked("N");
    EXPECT_EQ(Box->Properties()->ValueChecked(), TVariant("Y"));

    // Also when they are the other way round.
    Other->Properties()->SetValueChecked("N");
    Other->Properties()->SetValueUnchecked("Y");
    Other->Properties()->DisplayChecked = "on";
    Other->Properties()->Assign(Box->Properties());
    EXPECT_EQ(Other->Properties()->ValueChecked(), TVariant("Y"));
    EXPECT_EQ(Other->Properties()->ValueUnchecked(), TVariant("N"));
    EXPECT_EQ(Other->Properties()->DisplayTextOf("Y"), "on");
}

TEST_F(CheckBoxTest, MayBeFreedWhileItsActionChangesIt) {
    const auto action = NewOwned<TAction>(nullptr);
    const QPointer<TcxCheckBox> box = Box;
    Box->SetAction(action.get());
    Other->SetAction(action.get());
    Box->OnExit = [&](QObject*) { Free(box); };
    action->SetEnabled(false);
    EXPECT_FALSE(box);
    EXPECT_FALSE(Other->Enabled());
}

TEST_F(CheckBoxTest, FollowsItsAction) {
    const auto action = NewOwned<TAction>(nullptr);
    action->SetCaption("&Sound");
    action->SetChecked(true);
    int executed = 0;
    action->OnExecute = [&](QObject*) { ++executed; };
    Other->SetAction(action.get());
    EXPECT_TRUE(Other->Checked());
    action->SetChecked(false);
    EXPECT_FALSE(Other->Checked());
    EXPECT_EQ(executed, 0);
    desktop.Key('S', ssAlt); // the accelerator of the action's caption
    EXPECT_TRUE(Other->Focused());
    EXPECT_TRUE(Other->Checked());
    EXPECT_EQ(executed, 1);
}

TEST_F(CheckBoxTest, ShowsItsNameOnlyWithoutAnAction) {
    const auto& info = static_cast<const TcxCustomCheckBoxViewInfo&>(Box->EditViewInfo());
    const auto action = NewOwned<TAction>(nullptr);
    Box->SetName("Box1");
    Box->SetAction(action.get());
    EXPECT_EQ(info.Caption, "");
    action->SetCaption("Sound");
    EXPECT_EQ(info.Caption, "Sound");
    action->SetCaption("");
    EXPECT_EQ(info.Caption, "");
    Box->SetAction(nullptr);
    EXPECT_EQ(info.Caption, "Box1");
}

TEST_F(CheckBoxTest, KeepsAnotherStateThanItsActionInAForm) {
    RegisterClasses<TAction>();
    auto* action = New<TAction>(Form.get());
    action->SetName("Act");
    Box->SetName("Box");
    Box->SetAction(action);
    for (const bool isActionChecked : {false, true})
        for (const TcxCheckBoxState state : {cbsUnchecked, cbsChecked, cbsGrayed}) {
            action->SetChecked(isActionChecked);
            Box->SetState(state);
            const Owned<TForm> copy = NewOwned<TForm>(nullptr);
            ReadFormText(WriteFormText(Form.get()), copy.get());
            EXPECT_EQ(qobject_cast<TcxCheckBox*>(copy->FindComponent("Box"))->State(), state)
                << isActionChecked << state;
        }
}

TEST_F(CheckBoxTest, ComesBackFromAForm) {
    Box->SetName("Box");
    Box->Properties()->SetValueUnchecked(5); // on the way to the opposite of the usual values
    Box->Properties()->SetValueChecked(false);
    Box->Properties()->SetValueUnchecked(true);
    Box->Properties()->SetCaption("");
    Box->Properties()->SetNullStyle(nssInactive);
    Box->SetState(cbsChecked);
    Other->SetName("Other");
    Other->SetText("Other caption");
    Form->Hide();
    const QString text = WriteFormText(Form.get());
    const Owned<TForm> copy = NewOwned<TForm>(nullptr);
    ReadFormText(text, copy.get());
    EXPECT_EQ(WriteFormText(copy.get()), text);
    const auto* read = qobject_cast<TcxCheckBox*>(copy->FindComponent("Box"));
    ASSERT_TRUE(read);
    EXPECT_TRUE(read->Checked());
    EXPECT_EQ(read->EditValue(), TVariant(false));
    EXPECT_TRUE(read->Properties()->HasCaption());
    EXPECT_EQ(qobject_cast<TcxCheckBox*>(copy->FindComponent("Other"))->Text(), "Other caption");
}

TEST_F(CheckBoxTest, PlacesMarkAndCaption) {
    const auto& info = static_cast<const TcxCustomCheckBoxViewInfo&>(Box->EditViewInfo());
    Box->SetName("CheckBox1");
    EXPECT_EQ(info.Caption, "CheckBox1"); // until it has one of its own
    EXPECT_EQ(Box->Properties()->Caption(), "CheckBox1");
    Box->Properties()->SetCaption("&Yes && no");
    const TSize text = Box->DrawingCanvas().MeasureText("Yes & no");
    EXPECT_EQ(Box->Height(), text.Height + 8);
    EXPECT_EQ(info.CheckRect.Size(), (TSize{13, 13}));
    EXPECT_EQ(info.CheckRect.Left, 4);
    EXPECT_EQ(info.CaptionRect.Left, 20);
    EXPECT_EQ(info.FocusRect.Width(), text.Width + 2);
    Box->Properties()->SetHorzAlignment(taRightJustify);
    EXPECT_EQ(info.CheckRect.Right, 117);
    EXPECT_EQ(info.CaptionRect.Right, 101);
    EXPECT_EQ(StripAccelChar("&Open"), "Open");
    EXPECT_EQ(StripAccelChar("last&"), "last_");
}

TEST_F(CheckBoxTest, HasRoomForAllLinesOfItsCaption) {
    TcxPlainStyles styles;
    SetVisualStyles(&styles);
    const auto& info = static_cast<const TcxCustomCheckBoxViewInfo&>(Box->EditViewInfo());
    Box->Properties()->SetMultiLine(true);
    for (const char* caption : {"one two three four five six seven", "Sound\nand music"}) {
        Box->Properties()->SetCaption(caption);
        for (const bool isThemed : {false, true}) {
            Box->Style()->LookAndFeel()->SetNativeStyle(isThemed);
            for (int width = 70; width < 200; ++width) {
                Box->SetWidth(width);
                TcxCanvas& canvas = Box->DrawingCanvas();
                canvas.ReplaceFont(*info.Font);
                const TRect text =
                    canvas.MeasureTextBounds(info.Caption, info.CaptionRect, info.CaptionFlags);
                EXPECT_LE(text.Height(), info.CaptionRect.Height()) << caption << isThemed << ' ' << width;
            }
        }
    }
    SetVisualStyles(nullptr);
}

TEST_F(CheckBoxTest, IsAsHighWithoutACaption) {
    Box->Style()->Font()->SetSize(20);
    for (const bool multiLine : {false, true}) {
        Box->Properties()->SetMultiLine(multiLine);
        Box->Properties()->SetCaption("Gg");
        const int height = Box->Height();
        Box->Properties()->SetCaption("");
        EXPECT_EQ(Box->Height(), height) << multiLine;
    }
}

TEST_F(CheckBoxTest, ServesCells) {
    const auto properties = NewOwned<TcxCheckBoxProperties>(nullptr);
    const Owned<TcxEditStyle> style = NewOwned<TcxEditStyle>(nullptr);
    const auto data = properties->NewViewData(*style, /*isInplace*/ true);
    TcxCustomCheckBoxViewInfo info;
    data->ComputeDisplayContent(Box->DrawingCanvas(), true, info);
    data->ComputeViewInfo(Box->DrawingCanvas(), {0, 0, 53, 21}, info);
    EXPECT_EQ(info.Image.State, cbsChecked);
    EXPECT_EQ(info.CheckRect, (TRect{20, 4, 33, 17}));

    const Owned<TcxCheckBox> edit(New<TcxCheckBox>(nullptr, /*isInplace*/ true));
    edit->SetParent(Form.get());
    std::shared_ptr<TcxCustomEditData> state;
    edit->ActivateInplaceByKey(' ', state);
    EXPECT_TRUE(edit->Checked());
    desktop.KeyUp(VK_SPACE);
    EXPECT_TRUE(edit->Checked());

    // Its host has a use for keys that do nothing here.
    QList<int> hostKeys;
    edit->OnHostKeyDown = [&](QObject*, int& key, TShiftState) { hostKeys << std::exchange(key, 0); };
    desktop.Key(VK_TAB);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(hostKeys, (QList<int>{VK_TAB, VK_ESCAPE}));
    EXPECT_TRUE(edit->Focused());

    // The press that begins the editing toggles it already.
    edit->SetVisible(false);
    edit->SetBounds(200, 100, 53, 21);
    desktop.Press(Form->Handle(), {226, 110});
    edit->ActivateInplaceByMouse(ssLeft, {226, 110}, state);
    desktop.Release(Form->Handle(), {226, 110});
    EXPECT_FALSE(edit->Checked());
}

TEST_F(CheckBoxTest, ShowsAGrayedValueAsItsStyleSays) {
    const auto paint = [](const TcxCheckImage& image) {
        TPaper paper(13, 13);
        DrawCheckBox(paper.Canvas, {0, 0, 13, 13}, image);
        return paper.Bitmap->Image();
    };
    for (const TcxContainerBorderStyle border : {cbsSingle, cbsFlat, cbs3D, cbsUltraFlat}) {
        TcxCheckImage image{.BorderStyle = border};
        const QImage unchecked = paint(image);
        image.State = cbsGrayed;
        image.NullStyle = nssUnchecked;
        EXPECT_EQ(paint(image), unchecked);
        image.NullStyle = nssInactive;
        EXPECT_NE(paint(image), unchecked);
        const QImage inactive = paint(image);
        image.NullStyle = nssGrayedChecked;
        EXPECT_NE(paint(image), inactive);
    }

    // A strip of three marks has none that are pressed.
    const Owned<TBitmap> strip = NewOwned<TBitmap>();
    strip->SetSize(15, 5);
    TcxCanvas canvas(strip->Canvas());
    canvas.FillColor({0, 0, 4, 4}, clRed);
    canvas.FillColor({5, 0, 9, 4}, clBlue);
    TPaper paper(5, 5);
    DrawCheckBox(paper.Canvas, {0, 0, 5, 5},
                 {.State = cbsChecked, .ButtonState = cxbsPressed, .Glyph = strip.get(), .GlyphCount = 3});
    EXPECT_EQ(FromQColor(paper.Bitmap->Image().pixel(2, 2)), clBlue);
}

TEST_F(CheckBoxTest, AThemeDrawsItOnItsParentOrOnItsOwnColor) {
    TcxPlainStyles styles;
    SetVisualStyles(&styles);
    Form->SetColor(clYellow);
    Box->Style()->LookAndFeel()->SetNativeStyle(true);
    Box->Style()->SetColor(clRed);
    for (const bool showsParent : {true, false, true}) {
        Box->SetParentBackground(showsParent);
        desktop.Process();
        EXPECT_EQ(desktop.Pixel(Box->Handle(), {110, 10}), showsParent ? Qt::yellow : Qt::red);
    }
    SetVisualStyles(nullptr);
}

TEST_F(CheckBoxTest, MayBeFreedInEachEvent) {
    FreeInEachEvent<TcxCheckBox>();
}

} // namespace
