#pragma once

#include "EntryStage.h"

#include <random>

// What may look different after a deed.
struct TMayChange {
    TEntryCell Written = {};    // this cell
    TEntryCell TakenBack = {};  // this cell looks as before he came, or else its whole record
    TEntryCell GivenUp = {};    // its record looks as before he began with it
    std::set<int> Deleted = {}; // these records are gone
    TEntryCell Stays = {};      // he can go on here
    bool HasFiltered = false;   // in a dialog, which has told him of errors itself

    bool operator==(const TMayChange&) const = default;
};

// Somebody who enters something, looks here and there, and changes his mind. He uses keys and mouse, and
// tells what he does.
class TEntryPerson {
public:
    TEntryPerson(TEntryStage& stage, QStringList& story) : Stage_(stage), Story_(story) {}

    struct TStep {
        int Deed;
        unsigned Chance; // decides the rest
    };
    static TStep AnyStep(std::mt19937& random);

    TMayChange Do(TStep step);
    TMayChange GiveUpAll() { return Perform({0, &TEntryPerson::GiveUp}); }
    TMayChange Finish() { return Perform({0, &TEntryPerson::GoAway}); } // to another record

private:
    struct TDeed {
        int Weight;
        TMayChange (TEntryPerson::*Do)();
        bool Opens = false; // a window, where he may choose something
    };
    static const std::vector<TDeed> Deeds;

    TMayChange Perform(const TDeed& deed);
    TMayChange Click();
    TMayChange Type();
    TMayChange Correct();
    TMayChange PastePicture();
    TMayChange Copy();
    TMayChange ClearByKey();
    TMayChange DropDown();
    TMayChange GoOnByKey();
    TMayChange Escape();
    TMayChange GiveUp();
    TMayChange GoAway();
    TMayChange SwitchPrograms();
    TMayChange TurnWheel();
    TMayChange BreakDrag();
    TMayChange Sort();
    TMayChange DragHeader();
    TMayChange Ungroup();
    TMayChange OpenFilter();
    TMayChange ClickFilterBox();
    TMayChange UseMenu();
    TMayChange ReadAnew();
    TMayChange GoToOtherView();
    TMayChange OpenOrCloseGroup();
    TMayChange InsertRecord();
    TMayChange SelectRecords();
    TMayChange DeleteRecords();
    TMayChange ClickNavigator();

    int Any(int count) { return int(Random_() % unsigned(count)); }
    template <class T>
    const auto& OneOf(const T& all) {
        return all[size_t(Any(int(std::size(all))))];
    }
    void Tell(const QString& text) { Story_ << text; }
    TMayChange Writes(TEntryCell cell) const;
    bool MayDelete() const;
    TMayChange Deletes() const;
    bool BeginEditing();
    TMayChange ClickAt(TEntryCell cell);
    void ClickElsewhere();
    void UseWhatIsOpen();
    void AnswerDialog();
    void ChooseInWindow();
    const TcxGridItemPlace* AnyHeader();

    TEntryStage& Stage_;
    QStringList& Story_;
    std::mt19937 Random_;
    bool SaysYes_ = false; // to questions
    bool IsBusy_ = false;  // the deed isn't done
    int Answers_ = 0;      // that are ready
    struct {
        TEntryCell At = {};
        int Choices = 0; // that he will make there
        bool HasChosen = false, HasFiltered = false, IsClosing = false, IsEscaped = false;
    } Window_;                                    // that drops down from an editor
    std::shared_ptr<const TcxGridLayout> Layout_; // that holds the header
};
