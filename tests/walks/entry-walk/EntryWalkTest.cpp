#include "Application.h"
#include "EntryDeeds.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrids.h"

// Somebody fills in editors and tables, looks here and there, and changes his mind. After each deed:
//
//   - what may not change doesn't
//   - Esc gives back what stood there, and does only that
//   - what was accepted is stored in the record and column where it was typed
//   - opening a window without choosing changes nothing, the first time and every further time
//
// More is seen with settings from the environment:
//
//     FIRST=500 WALKS=1000 LENGTH=36     a thousand walks from number 500, with so many steps
//     KIND=date PLACE=dataset            all with these editors, at this place
//     WITH="Sorted" WITHOUT="Limits"     with some settings, or without
//     SHOW_WALKS=1                       tells also the walks that end well
//
// A walk that fails is told with the fewest steps and settings that still fail.
namespace {

// Knows how all looked before a deed, and what a reader expects to see after it.
class TReader {
public:
    explicit TReader(const TEntryStage& stage) : Stage_(stage), Seen_(stage.Seen()) {
        for (const auto& [cell, stored] : stage.Stored())
            Settled_[cell] = {stored.Value, Seen_.at(cell)};
        NoteArrival(Seen_);
    }

    bool HasBegun() const { return !std::ranges::all_of(Seen_, IsSettled_, &TEntrySheet::value_type::first); }

    // What is wrong: the broken rule, and behind a colon the cell. Empty: nothing.
    QString Check(TMayChange may) {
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
        Settle();
        NoteArrival(before);
        return wrong;
    }

private:
    struct TSettled {
        QString Value, Text;
        bool IsWritten = false; // since then
    };

    static bool Has(const TEntrySheet& sheet, int id) {
        const auto first = sheet.lower_bound({id, 0});
        return first != sheet.end() && first->first.Id == id;
    }
    template <class T>
    static void Renumber(std::map<TEntryCell, T>& cells, int id) {
        for (int column = 0; column < TEntryStage::Columns; ++column)
            if (auto node = cells.extract({TEntryCell::NewRecord, column})) {
                node.key().Id = id;
                cells.insert(std::move(node));
            }
    }
    // A new record gets its number when it is saved. Nobody misses one into which nothing was entered.
    void FollowNewRecord(TEntrySheet& before, TEntryCell& written) {
        constexpr int newRecord = TEntryCell::NewRecord;
        int begun = newRecord;
        for (const auto& [cell, text] : Seen_)
            if (cell.Id != newRecord && !Has(before, cell.Id) &&
                (Has(before, newRecord) || written.Id == newRecord)) {
                begun = cell.Id;
                Renumber(before, begun);
                Renumber(Settled_, begun);
                for (TEntryCell* known : {&At_, &written})
                    known->Id = known->Id == newRecord ? begun : known->Id;
            }
        if (!Has(Seen_, newRecord) && LooksAsBegun(before, newRecord))
            before = Without(before, {newRecord});
        for (const int id : {begun, newRecord})
            if (Has(Seen_, id) && !Has(before, id))
                Begin(before, id, written);
        if (Has(Seen_, newRecord) && written.Id != newRecord && LooksAsBegun(before, newRecord))
            Begin(before, newRecord, written); // it may have joined another group
    }
    void Begin(TEntrySheet& before, int id, TEntryCell written) {
        for (int column = 0; column < TEntryStage::Columns; ++column) {
            const TEntryCell cell{id, column};
            Settled_[cell] = {{}, before[cell] = cell == written ? "" : Seen_[cell], /*IsWritten*/ true};
        }
    }
    bool LooksAsBegun(const TEntrySheet& sheet, int id) const {
        return std::ranges::all_of(sheet, [&](const auto& entry) {
            const auto& [cell, text] = entry;
            return cell.Id != id || JoinsGroup(cell) || Same(cell, text, Settled_.at(cell).Text);
        });
    }

    QString CheckSeen(const TEntrySheet& before, const TMayChange& may) const {
        if (may.GivenUp.Id >= 0)
            return Compare("giving up leaves something else", BeforeEdit(before, may.GivenUp.Id), may);
        if (may.TakenBack)
            return CheckTakenBack(before, may.TakenBack);
        return Compare("something else has changed", Without(before, may.Deleted), may);
    }
    // What has been changed in the cell since he came there, else all in its record.
    QString CheckTakenBack(const TEntrySheet& before, TEntryCell at) const {
        if (!Has(before, at.Id)) // an empty new one
            return Compare("Esc takes back something else", before);
        TEntrySheet cellBack = before;
        cellBack[at] = Arrived_;
        const QString wrong = Compare("Esc doesn't give back what stood there", cellBack);
        const bool hasChanged = !Same(at, before.at(at), Arrived_);
        return hasChanged || wrong.isEmpty()
                   ? wrong
                   : Compare("Esc takes back something else", BeforeEdit(before, at.Id));
    }
    static TEntrySheet Without(TEntrySheet sheet, const std::set<int>& ids) {
        std::erase_if(sheet, [&](const auto& entry) { return ids.contains(entry.first.Id); });
        return sheet;
    }
    TEntrySheet BeforeEdit(TEntrySheet sheet, int id) const {
        if (!Has(Seen_, id)) // it was a new one
            return Without(sheet, {TEntryCell::NewRecord});
        for (auto& [cell, text] : sheet)
            if (cell.Id == id)
                text = Settled_.at(cell).Text;
        return sheet;
    }
    QString Compare(const char* rule, const TEntrySheet& expected, const TMayChange& may = {}) const {
        for (const auto& [cell, text] : expected) {
            const auto now = Seen_.find(cell);
            if (now == Seen_.end())
                return QString("%1: %2 is gone").arg(rule, cell.Name());
            const bool wasTyped = cell == At_ && Settled_.at(cell).IsWritten;
            const bool isAccepted =
                wasTyped && !may.Stays && Same(cell, Stage_.AcceptedAs(cell, text), now->second);
            if (cell != may.Written && !isAccepted && !JoinsGroup(cell) && !Same(cell, text, now->second))
                return QString("%1: %2 shows \"%3\" instead of \"%4\"")
                    .arg(rule, cell.Name(), now->second, text);
        }
        return Seen_.size() == expected.size() ? QString() : QString("%1: there is one more").arg(rule);
    }
    // A record that isn't being edited is stored as it is seen. What he hasn't touched is the same.
    QString CheckStored() const {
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
    bool JoinsGroup(TEntryCell cell) const { // whose value it gets by itself
        return cell.Id == TEntryCell::NewRecord && Stage_.IsGroupedBy(cell);
    }
    bool Same(TEntryCell cell, const QString& a, const QString& b) const {
        const TEntryKind& kind = Stage_.KindOf(cell);
        return kind.Meaning(a) == kind.Meaning(b);
    }

    void Settle() {
        for (const auto& [cell, stored] : Stage_.Stored())
            if (Stage_.IsSettled(cell))
                Settled_[cell] = {stored.Value, Seen_.at(cell)};
    }
    void NoteArrival(const TEntrySheet& before) {
        const TEntryCell at = Stage_.Focus();
        const bool hasChanged = Stage_.Edit() && Stage_.Edit()->Modified();
        if (at && (at != At_ || !hasChanged))
            Arrived_ = hasChanged ? before.at(at) : Seen_.at(at);
        At_ = at;
    }

    const TEntryStage& Stage_;
    const std::function<bool(TEntryCell)> IsSettled_ = [this](TEntryCell cell) {
        return Stage_.IsSettled(cell);
    };
    TEntrySheet Seen_;
    std::map<TEntryCell, TSettled> Settled_; // before he began with the record
    TEntryCell At_;                          // where he is
    QString Arrived_;                        // what stood there when he came, or was taken from him last
};

struct TEntryWalk {
    TEntrySetup Setup;
    std::vector<TEntryPerson::TStep> Steps;
};

class EntryWalk : public CoreTest {
protected:
    EntryWalk() {
        InitEditors();
        InitExtendedEditors();
        InitGrids();
        InitDBEditors();
        Application().OnException = [this](QObject*, const Exception& error) { Told_ << error.Message(); };
    }
    ~EntryWalk() override {
        Application().OnException = {};
        DoneDBEditors();
        DoneGrids();
        DoneExtendedEditors();
        DoneEditors();
    }

    static int Number(const char* name, int otherwise) {
        return qEnvironmentVariableIsSet(name) ? qEnvironmentVariableIntValue(name) : otherwise;
    }

    static TEntryWalk AnyWalk(int number, int length) {
        std::mt19937 random{unsigned(number)};
        const auto below = [&](int end) { return int(random() % unsigned(end)); };
        TEntryWalk walk;
        walk.Setup.Place = below(epCount);
        walk.Setup.Kind = below(int(EntryKinds().size()));
        walk.Setup.OtherKind = below(int(EntryKinds().size()));
        for (int setting = 0; setting < esCount; ++setting)
            walk.Setup.Settings |= (below(5) == 0) << setting;
        for (int i = 0; i < length; ++i)
            walk.Steps.push_back(TEntryPerson::AnyStep(random));
        ApplyEnvironment(walk.Setup);
        return walk;
    }
    static void ApplyEnvironment(TEntrySetup& setup) {
        const QString kind = qEnvironmentVariable("KIND"), place = qEnvironmentVariable("PLACE");
        const QStringList with = qEnvironmentVariable("WITH").split(' ');
        const QStringList without = qEnvironmentVariable("WITHOUT").split(' ');
        for (int i = 0; i < int(EntryKinds().size()); ++i)
            if (kind == EntryKinds()[size_t(i)].Name)
                setup.Kind = i;
        for (int i = 0; i < epCount; ++i)
            if (place == NameOf(TEntryPlace(i)))
                setup.Place = i;
        for (int i = 0; i < esCount; ++i) {
            if (with.contains(NameOf(TEntrySettings(i))))
                setup.Settings |= 1 << i;
            if (without.contains(NameOf(TEntrySettings(i))))
                setup.Settings &= ~(1 << i);
        }
    }

    // What is wrong at the end, or empty.
    QString Run(const TEntryWalk& walk) {
        StartAnew();
        try {
            TEntryStage stage(walk.Setup);
            TEntryPerson person(stage, Story_);
            TReader reader(stage);
            QString wrong;
            for (const TEntryPerson::TStep& step : walk.Steps) {
                const bool hadBegun = reader.HasBegun();
                TMayChange may = person.Do(step);
                if (may.HasFiltered)
                    Told_.clear();
                if (!Told_.isEmpty()) {
                    Story_ << "  told: " + Told_.join("; ");
                    if (!hadBegun && !may.Written && !stage.Has(esRefuses))
                        return "he is told of an error while he only looks: " + Told_.join("; ");
                    may = person.DoGiveUp();
                    Told_.clear();
                }
                wrong = reader.Check(may);
                if (!wrong.isEmpty())
                    return wrong;
            }
            return reader.Check(person.Finish());
        } catch (const std::exception& error) {
            return QString("raised: ") + error.what();
        } catch (const TScriptFailure&) {
            return "the program waits:";
        }
    }
    void StartAnew() {
        Story_.clear();
        Told_.clear();
        desktop.Clock = {};
        desktop.Reset();
    }

    // The same rule is still broken without these steps and settings.
    void Reduce(TEntryWalk& walk) {
        const auto ruleOf = [](const QString& wrong) { return wrong.section(':', 0, 0); };
        const QString rule = ruleOf(Run(walk));
        bool isLess = true;
        const auto attempt = [&](const TEntryWalk& less) {
            if (ruleOf(Run(less)) != rule)
                return;
            walk = less;
            isLess = true;
        };
        while (std::exchange(isLess, false)) {
            for (int i = int(walk.Steps.size()) - 1; i >= 0; --i) {
                TEntryWalk less = walk;
                less.Steps.erase(less.Steps.begin() + i);
                attempt(less);
            }
            for (int setting = 0; setting < esCount; ++setting) {
                TEntryWalk less = walk;
                less.Setup.Settings &= ~(1 << setting);
                if (less.Setup.Settings != walk.Setup.Settings)
                    attempt(less);
            }
        }
    }
    QString Tell(const TEntryWalk& walk, int number) const {
        return QString("%1: %2\n   %3").arg(number).arg(walk.Setup.Told(), Story_.join("\n   "));
    }

    QStringList Story_, Told_;
};

TEST_F(EntryWalk, KnowsAllKindsOfEditors) {
    for (int i = 0; i < RegisteredEditProperties().Count(); ++i) {
        const QString name = RegisteredEditProperties().ClassAt(i).Name();
        EXPECT_TRUE(std::ranges::any_of(EntryKinds(), [&](const TEntryKind& kind) {
            return name == kind.Properties;
        })) << qPrintable(name);
    }
}

TEST_F(EntryWalk, KeepsWhatIsEntered) {
    const int first = Number("FIRST", 1), walks = Number("WALKS", 300), length = Number("LENGTH", 14);
    std::map<QString, int> failures;
    for (int number = first; number < first + walks; ++number) {
        TEntryWalk walk = AnyWalk(number, length);
        QString wrong = Run(walk);
        if (!wrong.isEmpty()) {
            const QString cause =
                wrong.section(':', 0, 0) + ", " + EntryKinds()[size_t(walk.Setup.Kind)].Name;
            if (++failures[cause] > 1)
                continue;
            Reduce(walk);
            wrong = Run(walk);
            ADD_FAILURE() << qPrintable(Tell(walk, number)) << "\n  " << qPrintable(wrong);
        } else if (qEnvironmentVariableIsSet("SHOW_WALKS")) {
            printf("%s\n", qPrintable(Tell(walk, number)));
        }
    }
    for (const auto& [cause, count] : failures)
        printf("%4d %s\n", count, qPrintable(cause));
}

} // namespace
