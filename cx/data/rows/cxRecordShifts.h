#pragma once

#include "cxPiecedList.h"

#include <span>

// The number that a record has once another one, or it itself, was moved.
inline int NumberAfterMove(int number, int from, int to) {
    return number == from ? to : number - (number > from && number <= to) + (number < from && number >= to);
}

// How the numbers of records changed, because others were inserted or deleted.
class TcxRecordShifts {
public:
    // A record's number, and how many steps had been taken when it was noted down.
    struct TNote {
        int Record;
        int StepCount;

        bool operator==(const TNote&) const = default;
    };

    void RecordInserted(int record) { Steps_.push_back({TStep::Insertion, record}); }
    void RecordDeleted(int record) { Steps_.push_back({TStep::Deletion, record}); }
    void RecordMoved(int record, int to) { Steps_.push_back({TStep::Move, record, to}); }
    void RecordsCut(int count) { Steps_.push_back({TStep::Cut, count}); } // all from this one on are gone

    bool IsEmpty() const { return Steps_.empty(); }
    TNote Note(int record) const { return {record, int(Steps_.size())}; }

private:
    friend class TcxNewRecordNumbers;

    struct TStep {
        enum { Insertion, Deletion, Cut, Move } Kind;
        int Record;
        int To = -1; // of a move

        void Follow(std::span<int> numbers) const;
    };

    std::vector<TStep> Steps_;
};

// The numbers that records have after the shifts; -1 for those that are gone. Any number of steps costs
// little more than one.
class TcxNewRecordNumbers {
public:
    // Also updates the notes, which must be in the order in which they were made.
    TcxNewRecordNumbers(const TcxRecordShifts& shifts, std::vector<TcxRecordShifts::TNote>& notes);

    int operator[](int oldNumber) const; // -1 stays
    void Renumber(std::span<int> oldNumbers) const;

private:
    using TStep = TcxRecordShifts::TStep;

    void UndoSteps(const std::vector<TStep>& steps, std::vector<TcxRecordShifts::TNote>& notes);
    void Undo(const TStep& step);

    std::vector<TStep> Steps_;   // while they are few; else Numbers_ and FirstNumberBehind_ stand for them
    TcxPiecedList<int> Numbers_; // by old number, up to the last one that a step touched
    int FirstNumberBehind_ = 0;  // the first number behind Numbers_; -1: all behind it are gone
};
