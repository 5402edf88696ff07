#include "EntryDeeds.h"

#include "Screen.h"
#include "cxFilterDialog.h"
#include "cxGridFilterPopup.h"
#include "cxGridSite.h"

static TPoint Middle(const TRect& rect) {
    return {(rect.Left + rect.Right) / 2, (rect.Top + rect.Bottom) / 2};
}

// Headers

// One that is in sight, with the group box above it.
const TcxGridItemPlace* TEntryPerson::AnyHeader() {
    Layout_ = Stage_.View ? Stage_.View->Layout() : nullptr;
    const TcxGridItemPlace* item = Layout_ && !Layout_->Items.empty() ? &OneOf(Layout_->Items) : nullptr;
    return item && Stage_.IsInSight(Layout_->GroupByBox.United(item->Header.Bounds)) ? item : nullptr;
}

TMayChange TEntryPerson::BreakDrag() {
    const TcxGridItemPlace* item = AnyHeader();
    if (!item)
        return {};
    const TRect bounds = item->Header.Bounds;
    const bool byEdge = Any(2);
    const TPoint from = byEdge ? TPoint{bounds.Right - 1, bounds.Top + 8} : bounds.TopLeft() + TPoint{10, 8};
    Tell(QString("drag the %1 of %2, Esc").arg(byEdge ? "edge" : "header", item->Item->Caption()));
    desktop.Press(Stage_.Window(), from);
    desktop.MoveTo(Stage_.Window(), from + TPoint{30, 3});
    desktop.MoveTo(Stage_.Window(), from + TPoint{90, 60});
    desktop.Key(VK_ESCAPE);
    desktop.Release(Stage_.Window(), from + TPoint{90, 60});
    return {};
}

TMayChange TEntryPerson::Sort() {
    const TcxGridItemPlace* item = AnyHeader();
    if (!item || Stage_.View->DataController()->InGridMode())
        return {};
    Tell("sort by " + item->Item->Caption());
    desktop.Click(Stage_.Window(), item->Header.Bounds.TopLeft() + TPoint{10, 8});
    return {};
}

TMayChange TEntryPerson::DragHeader() {
    const TcxGridItemPlace* item = AnyHeader();
    if (!item)
        return {};
    const bool groups = Any(2);
    const TRect target = groups ? Layout_->GroupByBox : OneOf(Layout_->Items).Header.Bounds;
    Tell(QString("drag %1 to %2").arg(item->Item->Caption(), groups ? "the group box" : "another place"));
    desktop.Drag(Stage_.Window(), item->Header.Bounds.TopLeft() + TPoint{10, 8}, Middle(target));
    return {};
}

TMayChange TEntryPerson::Ungroup() {
    if (!AnyHeader() || Layout_->GroupHeaders.empty())
        return {};
    const TcxGridHeaderPlace& header = OneOf(Layout_->GroupHeaders);
    Tell("drag " + header.Item->Caption() + " out of the group box");
    desktop.Drag(Stage_.Window(), Middle(header.Text), Layout_->Header.TopLeft() + TPoint{30, 8});
    return {};
}

// Filters

TMayChange TEntryPerson::OpenFilter() {
    const TcxGridItemPlace* item = AnyHeader();
    if (!item || item->Header.FilterButton.Empty())
        return {};
    Tell("open the filter of " + item->Item->Caption());
    desktop.Click(Stage_.Window(), Middle(item->Header.FilterButton));
    return {};
}

TMayChange TEntryPerson::ClickFilterBox() {
    Layout_ = Stage_.View ? Stage_.View->Layout() : nullptr;
    if (!Layout_ || !Stage_.IsInSight(Layout_->FilterBox))
        return {};
    const std::pair<const char*, TRect> buttons[] = {{"take the filter back", Layout_->FilterCloseButton},
                                                     {"switch the filter", Layout_->FilterActivateButton},
                                                     {"build a filter", Layout_->FilterCustomizeButton}};
    const auto& [name, button] = OneOf(buttons);
    Tell(name);
    desktop.Click(Stage_.Window(), Middle(button));
    return {};
}

// He filters by something, or has only looked.
void TEntryPerson::AnswerDialog() {
    TForm* form = Screen().ActiveForm();
    const bool chooses = Window_.Choices-- > 0;
    const auto* popup = qobject_cast<TcxGridFilterPopup*>(form);
    const QString text = OneOf(EntryKinds()[size_t(Any(int(EntryKinds().size())))].Stored);
    Window_.HasFiltered |= chooses;
    if (!chooses) {
        Tell("  Esc there");
        desktop.Key(VK_ESCAPE);
    } else if (popup) {
        const int item = Any(popup->List()->Count());
        Tell("  choose " + popup->List()->Items()->Get(item));
        desktop.Click(popup->List()->Handle(), {5, item * popup->List()->ItemHeight() + 2});
    } else if (qobject_cast<TcxFilterDialog*>(form)) {
        Tell("  type " + text + " as its value, Enter");
        desktop.Key(VK_TAB);
        desktop.Type(text);
        desktop.Key(VK_RETURN);
    } else {
        Tell("  add a condition with " + text + ", OK");
        for (const int key : {VK_INSERT, VK_RIGHT, VK_RIGHT})
            desktop.Key(key);
        desktop.Type(text);
        desktop.Key(VK_RETURN);
        if (auto* ok = form ? qobject_cast<TWinControl*>(form->FindComponent("btOk")) : nullptr)
            desktop.Click(ok->Handle(), {5, 5});
    }
}

// Groups

TMayChange TEntryPerson::OpenOrCloseGroup() {
    std::vector<TPoint> buttons;
    if (AnyHeader())
        for (const TcxGridRowPlace& row : Layout_->Rows)
            if (Stage_.IsInSight(row.ExpandButton))
                buttons.push_back(Middle(row.ExpandButton));
    if (buttons.empty())
        return {};
    Tell("open or close a group");
    desktop.Click(Stage_.Window(), OneOf(buttons));
    return {};
}

// Records come and go

TMayChange TEntryPerson::InsertRecord() {
    Tell("Insert");
    desktop.Key(VK_INSERT);
    return {};
}

TMayChange TEntryPerson::SelectRecords() {
    const auto cells = Stage_.CellsInSight();
    if (!Stage_.View || cells.empty())
        return {};
    const TEntryCell cell = OneOf(cells);
    const bool isRange = Any(2);
    Tell(QString("click %1 with %2").arg(cell.Name(), isRange ? "Shift" : "Ctrl"));
    desktop.Click(Stage_.Window(), Stage_.Bounds(cell).TopLeft() + TPoint{6, 6}, mbLeft,
                  isRange ? ssShift : ssCtrl);
    return Stage_.KindOf(cell).TakesClicks ? Writes(cell) : TMayChange();
}

// He doesn't delete whole groups. The row for new records stays.
bool TEntryPerson::MayDelete() const {
    return Stage_.Focus().Id >= int(Stage_.Has(esNewItemRow)) && !Stage_.SelectedRecords().contains(-1);
}

// What is highlighted goes, or else the record where he is.
TMayChange TEntryPerson::Deletes() const {
    const TEntryCell at = Stage_.Focus();
    const std::set<int> selected = Stage_.SelectedRecords();
    if (!SaysYes_ && !Stage_.Has(esNoQuestion))
        return {};
    if (at.Id == TEntryCell::NewRecord)
        return {.GivenUp = at};
    return {.Deleted = selected.empty() ? std::set{at.Id} : selected};
}

TMayChange TEntryPerson::DeleteRecords() {
    if (!Stage_.View || Stage_.Edit() || !MayDelete())
        return {};
    const TMayChange may = Deletes();
    Tell("delete " + Stage_.Focus().Name() + (may.Deleted.empty() ? ", no" : ", yes"));
    desktop.Key(VK_DELETE, ssCtrl);
    return may;
}

TMayChange TEntryPerson::ClickNavigator() {
    if (!Stage_.View || !Stage_.Has(esNavigator))
        return {};
    const auto button = TcxNavigatorButtonIndex(Any(NavigatorButtonCount));
    const TRect place = Stage_.View->Navigator().ButtonBounds(button);
    if ((button == nbDelete && !MayDelete()) || !Stage_.IsInSight(place))
        return {};
    const TEntryCell at = Stage_.Focus();
    const TMayChange may = button == nbDelete   ? Deletes()
                           : button == nbCancel ? TMayChange{.GivenUp = at}
                                                : TMayChange();
    Tell("click in the navigator: " + Stage_.View->NavigatorButtons()->ButtonAt(button)->GetHintText());
    desktop.Click(Stage_.Window(), Middle(place));
    return may;
}

TMayChange TEntryPerson::ReadAnew() {
    const auto cells = Stage_.CellsInSight();
    if (!Stage_.IsInFile() || cells.empty() || Stage_.View->Controller().IsInEmptyNew())
        return {}; // his next letter would begin the new one again
    const TEntryCell cell{OneOf(cells).Id, TEntryStage::Columns - 1};
    if (cell.Id == TEntryCell::NewRecord || cell.Id == Stage_.Focus().Id)
        return {};
    Tell("another program writes into " + cell.Name());
    Stage_.WriteElsewhere(cell, QString("other %1").arg(Any(10)));
    TMayChange may;
    try {
        Stage_.ReadAnew();
    } catch (const Exception&) { // what he has typed is refused
        may = GiveUp();
        Stage_.ReadAnew();
    }
    may.Written = cell;
    return may;
}

TMayChange TEntryPerson::GoToOtherView() {
    if (!Stage_.TurnToOtherView())
        return {};
    Tell("go to the other view");
    return Click();
}
