#include "cxEditRepository.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"

#include <gtest/gtest.h>

TEST(ExtendedEditorsTest, LeaveWithTheLibrary) {
    InitEditors();
    const int count = RegisteredEditProperties().Count();
    InitExtendedEditors();
    DoneExtendedEditors();
    EXPECT_EQ(RegisteredEditProperties().Count(), count);
    DoneEditors();
}
