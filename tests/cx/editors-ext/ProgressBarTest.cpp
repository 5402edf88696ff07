#include "../core/ControlFixture.h"
#include "RecordedStyles.h"
#include "cxProgressBar.h"
#include "cxTextEdit.h"

#include <random>

namespace {

class ProgressBarTest : public ControlTest {
protected:
    ProgressBarTest() {
        Bar = Add<TcxProgressBar>({10, 10, 131, 31});
        Bar->SetAutoSize(false);
        Bar->SetBounds(10, 10, 121, 21);
        Form->Show();
    }
    TcxProgressBar* Bar = nullptr;
};

TEST_F(ProgressBarTest, FillsItsRoomUpToThePosition) {
    Bar->SetPosition(50);
    EXPECT_EQ(Bar->BarInfo().ProgressRect(), TRect(2, 2, 60, 19));
    EXPECT_EQ(Bar->BarInfo().ValueText(), "50 %");
    Bar->SetPosition(150);
    EXPECT_EQ(Bar->Position(), 100);
    Bar->Properties()->SetShowOverload(true);
    Bar->SetPosition(90);
    EXPECT_EQ(Bar->BarInfo().ProgressRect().Right, Bar->BarInfo().OverloadRect().Left);
    Bar->Properties()->SetOrientation(cxorVertical);
    EXPECT_EQ(Bar->BarInfo().ProgressRect().Bottom, 19);
}

TEST_F(ProgressBarTest, IsAsHighAsATextEdit) {
    const auto* edit = Add<TcxTextEdit>({10, 50, 131, 80});
    Bar->SetAutoSize(true);
    EXPECT_EQ(Bar->Height(), edit->Height());
}

TEST_F(ProgressBarTest, KeepsItsValuesInOrder) {
    TcxProgressBarProperties& properties = *Bar->Properties();
    properties.SetPeakValue(30);
    Bar->SetPosition(40);
    EXPECT_EQ(properties.PeakValue(), 40);
    Bar->SetPosition(10);
    EXPECT_EQ(properties.PeakValue(), 40);
    properties.SetMax(-1);
    EXPECT_EQ(properties.Max(), 100);
    properties.SetMin(150);
    EXPECT_EQ(properties.Max(), 150);
    EXPECT_EQ(properties.OverloadValue(), 150);
    EXPECT_EQ(properties.PeakValue(), 150);
    const auto copy = NewOwned<TcxProgressBarProperties>(nullptr);
    copy->Assign(&properties); // an empty range too
    EXPECT_EQ(copy->Min(), 150);
    EXPECT_EQ(copy->Max(), 150);
}

TEST_F(ProgressBarTest, StaysWhereAShorterRangeHasBroughtIt) {
    Bar->Properties()->SetMax(200);
    Bar->SetPosition(150);
    Bar->Properties()->SetMax(100);
    EXPECT_EQ(Bar->EditValue(), TVariant(100.0));
    Bar->Properties()->SetMax(200);
    EXPECT_EQ(Bar->Position(), 100);
}

TEST_F(ProgressBarTest, CellsShowTheirPicturesFromTheirCorner) {
    TcxProgressBarProperties& properties = *Bar->Properties();
    properties.SetShowText(false);
    properties.SetTransparentImage(false);
    const Owned<TBitmap> tile = NewOwned<TBitmap>();
    tile->SetSize(5, 7);
    tile->Canvas().Brush.SetColor(clBlue);
    tile->Canvas().FillRect({0, 0, 3, 4});
    properties.SetForegroundImage(tile.get());
    const auto data = properties.NewViewData(*Bar->Style(), /*isInplace*/ true);
    for (const TcxProgressBarBarStyle style : {cxbsBitmap, cxbsBitmapLEDs}) {
        properties.SetBarStyle(style);
        const auto cell = [&](TPoint corner) {
            TPaper paper;
            const TRect bounds = TRect::Bounds(corner.X, corner.Y, 60, 20);
            const auto info = properties.NewViewInfo();
            data->ComputeViewInfo(paper.Canvas, bounds, *info);
            data->ComputeDisplayContent(paper.Canvas, 70, *info);
            info->RenderTo(paper.Canvas);
            return paper.Rows(bounds, {{clBlue, 'b'}});
        };
        EXPECT_EQ(cell({11, 23}), cell({0, 0})) << style;
    }
}

TEST_F(ProgressBarTest, CellsRaiseThePeakToTheirValues) {
    TcxProgressBarProperties& properties = *Bar->Properties();
    properties.SetMin(-100);
    Bar->SetPosition(-100);
    properties.SetPeakValue(-100);
    const auto data = properties.NewViewData(*Bar->Style(), /*isInplace*/ true);
    const Owned<TBitmap> picture = NewOwned<TBitmap>();
    TcxCanvas canvas(picture->Canvas());
    for (const int value : {-60, -50, -70}) {
        const auto info = properties.NewViewInfo();
        data->ComputeViewInfo(canvas, {0, 0, 100, 20}, *info);
        data->ComputeDisplayContent(canvas, value, *info);
    }
    EXPECT_EQ(properties.PeakValue(), -50);
}

// Painted pixel by pixel, from where the bar begins to grow: "b" and "o" for lights below and in the
// overload. Each position that is a whole number of lights and gaps away from the begin ends the light before
// it.
struct TSlowLights {
    int Length, Filled, Light, Overload; // Overload: where it begins
    bool IsVertical, IsFull, ArePictures;

    QString Paint() const {
        QString bar(Length, '.');
        const int step = Light + 2;
        const int shift = IsVertical ? 1 : 0; // the lowest row of a standing bar stays free
        QChar color = 'b';
        const auto fill = [&](int from, int to) {
            for (int i = std::max(from, 0); i < to; ++i)
                bar[i] = color;
        };
        int last = shift;
        for (int i = 0; i < Filled; ++i) {
            if (i % step != 0 || (i < step && !ArePictures))
                continue;
            if (i >= Overload - 1 + shift)
                color = 'o';
            last = i + shift;
            if (i >= step)
                fill(last - step, last - 2);
            if (i + step >= Filled) // the next one has not begun
                fill(last, Filled);
        }
        if (IsFull) {
            color = Overload <= Filled ? 'o' : color;
            fill(last, Filled);
        }
        return bar;
    }
};

TEST_F(ProgressBarTest, LightsGrowAsInASlowBar) {
    TcxProgressBarProperties& properties = *Bar->Properties();
    properties.SetShowText(false);
    properties.SetBeginColor(clBlue);
    properties.SetOverloadBeginColor(clRed);
    std::mt19937 random(7);
    const auto any = [&](int from, int to) { return std::uniform_int_distribution(from, to)(random); };
    for (int i = 0; i < 3000; ++i) {
        const bool isVertical = any(0, 1), arePictures = any(0, 1);
        const int length = any(20, 120), thickness = any(8, 40), picture = any(1, 20);
        properties.SetOrientation(isVertical ? cxorVertical : cxorHorizontal);
        properties.SetBarStyle(arePictures ? cxbsBitmapLEDs : cxbsLEDs);
        properties.SetShowOverload(!arePictures && any(0, 1));
        properties.SetOverloadValue(any(0, 100));
        const Owned<TBitmap> tile = NewOwned<TBitmap>();
        tile->SetSize(picture, picture);
        tile->Canvas().Brush.SetColor(clBlue);
        tile->Canvas().FillRect({0, 0, picture, picture});
        properties.SetTransparentImage(false);
        properties.SetForegroundImage(tile.get());
        Bar->SetBounds(10, 10, (isVertical ? thickness : length) + 4, (isVertical ? length : thickness) + 4);
        Bar->SetPosition(any(0, 4) == 0 ? 100 : any(0, 100));

        const int filled = int(Bar->Position() * length / 100);
        const bool hasOverload = properties.ShowOverload() && Bar->Position() >= properties.OverloadValue();
        const TSlowLights slow{.Length = length,
                               .Filled = filled,
                               .Light = arePictures ? std::min(picture, thickness) : 2 * thickness / 3,
                               .Overload =
                                   hasOverload ? int(properties.OverloadValue() * length / 100) : 1000,
                               .IsVertical = isVertical,
                               .IsFull = Bar->Position() == 100,
                               .ArePictures = arePictures};
        TPaper paper(length + 4, length + 4);
        Bar->BarInfo().Clone()->RenderTo(paper.Canvas);
        const int middle = 2 + thickness / 2;
        const TRect line =
            isVertical ? TRect{middle, 2, middle + 1, 2 + length} : TRect{2, middle, 2 + length, middle + 1};
        QString shown = paper.Rows(line, {{clBlue, 'b'}, {clRed, 'o'}}).join("").replace('?', '.');
        if (isVertical)
            std::ranges::reverse(shown);
        ASSERT_EQ(shown, slow.Paint()) << i << (isVertical ? " standing" : " lying") << " pictures "
                                       << arePictures << " position " << Bar->Position();
    }
}

// Lights are two thirds as long as they are thick.
TEST(ProgressBarThemeTest, LightsFitIntoTheThemesFrame) {
    TRecordedStyles styles;
    const TcxCore core;
    const Owned<TForm> form = NewOwned<TForm>(nullptr);
    auto* bar = New<TcxProgressBar>(form.get());
    bar->Style()->LookAndFeel()->SetNativeStyle(true);
    bar->SetAutoSize(false);
    bar->SetBounds(0, 0, 121, 21);
    bar->SetParent(form.get());
    bar->SetPosition(50);
    form->Show();
    for (const TcxProgressBarBarStyle style : {cxbsLEDs, cxbsGradientLEDs}) {
        bar->Properties()->SetBarStyle(style);
        styles.Drawn.clear();
        bar->Repaint();
        EXPECT_TRUE(styles.Drawn.contains("background Progress 3/1 3,3,13,19"))
            << styles.Drawn.join('\n').toStdString();
    }
}

} // namespace
