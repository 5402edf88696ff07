#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "Edits.h"
#include "FormText.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxLabel.h"
#include "cxTrackBar.h"

namespace {

class LabelTest : public ControlTest {
protected:
    LabelTest() {
        Form->Font()->SetName("Test"); // 10 x 20 pixels for each character
        Label = Add<TcxLabel>({10, 10, 110, 40});
        Form->Show();
    }
    ~LabelTest() override { SetTrueTypeAnswer(true); }

    // Without the frame's two pixels on each side.
    TSize Measured() { return {Label->Width() - 4, Label->Height() - 4}; }

    TcxLabel* Label = nullptr;
};

TEST_F(LabelTest, CaptionAndValueAreOne) {
    int changes = 0;
    Label->Properties()->OnEditValueChanged = [&](QObject*) { ++changes; };
    Label->SetText("Blinds");
    EXPECT_EQ(Label->EditValue(), TVariant("Blinds"));
    Label->SetEditValue(25);
    EXPECT_EQ(Label->Text(), "25");
    EXPECT_EQ(Label->EditValue(), TVariant(25));
    Label->SetEditValue(TVariant::Null());
    EXPECT_EQ(Label->Text(), "");
    EXPECT_EQ(changes, 3);
}

TEST_F(LabelTest, AHandlerMayChangeItsCaption) {
    Label->Properties()->OnEditValueChanged = [this](QObject*) { Label->SetText(Label->Text().toUpper()); };
    Label->SetText("one");
    EXPECT_EQ(Label->EditValue(), TVariant("ONE"));
    Label->SetEditValue("two");
    EXPECT_EQ(Label->EditValue(), TVariant("TWO"));
    EXPECT_EQ(Label->Text(), "TWO");
    Label->Properties()->OnEditValueChanged = [this](QObject*) { Label->SetText("Total: " + Label->Text()); };
    Label->SetText("5");
    EXPECT_EQ(Label->EditValue(), TVariant("Total: 5"));
    Label->SetEditValue(6);
    EXPECT_EQ(Label->Text(), "Total: 6");
}

TEST_F(LabelTest, IsAsLargeAsItsText) {
    const auto turn = [this](int angle) {
        Label->Properties()->SetAngle(angle);
        return Measured();
    };
    EXPECT_EQ(Measured(), TSize(10, 20)); // of one blank
    Label->SetText("&Four");
    EXPECT_EQ(Measured(), TSize(40, 20));
    EXPECT_EQ(turn(90), TSize(20, 40));
    EXPECT_EQ(turn(-45), TSize(42, 42));
    EXPECT_EQ(turn(30), TSize(45, 37));
    SetTrueTypeAnswer(false);
    EXPECT_EQ(turn(90), TSize(40, 20));
    turn(0);

    Label->Properties()->SetLabelEffect(cxleExtrude);
    Label->Properties()->SetDepth(3);
    EXPECT_EQ(Measured(), TSize(43, 23));
    Label->Properties()->SetOrientation(cxoTop);
    EXPECT_EQ(Measured(), TSize(40, 23));
    Label->Properties()->SetLabelEffect(cxleNormal);
    Label->Properties()->SetLabelStyle(cxlsRaised);
    EXPECT_EQ(Measured(), TSize(41, 21));
    Label->Properties()->SetLabelStyle(cxlsNormal);

    Label->Properties()->SetWordWrap(true);
    Label->SetText("one two six");
    Label->SetWidth(84);
    EXPECT_EQ(Measured(), TSize(80, 40));
    Label->SetWidth(44);
    EXPECT_EQ(Measured(), TSize(40, 60));
    SetTrueTypeAnswer(true);
    EXPECT_EQ(turn(90), TSize(20, 110)); // a turned text is one line
}

// Copies at 3, 2 and 1, then the text. A new colour is seen at once.
TEST_F(LabelTest, ExtrudesItsText) {
    Label->Properties()->SetLabelEffect(cxleExtrude);
    Label->Properties()->SetDepth(3);
    Label->Properties()->SetShadowedColor(clRed);
    Label->SetText("-"); // any character is a block with a margin
    const auto colorsDown = [this] {
        desktop.Process();
        QStringList colors;
        for (int i = 0; i < 23; ++i) {
            const QString name = desktop.Pixel(Label->Handle(), {2 + i * 10 / 20, 2 + i}).name();
            if (!colors.contains(name))
                colors << name;
        }
        return colors;
    };
    const QStringList black = colorsDown();
    EXPECT_TRUE(black.contains("#ff0000") && black.contains("#000000")) << black.join(' ').toStdString();
    Label->Style()->Font()->SetColor(clBlue);
    const QStringList blue = colorsDown();
    EXPECT_TRUE(blue.contains("#ff0000") && blue.contains("#0000ff")) << blue.join(' ').toStdString();
}

TEST_F(LabelTest, OutlinesTheTextThatItShows) {
    Label->SetAutoSize(false);
    Label->SetBounds(10, 10, 100, 30);
    Label->Properties()->SetLabelStyle(cxlsOutLine);
    const auto shown = [this](const QString& text, bool hasEllipsis) {
        Label->Properties()->SetShowEndEllipsis(hasEllipsis);
        Label->SetText(text);
        desktop.Process();
        return desktop.Picture(Form->Handle());
    };
    EXPECT_EQ(shown("&Label that is too long", true), shown("&Label ...", false));
}

// All that the outline adds to the picture lies beside the letters.
TEST_F(LabelTest, OutlinesEachLineWhereItStands) {
    Label->SetAutoSize(false);
    Label->SetBounds(10, 10, 124, 84);
    TcxCustomLabelProperties& properties = *Label->Properties();
    const auto picture = [&](TcxLabelStyle style) {
        properties.SetLabelStyle(style);
        desktop.Process();
        return desktop.Picture(Form->Handle()).copy(10, 10, 124, 84);
    };
    for (const QString text : {"One\nthree", "One two three four", "One\nthree four five"})
        for (const bool wraps : {false, true}) {
            Label->SetText(text);
            properties.SetWordWrap(wraps);
            properties.SetShowEndEllipsis(!wraps);
            properties.Alignment()->SetHorz(taRightJustify);
            properties.Alignment()->SetVert(taVCenter);
            const QImage plain = picture(cxlsNormal), outlined = picture(cxlsOutLine);
            int apart = 0;
            for (int y = 2; y < 82; ++y)
                for (int x = 2; x < 122; ++x)
                    apart += outlined.pixel(x, y) != plain.pixel(x, y) &&
                             plain.copy(x - 1, y - 1, 3, 3) == plain.copy(0, 0, 3, 3);
            EXPECT_EQ(apart, 0) << text.toStdString() << " " << wraps;
        }
}

TEST_F(LabelTest, AcceleratorFocusesItsControl) {
    auto* first = Add<TEdit>({10, 60, 110, 80});
    auto* second = Add<TEdit>({10, 90, 110, 110});
    first->SetFocus();
    Label->SetText("&Name");
    const auto press = [&] {
        first->SetFocus();
        desktop.Key('N', ssAlt);
        return second->Focused();
    };
    EXPECT_FALSE(press());
    Label->SetFocusControl(second);
    EXPECT_TRUE(press());
    EXPECT_EQ(desktop.Beeps, 0);
    second->SetEnabled(false);
    EXPECT_FALSE(press());
    EXPECT_EQ(desktop.Beeps, 1);
    second->SetEnabled(true);

    // Without a use for the character it is left to others.
    auto* other = Add<TcxLabel>({200, 10, 300, 40});
    other->SetText("&Number");
    other->SetFocusControl(second);
    for (const auto& disarm : std::initializer_list<std::function<void()>>{
             [&] { Label->SetFocusControl(nullptr); },
             [&] {
                 Label->SetFocusControl(first);
                 Label->Hide();
             },
         }) {
        disarm();
        EXPECT_TRUE(press());
    }
    Free(second);
    EXPECT_EQ(other->FocusControl(), nullptr);
}

// Each character of the font is the same block.
TEST_F(LabelTest, ACellShowsEachCharacterOfItsData) {
    TcxCustomLabelProperties& properties = *Label->Properties();
    const auto data = properties.NewViewData(*Label->Style(), /*isInplace*/ true);
    const Owned<TBitmap> picture = NewOwned<TBitmap>();
    picture->SetSize(60, 60);
    TcxCanvas canvas(picture->Canvas());
    const auto shown = [&](const QString& text) {
        const TRect bounds(0, 0, 60, 60);
        canvas.FillColor(bounds, clWhite);
        const auto info = properties.NewViewInfo();
        data->ComputeViewInfo(canvas, bounds, *info);
        data->ComputeDisplayContent(canvas, text, *info);
        info->RenderTo(canvas);
        return picture->Image().copy();
    };
    for (const int angle : {0, 90}) {
        properties.SetAngle(angle);
        EXPECT_EQ(shown("R&D"), shown("RxD")) << angle;
        EXPECT_EQ(data->MeasureEdit(canvas, "R&D"), data->MeasureEdit(canvas, "RxD")) << angle;
    }
}

TEST_F(LabelTest, IsNoStopForTheFocus) {
    auto* edit = Add<TEdit>({10, 60, 110, 80});
    edit->SetFocus();
    int clicks = 0;
    Label->OnClick = [&](QObject*) { ++clicks; };
    desktop.Key(VK_TAB);
    desktop.Click(Label->Handle(), {5, 5});
    EXPECT_TRUE(edit->Focused());
    EXPECT_EQ(clicks, 1);
}

// The parent decides about the sides that it aligns.
TEST_F(LabelTest, FillsWhatItsParentGives) {
    Label->SetText("Four");
    const std::pair<TAlign, TRect> cases[] = {{alTop, {0, 0, 400, 24}},
                                              {alBottom, {0, 276, 400, 300}},
                                              {alLeft, {0, 0, 44, 300}},
                                              {alClient, {0, 0, 400, 300}}};
    for (const auto& [align, bounds] : cases) {
        Label->SetAlign(align);
        desktop.Process();
        EXPECT_EQ(Label->BoundsRect(), bounds) << align;
    }
}

TEST_F(LabelTest, TransparentShowsWhatLiesBehind) {
    auto* panel = Add<TcxTrackBar>({60, 5, 200, 60});
    panel->SetColor(clLime);
    Label->BringToFront();
    Label->SetText("          ");
    const auto left = [this] { return desktop.Pixel(Label->Handle(), {5, 5}).name(); };
    const auto right = [this] { return desktop.Pixel(Label->Handle(), {55, 5}).name(); };
    Form->SetColor(clLime);
    desktop.Process();
    EXPECT_EQ(left(), "#00ff00");
    Label->SetColor(clYellow);
    desktop.Process();
    EXPECT_EQ(left() + right(), "#ffff00#ffff00");
    Label->Properties()->SetTransparent(true);
    Form->SetColor(clRed);
    desktop.Process();
    EXPECT_EQ(left() + right(), "#ff0000#00ff00");
    Form->SetColor(clBlue);
    desktop.Process();
    EXPECT_EQ(left() + right(), "#0000ff#00ff00");

    // The frame of what lies behind too.
    auto* edit = Add<TEdit>({20, 15, 50, 35});
    desktop.Process();
    const QImage without = desktop.Picture(Form->Handle()).copy(20, 15, 30, 20);
    Label->BringToFront();
    desktop.Process();
    EXPECT_EQ(desktop.Picture(Form->Handle()).copy(20, 15, 30, 20), without);
    Free(edit);
}

TEST(ExtendedEditorsTest, MayBeFreedInTheirEvents) {
    const TcxCore core;
    FreeInEachEvent<TcxTrackBar>();
    FreeInEachEvent<TcxLabel>([](TcxLabel& label) { label.SetText("&Text"); });
}

TEST_F(LabelTest, ComesBackFromAFormWithItsNeighbours) {
    InitEditors();
    InitExtendedEditors();
    Label->SetName("Label");
    Label->SetText("Blinds");
    Label->Properties()->SetAngle(45);
    Label->Properties()->SetLabelEffect(cxleFun);
    auto* bar = Add<TcxTrackBar>({10, 60, 110, 110});
    bar->SetName("Bar");
    bar->Properties()->SetMin(-20);
    bar->Properties()->SetMax(-5);
    bar->SetPosition(-7);
    Form->Hide();
    const QString text = WriteFormText(Form.get());
    const Owned<TForm> copy = NewOwned<TForm>(nullptr);
    ReadFormText(text, copy.get());
    EXPECT_EQ(WriteFormText(copy.get()), text);
    const auto& read = *static_cast<TcxTrackBar*>(copy->FindComponent("Bar"));
    EXPECT_EQ(read.Properties()->Settings(), bar->Properties()->Settings());
    EXPECT_EQ(read.Position(), -7);
    const auto& label = *static_cast<TcxLabel*>(copy->FindComponent("Label"));
    EXPECT_EQ(label.EditValue(), TVariant("Blinds"));
    EXPECT_EQ(label.Properties()->Angle(), 45);
    DoneExtendedEditors();
    DoneEditors();
}

} // namespace
