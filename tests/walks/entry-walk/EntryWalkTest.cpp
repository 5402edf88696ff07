#include "Application.h"
#include "EntryReader.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGrids.h"

// Somebody fills in editors and tables, looks here and there, and changes his mind. After each deed:
//
//   - what may not change doesn't
//   - Esc gives back what stood there, and does only that
//   - what was accepted is stored in the record and column where it was typed
//   - details stay below their masters, new ones below the master where they were begun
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
            TEntryReader reader(stage);
            QString wrong;
            for (const TEntryPerson::TStep& step : walk.Steps) {
                const bool wasEditing = reader.IsEditing();
                TMayChange may = person.Do(step);
                if (may.HasFiltered)
                    Told_.clear();
                if (!Told_.isEmpty()) {
                    Story_ << "  told: " + Told_.join("; ");
                    if (!wasEditing && !may.Written && !stage.Has(esRefuses))
                        return "he is told of an error while he only looks: " + Told_.join("; ");
                    may = person.GiveUpAll();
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
            return name == kind.PropertiesClass();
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
