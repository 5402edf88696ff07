#include "cxClasses.h"

#include "FormText.h"
#include "Numbers.h"

#include <numeric>

void TcxComponent::DefineProperties(TFormFiler& filer) {
    TComponent::DefineProperties(filer);
    filer.SkipProperties({"FakeComponentLink1", "FakeComponentLink2", "FakeComponentLink3"}); // for designers
}

TcxAutoWidthItem& TcxAutoWidthObject::NewItem(int minimumWidth, int preferredWidth, bool isFixed) {
    return Items_.emplace_back(TcxAutoWidthItem{minimumWidth, preferredWidth, isFixed});
}

int TcxAutoWidthObject::TotalWidth() const {
    return std::accumulate(Items_.begin(), Items_.end(), 0,
                           [](int sum, const TcxAutoWidthItem& item) { return sum + item.PreferredWidth; });
}

// An item whose share would not exceed its minimum gets the minimum, and the others share what is left, until
// all shares are large enough. A share is the difference of two rounded running sums, so that all shares add
// up to the whole width.
void TcxAutoWidthObject::DistributeWidths() {
    int available = TargetWidth;
    int total = TotalWidth();
    for (TcxAutoWidthItem& item : Items_)
        if (item.IsFixed) {
            item.FittedWidth = item.PreferredWidth;
            available -= item.PreferredWidth;
            total -= item.PreferredWidth;
        }

    bool allContent = false;
    do {
        const int passAvailable = available;
        const int passTotal = total;
        const bool isLastPass = allContent;
        allContent = true;
        int sum = 0;
        for (TcxAutoWidthItem& item : Items_) {
            if (item.FittedWidth != -1)
                continue;
            const int start = MulDiv(sum, passAvailable, passTotal);
            sum += item.PreferredWidth;
            const int share = MulDiv(sum, passAvailable, passTotal) - start;
            if (isLastPass) {
                item.FittedWidth = share;
            } else if (item.MinimumWidth >= share) {
                item.FittedWidth = item.MinimumWidth;
                available -= item.MinimumWidth;
                total -= item.PreferredWidth;
                allContent = false;
            }
        }
        if (isLastPass)
            return;
    } while (total != 0);
}
