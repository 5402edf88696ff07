#include "EntryReader.h"

namespace {

constexpr int NewRecord = TEntryCell::NewRecord;

bool Has(const TEntrySheet& sheet, int id) {
    const auto first = sheet.lower_bound({id, 0});
    return first != sheet.end() && first->first.Id == id;
}

TEntrySheet Without(TEntrySheet sheet, const std::set<int>& ids) {
    std::erase_if(sheet, [&](const auto& entry) { return ids.contains(entry.first.Id); });
    return sheet;
}

template <class T>
void NumberNewRecord(std::map<TEntryCell, T>& cells, int id) {
    for (int column = 0; column < TEntryStage::Columns; ++column)
        if (auto node = cells.extract({NewRecord, column})) {
            node.key().Id = id;
            cells.erase(node.key()); // of one that was deleted
            cells.insert(std::move(node));
        }
}

} // namespace

TEntryReader::TEntryReader(const TEntryStage& stage)
    : Stage_(stage), Seen_(stage.Seen()), Masters_(stage.Masters()) {
    for (const auto& [cell, stored] : stage.Stored())
        Settled_[cell] = {stored.Value, Seen_.at(cell)};
    NoteArrival(Seen_);
}

bool TEntryReader::IsEditing() const {
    return std::ranges::any_of(Seen_, [this](const auto& entry) { return !Stage_.IsSettled(entry.first); });
}

QString TEntryReader::Check(TMayChange may) {
    TEntrySheet before = std::exchange(Seen_, Stage_.Seen());
    FollowNewRecord(before, may.Written);
    if (may.Written)
        Settled_[may.Written].IsWritten = true;
    QString wrong = CheckSeen(before, may);
    if (wrong.isEmpty() && Stage_.OpenWindow())
        wrong = "a window stays open: " + Stage_.Focus().Name();
    if (wrong.isEmpty() && may.Stays && Stage_.Focus() != may.Stays)
        wrong = "he is elsewhere: from " + may.Stays.Name() + " to " + Stage_.Focus().Name();
    if (wrong.isEmpty())
        wrong = CheckStored();
    if (wrong.isEmpty())
        wrong = CheckMasters();
    NoteSettled();
    NoteArrival(before);
    return wrong;
}

// New records. They get their numbers when they are saved. Nobody misses one into which nothing was entered.

void TEntryReader::FollowNewRecord(TEntrySheet& before, TEntryCell& written) {
    int begun = NewRecord;
    for (const auto& [cell, text] : Seen_)
        if (cell.Id != NewRecord && !Has(before, cell.Id) &&
            (Has(before, NewRecord) || written.Id == NewRecord)) {
            begun = cell.Id;
            Masters_[begun] =
                written.Id == NewRecord && NewLooksAsBegun(before) ? Stage_.Master() : Masters_[NewRecord];
            NumberNewRecord(before, begun);
            NumberNewRecord(Settled_, begun);
            for (TEntryCell* known : {&At_, &written})
                known->Id = known->Id == NewRecord ? begun : known->Id;
        }
    if (!Has(Seen_, NewRecord) && NewLooksAsBegun(before))
        before = Without(before, {NewRecord});
    for (const int id : {begun, NewRecord})
        if (Has(Seen_, id) && !Has(before, id))
            Begin(before, id, written);
    JoinGroup(before, begun, written);
    if (!Has(Seen_, NewRecord) || !NewLooksAsBegun(before))
        return;
    Masters_[NewRecord] = Stage_.Master();
    if (written.Id != NewRecord)
        Begin(before, NewRecord, written); // its group may have gone
}

void TEntryReader::Begin(TEntrySheet& before, int id, TEntryCell written) {
    for (int column = 0; column < TEntryStage::Columns; ++column) {
        const TEntryCell cell{id, column};
        Settled_[cell] = {{}, before[cell] = cell == written ? "" : Seen_[cell], /*IsWritten*/ true};
    }
}

// It gets the values of its group by itself, where he hasn't entered others. For Esc, these count as what
// stood there when he came.
void TEntryReader::JoinGroup(TEntrySheet& before, int id, TEntryCell written) {
    for (auto& [cell, text] : before)
        if (cell.Id == id && cell != written && Has(Seen_, id) && Stage_.IsGroupedBy(cell) &&
            Same(cell, text, Settled_.at(cell).Text) && (cell != At_ || Same(cell, text, Arrived_))) {
            text = Settled_.at(cell).Text = Seen_.at(cell);
            if (cell == At_)
                Arrived_ = text;
        }
}

bool TEntryReader::NewLooksAsBegun(const TEntrySheet& sheet) const {
    return std::ranges::all_of(sheet, [&](const auto& entry) {
        const auto& [cell, text] = entry;
        return cell.Id != NewRecord || Stage_.IsGroupedBy(cell) || Same(cell, text, Settled_.at(cell).Text);
    });
}

// What is seen

QString TEntryReader::CheckSeen(const TEntrySheet& before, const TMayChange& may) const {
    if (may.GivenUp.Id >= 0)
        return Compare("giving up leaves something else", BeforeEdit(before, may.GivenUp.Id), may);
    if (may.TakenBack)
        return CheckTakenBack(before, may.TakenBack);
    return Compare("something else has changed", Without(before, may.Deleted), may);
}

// What has been changed in the cell since he came there, else all in its record.
QString TEntryReader::CheckTakenBack(const TEntrySheet& before, TEntryCell at) const {
    if (at.Id == NewRecord && NewLooksAsBegun(before))
        return Compare("Esc takes back something else", before);
    TEntrySheet cellBack = before;
    cellBack[at] = Arrived_;
    const QString wrong = Compare("Esc doesn't give back what stood there", cellBack);
    if (wrong.isEmpty() || !Same(at, before.at(at), Arrived_))
        return wrong;
    return Compare("Esc takes back something else", BeforeEdit(before, at.Id));
}

TEntrySheet TEntryReader::BeforeEdit(TEntrySheet sheet, int id) const {
    if (!Has(Seen_, id)) // it was a new one
        return Without(sheet, {NewRecord});
    for (auto& [cell, text] : sheet)
        if (cell.Id == id)
            text = id == NewRecord && Stage_.IsGroupedBy(cell) ? Seen_.at(cell) : Settled_.at(cell).Text;
    return sheet;
}

QString TEntryReader::Compare(const char* rule, const TEntrySheet& expected, const TMayChange& may) const {
    for (const auto& [cell, text] : expected) {
        const auto now = Seen_.find(cell);
        if (now == Seen_.end())
            return QString("%1: %2 is gone").arg(rule, cell.Name());
        const bool wasTyped = cell == At_ && Settled_.at(cell).IsWritten;
        const bool isAccepted =
            wasTyped && may.Stays != cell && Same(cell, Stage_.AcceptedAs(cell, text), now->second);
        if (cell != may.Written && !isAccepted && !Same(cell, text, now->second))
            return QString("%1: %2 shows \"%3\" instead of \"%4\"").arg(rule, cell.Name(), now->second, text);
    }
    return Seen_.size() == expected.size() ? QString() : QString("%1: there is one more").arg(rule);
}

bool TEntryReader::Same(TEntryCell cell, const QString& a, const QString& b) const {
    const TEntryKind& kind = Stage_.KindOf(cell);
    return kind.Meaning(a) == kind.Meaning(b);
}

// What is stored. A record that isn't being edited is stored as it is seen, and where he has written nothing
// it is the same as before.
QString TEntryReader::CheckStored() const {
    for (const auto& [cell, now] : Stage_.Stored()) {
        if (!Stage_.IsSettled(cell))
            continue;
        const QString& seen = Seen_.at(cell);
        if (!Same(cell, now.Text, seen) && !Same(cell, now.Text, Stage_.AcceptedAs(cell, seen)))
            return QString("it isn't stored as it is seen: %1 shows \"%2\", and \"%3\" is stored")
                .arg(cell.Name(), seen, now.Text);
        const TSettled& before = Settled_.at(cell);
        if (now.Value != before.Value && !before.IsWritten)
            return QString("it is stored otherwise: %1 as \"%2\" instead of \"%3\"")
                .arg(cell.Name(), now.Value, before.Value);
    }
    return {};
}

QString TEntryReader::CheckMasters() const {
    for (const auto& [id, master] : Stage_.Masters())
        if (master != Masters_.at(id))
            return QString("a detail is below another master: %1 is below %2 instead of %3")
                .arg(id)
                .arg(master)
                .arg(Masters_.at(id));
    return {};
}

void TEntryReader::NoteSettled() {
    for (const auto& [cell, stored] : Stage_.Stored())
        if (Stage_.IsSettled(cell))
            Settled_[cell] = {stored.Value, stored.Text,
                              /*IsWritten*/ cell == Stage_.Focus() && Settled_[cell].IsWritten};
}

void TEntryReader::NoteArrival(const TEntrySheet& before) {
    const TEntryCell at = Stage_.Focus();
    const bool hasTyped = Stage_.HasTyped();
    const bool hasCome = at != At_ || Stage_.View != View_;
    if (at && (hasCome || !hasTyped))
        Arrived_ = hasTyped ? before.at(at) : Seen_.at(at);
    At_ = at;
    View_ = Stage_.View;
}
