#include "RowHeights.h"

#include "ColumnWidths.h"

#include <numeric>

std::vector<int> RowHeights(const std::vector<TRowNeed>& needs, int rowCount, int spacing, int available) {
    const size_t count = size_t(rowCount);
    std::vector<int> minimum(count, spacing);
    std::vector<int> specified(count, spacing);
    std::vector<int> open(count, 1); // asked for no height
    for (const TRowNeed& need : needs) {
        const size_t first = size_t(need.Row);
        const size_t span = size_t(need.Span);
        if (need.SpecHeight > 0)
            std::fill_n(open.begin() + need.Row, span, 0);
        const auto raise = [&](std::vector<int>& heights, int height) {
            const auto begin = heights.begin() + need.Row;
            const int missing = height + spacing - std::accumulate(begin, begin + need.Span, 0);
            if (missing <= 0)
                return;
            for (size_t i = first; i < first + span; ++i)
                heights[i] += missing / need.Span;
            heights[first + span - 1] += missing % need.Span;
        };
        raise(minimum, need.Height);
        raise(specified, std::max(need.Height, need.SpecHeight));
    }

    const auto sumOf = [](const std::vector<int>& heights) {
        return std::accumulate(heights.begin(), heights.end(), 0);
    };
    const auto grow = [](std::vector<int> heights, int amount, const std::vector<int>& weights) {
        const std::vector<int> shares = Shares(amount, weights);
        for (size_t i = 0; i < heights.size(); ++i)
            heights[i] += shares[i];
        return heights;
    };
    if (sumOf(minimum) >= available)
        return minimum;
    if (const int rest = available - sumOf(specified); rest > 0) {
        const int openCount = sumOf(open);
        if (openCount == 0)
            return grow(specified, rest, specified);
        for (size_t i = 0; i < count; ++i)
            specified[i] += open[i] * (rest / openCount);
        const auto lastOpen = std::find(open.rbegin(), open.rend(), 1) - open.rbegin();
        specified[count - 1 - size_t(lastOpen)] += rest % openCount;
        return specified;
    }
    std::vector<int> wanted;
    for (size_t i = 0; i < count; ++i)
        wanted.push_back(specified[i] - minimum[i]);
    return grow(minimum, available - sumOf(minimum), wanted);
}
