#include "RandomWalk.h"
#include "ScriptDesktop.h"
#include "WalkStage.h"
#include "cxCore.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGridRecordDetails.h"
#include "cxGridSite.h"
#include "cxGridViews.h"
#include "cxGrids.h"

#include <QScopeGuard>
#include <gtest/gtest.h>

namespace {

class TWalk : public TRandomWalk {
public:
    explicit TWalk(int number)
        : TRandomWalk(number), Stage_(TWalkKind(KindOf(5)), Any_, [this] { React(); }) {}

private:
    const TDeeds& Uses() const override { return Uses_; }
    const TDeeds& Deeds() const override { return Deeds_; }
    HWND OwnWindow() const override { return Stage_.Form ? Stage_.Form->Handle() : NoWindow; }

    // What the user does

    void EditCell() {
        TcxCustomGridTableView* view = Stage_.AnyView();
        if (!view || !view->Site() || view->Items().empty())
            return;
        const int row = Any_(5);
        const QPointer<TcxCustomGridTableItem> item = view->Items()[size_t(Any_(int(view->Items().size())))];
        WhileAlive(
            view, [&] { view->ChangeGridFocus(true); },
            [&] {
                if (view->Site() && view->Site()->CanFocus())
                    view->Site()->SetFocus();
            },
            [&] { view->Controller().MoveFocusToRow(row); },
            [&] {
                if (item)
                    view->Controller().PutFocusedItem(item);
            });
        desktop.Type(Any_(2) ? "ab" : "12");
    }
    void DropDown() {
        EditCell();
        desktop.Key(VK_F4);
        desktop.Click(NoWindow, AnyPoint());
    }
    void UnfoldRecord() {
        TcxCustomGridTableView* view = Stage_.AnyView();
        TcxCustomGridRecord record = view ? view->ViewData().RecordAt(Any_(4)) : TcxCustomGridRecord();
        if (!record || !WhileAlive(view, [&] { record.Unfold(); }) || !record || !Stage_.HasRecords())
            return;
        if (auto* details = qobject_cast<TcxCustomGridTableView*>(record.Details().ActiveView()))
            TWalkStage::Fill(*details->DataController(), 3);
    }
    void PressKey() {
        static constexpr int keys[] = {VK_UP,     VK_DOWN,   VK_DOWN,   VK_LEFT,    VK_RIGHT,
                                       VK_HOME,   VK_END,    VK_NEXT,   VK_TAB,     VK_PRIOR,
                                       VK_RETURN, VK_RETURN, VK_ESCAPE, VK_F2,      VK_BACK,
                                       VK_DELETE, VK_INSERT, VK_ADD,    VK_SUBTRACT};
        for (int count = 1 + Any_(3); count > 0; --count)
            desktop.Key(keys[Any_(int(std::size(keys)))], AnyShift());
    }
    // Out of the window with hidden columns and bands.
    void DragHidden() {
        const auto table = QPointer(qobject_cast<TcxGridTableView*>(Stage_.TopView()));
        if (!table)
            return;
        table->SetCustomization(true);
        const TForm* window = table ? table->Controller().CustomizationForm() : nullptr;
        if (window)
            desktop.Drag(NoWindow, window->ClientToScreen(TPoint{40, 50}), AnyPoint());
    }

    const TDeeds Uses_ = {
        {"edits a cell", [this] { EditCell(); }},
        {"edits another", [this] { EditCell(); }},
        {"drops something down", [this] { DropDown(); }},
        {"unfolds a record", [this] { UnfoldRecord(); }},
        {"unfolds another", [this] { UnfoldRecord(); }},
        {"clicks", [this] { desktop.Click(NoWindow, AnyPoint(), Any_(8) ? mbLeft : mbRight, AnyShift()); }},
        {"double-clicks", [this] { desktop.DoubleClick(NoWindow, AnyPoint()); }},
        {"drags", [this] { desktop.Drag(NoWindow, AnyPoint(), AnyPoint()); }},
        {"drags a hidden column", [this] { DragHidden(); }},
        {"turns the wheel", [this] { desktop.Wheel(NoWindow, AnyPoint(), Any_(2) ? 120 : -120); }},
        {"presses keys", [this] { PressKey(); }},
        {"presses other keys", [this] { PressKey(); }},
        {"waits", [this] { desktop.Wait(Any_(700)); }},
    };

    // What the program does, of its own accord or in an event

    template <class F>
    TDo ToView(F act) {
        return [this, act] {
            TcxCustomGridTableView* view = Any_(3) ? Stage_.FocusedView() : Stage_.AnyView();
            if (view)
                act(*view);
        };
    }
    template <class F>
    TDo ToTable(F act) {
        return [this, act] {
            if (auto* table = qobject_cast<TcxGridTableView*>(Stage_.TopView());
                table && !table->Items().empty())
                act(*table, *table->ColumnAt(Any_(int(table->Items().size()))));
        };
    }
    template <class F>
    TDo ToDataSet(F act) {
        return [this, act] {
            const int depth = Any_(3);
            if (TDataSet* dataSet = Stage_.DataSets[depth])
                act(*dataSet);
        };
    }
    template <class F>
    TDo ToGrid(F act) {
        return [this, act] {
            if (TcxGrid* grid = Stage_.Grid)
                act(*grid);
        };
    }
    void ResizeData(TcxCustomGridTableView& view) {
        if (Stage_.HasRecords())
            TWalkStage::Fill(*view.DataController(), Any_(5));
    }
    void DeleteBehind(TDataSet& dataSet) { // as another program does
        Stage_.Base->Execute(QString("DELETE FROM people WHERE id < %1;"
                                     "DELETE FROM hands WHERE id > %1")
                                 .arg(Any_(8)));
        dataSet.Refresh();
    }

    // What a handler has broken off doesn't stay half done: nobody would see any more what happens.
    void Check(bool) override {
        for (const TDataSet* each : Stage_.DataSets)
            EXPECT_FALSE(each && each->ControlsDisabled());
        EXPECT_FALSE(Stage_.Grid && !Stage_.Grid->IsGoing() && Stage_.Grid->IsChangeLockActive());
        for (const TcxCustomGridTableView* each : {Stage_.TopView(), Stage_.FocusedView()})
            EXPECT_FALSE(each && each->DataController()->Info().IsLocked());
    }

    const TDeeds Deeds_ = {
        {"frees the grid", ToGrid([](TcxGrid& grid) { Free(&grid); })},
        {"hides or shows the grid", ToGrid([](TcxGrid& grid) { grid.SetVisible(!grid.Visible()); })},
        {"disables or enables the grid", ToGrid([](TcxGrid& grid) { grid.SetEnabled(!grid.Enabled()); })},
        {"takes the grid out and back", ToGrid([this](TcxGrid& grid) {
             WhileAlive(
                 &grid, [&] { grid.SetParent(nullptr); }, [&] { grid.SetParent(Stage_.Form); });
         })},
        {"releases the form", [this] { ReleaseLater(Stage_.Form); }},
        {"moves the focus",
         [this] {
             if (Stage_.Other && Stage_.Other->CanFocus())
                 Stage_.Other->SetFocus();
         }},
        {"shows a dialog", [] { Application().MessageBox("Well?", ""); }},
        {"raises", [] { throw EInvalidOperation("No"); }},
        {"lets the program go on", [] { Application().ProcessMessages(); }},

        {"frees a view", ToView([](TcxCustomGridTableView& view) { Free(&view); })},
        {"frees a level", ToView([](TcxCustomGridTableView& view) { Free(view.Level()); })},
        {"hides a level", ToView([](TcxCustomGridTableView& view) {
             if (view.Level())
                 view.Level()->SetVisible(!view.Level()->Visible());
         })},
        {"takes the view from a level", ToView([](TcxCustomGridTableView& view) {
             if (view.Level())
                 view.Level()->SetGridView(nullptr);
         })},
        {"frees a column", ToView([this](TcxCustomGridTableView& view) {
             if (!view.Items().empty())
                 Free(view.Items()[size_t(Any_(int(view.Items().size())))]);
         })},
        {"changes the number of records", ToView([this](TcxCustomGridTableView& view) { ResizeData(view); })},
        {"deletes the focused record",
         ToView([](TcxCustomGridTableView& view) { view.DataController()->Editing().DeleteFocusedRow(); })},
        {"closes the editor",
         ToView([this](TcxCustomGridTableView& view) { view.Controller().Editing().Close(Any_(2)); })},
        {"shows the editor",
         ToView([](TcxCustomGridTableView& view) { view.Controller().Editing().ShowEdit(); })},
        {"goes to another record",
         ToView([this](TcxCustomGridTableView& view) { view.Controller().MoveFocusToRow(Any_(6)); })},
        {"folds all details", ToView([](TcxCustomGridTableView& view) {
             view.DataController()->Details().CollapseEveryDetail();
         })},

        {"groups", ToTable([](TcxGridTableView&, TcxGridColumn& column) { column.SetGroupIndex(0); })},
        {"ungroups", ToTable([](TcxGridTableView&, TcxGridColumn& column) { column.SetGroupIndex(-1); })},
        {"sorts",
         ToTable([](TcxGridTableView&, TcxGridColumn& column) { column.SetSortOrder(soDescending); })},
        {"hides or shows a column",
         ToTable([](TcxGridTableView&, TcxGridColumn& column) { column.SetVisible(!column.Visible()); })},
        {"filters", ToTable([](TcxGridTableView& table, TcxGridColumn& column) {
             WhileAlive(
                 &table, [&] { column.DataBinding()->AddFilterCriterion(nullptr, focLike, "%1%", {}, true); },
                 [&] { table.DataController()->Filter()->SetActive(true); });
         })},
        {"opens or closes the window with hidden columns",
         ToTable([](TcxGridTableView& table, TcxGridColumn&) {
             table.SetCustomization(!table.Customization());
         })},
        {"frees the window with hidden columns", ToTable([](TcxGridTableView& table, TcxGridColumn&) {
             Free(table.Controller().CustomizationForm());
         })},

        {"opens or closes a dataset", ToDataSet([](TDataSet& data) { data.SetActive(!data.Active()); })},
        {"refreshes a dataset", ToDataSet([](TDataSet& data) { data.Refresh(); })},
        {"moves through a dataset", ToDataSet([this](TDataSet& data) { data.MoveBy(Any_(7) - 3); })},
        {"takes back changes of a dataset", ToDataSet([](TDataSet& data) { data.Cancel(); })},
        {"frees a dataset", ToDataSet([](TDataSet& data) { Free(&data); })},
        {"deletes records behind a dataset", ToDataSet([this](TDataSet& data) { DeleteBehind(data); })},
        {"frees a data source", [this] { Free(Stage_.Sources[Any_(3)]); }},
    };

    TWalkStage Stage_;
};

TEST(RandomWalk, GridsStandAnything) {
    const TcxCore core;
    InitEditors();
    InitExtendedEditors();
    InitGrids();
    InitGridViews();
    InitDBEditors();
    const auto done = qScopeGuard([] {
        DoneDBEditors();
        DoneGrids();
        DoneExtendedEditors();
        DoneEditors();
    });
    TRandomWalk::RunMany(300, {4546, 5092, 8677, 9817, 13712, 14241, 200237, 302363, 312977, 313394, 322853},
                         [](int number) { return std::make_unique<TWalk>(number); });
}

} // namespace
