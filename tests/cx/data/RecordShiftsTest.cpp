#include "cxRecordShifts.h"

#include <gtest/gtest.h>

namespace {

TEST(RecordShifts, StartEmpty) {
    const TcxRecordShifts shifts;
    EXPECT_TRUE(shifts.IsEmpty());
}

} // namespace
