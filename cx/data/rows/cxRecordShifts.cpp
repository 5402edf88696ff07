#include "cxRecordShifts.h"

#include <algorithm>
#include <functional>

void TcxRecordShifts::RecordInserted(int record) {
    Steps_.push_back({TStep::Insertion, {record}});
}

void TcxRecordShifts::RecordDeleted(int record) {
    // Deletions before earlier ones leave their numbers alone, so all of them can be looked up at once.
    if (Marked_ || Steps_.empty() || Steps_.back().Kind != TStep::Deletions ||
        Steps_.back().Records.back() <= record)
        Steps_.push_back({TStep::Deletions, {}});
    Steps_.back().Records.push_back(record);
    Marked_ = false;
}

void TcxRecordShifts::RecordsCut(int count) {
    Steps_.push_back({TStep::Cut, {count}});
}

void TcxRecordShifts::Clear() {
    Steps_.clear();
    Marked_ = false;
}

int TcxRecordShifts::Mark() {
    Marked_ = true;
    return StepCount();
}

int TcxRecordShifts::NewIndex(int record, int mark) const {
    for (int i = mark; i < StepCount(); ++i) {
        const auto& [kind, records] = Steps_[i];
        if (kind == TStep::Insertion) {
            record += record >= records[0];
        } else if (kind == TStep::Cut) {
            if (record >= records[0])
                return -1;
        } else {
            const auto place = std::lower_bound(records.begin(), records.end(), record, std::greater());
            if (place != records.end() && *place == record)
                return -1;
            record -= int(records.end() - place);
        }
    }
    return record;
}
