#include "DataSets.h"

#include "Database.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "TableRows.h"

// How records are edited, added and deleted.

void TDataSet::Edit() {
    if (IsEditing())
        return;
    CheckCanModify();
    if (IsEmpty())
        return Insert();
    UseSeenRecords([this] { Seen_ = Rows_->ValuesToEdit(RowAt(Cursor_)); });
    Edited_ = Rows_->Values(RowAt(Cursor_));
    Written_.assign(Edited_.size(), 0);
    State_ = dsEdit;
    ++EditNumber_;
    Tell(Rows_->Changes().IsEmpty() ? 0 : TDataLink::Written);
}

// When another program has changed one of the records since it was shown, nothing is done but to move the
// cursor there, show the new values and raise. If the filter hides it now, the cursor is at another one, with
// which nobody may "try again".
void TDataSet::UseSeenRecords(const std::function<void()>& use) {
    try {
        use();
    } catch (const ERecordChanged& changed) {
        Rows_->ReadAfter(*Rows_);
        LeaveEditState();
        const int row = Rows_->RowOf(changed.Id);
        StandAt(row);
        Tell();
        if (row < 0)
            throw EDatabaseError("The record is no longer there");
        throw;
    }
}

// Shows what the program has written without this dataset, as by cascading keys, since Locate searches in the
// database itself.
bool TDataSet::ShowWrites() {
    if (Rows_->IsSettled())
        return true;
    const qint64 id = IdAt(Cursor_);
    Rows_->Settle();
    StandAt(Rows_->RowOf(id));
    return WhileAlive(this, [this] { Tell(); }) && State_ == dsBrowse;
}

void TDataSet::Insert() {
    CheckCanModify();
    if (CheckBrowseMode())
        BeginInsert(std::max(Cursor_, 0));
}

void TDataSet::Append() {
    CheckCanModify();
    if (CheckBrowseMode())
        BeginInsert(RecordCount());
}

void TDataSet::BeginInsert(int place) {
    Edited_.assign(Rows_->Source().Columns.size(), TVariant::Null());
    Written_.assign(Edited_.size(), 0);
    NewPlace_ = place;
    do
        ++NewId_;
    while (Rows_->RowOf(NewId_) >= 0);
    State_ = dsInsert;
    ++EditNumber_;
    StandAt(place);
    Eof_ = place == RecordCount();
    Tell(TDataLink::Changed);
}

void TDataSet::LeaveEditState() {
    State_ = dsBrowse;
    NewPlace_ = -1;
    Modified_ = false;
    Seen_.clear();
    Edited_.clear();
    Written_.clear();
}

void TDataSet::WriteColumn(TField* field, int column, const TVariant& value) {
    if (State_ == dsEdit && VarIsEmpty(Seen_[column])) // a picture that wasn't read yet
        Seen_[column] = Rows_->Value(RowAt(Cursor_), column);
    Edited_[column] = value;
    ++Written_[column];
    Modified_ = true;
    TellLinks(
        this, [this] { return Links(); }, [field](TDataLink& link) { link.RecordChanged(field); });
}

void TDataSet::TakeBack(const TEdits& before, const TEdits& after) {
    const size_t count = Edited_.size();
    if (before.Values.size() != count || after.Values.size() != count)
        return;
    Modified_ = before.Modified;
    for (size_t i = 0; i < count; ++i)
        if (Written_[i] == after.Written[i]) {
            Edited_[i] = before.Values[i];
            Written_[i] = before.Written[i];
        } else {
            Modified_ = true;
        }
    Tell(TDataLink::Written);
}

// An AutoInc field may be empty in a new record only, which gets its number from the database.
TField* TDataSet::FieldToFill() const {
    const auto lacksValue = [this](const TField* field) {
        const bool isRequired = field->Required || (State_ == dsEdit && field->DataType() == ftAutoInc);
        return isRequired && field->HasColumn() && VarIsNull(Edited_[field->Column_]) &&
               (State_ == dsInsert || Written_[field->Column_]);
    };
    const auto found = std::ranges::find_if(Fields_, lacksValue);
    return found == Fields_.end() ? nullptr : *found;
}

// The user may be in any of the controls, so each goes to the field that lacks its value.
void TDataSet::RefuseWithout(TField* field) {
    const QString text = QString("Field '%1' must have a value").arg(field->DisplayName());
    const QPointer<TField> sought = field;
    const auto focus = [&sought](TDataLink& link) {
        if (TField* each = sought)
            link.FocusControl(each);
    };
    DespiteErrors([&] {
        TellLinks(
            this, [this] { return Links(); }, focus);
    });
    throw EDatabaseError(text);
}

void TDataSet::Post() {
    if (!IsEditing())
        throw EDatabaseError("The dataset is not in edit or insert mode");
    if (!WhileAlive(this, [this] { TakeWhatIsTyped(); }) || !IsEditing())
        return;
    if (TField* field = FieldToFill())
        RefuseWithout(field);
    std::vector<TTableRows::TChange> changes;
    for (int i = 0; i < int(Edited_.size()); ++i)
        if (Written_[i])
            changes.push_back({i, Edited_[i]});
    const int oldRow = RowAt(Cursor_);
    const qint64 oldId = IdAt(Cursor_);
    const qint64 rowId = oldRow < 0 ? Rows_->Insert(changes) : Rows_->Update(oldRow, Seen_, changes);

    // The record is saved: an error from here on must not have it saved again.
    LeaveEditState();
    Rows_->NoteChange(Rows_->IdOfRow(rowId)); // also a new one that the filter hides now, as it was shown
    InAnyCase([&] { Rows_->Settle(); },
              [&] {
                  const qint64 id = Rows_->IdOfRow(rowId); // that of a record which had its key before
                  StandAt(Rows_->RowOf(id));
                  if (id != oldId)
                      for (TDataLink* link : Links(/*all*/ true)) {
                          link->Changes_.Renumber(oldId, id);
                          link->RecordRenumbered(oldId, id);
                      }
                  Tell();
              });
}

void TDataSet::Cancel() {
    if (!IsEditing())
        return;
    const qint64 id = IdAt(Cursor_);
    if (State_ == dsInsert || Modified_)
        Rows_->NoteChange(id);
    LeaveEditState();
    InAnyCase([&] { Rows_->Settle(); },
              [&] {
                  StandAt(Rows_->RowOf(id));
                  Tell();
              });
}

void TDataSet::Delete() {
    CheckCanModify();
    if (State_ == dsInsert)
        return Cancel();
    if (IsEmpty())
        throw EDatabaseError("There is no record to delete");
    DeleteRows({RowAt(Cursor_)});
}

// An edited record that is to be deleted isn't saved first: the filter might hide it, and it would stay.
void TDataSet::DeleteRecords(QStringList bookmarks) {
    CheckCanModify();
    const bool hasEdited = bookmarks.contains(Bookmark()) || bookmarks.contains(QString::number(RowId()));
    if (!hasEdited && !CheckBrowseMode())
        return;
    bookmarks.removeDuplicates();
    std::vector<int> rows;
    for (const QString& bookmark : bookmarks)
        if (const int row = RowOf(bookmark); row >= 0)
            rows.push_back(row);
    if (!rows.empty())
        DeleteRows(rows);
}

// The cursor stays at its record, which a trigger may keep, or goes to the next one that isn't deleted.
void TDataSet::DeleteRows(const std::vector<int>& rows) {
    std::vector<int> going = rows;
    std::ranges::sort(going);
    const int current = RowAt(Cursor_);
    int next = current;
    while (std::ranges::binary_search(going, next))
        ++next;
    const qint64 currentId = IdAt(current), nextId = IdAt(next);
    UseSeenRecords([&] { Rows_->Delete(rows); });
    LeaveEditState();
    InAnyCase([&] { Rows_->Settle(); },
              [&] {
                  const int kept = Rows_->RowOf(currentId), behind = Rows_->RowOf(nextId);
                  StandAt(kept >= 0 ? kept : behind >= 0 ? behind : current);
                  Tell();
              });
}

bool TDataSet::CheckBrowseMode() {
    CheckActive();
    const DestroyGuard gone(this);
    if (IsEditing())
        TakeWhatIsTyped();
    if (!gone.Fired())
        Modified_ ? Post() : Cancel();
    return !gone.Fired() && State_ == dsBrowse;
}
