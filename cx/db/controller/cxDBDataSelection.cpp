#include "cxDBDataSelection.h"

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

// A new record has no bookmark until it is saved.
void TcxDBDataSelection::RecordRenumbered(qint64 old, qint64 now) {
    const auto isOfRecord = [known = QString::number(old)](const QString& bookmark) {
        return bookmark.isEmpty() || bookmark == known;
    };
    std::ranges::replace_if(Bookmarks_, isOfRecord, QString::number(now));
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

// What is edited is saved first, as a filter may hide it then.

void TcxDBDataSelection::SelectAllRecords() {
    if (SaveEdited(Controller_) && Provider().IsSourceOpen())
        SelectPlaces(0, Provider().DataSet()->RecordCount() - 1, false);
}

void TcxDBDataSelection::SelectRange(const QString& bookmark, bool keepOld) {
    if ((Provider().InsertInProgress() && Provider().AtSourceEnd()) || !SaveEdited(Controller_) ||
        !Provider().BookmarkValid(AnchorBookmark_) || !Provider().BookmarkValid(bookmark))
        return;
    const auto [first, last] = std::minmax({PlaceOf(AnchorBookmark_), PlaceOf(bookmark)});
    SelectPlaces(first, last, keepOld);
}

int TcxDBDataSelection::PlaceOf(const QString& bookmark) const {
    return Provider().DataSet()->PlaceOf(bookmark.toLongLong());
}

void TcxDBDataSelection::SelectPlaces(int first, int last, bool keepOld) {
    const QStringList old = keepOld ? Bookmarks_ : QStringList();
    const auto placeOf = [this](const QString& bookmark) { return PlaceOf(bookmark); };
    const auto before = std::ranges::lower_bound(old, first, {}, placeOf);
    Bookmarks_ = QStringList(old.begin(), before);
    for (int place = first; place <= last; ++place)
        Bookmarks_ += QString::number(Provider().DataSet()->IdAt(place));
    Bookmarks_ += QStringList(std::ranges::upper_bound(before, old.end(), last, {}, placeOf), old.end());
    SyncCount();
    FireChanged();
    Controller_.RequestInfoUpdate(false);
}
