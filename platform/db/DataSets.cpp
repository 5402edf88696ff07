#include "DataSets.h"

#include "Database.h"
#include "FilterParser.h"
#include "Guards.h"
#include "MessageQueue.h"
#include "Regional.h"
#include "TableRows.h"
#include "Text.h"

static const TVariant& ItemOf(const TVariant& values, int index) {
    return VarIsArray(values) ? values[values.LowBound() + index] : values;
}

// An error here doesn't keep other listeners from hearing of the new regional settings.
TDataSet::TDataSet()
    : RegionalListener_(
          AddRegionalListener([this] { DespiteErrors([this] { TellLooks(TRowChanges::OfAll()); }); })) {}

TDataSet::~TDataSet() {
    RemoveRegionalListener(RegionalListener_);
}

// Opening and closing

void TDataSet::SetDatabase(TDatabase* database) {
    if (database == Database_)
        return;
    if (Active())
        throw EDatabaseError("The database of an open dataset cannot be changed");
    Database_ = database;
    FreeNotification(Database_);
}

void TDataSet::Notification(TComponent* component, TOperation operation) {
    TComponent::Notification(component, operation);
    if (component == Database_) {
        Database_ = nullptr; // so that no handler opens the dataset again
        CloseAnyway();
    }
}

// An edit is discarded: no handler may be called any more to save it.
void TDataSet::Destroy() {
    while (!Sources_.empty())
        DespiteErrors([this] { Sources_.back()->SetDataSet(nullptr); });
    State_ = dsInactive;
    Rows_.reset();
    for (TField* field : std::exchange(Fields_, {}))
        field->DataSet_ = nullptr;
    TComponent::Destroy();
}

// Closes the dataset also when its edit can't be saved; the edit is lost then.
void TDataSet::CloseAnyway() {
    const DestroyGuard gone(this);
    try {
        SetActive(false);
    } catch (const Exception&) { // the edit can't be saved, or a link raised after the closing
    }
    if (!gone.Fired() && Active()) {
        LeaveEditState();
        CloseAnyway();
    }
}

std::unique_ptr<TTableRows> TDataSet::OpenRows() {
    if (!Database_)
        throw EDatabaseError("The dataset has no database");
    const auto connection = Database_->Connection();
    return std::make_unique<TTableRows>(connection, OpenSource(connection));
}

void TDataSet::SetActive(bool active) {
    if (active == Active())
        return;
    if (active) {
        auto rows = OpenRows();
        BindFields(rows->Source().Columns);
        rows->SetOrder(RowOrder());
        rows->SetFilter(FilterCondition(Filter_, rows->Source().Columns));
        rows->Read();
        Rows_ = std::move(rows);
        State_ = dsBrowse;
        StandAt(0);
        Bof_ = true;
    } else {
        if (!CheckBrowseMode())
            return;
        State_ = dsInactive;
        Rows_.reset();
        Cursor_ = ReadPlace_ = -1;
        Bof_ = Eof_ = true;
    }
    Tell();
}

void TDataSet::CheckActive() const {
    if (!Active())
        throw EDatabaseError("The dataset is closed");
}

bool TDataSet::CanModify() const {
    return Active() && !Rows_->Source().Temporary;
}

bool TDataSet::IsOutdated() const {
    return Active() && Rows_->IsOutdated();
}

void TDataSet::CheckCanModify() const {
    CheckActive();
    if (!CanModify())
        throw EDatabaseError("The dataset is read-only");
}

void TDataSet::Refresh() {
    if (!CheckBrowseMode())
        return;
    auto rows = OpenRows();
    const auto &columns = rows->Source().Columns, &oldColumns = Rows_->Source().Columns;
    if (!std::ranges::equal(columns, oldColumns, {}, &TDbColumn::Name, &TDbColumn::Name))
        throw EDatabaseError("The columns have changed: the dataset must be closed and opened again");
    const bool sameTypes = std::ranges::equal(columns, oldColumns, {}, &TDbColumn::Type, &TDbColumn::Type);
    rows->SetOrder(RowOrder());
    rows->SetFilter(FilterCondition(Filter_, columns));
    rows->ReadAfter(*Rows_);
    const int place = rows->RowOfRecord(*Rows_, RowAt(Cursor_));
    if (!sameTypes) // a sum may have decimals now
        BindFields(columns);
    Rows_ = std::move(rows);
    StandAt(place);
    Tell(sameTypes ? 0 : TDataLink::Anew);
}

// What the links hear

// The links to tell now: without visual controls while they are disabled, unless all are asked for.
TDataLinks TDataSet::Links(bool all) const {
    TDataLinks links;
    for (const TDataSource* source : Sources_)
        for (TDataLink* link : source->Links_)
            if (all || Disabled_ == 0 || !link->VisualControl)
                links.push_back(link);
    return links;
}

// Lets links write what is still in their editors, also while controls are disabled. A link that wasn't told
// of this edit yet has a text for another record, and is left out.
void TDataSet::TakeWhatIsTyped() {
    const auto links = [this] {
        auto links = Links(/*all*/ true);
        links.removeIf([](const TDataLink* link) { return link->Stage_ != link->Stage(); });
        return links;
    };
    TellLinks(this, links, [](TDataLink& link) { link.UpdateData(); });
}

// Tells the links what they haven't heard yet. While controls are disabled, their links note the cursor's
// place and the changed rows, and are told once the controls are enabled. Rows that change during an edit are
// told when it ends.
void TDataSet::Tell(int news) {
    const TRowChanges changes = Rows_ && State_ != dsEdit ? Rows_->TakeChanges() : TRowChanges();
    if (!changes.IsEmpty())
        news |= changes.All() || changes.Ids().size() > 1 ? TDataLink::AnyRows : TDataLink::Changed;
    for (TDataLink* link : Links(/*all*/ true)) {
        link->Changes_.Add(changes);
        link->FollowCursor();
        link->Unheard_ |= news;
    }
    const auto hear = [this] {
        TellLinks(
            this, [this] { return Links(); }, [](TDataLink& link) { link.HearNext(); });
    };
    InAnyCase(this, hear, [&] { InAnyCase(this, hear, hear); }); // each HearNext tells one of three things
}

// No value has changed, but these rows look different, as after a change of DisplayFormat.
void TDataSet::TellLooks(const TRowChanges& ofRows) {
    for (TDataLink* link : Links(/*all*/ true))
        link->NoteLooks(ofRows);
    Tell(TDataLink::Looks);
}

// Controls that were disabled read the cursor's place and the edited record again.
void TDataSet::EnableControls() {
    if (Disabled_ == 0 || --Disabled_ > 0)
        return;
    for (TDataLink* link : Links())
        if (link->VisualControl && Active())
            link->Unheard_ |= TDataLink::Scrolled | TDataLink::Written;
    Tell();
}

// The cursor

int TDataSet::ShownCount() const {
    return Rows_ ? Rows_->Count() + (NewPlace_ >= 0) : 0;
}

int TDataSet::RecordCount() const {
    return Rows_ ? Rows_->Count() : 0;
}

int TDataSet::RowAt(int place) const {
    if (place >= ShownCount() || place == NewPlace_)
        return -1;
    return place - (NewPlace_ >= 0 && place > NewPlace_);
}

qint64 TDataSet::IdAt(int place) const {
    const int row = RowAt(place);
    return row >= 0 ? Rows_->IdAt(row) : NewId_;
}

void TDataSet::StandAt(int place) {
    Cursor_ = std::min(std::max(place >= 0 ? place : Cursor_, 0), ShownCount() - 1);
    ReadPlace_ = -1;
    Bof_ = Eof_ = ShownCount() == 0;
    if (const int row = RowAt(Cursor_); row >= 0)
        Rows_->Remember(row);
}

// Reads the rows that links will show once the cursor is at place. What can't be read raises here, before the
// cursor has moved.
void TDataSet::ReadWindowsAround(int place) {
    for (const TDataLink* link : Links()) {
        if (link->BufferCount() == 1)
            continue;
        const int top = link->TopAround(std::max(place, 0));
        for (int row = top; row < std::min(top + link->BufferCount(), Rows_->Count()); ++row)
            Rows_->Values(row);
    }
}

void TDataSet::MoveTo(int place, bool bof, bool eof) {
    ReadWindowsAround(place);
    StandAt(place);
    Bof_ |= bof;
    Eof_ |= eof;
    Tell(Rows_->Changes().IsEmpty() ? TDataLink::Scrolled : 0);
}

// A new record that wasn't modified vanishes when the cursor leaves it: the distance then counts from its
// neighbours.
int TDataSet::MoveBy(int distance) {
    const int newPlace = NewPlace_;
    const int count = RecordCount();
    if (!CheckBrowseMode() || distance == 0 || IsEmpty())
        return 0;
    const bool wasTakenBack = newPlace >= 0 && RecordCount() == count;
    const int old = wasTakenBack ? newPlace - (distance > 0) : Cursor_;
    const qint64 target = qint64(old) + distance;
    const int last = ShownCount() - 1;
    const int place = int(std::clamp<qint64>(target, 0, last));
    MoveTo(place, place > target, place < target);
    return place - old;
}

void TDataSet::First() {
    if (CheckBrowseMode())
        MoveTo(0, true, false);
}

void TDataSet::Last() {
    if (CheckBrowseMode())
        MoveTo(ShownCount() - 1, false, true);
}

int TDataSet::RecNo() const {
    return State_ == dsInsert ? -1 : ReadPlace() + 1;
}

void TDataSet::SetRecNo(int number) {
    if (CheckBrowseMode())
        MoveBy(number - 1 - Cursor_);
}

int TDataSet::PlaceOf(qint64 id) const {
    const int row = Rows_ ? Rows_->RowOf(id) : -1;
    if (row < 0)
        return id == NewId_ ? NewPlace_ : -1;
    return row + (NewPlace_ >= 0 && row >= NewPlace_);
}

QString TDataSet::Bookmark() const {
    return RowAt(ReadPlace()) < 0 ? QString() : QString::number(RowId());
}

int TDataSet::RowOf(const QString& bookmark) const {
    bool isNumber = false;
    const qint64 id = bookmark.toLongLong(&isNumber);
    return isNumber && Rows_ ? Rows_->RowOf(id) : -1;
}

void TDataSet::SetBookmark(const QString& bookmark) {
    if (!CheckBrowseMode())
        return;
    const int row = RowOf(bookmark);
    if (row < 0)
        throw EDatabaseError("The record is no longer there");
    MoveTo(row, false, false);
}

int TDataSet::CompareBookmarks(const QString& a, const QString& b) const {
    const int difference = RowOf(a) - RowOf(b);
    return (difference > 0) - (difference < 0);
}

// Finding records

bool TDataSet::MakeCondition(const QString& names, const TVariant& values, TLocateOptions options,
                             TSqlCondition& condition) const {
    const auto fields = GetFieldList(names);
    const int count = VarIsArray(values) ? values.HighBound() - values.LowBound() + 1 : 1;
    if (count != int(fields.size()))
        throw EDatabaseError("There must be one value for each field");
    QStringList tests;
    for (int i = 0; i < count; ++i) {
        if (!fields[i]->HasColumn())
            throw EDatabaseError(
                QString("Records cannot be found by field '%1'").arg(fields[i]->DisplayName()));
        const TDbColumn& column = Rows_->Source().Columns[fields[i]->Column_];
        TVariant value = ItemOf(values, i);
        const bool isPart = options.testFlag(loPartialKey);
        try {
            if (!isPart || !VarIsStr(value)) // a part of a date or number needn't be one
                value = ToFieldType(value, column.Type);
        } catch (const Exception&) {
            return false;
        }
        const bool ignoreCase = VarIsStr(value) && options.testFlag(loCaseInsensitive);
        if (VarIsStr(value) && isPart) {
            tests << QString("field_begins(%1, %2, ?, %3)")
                         .arg(QuotedSqlName(column.Name), QString::number(column.Type),
                              QString::number(ignoreCase));
        } else if (ignoreCase || IsDateType(column.Type) || column.Type == ftBoolean) {
            tests << ::ColumnValue(column, ignoreCase) + " IS ?";
            if (ignoreCase)
                value = WithoutCase(value.ToText());
        } else {
            tests << QuotedSqlName(column.Name) + " IS ?"; // the bare column, so that an index helps
            value = ToStored(value, column.Type);
        }
        condition.Values.push_back(value);
    }
    condition.Text = tests.join(" AND ");
    return true;
}

bool TDataSet::Locate(const QString& names, const TVariant& values, TLocateOptions options) {
    if (!CheckBrowseMode() || !ShowWrites())
        return false;
    const int place = FindRow(names, values, options);
    if (place >= 0)
        MoveTo(place, false, false);
    return place >= 0;
}

int TDataSet::FindRow(const QString& names, const TVariant& values, TLocateOptions options) const {
    CheckActive();
    TSqlCondition condition;
    return MakeCondition(names, values, options, condition)
               ? Rows_->Find(condition, options.testFlag(loImpatient))
               : -1;
}

TVariant TDataSet::RowValues(int row, const QString& names) const {
    const auto fields = GetFieldList(names);
    if (row < 0)
        return TVariant::Null();
    std::vector<TVariant> values;
    for (const TField* field : fields)
        values.push_back(field->HasColumn() ? IfOfType(Rows_->Value(row, field->Column_), field->DataType_)
                                            : TVariant::Null());
    return values.size() == 1 ? values[0] : TVariant::Array(std::move(values));
}

TVariant TDataSet::Lookup(const QString& names, const TVariant& values, const QString& resultNames,
                          TLocateOptions options) {
    return RowValues(FindRow(names, values, options), resultNames);
}

// The field reads the record that was found, so that its OnGetText can make the text.
QString TDataSet::LookupText(const QString& names, const TVariant& values, const QString& resultName) {
    const TField* field = FieldByName(resultName);
    const int row = FindRow(names, values, {});
    if (row < 0)
        return {};
    const TcxHeldValue<int> reading(this, ReadPlace_, PlaceOf(Rows_->IdAt(row)));
    return field->DisplayText();
}
