#include "../core/CoreFixture.h"
#include "cxEditViewData.h"

namespace {

class EditViewsTest : public CoreTest {
protected:
    EditViewsTest() {
        Style->LookAndFeel()->SetKind(lfStandard);
        Style->SetHotTrack(false);
        Style->SetTransparentBorder(false);
        Style->SetBorderStyle(ebsSingle);
    }
    TcxEditButton* AddButton(int width, bool left = false) {
        auto* button = static_cast<TcxEditButton*>(Properties->Buttons()->Add());
        button->SetWidth(width);
        button->SetLeftAlignment(left);
        return button;
    }
    TcxCustomEditViewInfo& Compute(int width, bool isInplace = false, const TcxEditMouse& mouse = {}) {
        TcxCustomEditViewData data(*Properties, *Style, isInplace);
        data.Focused = Focused;
        data.ComputeViewInfo(SharedScreen(), {0, 0, width, 20}, Info, mouse);
        return Info;
    }
    TcxCanvas& SharedScreen() { return *Core.SharedScreenCanvas; }

    Owned<TcxCustomEditProperties> Properties = NewOwned<TcxCustomEditProperties>(nullptr);
    Owned<TcxEditStyle> Style = NewOwned<TcxEditStyle>(nullptr);
    TcxCustomEditViewInfo Info;
    bool Focused = false;
};

TEST_F(EditViewsTest, GiveFramesTheirRoom) {
    EXPECT_EQ(Compute(100).InnerRect, (TRect{1, 1, 99, 19}));
    Style->SetShadow(true);
    EXPECT_EQ(Compute(100).InnerRect, (TRect{1, 1, 96, 16}));
    Style->SetHotTrack(true);
    EXPECT_EQ(Compute(100).InnerRect, (TRect{2, 2, 95, 15}));
    EXPECT_EQ(Compute(100, /*isInplace*/ true).InnerRect, (TRect{0, 0, 100, 20}));
    EXPECT_EQ(Info.PaintedBorderStyle, ebsNone);
    EXPECT_EQ(Info.PopupBorderStyle, epbsFrame3D);
}

TEST_F(EditViewsTest, PlaceButtonsFromTheEdges) {
    Style->SetButtonStyle(bts3D);
    AddButton(20);
    AddButton(30);
    AddButton(10, /*left*/ true);
    Compute(100);
    EXPECT_EQ(Info.Buttons[0].Bounds, (TRect{49, 1, 69, 19}));
    EXPECT_EQ(Info.Buttons[1].Bounds, (TRect{69, 1, 99, 19}));
    EXPECT_EQ(Info.Buttons[2].Bounds, (TRect{1, 1, 11, 19}));
    EXPECT_EQ(Info.InnerRect, (TRect{11, 1, 49, 19}));
    EXPECT_TRUE(Info.Buttons[0].LeftmostInGroup && Info.Buttons[1].RightmostInGroup);

    Compute(47); // the last one to be placed gets what is left
    EXPECT_EQ(Info.Buttons[0].Bounds, (TRect{-4, 1, 16, 19}));
    EXPECT_EQ(Info.Buttons[0].VisibleBounds, (TRect{11, 1, 16, 19}));

    Style->SetButtonTransparency(ebtHideInactive);
    EXPECT_TRUE(Compute(100).Buttons.empty());
    EXPECT_EQ(Info.InnerRect, (TRect{1, 1, 99, 19}));
    Focused = true;
    EXPECT_EQ(Compute(100).Buttons.size(), 3u);
}

TEST_F(EditViewsTest, ShowAButtonPressedWhileItIsHeld) {
    AddButton(20);
    const TPoint over{90, 10}, away{10, 10};
    const auto state = [&](TPoint point, TcxContainerButton button, TShiftState shift) {
        return Compute(100, false, {point, button, shift, true, true, 0}).Buttons[0].State;
    };
    EXPECT_EQ(state(over, ccmbNone, {}), cxbsHot);
    EXPECT_EQ(state(over, ccmbLeft, ssLeft), cxbsPressed);
    EXPECT_EQ(state(away, ccmbNone, ssLeft), cxbsNormal);
    EXPECT_EQ(state(over, ccmbNone, ssLeft), cxbsPressed);
    EXPECT_EQ(state(over, ccmbLeft, {}), cxbsHot);
}

TEST_F(EditViewsTest, RepaintOnlyWhatChanged) {
    AddButton(20);
    Compute(100);
    const TcxCustomEditViewInfo old = Info;
    EXPECT_TRUE(Compute(100).ChangedArea(old).isEmpty());
    Compute(100, false, {{90, 10}, ccmbNone, {}, true});
    EXPECT_EQ(Info.ChangedArea(old), QRegion(Info.Buttons[0].VisibleBounds));
}

TEST_F(EditViewsTest, DrawButtons) {
    Style->SetButtonStyle(btsFlat);
    AddButton(14)->SetKind(bkEllipsis);
    TPaper paper(30, 20);
    Compute(30).RenderTo(paper.Canvas);
    const std::map<quint32, char> colors{{ColorToRGB(clBtnShadow), 's'},
                                         {ColorToRGB(clBtnHighlight), ' '},
                                         {ColorToRGB(clBtnFace), '.'},
                                         {ColorToRGB(clBtnText), 'X'},
                                         {ColorToRGB(clWindowFrame), '#'}};
    const QStringList rows = paper.Rows({14, 1, 29, 19}, colors);
    EXPECT_EQ(rows.filter("X").size(), 1) << rows.join('\n').toStdString();
    EXPECT_EQ(rows.filter("X").value(0).count('X'), 3) << rows.join('\n').toStdString();
}

} // namespace
