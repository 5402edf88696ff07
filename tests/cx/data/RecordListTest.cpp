#include "cxRecordList.h"

#include <gtest/gtest.h>

#include <numeric>
#include <random>

namespace {

// Each record is told by where it was; the shifts must say where it is now, or that it has gone. Few steps
// and many go different ways.
TEST(RecordShifts, FollowEveryRecord) {
    std::mt19937 random(7);
    for (int round = 0; round < 400; ++round) {
        constexpr int Count = 60;
        TcxRecordShifts shifts;
        std::vector<int> records(Count);
        std::iota(records.begin(), records.end(), 0);
        int last = Count;
        std::vector<TcxRecordShifts::TNote> notes;
        std::vector<int> noted;
        for (int step = round % 2 ? 12 : 40; step > 0; --step) {
            const int record = int(random() % records.size());
            notes.push_back(shifts.Note(record));
            noted.push_back(records[record]);
            switch (random() % 16) {
            case 0:
                shifts.RecordsCut(int(records.size()) - 1);
                records.pop_back();
                break;
            case 1:
                records.push_back(last++); // which is no step
                break;
            case 2:
            case 3:
            case 4:
                shifts.RecordInserted(record);
                records.insert(records.begin() + record, last++);
                break;
            default:
                shifts.RecordDeleted(record);
                records.erase(records.begin() + record);
            }
        }
        const auto newNumber = [&records](int record) {
            const auto place = std::ranges::find(records, record);
            return place == records.end() ? -1 : int(place - records.begin());
        };
        const TcxNewRecordNumbers numbers(shifts, notes);
        for (int record = 0; record < Count; ++record)
            ASSERT_EQ(numbers[record], newNumber(record)) << round;
        for (size_t i = 0; i < notes.size(); ++i)
            ASSERT_EQ(notes[i].Record, newNumber(noted[i])) << round;
    }
}

// Beside a plain list. There are so many records and moves that pieces split and places are noted anew.
TEST(RecordList, KnowsWhereRecordsStand) {
    std::mt19937 random(3);
    std::vector<int> plain(5000);
    std::iota(plain.begin(), plain.end(), 0);
    std::ranges::shuffle(plain, random);
    int last = int(plain.size());
    TcxRecordList list(plain);
    const auto compare = [&] {
        ASSERT_EQ(list.ToVector(), plain);
        for (int i = 0; i < list.Count(); i += 7) {
            ASSERT_EQ(list[i], plain[i]);
            ASSERT_EQ(list.PositionOf(plain[i]), i);
        }
    };
    for (int step = 0; step < 20'000; ++step) {
        const int position = int(random() % plain.size());
        if (random() % 2) {
            list.Insert(position, last);
            plain.insert(plain.begin() + position, last++);
        } else {
            const int record = plain[position];
            list.Delete(position);
            plain.erase(plain.begin() + position);
            ASSERT_EQ(list.PositionOf(record), -1);
        }
        const int asked = int(random() % plain.size());
        ASSERT_EQ(list.PositionOf(plain[asked]), asked);
        if (step % 2000 == 0)
            compare();
    }
    TcxRecordShifts shifts;
    for (int i = 0; i < 100; ++i)
        shifts.RecordDeleted(10);
    std::vector<TcxRecordShifts::TNote> none;
    list.Renumber({shifts, none});
    EXPECT_EQ(list.Count(), int(plain.size()));
    EXPECT_TRUE(list.DropGone());
    EXPECT_FALSE(list.DropGone());
    std::erase_if(plain, [](int record) { return record >= 10 && record < 110; });
    for (int& record : plain)
        record -= record >= 110 ? 100 : 0;
    compare();
}

} // namespace
