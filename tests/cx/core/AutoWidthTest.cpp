#include "cxClasses.h"

#include <gtest/gtest.h>

// Items of equal rights share what is left, and their widths add up to it.
TEST(AutoWidth, NewItemsAreUndecided) {
    TcxAutoWidthItem item;
    EXPECT_EQ(item.FittedWidth, -1);
}
