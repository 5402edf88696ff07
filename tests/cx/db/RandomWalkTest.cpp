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

#include <numeric>

// A user and a program do anything with a grid, and in one of its events a handler does something unkind.
// What is touched after its death is seen by the sanitizers. To see more, from the environment:
//
//     FIRST=500 WALKS=1000           a thousand walks from number 500
//     KIND=2                         all with the same kind of table, by its number in TWalkKind
//     HANDLERS=0                     the program does unkind things only of its own accord
//     SHOW_WALKS=1                   tells each step before it is made
//     FIRST=512 WALKS=1 STEPS=3,9    one walk with these steps alone

namespace {

void Tell(const QString& text) {
    static const bool shown = qEnvironmentVariableIsSet("SHOW_WALKS");
    if (shown)
        fprintf(stderr, "%s\n", qPrintable(text));
}

int NumberFromOutside(const char* name, int otherwise) {
    return qEnvironmentVariableIsSet(name) ? qEnvironmentVariableIntValue(name) : otherwise;
}

class TWalk {
public:
    explicit TWalk(int number)
        : Number_(number), Any_(number),
          Stage_(TWalkKind(NumberFromOutside("KIND", Any_(5))), Any_, [this] { React(); }) {}
    ~TWalk() { UseUpAnswers(); }

    // Chance begins anew with each step, so that a walk can do without some.
    void Step(int step) {
        Any_ = TDice(Number_ * 1000 + step);
        KeepAnswersReady();
        const TDeeds& acts = Any_(3) ? Uses_ : Deeds_;
        const TDeed& act = acts[size_t(Any_(int(acts.size())))];
        Deed_ = &Deeds_[size_t(Any_(int(Deeds_.size())))];
        EventsBefore_ = HandlersAct_ && Any_(3) ? Any_(Any_(4) ? 8 : 60) : -1;
        Tell(QString("  %1: %2").arg(step).arg(act.Name.c_str()));
        Attempt(act.Do);
        EventsBefore_ = -1;
        Attempt([] { desktop.Process(); });
    }

private:
    void React() {
        if (EventsBefore_ < 0 || EventsBefore_-- > 0)
            return;
        Tell(QString("    a handler %1").arg(Deed_->Name.c_str()));
        Deed_->Do();
    }

    // Whatever opens meanwhile is closed some time, and all questions are answered.

    void KeepAnswersReady() {
        while (ClosingSteps_ < 8) {
            ++ClosingSteps_;
            desktop.Then([this] {
                --ClosingSteps_;
                CloseNewest();
            });
        }
        for (; Answers_ < int(desktop.MessageBoxes.size()) + 30; ++Answers_)
            desktop.Answer(Answers_ % 4 ? IDOK : IDCANCEL);
    }
    void CloseNewest() {
        const HWND own = Stage_.Form ? Stage_.Form->Handle() : NoWindow;
        for (const HWND window : std::vector(desktop.Windows.rbegin(), desktop.Windows.rend()))
            if (WindowShown(window) && window != own)
                return ClosingSteps_ % 2 ? desktop.Key(VK_ESCAPE) : desktop.CloseWindow(window);
    }
    void UseUpAnswers() {
        while (ClosingSteps_ > 0)
            desktop.Wait(1);
        while (int(desktop.MessageBoxes.size()) < Answers_)
            desktop.MessageBox("", "", 0);
    }

    // What the user does

    TPoint AnyPoint() { return {100 + Any_(400), 100 + Any_(300)}; } // on the screen
    TShiftState AnyShift() { return Any_(5) ? TShiftState() : TShiftState(ssCtrl); }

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

    const bool HandlersAct_ = NumberFromOutside("HANDLERS", 1);
    const int Number_;
    TDice Any_;
    const TDeed* Deed_ = nullptr;
    int EventsBefore_ = -1; // the handler acts; below 0: it never does
    int ClosingSteps_ = 0;
    int Answers_ = int(desktop.MessageBoxes.size()); // given so far, and those before the walk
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
    const TSilentErrors silent;
    const int walks = NumberFromOutside("WALKS", 300);
    const QStringList chosen = qEnvironmentVariable("STEPS").split(',', Qt::SkipEmptyParts);
    const int first = NumberFromOutside("FIRST", 0);
    std::vector<int> numbers(size_t(walks), 0);
    std::iota(numbers.begin(), numbers.end(), first);
    if (!qEnvironmentVariableIsSet("WALKS")) // and those that once hung or crashed
        numbers.insert(numbers.end(),
                       {4546, 5092, 8677, 9817, 13712, 14241, 200237, 302363, 312977, 313394, 322853});
    for (const int number : numbers) {
        Tell(QString("Walk %1").arg(number));
        TWalk walk(number);
        for (int step = 0; step < 20; ++step)
            if (chosen.isEmpty() || chosen.contains(QString::number(step)))
                walk.Step(step);
        EXPECT_EQ(GetCapture(), NoWindow) << number;
    }
}

} // namespace
