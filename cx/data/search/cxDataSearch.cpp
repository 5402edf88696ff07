#include "cxDataSearch.h"

#include "cxCustomDataController.h"
#include "cxDataUtils.h"

#include "Guards.h"

TcxDataControllerSearch::THold::THold(TcxDataControllerSearch& search)
    : Search_(search), Gone_(&search.Controller_) {
    Search_.Held_ = true;
}

TcxDataControllerSearch::THold::~THold() {
    if (!Gone_.Fired())
        Search_.Held_ = false;
}

// An unsuccessful search leaves the text of the one before.
bool TcxDataControllerSearch::StartSearch(int itemIndex, const QString& text) {
    const TcxCustomDataControllerInfo& info = Controller_.Info();
    if (text.isEmpty() || info.RecordListCount() == 0)
        return false;
    Controller_.ValidateItemIndex(itemIndex);
    Field_ = Controller_.Fields().FieldAt(itemIndex);
    const DestroyGuard gone(&Controller_);
    bool found;
    if (Controller_.InGridMode()) {
        found = Controller_.GridModeSearch(text, true, false);
    } else {
        const int focused = Controller_.CurrentRecordIndex();
        const int start = focused == -1 ? 0 : std::max(info.RecordListIndexOf(focused), 0);
        found = FindFrom(start, info.RecordListCount() - 1, true, text) ||
                (!gone.Fired() && FindFrom(0, start - 1, true, text));
    }
    if (!found || gone.Fired())
        return false;
    Active_ = true;
    Text_ = text;
    Controller_.FlagChanges(vcSearch);
    if (!gone.Fired())
        Controller_.Selection().SelectFocusedRowIfMulti();
    return true;
}

bool TcxDataControllerSearch::SearchNext(bool forward) {
    const TcxCustomDataControllerInfo& info = Controller_.Info();
    if (!Active_ || Text_.isEmpty() || !Field_ || info.RecordListCount() == 0)
        return false;
    const DestroyGuard gone(&Controller_);
    const QString text = Text_;
    bool found;
    if (Controller_.InGridMode()) {
        found = Controller_.GridModeSearch(text, forward, true);
    } else {
        const int focused = Controller_.CurrentRecordIndex();
        const int position = focused == -1 ? -1 : info.RecordListIndexOf(focused);
        found = position != -1 && (forward ? FindFrom(position + 1, info.RecordListCount() - 1, true, text)
                                           : FindFrom(position - 1, 0, false, text));
    }
    if (!found || gone.Fired())
        return false;
    Controller_.Selection().SelectFocusedRowIfMulti();
    return true;
}

// Focuses the first record between these positions, both included, whose text begins with this one.
bool TcxDataControllerSearch::FindFrom(int first, int last, bool forward, const QString& text) {
    const int itemIndex = Field_->FieldIndex();
    for (int position = first; forward ? position <= last : position >= last; position += forward ? 1 : -1) {
        const int record = Controller_.Info().RecordListItem(position);
        if (record == -1 || !SameTextOrPrefix(Controller_.FilterDisplayText(record, itemIndex), text, true))
            continue;
        FocusRecord(record);
        return true;
    }
    return false;
}

void TcxDataControllerSearch::FocusRecord(int record) {
    const THold hold(*this);
    const DestroyGuard gone(&Controller_);
    Controller_.MoveToRecord(record);
    if (!gone.Fired())
        Controller_.Selection().SelectFocusedRowOnly();
}

void TcxDataControllerSearch::StopSearch() {
    if (Held_ || !Active_)
        return;
    Text_.clear();
    Active_ = false;
    Controller_.FlagChanges(vcSearch);
}

int TcxDataControllerSearch::TypedItemIndex() const {
    return Field_ ? Field_->FieldIndex() : -1;
}

void TcxDataControllerSearch::FieldRemoved(const TcxCustomDataField* field) {
    if (field == FilterField_)
        ClearTextFilter();
    if (field != Field_)
        return;
    Field_ = nullptr;
    StopSearch();
}

// Text filter

int TcxDataControllerSearch::ApplyTextFilter(int itemIndex, const QString& text) {
    Controller_.ValidateItemIndex(itemIndex);
    FilterField_ = Controller_.Fields().FieldAt(itemIndex);
    FilterText_ = text;
    return WhileAlive(&Controller_, [this] { Controller_.RequestFullUpdate(); })
               ? Controller_.Info().RecordListItem(0)
               : -1;
}

bool TcxDataControllerSearch::ChangeTextFilterText(const QString& text) {
    if (!FilterField_ || text == FilterText_)
        return false;
    ApplyTextFilter(FilterField_->FieldIndex(), text);
    return true;
}

void TcxDataControllerSearch::ClearTextFilter() {
    const bool had = HasTextFilter();
    FilterField_ = nullptr;
    FilterText_.clear();
    if (had && !Controller_.OwnerDestroying())
        Controller_.RequestFullUpdate();
}

bool TcxDataControllerSearch::MatchesTextFilter(int record) const {
    return SameTextOrPrefix(Controller_.FieldDisplayText(record, *FilterField_), FilterText_, true);
}

int TcxDataControllerSearch::LocateByText(int startPosition, int itemIndex, const QString& text,
                                          bool partialMatch, bool wrap, bool forward) const {
    Controller_.ValidateItemIndex(itemIndex);
    const int count = Controller_.Info().RecordListCount();
    if (startPosition < 0 || startPosition >= count)
        return -1;
    const TcxCustomDataField& field = *Controller_.Fields().FieldAt(itemIndex);
    const int reach = wrap ? count : forward ? count - startPosition : startPosition + 1;
    int found = -1;
    for (int i = 0; i < reach; ++i) {
        const int record =
            Controller_.Info().RecordListItem((startPosition + (forward ? i : count - i)) % count);
        const QString shown = record < 0 ? QString() : Controller_.FieldDisplayText(record, field);
        if (record < 0 || !SameTextOrPrefix(shown, text, partialMatch))
            continue;
        if (partialMatch || shown == text)
            return record;
        if (found < 0) // a text that also has the same case may follow
            found = record;
    }
    return found;
}
