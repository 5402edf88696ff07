#include "ControlFixture.h"
#include "cxContainer.h"

namespace {

class TFallbackStyle : public TcxContainerStyle {
public:
    static inline TcxStyleController* Fallback = nullptr;
    TcxStyleController* FallbackController() const override { return Fallback; }
};

class TStyledControl : public TcxContainer {
public:
    TcxContainerStyleValues UnstoredStyleValues() const override { return svEdges; }
};

} // namespace

class ContainerStyleTest : public ControlTest {
protected:
    Owned<TcxContainerStyle> Style = NewOwned<TcxContainerStyle>(nullptr);
    Owned<TcxStyleController> Controller = NewOwned<TcxStyleController>(nullptr);
};

TEST_F(ContainerStyleTest, AnswersStandardValuesUntilAssigned) {
    EXPECT_EQ(Style->Color(), clWindow);
    EXPECT_EQ(Style->BorderColor(), clWindowFrame);
    const std::pair<TcxLookAndFeelKind, TcxContainerBorderStyle> borders[] = {
        {lfFlat, cbsFlat}, {lfStandard, cbs3D}, {lfUltraFlat, cbsUltraFlat}};
    for (const auto& [kind, border] : borders) {
        Style->LookAndFeel()->SetKind(kind);
        EXPECT_EQ(Style->BorderStyle(), border);
    }

    int changes = 0;
    Style->OnChanged = [&](QObject*) { ++changes; };
    Style->SetColor(clWindow); // now it is set
    Style->SetColor(clWindow);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Style->AssignedValues(), TcxContainerStyleValues(svColor));
    Style->SetTransparentBorder(false);
    EXPECT_TRUE(Style->HasExplicitValue(svColor));
    EXPECT_FALSE(Style->HasExplicitValue(svTransparentBorder));
    Style->LockChanges();
    Style->SetShadow(true);
    Style->SetHotTrack(false);
    EXPECT_EQ(changes, 2);
    Style->UnlockChanges();
    EXPECT_EQ(changes, 3);
    Style->RevertToDefaults();
    EXPECT_TRUE(Style->HotTrack());
    EXPECT_EQ(Style->LookAndFeel()->Kind(), lfUltraFlat);
}

TEST_F(ContainerStyleTest, FollowsItsController) {
    const auto other = NewOwned<TcxContainerStyle>(nullptr);
    Style->SetStyleController(Controller.get());
    other->SetStyleController(Controller.get());
    other->SetColor(TColor(0x112233));
    QList<const TcxContainerStyle*> told;
    Controller->OnStyleChanged = [&](TcxStyleController*, TcxContainerStyle* style) { told << style; };
    Controller->Style()->SetColor(TColor(0x445566));
    EXPECT_EQ(told, (QList<const TcxContainerStyle*>{Controller->Style(), Style.get(), other.get()}));
    EXPECT_EQ(Style->Color(), TColor(0x445566));
    EXPECT_EQ(other->Color(), TColor(0x112233));
    Controller->Style()->Font()->SetName("Arial");
    EXPECT_EQ(Style->Font()->Name(), "Arial");
    EXPECT_EQ(Style->AssignedValues(), 0u);
    Controller->Style()->LookAndFeel()->SetKind(lfFlat);
    EXPECT_EQ(Style->BorderStyle(), cbsFlat);
    Controller.reset();
    EXPECT_EQ(Style->StyleController(), nullptr);
    EXPECT_EQ(Style->Color(), clWindow);
}

TEST_F(ContainerStyleTest, NoControllerFollowsItself) {
    const auto second = NewOwned<TcxStyleController>(nullptr);
    const auto third = NewOwned<TcxStyleController>(nullptr);
    second->Style()->SetStyleController(Controller.get());
    third->Style()->SetStyleController(second.get());
    for (TcxStyleController* controller : {Controller.get(), second.get(), third.get()}) {
        Controller->Style()->SetStyleController(controller);
        EXPECT_EQ(Controller->Style()->StyleController(), nullptr);
    }
    EXPECT_EQ(third->Style()->Color(), clWindow);
}

TEST_F(ContainerStyleTest, ReturnsToTheFallbackController) {
    Controller->Style()->SetColor(TColor(0x102030));
    TFallbackStyle::Fallback = Controller.get();
    const auto style = NewOwned<TFallbackStyle>(nullptr);
    EXPECT_EQ(style->Color(), TColor(0x102030));
    EXPECT_EQ(style->StyleController(), nullptr);
    {
        const auto other = NewOwned<TcxStyleController>(nullptr);
        style->SetStyleController(other.get());
        EXPECT_EQ(style->Color(), clWindow);
    }
    EXPECT_EQ(style->Color(), TColor(0x102030));
    Controller.reset(); // still the fallback as it goes
    TFallbackStyle::Fallback = nullptr;
    EXPECT_EQ(style->Color(), clWindow);
}

TEST_F(ContainerStyleTest, DirectModeHoldsWhatItIsGiven) {
    const auto font = NewOwned<TFont>();
    const auto direct = NewOwned<TcxContainerStyle>(nullptr, /*directAccessMode*/ true);
    direct->OnChanged = [](QObject*) { ADD_FAILURE(); };
    direct->SetColor(TColor(0x123456));
    direct->SetFont(font.get());
    EXPECT_EQ(direct->Color(), TColor(0x123456));
    EXPECT_EQ(direct->Font(), font.get());
    EXPECT_EQ(direct->BorderColor(), clDefault);
    EXPECT_EQ(direct->Edges(), TcxBorders());
    EXPECT_EQ(direct->AssignedValues(), 0xFFu);

    direct->DirectTextColor = TColor(0x778899);
    Style->Assign(direct.get());
    EXPECT_EQ(Style->Font()->Color(), TColor(0x778899));
    EXPECT_EQ(Style->Color(), TColor(0x123456));
}

TEST_F(ContainerStyleTest, WritesWhatIsAssignedAndWanted) {
    auto* control = Add<TStyledControl>({0, 0, 50, 50});
    control->Style()->SetEdges(bLeft);
    control->Style()->SetShadow(true);
    EXPECT_TRUE(control->Style()->StoresProperty("Shadow"));
    EXPECT_FALSE(control->Style()->StoresProperty("Edges"));
    EXPECT_FALSE(control->Style()->StoresProperty("Color"));
}

TEST_F(ContainerStyleTest, ContainerAndStyleAgreeOnColorAndFont) {
    auto* control = Add<TcxContainer>({0, 0, 50, 50});
    Form->Show();
    control->SetColor(TColor(0x0000FF));
    EXPECT_EQ(control->Style()->Color(), TColor(0x0000FF));
    control->Style()->SetColor(TColor(0x00FF00));
    EXPECT_EQ(control->Color(), TColor(0x00FF00));

    control->SetParentColor(true);
    EXPECT_FALSE(control->Style()->AssignedValues() & svColor);
    Form->SetColor(TColor(0x334455));
    EXPECT_EQ(control->Color(), TColor(0x334455));
    EXPECT_EQ(control->ViewInfo().FillColor, TColor(0x334455));
    EXPECT_FALSE(control->Style()->AssignedValues() & svColor);
    control->SetParentColor(false);
    EXPECT_EQ(control->Color(), clWindow);
    control->SetParentColor(true);
    control->Style()->SetColor(TColor(0x998877));
    EXPECT_EQ(control->Color(), TColor(0x998877));
    EXPECT_FALSE(control->ParentColor());

    Form->Font()->SetName("Arial");
    EXPECT_EQ(control->Style()->Font()->Name(), "Arial");
    EXPECT_FALSE(control->Style()->AssignedValues() & svFont);
    control->Style()->Font()->SetName("Courier New");
    EXPECT_EQ(control->CurrentFont().Name(), "Courier New");
    control->SetParentFont(true);
    EXPECT_EQ(control->Style()->Font()->Name(), "Arial");
    Controller->Style()->Font()->SetName("Verdana");
    control->Style()->SetStyleController(Controller.get());
    EXPECT_EQ(control->CurrentFont().Name(), "Verdana");
    Form->Font()->SetSize(20);
    EXPECT_EQ(control->CurrentFont().Name(), "Verdana");
}
