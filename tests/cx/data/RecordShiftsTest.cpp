#include "cxRecordShifts.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>

namespace {

// Each record is told by where it was; the shifts must say where it is now, or that it has gone.
TEST(RecordShifts, FollowEveryRecord) {
    std::mt19937 random(7);
    for (int round = 0; round < 200; ++round) {
        constexpr int Count = 30;
        TcxRecordShifts shifts;
        std::vector<int> records(Count);
        std::iota(records.begin(), records.end(), 0);
        int mark = 0;
        std::vector<int> marked;
        for (int step = 0; step < 12; ++step) {
            const int record = int(random() % records.size());
            if (step == 6) {
                mark = shifts.Mark();
                marked = records;
            }
            switch (random() % 8) {
            case 0:
                shifts.RecordInserted(record);
                records.insert(records.begin() + record, -1);
                break;
            case 1:
                shifts.RecordsCut(int(records.size()) - 1);
                records.pop_back();
                break;
            default:
                shifts.RecordDeleted(record);
                records.erase(records.begin() + record);
            }
        }
        for (int record = 0; record < Count; ++record) {
            const auto place = std::find(records.begin(), records.end(), record);
            const int expected = place == records.end() ? -1 : int(place - records.begin());
            EXPECT_EQ(shifts.NewIndex(record), expected);
            const auto noted = std::find(marked.begin(), marked.end(), record);
            if (noted != marked.end()) {
                EXPECT_EQ(shifts.NewIndex(int(noted - marked.begin()), mark), expected);
            }
        }
    }
}

} // namespace
