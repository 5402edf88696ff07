#include "Text.h"
#include "cxLookupEdit.h"

using TListWork = TcxCustomLookupEditProperties::TListWork;

TcxCustomLookupEditProperties& TcxCustomLookupEditLookupData::Properties() const {
    return *Edit_.CurrentLookupProperties();
}

bool TcxCustomLookupEditLookupData::IsEmpty() const {
    return Properties().EffectiveListFieldIndex() < 0 || Data().StoredRecordCount() == 0;
}

bool TcxCustomLookupEditLookupData::HasItemText(const QString& text) const {
    return Properties().IsLookupText(text);
}

QString TcxCustomLookupEditLookupData::ItemTextAtKey(const TVariant& key) const {
    return Properties().KeyToDisplayText(key);
}

// The current record

void TcxCustomLookupEditLookupData::SetCurrentKey(const TVariant& key) {
    CurrentKey_ = key;
    CurrentText_ = ItemTextAtKey(key);
}

// An empty text stands for no record, even if a record has an empty text.
std::optional<TVariant> TcxCustomLookupEditLookupData::KeyCalled(const QString& text) const {
    return text.isEmpty() ? Properties().EmptyKey() : Properties().KeyOfText(text, /*partial*/ false);
}

// If the record that the user has chosen has another text now, the edit shows that.
void TcxCustomLookupEditLookupData::FollowChangedText() {
    if (Edit_.Text() != CurrentText_ || ItemTextAtKey(CurrentKey_) == CurrentText_)
        return;
    SetCurrentKey(CurrentKey_);
    Edit_.ShowDisplayValue(CurrentText_);
}

void TcxCustomLookupEditLookupData::SelectKey(const TVariant& key) {
    SetCurrentKey(key);
    if (IsListOpen())
        FocusCurrent();
}

void TcxCustomLookupEditLookupData::FollowEditValue() {
    SelectKey(Edit_.EditValue());
}

// Selects the current record in the list, if it is there and the edit shows its text.
void TcxCustomLookupEditLookupData::FocusCurrent() {
    const DestroyGuard guard(&Edit_);
    const TListWork work(Properties());
    const bool isShown = SameText(ItemTextAtKey(CurrentKey_), Edit_.Text());
    const bool found = isShown && Properties().FocusListKey(CurrentKey_);
    if (guard.Fired())
        return;
    Properties().ListGrid()->ChooseFocusedRow(found);
    if (!guard.Fired())
        Properties().ListGrid()->MakeFocusedRowVisible();
}

// Records may share a text, so the value tells which is current, except while the user looks for another:
// only then the list follows the text.
void TcxCustomLookupEditLookupData::SyncCurrentWithText() {
    const DestroyGuard guard(&Edit_);
    const TListWork work(Properties());
    const QString text = Edit_.Text();
    if (!Edit_.Modified()) {
        SetCurrentKey(Edit_.EditValue());
    } else if (ItemTextAtKey(CurrentKey_) != text) {
        if (IsListOpen() && Properties().IncrementalFiltering() &&
            Data().Search().ChangeTextFilterText(text) && !guard.Fired())
            FitPopupToRows();
        if (!guard.Fired())
            SetCurrentKey(KeyCalled(text).value_or(CurrentKey_));
    }
    if (!guard.Fired() && IsListOpen())
        FocusCurrent();
}

// Searching

std::optional<QString> TcxCustomLookupEditLookupData::Locate(const QString& text) {
    const DestroyGuard guard(&Edit_);
    const TListWork work(Properties());
    if (IsListOpen() && Properties().IncrementalFiltering())
        FilterListByText(text);
    if (guard.Fired())
        return std::nullopt;
    const TcxTextEditingMode mode = Properties().TextEditingMode();
    std::optional<TVariant> key = mode == temItem && text.isEmpty() ? std::nullopt : KeyCalled(text);
    if (!key && !text.isEmpty() && !guard.Fired())
        key = Properties().KeyOfText(text, /*partial*/ true);
    if (guard.Fired())
        return std::nullopt;
    if (key || !TakesOnlyItems(mode))
        TakeKey(key);
    else if (IsListOpen())
        FocusCurrent(); // the filter may have moved the focus
    return key && !guard.Fired() && !text.isEmpty() ? std::optional(CurrentText_) : std::nullopt;
}

// Where only records can be chosen, a text that none begins with leaves the list as it was.
void TcxCustomLookupEditLookupData::FilterListByText(const QString& text) {
    const int column = Properties().EffectiveListFieldIndex();
    if (column < 0)
        return;
    const DestroyGuard guard(&Edit_);
    TcxDataControllerSearch& search = Data().Search();
    const QString old = search.TextFilterText();
    if (text.isEmpty())
        search.ClearTextFilter();
    else if (search.ApplyTextFilter(column, text) < 0 && !guard.Fired() &&
             Properties().DropDownListStyle() != lsEditList)
        search.ApplyTextFilter(column, old);
    if (!guard.Fired())
        FitPopupToRows();
}

bool TcxCustomLookupEditLookupData::LocateExactText(const QString& text) {
    const TListWork work(Properties());
    return TakeKey(KeyCalled(text));
}

bool TcxCustomLookupEditLookupData::TakeKey(const std::optional<TVariant>& key) {
    const DestroyGuard guard(&Edit_);
    if (key)
        SetCurrentKey(*key);
    if (!guard.Fired() && IsListOpen()) {
        const bool found = key && Properties().FocusListKey(*key);
        if (!guard.Fired())
            Properties().ListGrid()->ChooseFocusedRow(found);
    }
    return key.has_value();
}

// Stepping

void TcxCustomLookupEditLookupData::SelectItem(TcxLookupStep step, bool wrap) {
    if (IsEmpty() || Data().RowTotal() == 0)
        return;
    const DestroyGuard guard(&Edit_);
    {
        const TListWork work(Properties());
        Properties().LockList();
        InAnyCase([&] { MoveList(step, wrap); },
                  [&] {
                      if (!guard.Fired())
                          Properties().UnlockList();
                  });
        if (guard.Fired())
            return;
        SetCurrentKey(Properties().KeyOfRecord(Data().CurrentRecordIndex()));
        Properties().ListGrid()->ChooseFocusedRow();
    }
    if (!guard.Fired())
        OnSelectItem();
}

void TcxCustomLookupEditLookupData::MoveList(TcxLookupStep step, bool wrap) {
    TcxCustomDataController& data = Data();
    if (step == TcxLookupStep::First)
        return data.FocusFirstRow();
    if (step == TcxLookupStep::Last)
        return data.FocusLastRow();
    if (!WhileAlive(&Edit_, [this] { Properties().FocusListKey(CurrentKey_); }))
        return;
    const bool forward = step == TcxLookupStep::Next || step == TcxLookupStep::PageDown;
    const bool byPage = step == TcxLookupStep::PageUp || step == TcxLookupStep::PageDown;
    if (wrap && (forward ? data.AtLastRow() : data.AtFirstRow()))
        return forward ? data.FocusFirstRow() : data.FocusLastRow();
    const int distance = byPage ? Properties().DropDownRows() : 1;
    data.MoveBy(forward ? distance : -distance);
}

// The list. It belongs to the properties, which other edits may share.

TWinControl* TcxCustomLookupEditLookupData::ListBox() const {
    return Properties().ListGrid();
}

void TcxCustomLookupEditLookupData::OpenList(TWinControl* window) {
    TcxCustomLookupGrid& list = *Properties().ListGrid();
    const DestroyGuard guard(&Edit_);
    const TListWork work(Properties());
    const bool opens = !IsListOpen(); // else it only takes another size
    if (opens) {
        CloseList();
        if (guard.Fired())
            return;
        Properties().LockList();
        Opened_ = &Properties();
    }
    list.OnCloseUp = [this](TcxCustomLookupGrid*, bool accept) { Edit_.ClosePopup(accept); };
    list.LookAndFeel()->AttachMaster(Edit_.PopupLookAndFeel());
    list.SetColor(Edit_.Style()->Color());
    list.SetFont(Edit_.Style()->Font());
    list.SetParent(window);
    list.ForgetMouse();
    if (opens && !guard.Fired())
        SyncCurrentWithText();
}

void TcxCustomLookupEditLookupData::CloseList() {
    const QPointer<TcxCustomLookupEditProperties> properties = std::exchange(Opened_, nullptr);
    if (!properties)
        return;
    const auto leave = [&] {
        const TListWork work(*properties);
        TcxCustomLookupGrid& list = *properties->ListGrid();
        list.OnCloseUp = nullptr;
        WhileAlive(
            properties, [&] { list.Perform({.Msg = WM_CANCELMODE}); }, // a row may still be pressed
            [&] { properties->ListDataController().Search().ClearTextFilter(); },
            [&] { properties->UnlockList(); });
    };
    WhileAlive(properties, leave, [&] { properties->TellMissedChanges(); });
}

void TcxCustomLookupEditLookupData::DetachList() {
    const DestroyGuard guard(&Edit_);
    CloseList();
    TcxCustomLookupGrid* list = guard.Fired() ? nullptr : Properties().ListGrid();
    if (list && list->Parent() && list->Parent() == Edit_.PopupWindow())
        list->SetParent(nullptr);
}

// In grid mode the focus is at the dataset's cursor, which moves when another control adds a record. The row
// that the user has chosen counts.
void TcxCustomLookupEditLookupData::AcceptListSelection() {
    const int focused = Data().CurrentRowIndex();
    if (Data().Selection().SelectedRowCount() != 1 || Data().Selection().SelectedRowIndex(0) != focused)
        return;
    const int row = Data().InGridMode() ? Properties().ListGrid()->ChosenRow() : focused;
    if (row < 0)
        return;
    const TVariant chosen = Properties().KeyOfRecord(Data().FillRowInfo(row).RecordIndex);
    if (!WhileAlive(&Edit_, [&] { return Edit_.RequestEditing(); }))
        return;
    SetCurrentKey(chosen);
    OnSelectItem();
}

// Only now it is known how far to scroll to the current row.
void TcxCustomLookupEditLookupData::ListShown() {
    Properties().ListGrid()->MakeFocusedRowVisible();
}

int TcxCustomLookupEditLookupData::RowsToShow() const {
    return std::max(std::min(Data().RowTotal(), Properties().DropDownRows()), 1);
}

TSize TcxCustomLookupEditLookupData::ListContentSize() {
    const TcxCustomLookupGrid& list = *Properties().ListGrid();
    int width = 0;
    for (int i = 0; i < list.Columns()->Count(); ++i)
        width += list.Columns()->Items(i)->Width();
    return {width, list.HeightForRows(RowsToShow())};
}

TSize TcxCustomLookupEditLookupData::AdjustListSize(TSize size) {
    return {size.Width, Properties().ListGrid()->AdjustHeight(size.Height)};
}

void TcxCustomLookupEditLookupData::FitPopupToRows() {
    const TcxCustomLookupGrid& list = *Properties().ListGrid();
    if (IsListOpen() && Edit_.PopupShown() && list.ClientHeight() != list.HeightForRows(RowsToShow()))
        Edit_.FitPopupToRows();
}
