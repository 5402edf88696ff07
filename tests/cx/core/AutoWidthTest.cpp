#include "cxClasses.h"

#include <gtest/gtest.h>

namespace {

struct TCase {
    const char* What;
    int Target;
    std::vector<TcxAutoWidthItem> Items; // the last number is the width to come
};

} // namespace

TEST(AutoWidth, SharesWhatIsLeftInProportion) {
    const TCase cases[] = {
        {"shares add up", 200, {{0, 100, false, 67}, {0, 100, false, 66}, {0, 100, false, 67}}},
        {"a minimum takes from the others",
         150,
         {{0, 100, false, 35}, {80, 100, false, 80}, {0, 100, false, 35}}},
        {"fixed ones keep theirs", 250, {{0, 50, true, 50}, {0, 100, false, 100}, {0, 100, false, 100}}},
        {"one minimum leads to the next",
         100,
         {{60, 100, false, 60}, {30, 100, false, 30}, {0, 100, false, 10}}},
        {"only fixed ones", 500, {{0, 50, true, 50}}},
        {"no room", 0, {{0, 50, false, 0}, {7, 50, false, 7}}},
    };
    for (const TCase& test : cases) {
        SCOPED_TRACE(test.What);
        TcxAutoWidthObject widths;
        widths.TargetWidth = test.Target;
        for (const TcxAutoWidthItem& item : test.Items)
            widths.NewItem(item.MinimumWidth, item.PreferredWidth, item.IsFixed);
        widths.DistributeWidths();
        for (int i = 0; i < widths.Count(); ++i)
            EXPECT_EQ(widths.ItemAt(i).FittedWidth, test.Items[i].FittedWidth) << i;
    }
}
