#include "Desktop.h"
#include "Guards.h"
#include "cxGridCustomTableView.h"
#include "cxGridSite.h"

// Keys. Each step may end with the view gone; then nobody else gets the key.

void TcxCustomGridTableController::HandleKeyDown(int& key, TShiftState shift) {
    if (shift.testFlag(ssAlt)) {
        if (key == VK_UP || key == VK_DOWN)
            Editing_.DropDown();
        return;
    }
    const int pressed = key;
    const TcxCustomGridRecord focused = FocusedRecord();
    const auto seen = View_.Layout();
    SwallowsChar_ = false;
    Selection_.BeforeMove();
    const bool alive = WhileAlive(
        &View_,
        [&] {
            if (View_.DataController()->Search().IsActiveSearch())
                HandleSearchKey(key, shift);
        },
        [&] {
            if (key != 0)
                HandleKey(key, shift);
        },
        [&] {
            if (IsRecordMovingKey(key, FocusedRecord() != focused))
                Selection_.ByKey(pressed, shift);
            SwallowsChar_ |= pressed == VK_SPACE && (shift & SelectingModifiers) == ssCtrl;
        },
        [&] {
            if (!IsCommandKey(pressed, shift))
                return;
            Editing_.EndTyping();
            Editing_.ShowEditAlways(); // letters open it themselves
        },
        [&] {
            if (View_.Layout() != seen && View_.Site())
                View_.Site()->Update(); // each step is seen while a key is held
        });
    if (!alive)
        key = 0;
}

bool TcxCustomGridTableController::IsRecordMovingKey(int key, bool focusMoved) const {
    return focusMoved || key == VK_SPACE || key == VK_PRIOR || key == VK_NEXT;
}

void TcxCustomGridTableController::HandleKey(int& key, TShiftState shift) {
    const TShiftState modifiers = shift & SelectingModifiers;
    const auto done = [&](bool condition = true) { return condition && std::exchange(key, 0); };
    const DestroyGuard gone(&View_);
    HandleRecordKey(key, shift);
    if (gone.Fired())
        return;
    const TcxCustomGridTableOptionsBehavior& behavior = *View_.OptionsBehavior();
    const bool stepsCell = !(modifiers & (ssCtrl | ssAlt));
    switch (key) {
    case VK_INSERT:
        if (!modifiers && InsertAllowed())
            AddNewRecord(/*append*/ false);
        return;
    case VK_DELETE:
        if (done((!modifiers || modifiers == ssCtrl) && DeleteAllowed()))
            DeleteWithConfirmation();
        return;
    case 'A':
        if (modifiers == ssCtrl)
            View_.DataController()->Selection().SelectAllRows();
        return;
    case VK_ESCAPE:
        return CancelRecord();
    case VK_PRIOR:
        return PageBackward(/*select*/ false);
    case VK_NEXT:
        return PageForward(/*select*/ false);
    case VK_RETURN:
        if (done(behavior.GoToNextCellOnEnter && stepsCell))
            AdvanceFocusedCell(/*forward*/ !modifiers);
        return;
    case VK_TAB:
        if (done(behavior.FocusCellOnTab && stepsCell))
            AdvanceFocusedCell(/*forward*/ !modifiers);
        return;
    }
}

void TcxCustomGridTableController::CancelRecord() {
    TcxCustomDataController* data = View_.DataController();
    if (!data->Editing().InEditState())
        return;
    WhileAlive(
        &View_, [&] { Leave(TcxGridLeave::Changes); },
        [&] {
            if (!data->Editing().InEditState())
                Selection_.SelectFocusedOnly();
        });
}

// Begins to edit, or opens and closes the record.
void TcxCustomGridTableController::HandleRecordKey(int& key, TShiftState shift) {
    const TShiftState modifiers = shift & SelectingModifiers;
    TcxCustomGridRecord record = FocusedRecord();
    switch (key) {
    case VK_RETURN:
    case VK_F2:
        if ((!modifiers || (key == VK_RETURN && modifiers == ssShift)) && HasFocusedCells() &&
            Editing_.ShowEdit())
            key = 0;
        return;
    case VK_LEFT:
    case VK_RIGHT: {
        const bool unfolds = key == VK_RIGHT;
        if (!record.CanUnfold() || record.IsUnfolded() == unfolds)
            return;
        key = 0;
        return unfolds ? OpenRecord(record) : record.FoldUp();
    }
    case VK_MULTIPLY:
    case VK_ADD:
    case VK_SUBTRACT: {
        const bool changes = key == VK_MULTIPLY || record.IsUnfolded() == (key == VK_SUBTRACT);
        if (!record.CanUnfold() || (!changes && TakesText())) // then it may begin a number: "-5"
            return;
        SwallowsChar_ = true;
        const int pressed = std::exchange(key, 0);
        return pressed == VK_SUBTRACT ? record.FoldUp() : OpenRecord(record, /*deep*/ pressed == VK_MULTIPLY);
    }
    }
}

bool TcxCustomGridTableController::IsGridKeyWhileEditing(int key) const {
    static constexpr int keys[] = {VK_TAB, VK_ESCAPE, VK_PRIOR, VK_NEXT, VK_UP, VK_DOWN, VK_INSERT};
    return std::ranges::count(keys, key) > 0 ||
           (View_.OptionsBehavior()->AlwaysShowEditor && (key == VK_LEFT || key == VK_RIGHT));
}

bool TcxCustomGridTableController::TakesDialogKey(int key, TShiftState shift) const {
    const TcxCustomGridTableOptionsBehavior& behavior = *View_.OptionsBehavior();
    const bool plain = !(shift & (ssCtrl | ssAlt));
    const TcxCustomDataController* data = View_.DataController();
    switch (key) {
    case VK_TAB:
        return plain && behavior.FocusCellOnTab;
    case VK_RETURN:
        return plain && (behavior.GoToNextCellOnEnter || (FocusedItem_ && FocusedItem_->EditingAllowed()));
    case VK_ESCAPE: // undoes the last thing first
        return data->Editing().InEditState() || View_.DataController()->Search().IsActiveSearch();
    }
    return false;
}

void TcxCustomGridTableController::HandleKeyPress(QChar& key) {
    constexpr QChar cut(24), paste(22), back = CharOf(VK_BACK);
    if (std::exchange(SwallowsChar_, false)) {
        key = QChar();
        return;
    }
    const DestroyGuard gone(&View_);
    if (TypeIntoSearch(key) || gone.Fired()) {
        key = QChar();
        return;
    }
    const bool takesText = HasFocusedCells() || Editing_.IsTyping(); // beeps if the record has gone
    if ((key >= ' ' || key == back || key == paste || key == cut) && takesText) {
        const QChar typed = std::exchange(key, QChar());
        Editing_.ShowEditByKey(typed);
    }
}

bool TcxCustomGridTableController::TakesText() const {
    return SearchesByTyping() || (HasFocusedCells() && FocusedItem_ && FocusedItem_->EditingAllowed());
}

void TcxCustomGridTableController::ComposingBegins() {
    if (!SearchesByTyping() && HasFocusedCells())
        Editing_.ShowEditByKey(QChar()); // the composed text comes later
}

// Finding records by typing the beginning of a text

TcxCustomGridTableItem* TcxCustomGridTableController::SearchedItem() const {
    if (View_.OptionsSelection()->CellSelect())
        return FocusedItem_;
    if (TcxCustomGridTableItem* item = View_.OptionsBehavior()->IncSearchItem())
        return item;
    const auto items = View_.VisibleItems();
    return items.empty() ? nullptr : items.front();
}

bool TcxCustomGridTableController::Search(const QString& text) {
    TcxDataControllerSearch& search = View_.DataController()->Search();
    const TcxCustomGridTableItem* item = SearchedItem();
    const int index = search.IsActiveSearch() ? search.TypedItemIndex() : item ? item->Index() : -1;
    if (index < 0)
        return false;
    if (text.isEmpty())
        search.StopSearch();
    else
        search.StartSearch(index, text);
    return true;
}

// Typing into a new record edits it.
bool TcxCustomGridTableController::SearchesByTyping() const {
    const TcxCustomGridTableItem* item = SearchedItem();
    return item && item->IncSearchAllowed() &&
           !View_.DataController()->Editing().EditStateFlags().testFlag(esInserting);
}

// Saves what is edited first, since the search moves the focus.
bool TcxCustomGridTableController::TypeIntoSearch(QChar key) {
    if (!SearchesByTyping() || (key < ' ' && key != CharOf(VK_BACK)))
        return false;
    const QString typed = key == CharOf(VK_BACK) ? QString() : SearchedCharacter_.Take(key);
    const DestroyGuard gone(&View_);
    if (typed.isEmpty() || !Leave(TcxGridLeave::Record) || gone.Fired())
        return true;
    const QString text = View_.DataController()->Search().TypedText() + typed;
    const bool searches = Search(text);
    if (searches && !gone.Fired() && View_.DataController()->Search().TypedText() != text)
        Desktop().Beep(); // no record begins with this text
    return searches;
}

void TcxCustomGridTableController::HandleSearchKey(int& key, TShiftState shift) {
    TcxDataControllerSearch& search = View_.DataController()->Search();
    switch (key) {
    case VK_BACK:
        key = 0;
        Search(WithoutLastTyped(search.TypedText()));
        return;
    case VK_ESCAPE:
        key = 0;
        return search.StopSearch();
    case VK_UP:
    case VK_DOWN:
        if ((shift & SelectingModifiers) == ssCtrl)
            search.SearchNext(/*forward*/ std::exchange(key, 0) == VK_DOWN);
        return;
    }
}
