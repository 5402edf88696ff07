#include "cxEditRepository.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"

#include <gtest/gtest.h>

TEST(ExtendedEditorsTest, LeaveWithTheLibrary) {
    InitEditors();
    InitExtendedEditors();
    DoneExtendedEditors();
    DoneEditors();
    EXPECT_EQ(RegisteredEditProperties().Count(), 0);
}
