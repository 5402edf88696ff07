#include "../core/CoreFixture.h"
#include "Dice.h"
#include "cxEditViewData.h"
#include "cxTextEditViews.h"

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

TEST_F(EditViewsTest, DrawALineBetweenTheTextAndTheButtonsAtEachSide) {
    Style->SetButtonStyle(btsHotFlat);
    AddButton(14);
    AddButton(14, /*left*/ true);
    TPaper paper(60, 20);
    Compute(60).RenderTo(paper.Canvas);
    const std::map<quint32, char> colors{{ColorToRGB(clBtnShadow), '|'}, {ColorToRGB(clWindow), ' '}};
    EXPECT_EQ(paper.Rows({15, 5, 45, 6}, colors), QStringList('|' + QString(28, ' ') + '|'));
}

// What a text was measured to need is enough for it, and a pixel less is not.
TEST_F(EditViewsTest, GiveTextsTheRoomThatTheyAskFor) {
    TDice any(5);
    const auto properties = NewOwned<TcxTextEditProperties>(nullptr);
    for (int i = 0; i < 3000; ++i) {
        QString text;
        for (int length = 1 + any(30); length > 0; --length)
            text += QChar(length % 4 == 0 ? ' ' : "ab cWi "[any(7)]);
        text = text.trimmed() + '.';
        properties->Alignment()->SetHorz(TAlignment(any(3)));
        properties->Alignment()->SetVert(TcxEditVertAlignment(any(3)));
        properties->SetHideCursor(any(4) == 0);
        properties->Buttons()->Clear();
        if (any(2))
            properties->Buttons()->Add();
        Style->SetBorderStyle(TcxContainerBorderStyle(any(6)));
        Style->SetShadow(any(2));
        const bool isInplace = any(2);
        const auto data = properties->NewViewData(*Style, isInplace);
        auto& textData = static_cast<TcxCustomTextEditViewData&>(*data);
        textData.WordWrap = isInplace && any(2);
        textData.ContentMargins = {any(3), any(3), any(3), any(3)};
        const auto isWhole = [&](TSize size) {
            const auto info = properties->NewViewInfo();
            data->ComputeViewInfo(SharedScreen(), TRect::Bounds(7, 9, size.Width, size.Height), *info);
            data->ComputeDisplayContent(SharedScreen(), text, *info);
            const TRect& rect = static_cast<TcxCustomTextEditViewInfo&>(*info).TextRect;
            return !info->TextHintAt(SharedScreen(), {rect.Left, rect.Top}, {});
        };
        const TcxEditLimits limits{0, textData.WordWrap ? 70 + any(200) : -1};
        const TSize size = data->MeasureEdit(SharedScreen(), text, limits);
        SCOPED_TRACE(QString("%1: \"%2\" in %3x%4, limit %5, in place %6, aligned %7,%8")
                         .arg(i)
                         .arg(text)
                         .arg(size.Width)
                         .arg(size.Height)
                         .arg(limits.Width)
                         .arg(isInplace)
                         .arg(properties->Alignment()->Horz())
                         .arg(properties->Alignment()->Vert())
                         .toStdString());
        ASSERT_TRUE(isWhole(size));
        ASSERT_FALSE(isWhole({size.Width, size.Height - 8}));
        ASSERT_TRUE(textData.WordWrap || !isWhole({size.Width - 3, size.Height}));
    }
}

// Wherever its alignment puts it: the rest of a wide cell may lie outside of its grid.
TEST_F(EditViewsTest, TellATextThatIsCutOff) {
    const auto properties = NewOwned<TcxTextEditProperties>(nullptr);
    const struct {
        TAlignment Alignment;
        bool IsCutAtLeft, IsCutAtRight;
    } cases[] = {{taLeftJustify, true, false}, {taCenter, true, true}, {taRightJustify, false, true}};
    for (const auto& [alignment, isCutAtLeft, isCutAtRight] : cases) {
        properties->Alignment()->SetHorz(alignment);
        const auto data = properties->NewViewData(*Style, /*isInplace*/ true);
        const auto info = properties->NewViewInfo();
        data->ComputeViewInfo(SharedScreen(), {0, 0, 400, 30}, *info);
        data->ComputeDisplayContent(SharedScreen(), "some text", *info);
        const auto isCut = [&](const TRect& seen) {
            return info->TextHintAt(SharedScreen(), {200, 15}, seen).has_value();
        };
        EXPECT_EQ(isCut({195, 0, 400, 30}), isCutAtLeft) << alignment;
        EXPECT_EQ(isCut({0, 0, 205, 30}), isCutAtRight) << alignment;
        EXPECT_FALSE(isCut({0, 0, 400, 30})) << alignment;
    }
}

} // namespace
