#include "GridFixture.h"

#include "cxGridRecordDetails.h"

#include <random>

namespace {

// Masters with two kinds of details, of which the first has details again. They change at random, also while
// one of them tells of a change.
class TRandomDetails {
public:
    TRandomDetails(TForm& form, unsigned seed) : Random_(seed) {
        Grid = New<TcxGrid>(&form);
        Grid->SetBounds(0, 0, 400, 300);
        Grid->RootLevelOptions()->SetDetailTabsPosition(AnyTabs());
        Grid->SetParent(&form);
        AddLevel(AddLevel(AddLevel(Grid)));
        AddLevel(Grid->RootLevel()->FirstVisibleChild());
        AddLevel(Grid);
        for (TcxCustomGridView* view : std::vector(Grid->Views()))
            AddRecords(static_cast<TcxGridTableView&>(*view));
        Grid->OnLayoutChanged = [this](auto...) { ChangeMeanwhile(); };
        Grid->OnFocusedViewChanged = [this](auto...) { ChangeMeanwhile(); };
        Grid->OnActiveTabChanged = [this](auto...) { ChangeMeanwhile(); };
    }
    ~TRandomDetails() {
        ChangesLeft_ = 0;
        if (Grid)
            Free(Grid);
    }

    void ChangeOne() {
        ChangesLeft_ = 3;
        Change();
        desktop.Process();
        ChangesLeft_ = 0;
        for (int i = 0; i < 4; ++i) // what handlers changed in a pass waits for the next painting
            desktop.Process();
    }

    QPointer<TcxGrid> Grid;

private:
    int Below(int end) { return int(Random_() % unsigned(end)); }
    template <class T>
    T* AnyOf(const std::vector<T*>& objects) {
        return objects.empty() ? nullptr : objects[size_t(Below(int(objects.size())))];
    }
    TcxGridDetailTabsPosition AnyTabs() { return TcxGridDetailTabsPosition(Below(3)); }

    TcxGridLevel* AddLevel(TComponent* parent) {
        auto* level = New<TcxGridLevel>(Grid.data());
        level->SetCaption(QStringLiteral("L%1").arg(++LevelCount_));
        level->SetParentComponent(parent);
        level->Options()->SetDetailTabsPosition(AnyTabs());
        level->OnGetGridView = [this](auto...) { ChangeMeanwhile(); };
        AddView(level);
        return level;
    }
    void AddView(TcxGridLevel* level) {
        auto* view = New<TcxGridTableView>(Grid.data());
        view->SetParentComponent(Grid);
        level->SetGridView(view);
    }
    void AddRecords(TcxGridTableView& view) {
        TcxCustomDataController& data = *view.DataController();
        if (!view.ServesAsPattern())
            data.ChangeStoredRecordCount(std::min(data.StoredRecordCount() + 1 + Below(4), 12));
    }

    std::vector<TcxGridLevel*> Levels() const {
        std::vector<TcxGridLevel*> levels = Grid->RootLevel()->Children();
        for (size_t i = 0; i < levels.size(); ++i) {
            const std::vector<TcxGridLevel*> children = levels[i]->Children();
            levels.insert(levels.end(), children.begin(), children.end());
        }
        return levels;
    }

    void ChangeMeanwhile() {
        if (ChangesLeft_ == 0 || Below(8) != 0)
            return;
        --ChangesLeft_;
        Change();
    }

    void Change() {
        if (!Grid)
            return;
        auto* view = static_cast<TcxGridTableView*>(AnyOf(Grid->Views()));
        TcxGridLevel* level = AnyOf(Levels());
        if (!view || !level)
            return;
        TcxCustomGridRecord record =
            view->ViewData().RecordAt(Below(std::max(view->ViewData().RecordTotal(), 1)));
        switch (Below(20)) {
        case 0:
        case 1:
        case 2:
            return record.Unfold(Below(2));
        case 3:
            return record.FoldUp(Below(2));
        case 4:
        case 5:
            return AddRecords(*view);
        case 6:
            view->DataController()->MoveToRow(record.RowIndex());
            return view->DataController()->Editing().DeleteFocusedRow();
        case 7:
            return record.Details().SetActiveIndex(Below(std::max(record.Details().Count(), 1)));
        case 8:
            return level->SetVisible(!level->Visible());
        case 9:
            return level->Activate(true);
        case 10:
            return level->Options()->SetDetailTabsPosition(AnyTabs());
        case 11:
            return view->ChangeGridFocus(true);
        case 12:
            return view->Controller().StoreTopRecordIndex(Below(10));
        case 13:
            return Grid->SetBounds(0, 0, 200 + Below(200), 100 + Below(200));
        case 14:
            return level->SetMaxDetailHeight(Below(2) * 80);
        case 15:
            return Below(4) == 0 ? AddView(level) : void();
        case 16:
            return Below(6) == 0 ? Free(view) : void();
        case 17:
            return Below(10) == 0 ? Free(level) : void();
        case 18:
            return level->SetCaption(QString(1 + Below(9), 'x'));
        case 19: {
            TcxGridViewUpdate update(*view);
            view->OptionsView()->SetFooter(Below(2));
            view->EnsureLayout(); // which its master hears of at the end
            return update.Close();
        }
        }
    }

    std::mt19937 Random_;
    int LevelCount_ = 0;
    int ChangesLeft_ = 0; // that handlers may make
};

bool IsInSight(const TcxCustomGridView& view) {
    const TWinControl* window = view.Site();
    for (; window && window != view.Grid(); window = window->Parent())
        if (const auto* site = qobject_cast<const TcxGridSite*>(window); site && site->IsParked())
            return false;
    return window;
}

// Each open record on the screen shows the window of its details, and no other window is shown.
void ExpectOpenDetails(const TcxCustomGridView& view, std::set<const TControl*>& shown) {
    shown.insert(view.Site());
    for (const TcxGridRowPlace& row : view.Layout()->Rows) {
        const bool hasRoom = row.Content.Bottom < view.Layout()->RowsArea.Bottom;
        ASSERT_EQ(!row.Details.Empty(), row.Record.Details().AreShown() && hasRoom);
        const TcxCustomGridView* detail = row.Details.Empty() ? nullptr : row.Record.Details().ActiveView();
        if (!detail)
            continue;
        ASSERT_EQ(detail->Site()->Parent(), view.Site());
        const TRect seen = detail->Site()->BoundsRect();
        ASSERT_TRUE(seen.Empty() || row.Details.Intersected(seen) == seen) << "outside of its frame";
        ExpectOpenDetails(*detail, shown);
    }
}

} // namespace

TEST_F(GridTest, ShowsDetailsBelowTheirMastersAfterAnyChanges) {
    Free(Grid);
    Form->Show();
    for (unsigned seed = 1; seed <= 60; ++seed) {
        TRandomDetails details(*Form, seed);
        for (int step = 0; step < 60 && details.Grid; ++step) {
            SCOPED_TRACE(QStringLiteral("seed %1, step %2").arg(seed).arg(step).toStdString());
            details.ChangeOne();
            const TcxCustomGrid& grid = *details.Grid;
            std::set<const TControl*> shown;
            if (grid.ActiveView())
                ExpectOpenDetails(*grid.ActiveView(), shown);
            for (const TcxCustomGridView* view : grid.Views())
                ASSERT_EQ(IsInSight(*view), shown.contains(view->Site()) && view->Site());
            ASSERT_FALSE(HasFatalFailure());
            ASSERT_TRUE(!grid.FocusedView() || grid.FocusedView()->MayTakeFocus());

            const QImage before = desktop.Picture(Form->Handle());
            details.Grid->Invalidate();
            for (TcxCustomGridView* view : grid.Views())
                view->PostSizeChange();
            desktop.Process();
            ASSERT_EQ(before, desktop.Picture(Form->Handle()));
        }
    }
}
