#pragma once

#include <vector>

// How the numbers of records changed since they were noted down, because others were inserted or deleted. Any
// number of deletions from the last record to the first costs hardly more than one.
class TcxRecordShifts {
public:
    void RecordInserted(int record);
    void RecordDeleted(int record);
    void RecordsCut(int count); // all from this one on are gone

    bool IsEmpty() const { return Steps_.empty(); }
    void Clear();

    // For numbers noted down between two changes: those that follow after the mark count for them.
    int Mark();
    int StepCount() const { return int(Steps_.size()); }

    int NewIndex(int record, int mark = 0) const; // -1 when it is gone

private:
    struct TStep {
        enum { Insertion, Deletions, Cut } Kind;
        std::vector<int> Records; // of deletions the last record first
    };

    std::vector<TStep> Steps_;
    bool Marked_ = false;
};
