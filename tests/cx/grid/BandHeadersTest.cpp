#include "BandedFixture.h"
#include "Edits.h"
#include "Handlers.h"
#include "Overlays.h"
#include "Screen.h"

// What the user does with the headers of bands, and with those of the columns in them.

namespace {

class BandHeadersTest : public BandedTest {
protected:
    void Drag(TPoint from, TPoint to) {
        desktop.Drag(Site(), from, to);
        desktop.Process();
    }
    // At a share of its width
    TPoint On(const TcxGridBand* band, double share) const {
        return At(Bands->Layout()->PlaceOfBand(band)->Header, share);
    }
    TPoint On(const TcxGridBandedColumn* column, double share) const {
        return At(Bands->Layout()->PlaceOf(column)->Header.Bounds, share);
    }
    static TPoint At(const TRect& bounds, double share) {
        return {bounds.Left + int(bounds.Width() * share), (bounds.Top + bounds.Bottom) / 2};
    }
    QString Order() const {
        QStringList captions;
        for (const TcxGridBand* band : Bands->Bands()->Visible())
            captions << band->Caption();
        return captions.join(' ');
    }
    QString Columns() const {
        QStringList bands;
        for (const TcxGridBand* band : Bands->Bands()->All())
            bands << Arrangement(band);
        return bands.join(" | ");
    }
};

} // namespace

TEST_F(BandHeadersTest, MoveAmongBandsOfTheirKind) {
    for (const auto& [caption, kind] : {std::pair("A", fkNone), {"L", fkLeft}, {"B", fkNone}, {"C", fkNone}})
        AddTo(AddBand(caption, kind), caption);
    const auto band = [&](int index) { return Bands->Bands()->BandAt(index); };
    TcxGridBand *a = band(0), *left = band(1), *b = band(2), *c = band(3);
    QStringList moved;
    Bands->OnBandPosChanged = [&](TcxGridBandedTableView*, TcxGridBand* by) { moved << by->Caption(); };
    Show();
    const struct {
        const TcxGridBand* From;
        const TcxGridBand* To;
        double Share;
        const char* Order;
    } drags[] = {{a, b, 0.3, "L A B C"},    {a, b, 0.7, "L B A C"},    {a, c, 0.9, "L B C A"},
                 {a, b, 0.2, "L A B C"},    {c, left, 0.2, "L A B C"}, {c, left, 0.8, "L C A B"},
                 {left, b, 0.2, "L C A B"}, {left, c, 0.2, "L C A B"}};
    for (const auto& [from, to, share, order] : drags) {
        Drag(On(from, 0.4), On(to, share));
        EXPECT_EQ(Order(), order);
    }
    EXPECT_EQ(moved, QStringList({"A", "A", "A", "C"}));

    Drag(On(a, 0.4), {200, 250}); // elsewhere
    EXPECT_EQ(Order(), "L C A B");
    TcxGridBand* hidden = AddBand("H");
    hidden->SetVisible(false);
    Drag(On(a, 0.4), On(b, 0.9)); // also behind hidden ones
    EXPECT_EQ(Bands->Bands()->All().back(), a);
    Drag(On(b, 0.4), On(a, 0.9));
    Drag(On(a, 0.4), On(b, 0.2));
    Bands->OptionsCustomize()->BandHiding = true;
    Drag(On(a, 0.4), {200, 250});
    EXPECT_EQ(Order(), "L C B");
    Bands->OptionsCustomize()->BandMoving = false;
    Drag(On(c, 0.4), {200, 250});
    EXPECT_EQ(Order(), "L C B");
}

TEST_F(BandHeadersTest, HiddenBandsWaitInAWindow) {
    for (const char* caption : {"A", "B", "C", "D"})
        AddTo(AddBand(caption), caption);
    TcxGridBand *a = Bands->Bands()->BandAt(0), *b = Bands->Bands()->BandAt(1);
    Bands->Bands()->BandAt(2)->SetVisible(false);
    Bands->Bands()->BandAt(3)->SetVisible(false);
    Bands->Bands()->BandAt(3)->SetHidden(true);
    Show();
    Bands->SetCustomization(true);
    desktop.Process();
    TForm* window = Bands->Controller().CustomizationForm();
    const auto inWindow = [&](int y) {
        return Bands->Site()->ScreenToClient(window->ClientToScreen(TPoint{40, y}));
    };
    Drag(On(a, 0.5), inWindow(100));
    EXPECT_EQ(Order(), "B");
    Drag(On(b, 0.5), inWindow(100)); // the last one stays
    EXPECT_EQ(Order(), "B");

    const auto dragOut = [&](int y, TPoint to) {
        const TPoint item = window->ClientToScreen(TPoint{40, y});
        const TPoint target = Bands->Site()->ClientToScreen(to);
        desktop.Press(NoWindow, item);
        desktop.MoveTo(NoWindow, item + TPoint{0, -30});
        desktop.MoveTo(NoWindow, target);
        desktop.Release(NoWindow, target);
        desktop.Process();
    };
    dragOut(50, On(b, 0.8)); // "A"
    EXPECT_EQ(Order(), "B A");
    dragOut(50, On(b, 0.2));
    EXPECT_EQ(Order(), "C B A");
    dragOut(50, On(b, 0.2)); // none is left
    EXPECT_EQ(Order(), "C B A");

    for (TcxGridBand* band : Bands->Bands()->All())
        band->SetVisible(false);
    desktop.Process();
    dragOut(50, {100, Bands->Layout()->Header.Top + 5});
    EXPECT_EQ(Bands->Bands()->Visible().size(), 1u);
}

TEST_F(BandHeadersTest, ColumnsMoveIntoBandsAndRows) {
    TcxGridBand *one = AddBand("One"), *two = AddBand("Two"), *empty = AddBand("Empty");
    std::map<QString, TcxGridBandedColumn*> columns;
    for (const char* caption : {"A", "B", "C"})
        columns[caption] = AddTo(one, caption);
    for (const char* caption : {"D", "E"})
        columns[caption] = AddTo(two, caption);
    for (const auto& [_, column] : columns)
        column->SetWidth(50);
    QStringList moved;
    Bands->OnColumnPosChanged = [&](TcxGridTableView*, TcxGridColumn* column) { moved << column->Caption(); };
    Show();
    const auto on = [&](const char* column, double share) { return On(columns[column], share); };
    const auto below = [&](const TcxGridBand* band, int distance) {
        const TRect bounds = Bands->Layout()->PlaceOfBand(band)->Bounds;
        return TPoint{bounds.Left + 10, bounds.Bottom + distance};
    };
    Drag(on("A", 0.5), on("B", 0.2)); // where it is
    EXPECT_EQ(Columns(), "A B C | D E | ");
    Drag(on("A", 0.5), on("B", 0.8));
    EXPECT_EQ(Columns(), "B A C | D E | ");
    Drag(on("A", 0.5), on("E", 0.2));
    EXPECT_EQ(Columns(), "B C | D A E | ");
    Drag(on("A", 0.5), below(two, 15));
    EXPECT_EQ(Columns(), "B C | D E / A | ");
    Drag(on("A", 0.5), below(two, 15)); // alone there already
    EXPECT_EQ(Columns(), "B C | D E / A | ");
    Drag(on("B", 0.5), below(two, 25)); // too far
    EXPECT_EQ(Columns(), "B C | D E / A | ");
    Drag(on("B", 0.5), below(empty, -10));
    EXPECT_EQ(Columns(), "C | D E / A | B");
    Drag(on("C", 0.5), on("A", 0.8));
    EXPECT_EQ(Columns(), " | D E / A C | B");
    EXPECT_EQ(moved, QStringList({"A", "A", "A", "B", "C"}));

    // Hidden ones keep their places
    columns["E"]->SetVisible(false);
    desktop.Process();
    Drag(on("B", 0.5), on("D", 0.8));
    EXPECT_EQ(Columns(), " | D E B / A C | ");

    two->Options()->HoldOwnColumnsOnly = true;
    Drag(on("A", 0.5), below(empty, -10));
    EXPECT_EQ(Columns(), " | D E B / A C | ");
    Drag(on("A", 0.5), on("D", 0.2));
    EXPECT_EQ(Columns(), " | A D E B / C | ");
}

TEST_F(BandHeadersTest, PointToTheEdgeBetweenRows) {
    TcxGridBand* band = AddBand("Band");
    TcxGridBandedColumn *a = AddTo(band, "A"), *b = AddTo(band, "B");
    a->SetWidth(100);
    b->SetWidth(100);
    Show();
    const auto isGreen = [&](int x, int y) {
        return desktop.Picture(Form->Handle()).pixel(x, y) == qRgb(0, 255, 0);
    };
    const TRect rows = Bands->Layout()->PlaceOfBand(band)->Rows.front();
    desktop.Press(Site(), On(a, 0.2));
    desktop.MoveTo(Site(), {rows.Left + 30, rows.Bottom + 10});
    EXPECT_TRUE(isGreen(rows.Right + 5, rows.Bottom));
    desktop.MoveTo(Site(), On(b, 0.8));
    EXPECT_FALSE(isGreen(rows.Right + 5, rows.Bottom));
    EXPECT_TRUE(isGreen(rows.Right, rows.Bottom + 5));
    desktop.Key(VK_ESCAPE);
    desktop.Release(Site(), On(b, 0.8));
    EXPECT_EQ(Arrangement(band), "A B");
}

TEST_F(BandHeadersTest, DoubleClickFitsAllRowsOfABand) {
    TcxGridBand* band = AddBand("Band");
    for (const auto& [caption, row] : {std::pair("A", 0), {"B", 0}, {"C", 1}})
        AddTo(band, caption, row)->SetWidth(120);
    Show();
    const auto widths = [&] {
        std::vector<int> fitted;
        for (const TcxGridBandedColumn* column : band->Columns())
            fitted.push_back(Bands->Layout()->PlaceOf(column)->HeaderWidth());
        return fitted;
    };
    for (int time = 0; time < 2; ++time) {
        desktop.DoubleClick(Site(), On(band, 1.0) - TPoint{1, 0});
        desktop.Process();
        const int width = band->Columns().front()->ComputeBestFitWidth();
        EXPECT_EQ(widths(), (std::vector{width, width, 2 * width})) << time;
    }
}

TEST_F(BandHeadersTest, FixedBandsEndWhereTheirEdgesCanBeCaught) {
    TcxGridBand *fixed = AddBand("Fixed", fkLeft), *other = AddBand("Other");
    TcxGridBandedColumn* column = AddTo(fixed, "A");
    AddTo(other, "B");
    Show();
    const int width = Bands->Layout()->RowsArea.Width();
    const auto isInSight = [&] { return Bands->Layout()->PlaceOfBand(fixed)->Bounds.Right <= width; };
    Drag(On(column, 1.0) - TPoint{1, 0}, {width + 300, On(column, 1.0).Y});
    EXPECT_TRUE(isInSight());
    EXPECT_GT(column->Width(), width / 2);
    Drag(On(fixed, 1.0) - TPoint{1, 0}, On(fixed, 1.0) - TPoint{150, 0});
    EXPECT_LT(Bands->Layout()->PlaceOfBand(fixed)->Width(), width - 100);
    Drag(On(fixed, 1.0) - TPoint{1, 0}, {width + 300, On(fixed, 1.0).Y});
    EXPECT_TRUE(isInSight());
}

// Those of a hidden band come back with it.
TEST_F(BandHeadersTest, ColumnsWithoutABandWaitInAWindow) {
    AddTo(AddBand("One"), "A");
    TcxGridBandedColumn* column = AddTo(AddBand("Two"), "B");
    TcxGridBand* hidden = AddBand("Hidden");
    AddTo(hidden, "0"); // it would be the first in the window
    hidden->SetVisible(false);
    Show();
    Free(Bands->Bands()->BandAt(1));
    ASSERT_TRUE(column->Visible());
    ASSERT_FALSE(column->IsVisibleForLayout());
    Bands->SetCustomization(true);
    desktop.Process();
    auto* window = static_cast<TcxGridTableCustomizationForm*>(Bands->Controller().CustomizationForm());
    window->ShowColumns();
    desktop.Process();
    const TPoint item = window->ClientToScreen(TPoint{40, 50});
    const TPoint target = Bands->Site()->ClientToScreen(On(Bands->ColumnAt(0), 0.8));
    desktop.Press(NoWindow, item);
    desktop.MoveTo(NoWindow, item + TPoint{0, -30});
    desktop.MoveTo(NoWindow, target);
    desktop.Release(NoWindow, target);
    desktop.Process();
    EXPECT_EQ(Columns(), "A B | 0");
    EXPECT_TRUE(column->IsVisibleForLayout());
}

TEST_F(BandHeadersTest, EdgesSizeBandsAndTheLinesOfColumns) {
    TcxGridBand *first = AddBand("First"), *second = AddBand("Second");
    TcxGridBandedColumn *a = AddTo(first, "A"), *b = AddTo(first, "B"), *c = AddTo(second, "C");
    for (TcxGridBandedColumn* column : {a, b, c})
        column->SetWidth(70);
    QStringList told;
    Bands->OnBandSizeChanged = [&](TcxGridBandedTableView*, TcxGridBand* band) { told << band->Caption(); };
    Bands->OnColumnSizeChanged = [&](TcxGridTableView*, TcxGridColumn* column) { told << column->Caption(); };
    first->OnHeaderClick = [&](QObject*) { told << "click"; };
    Show();
    desktop.Click(Site(), On(first, 0.5));
    const auto edge = [&](const TcxGridBand* band) { return On(band, 1.0) - TPoint{1, 0}; };
    desktop.MoveTo(Site(), edge(first));
    EXPECT_EQ(Table->Site()->Cursor(), GridHorzSizeCursor);
    Drag(edge(first), edge(first) + TPoint{60, 0});
    EXPECT_EQ(first->Width(), 200);
    EXPECT_EQ(Bands->Layout()->PlaceOf(a)->HeaderWidth(), 100);
    Drag(edge(first), edge(first) - TPoint{190, 0});
    EXPECT_EQ(first->Width(), a->MinWidth() + b->MinWidth());
    desktop.DoubleClick(Site(), edge(first));
    desktop.Process();
    EXPECT_EQ(first->Width(), 0);
    EXPECT_LT(a->Width(), 70);
    EXPECT_GT(Bands->Layout()->PlaceOf(a)->HeaderWidth(), a->MinWidth());

    const int line = Bands->Layout()->PlaceOf(c)->Header.Bounds.Height();
    const auto below = [&] {
        return TPoint{On(c, 0.5).X, Bands->Layout()->PlaceOf(c)->Header.Bounds.Bottom};
    };
    desktop.MoveTo(Site(), below());
    EXPECT_EQ(Table->Site()->Cursor(), GridVertSizeCursor);
    Drag(below(), below() + TPoint{0, line * 14 / 10});
    EXPECT_EQ(c->Position()->LineCount(), 2);
    Drag(below(), below() - TPoint{0, line * 17 / 10});
    EXPECT_EQ(c->Position()->LineCount(), 1);
    EXPECT_EQ(told, QStringList({"click", "First", "First", "C", "C"}));

    // Where all bands fill the view, those behind make room
    Bands->OptionsView()->SetColumnAutoWidth(true);
    desktop.Process();
    const int width = Bands->Layout()->RowsArea.Width();
    Drag(edge(first), edge(first) - TPoint{50, 0});
    EXPECT_EQ(Bands->Layout()->PlaceOfBand(first)->Width() + Bands->Layout()->PlaceOfBand(second)->Width(),
              width);
    EXPECT_EQ(first->Width() + second->Width(), width);
}
