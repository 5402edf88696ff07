#pragma once

#include <vector>

// How the numbers of records changed since they were noted down, because records were inserted or deleted
// before them. Any number of deletions from the last to the first costs no more than one.
class TcxRecordShifts {
public:
    void RecordInserted(int record);
    void RecordDeleted(int record);
    void RecordsCut(int count); // all from this one on are gone

    bool IsEmpty() const { return Steps_.empty(); }
    void Clear() { Steps_.clear(); }

    int NewIndex(int record) const;       // -1 when it is gone
    int FollowingIndex(int record) const; // instead of a record that is gone, the one that took its place

private:
    struct TStep {
        enum { Insertion, Deletions, Cut } Kind;
        std::vector<int> Records; // those deleted, the last first
    };

    int Follow(int record, bool& gone) const;

    std::vector<TStep> Steps_;
};
