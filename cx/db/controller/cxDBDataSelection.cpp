#include "cxDBDataSelection.h"

#include "Guards.h"
#include "cxDBData.h"
#include "cxSavingEdits.h"

TcxDBDataSelection::TcxDBDataSelection(TcxDBDataController& controller) : TcxDataSelection(controller) {}

TcxDBDataProvider& TcxDBDataSelection::Provider() const {
    return static_cast<TcxDBDataController&>(Controller_).Provider();
}

bool TcxDBDataSelection::GridMode() const {
    return Controller_.InGridMode();
}

int TcxDBDataSelection::FindBookmark(const QString& bookmark, bool& found) const {
    const auto place = std::lower_bound(
        Bookmarks_.begin(), Bookmarks_.end(), bookmark,
        [this](const QString& a, const QString& b) { return Provider().CompareBookmarks(a, b) < 0; });
    found = place != Bookmarks_.end() && *place == bookmark;
    return int(place - Bookmarks_.begin());
}

bool TcxDBDataSelection::FindRow(int rowIndex, int& position) const {
    if (!GridMode())
        return TcxDataSelection::FindRow(rowIndex, position);
    bool found;
    position = FindBookmark(Provider().BookmarkOfRow(rowIndex), found);
    return found;
}

// In grid mode the entries only give the number of selected rows; `Bookmarks_` tells which.
void TcxDBDataSelection::SyncCount() {
    constexpr TEntry entry = {0, -1, -1};
    while (EntryCount() > Bookmarks_.size())
        Entries_.Delete(EntryCount() - 1);
    while (EntryCount() < Bookmarks_.size())
        Entries_.Insert(EntryCount(), entry);
}

void TcxDBDataSelection::InsertEntry(int position, const TEntry& entry) {
    if (!GridMode()) {
        TcxDataSelection::InsertEntry(position, entry);
        return;
    }
    Bookmarks_.insert(position == -1 ? Bookmarks_.size() : position,
                      Provider().BookmarkOfRow(entry.RowIndex));
    SyncCount();
}

void TcxDBDataSelection::DeleteEntry(int position) {
    if (!GridMode()) {
        TcxDataSelection::DeleteEntry(position);
        return;
    }
    if (Bookmarks_.takeAt(position) == AnchorBookmark_)
        ResetAnchor();
    SyncCount();
}

void TcxDBDataSelection::ClearEntries() {
    Bookmarks_.clear();
    TcxDataSelection::ClearEntries();
}

void TcxDBDataSelection::ResetAnchor() {
    AnchorBookmark_.clear();
    TcxDataSelection::ResetAnchor();
}

// Records may have been deleted or reordered elsewhere.
void TcxDBDataSelection::DropInvalid() {
    const auto count = Bookmarks_.size();
    Bookmarks_.removeIf([this](const QString& bookmark) { return !Provider().BookmarkValid(bookmark); });
    std::ranges::sort(Bookmarks_, [this](const QString& a, const QString& b) {
        return Provider().CompareBookmarks(a, b) < 0;
    });
    SyncCount();
    if (!Provider().BookmarkValid(AnchorBookmark_))
        ResetAnchor();
    if (Bookmarks_.size() != count)
        FireChanged();
}

void TcxDBDataSelection::SelectAllRecords() {
    ChangeAll([this] {
        ClearEntries();
        TDataSet& dataSet = *Provider().DataSet();
        for (dataSet.First(); !dataSet.Eof(); dataSet.Next())
            Bookmarks_ += dataSet.Bookmark();
    });
}

// The edited record is saved first, as a filter may hide it then and make its bookmark invalid.
void TcxDBDataSelection::SelectRange(const QString& bookmark, bool keepOld) {
    if ((Provider().InsertInProgress() && Provider().AtSourceEnd()) || !SaveEdited(Controller_))
        return;
    QString first = AnchorBookmark_, last = bookmark;
    if (!Provider().BookmarkValid(first) || !Provider().BookmarkValid(last))
        return;
    if (Provider().CompareBookmarks(first, last) > 0)
        std::swap(first, last);
    ChangeAll([&] {
        if (!keepOld)
            ClearEntries();
        TDataSet& dataSet = *Provider().DataSet();
        for (dataSet.SetBookmark(first); !dataSet.Eof(); dataSet.Next()) {
            bool found;
            const int position = FindBookmark(dataSet.Bookmark(), found);
            if (!found)
                Bookmarks_.insert(position, dataSet.Bookmark());
            if (dataSet.Bookmark() == last)
                break;
        }
    });
}

// Runs `change`, which walks through the dataset, unseen by its controls.
template <class TChange>
void TcxDBDataSelection::ChangeAll(TChange change) {
    if (!Provider().IsSourceOpen() || !SaveEdited(Controller_))
        return;
    const DestroyGuard gone(&Controller_);
    Provider().DoSilently([&] {
        Provider().SavePosition();
        change();
        SyncCount();
        Provider().RestorePosition();
    });
    if (gone.Fired())
        return;
    FireChanged();
    Controller_.RequestInfoUpdate(false);
}
