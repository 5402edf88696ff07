#include "ColumnWidths.h"

#include "Attributes.h"
#include "Lengths.h"

#include <numeric>

namespace {

constexpr int Whole = 1000; // 100 percent

int SumOf(std::span<const int> values) {
    return std::accumulate(values.begin(), values.end(), 0);
}

int Scale(int value, int numerator, int denominator) {
    return int((qint64(value) * numerator + denominator / 2) / denominator);
}

void AddShares(std::span<int> values, int amount, const std::vector<int>& weights) {
    const std::vector<int> shares = Shares(amount, weights);
    for (size_t i = 0; i < values.size(); ++i)
        values[i] += shares[i];
}

std::vector<int> CopyOf(std::span<const int> values) {
    return {values.begin(), values.end()};
}

// Widens the columns under a cell that is wider than all of them.
void Widen(std::span<int> columns, int needed, const std::vector<int>& weights) {
    AddShares(columns, std::max(0, needed - SumOf(columns)), weights);
}

TWidthRange RangeOf(const TColumnNeed& need) {
    TWidthRange range = need.Range;
    const int width = need.Width.Pixels();
    if (width > 0 && need.Span == 1) {
        range.Max = std::max(range.Min, width + need.Around);
    } else if (width > 0) {
        range.Min = std::max(range.Min, width);
        range.Max = range.Min;
    }
    return range;
}

int PercentOf(const TColumnNeed& need, int tableWidth) {
    if (need.Width.IsPercent || !need.Width || tableWidth <= 0)
        return need.Width.IsPercent ? need.Width.Value : 0;
    // A thin line is the smallest part of a wide table, and not a column without a width.
    return int(std::clamp<qint64>(qint64(need.Width.Value) * Whole / tableWidth, 1, Whole));
}

// Adds what the columns under a cell lack of its percentage: to those without a percentage, else to all.
void RaisePercents(std::span<int> percents, int wanted) {
    const int missing = wanted - SumOf(percents);
    if (missing <= 0)
        return;
    std::vector<int> weights;
    const bool someHaveNone = std::find(percents.begin(), percents.end(), 0) != percents.end();
    for (const int percent : percents)
        weights.push_back(someHaveNone ? percent == 0 : percent);
    AddShares(percents, missing, weights);
}

TSpecWidth SpecWidthOf(int number, bool isPercent) {
    if (number <= 0)
        return {};
    return {isPercent ? std::min(number, 100) * 10 : std::min(number, MaxLength), isPercent};
}

// Widens columns that are narrower than they should be, as far as the width of all has room for it.
void Raise(std::vector<int>& widths, const std::vector<int>& wanted, int width) {
    std::vector<int> missing;
    for (size_t i = 0; i < widths.size(); ++i)
        missing.push_back(std::max(0, wanted[i] - widths[i]));
    AddShares(widths, std::min(SumOf(missing), width - SumOf(widths)), missing);
}

// Gives columns exactly their percentage of the width. A column that can't be so narrow ignores its
// percentage, and the others share what is left.
void KeepPercentages(TColumnRanges& columns, int width) {
    std::vector<int> active = columns.Percents;
    while (SumOf(active) > 0) {
        int fixed = 0;
        int shared = 0;
        bool freed = false;
        for (size_t i = 0; i < active.size(); ++i) {
            const int share = Scale(width, active[i], Whole);
            if (active[i] > 0 && share < columns.Min[i]) {
                active[i] = 0;
                freed = true;
            }
            (active[i] > 0 ? shared : fixed) += active[i] > 0 ? share : columns.Min[i];
        }
        if (freed)
            continue;
        if (width >= fixed + shared) {
            for (size_t i = 0; i < active.size(); ++i)
                if (active[i] > 0)
                    columns.Min[i] = columns.Max[i] = Scale(width, active[i], Whole);
            return;
        }
        for (int& percent : active) // smaller each time, so that the loop ends
            percent = int(qint64(percent) * (width - fixed) / (shared + 1));
    }
}

} // namespace

TSpecWidth TSpecWidth::FromAttribute(const TAttribute& width) {
    return SpecWidthOf(width.Number, width.IsPercent());
}

TSpecWidth TSpecWidth::FromStyle(const TStyleValue& width, int ofHundred) {
    return SpecWidthOf(ofHundred, IsPercentText(width));
}

std::vector<int> Shares(int amount, const std::vector<int>& weights) {
    const qint64 total = std::accumulate(weights.begin(), weights.end(), qint64(0));
    std::vector<int> shares;
    qint64 weight = 0;
    qint64 given = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        weight += total > 0 ? weights[i] : 1;
        const qint64 upToHere = amount * weight / (total > 0 ? total : qint64(weights.size()));
        shares.push_back(int(upToHere - given));
        given = upToHere;
    }
    return shares;
}

TWidthRange TColumnRanges::Total() const {
    return {SumOf(Min), SumOf(Max)};
}

TColumnRanges SimpleRanges(const std::vector<TColumnNeed>& needs, int columnCount) {
    TColumnRanges columns(columnCount);
    const auto widen = [](std::span<int> under, int needed) {
        std::vector<int> weights = CopyOf(under);
        if (SumOf(weights) == 0)
            weights.front() = 1;
        Widen(under, needed, weights);
    };
    for (const TColumnNeed& need : needs) {
        const TWidthRange range = RangeOf(need);
        widen(need.Under(columns.Min), range.Min);
        widen(need.Under(columns.Max), range.Max);
    }
    return columns;
}

TColumnRanges PercentRanges(const std::vector<TColumnNeed>& needs, int columnCount, int tableWidth) {
    TColumnRanges columns(columnCount);
    for (const TColumnNeed& need : needs) {
        const std::span<int> percents = need.Under(columns.Percents);
        const std::span<int> mins = need.Under(columns.Min);
        const std::span<int> maxs = need.Under(columns.Max);
        const bool allHaveOne = std::ranges::find(percents, 0) == percents.end();
        RaisePercents(percents, PercentOf(need, tableWidth));

        const std::vector<int> byPercent = CopyOf(percents);
        const std::vector<int> byMax = CopyOf(maxs);
        if (SumOf(percents) == 0) {
            Widen(mins, need.Range.Min, CopyOf(mins));
            Widen(maxs, need.Range.Max, byMax);
        } else {
            Widen(mins, need.Range.Min, allHaveOne || SumOf(maxs) == 0 ? byPercent : byMax);
            Widen(maxs, need.Range.Max, byPercent);
        }
    }
    for (size_t i = 0; i < columns.Min.size(); ++i)
        columns.Max[i] = std::max(columns.Max[i], columns.Min[i]);
    return columns;
}

std::vector<int> FullWidths(const TColumnRanges& columns) {
    // The columns that aren't widened need `texts` pixels, which are `part` of the table.
    std::vector<int> widths = columns.Max;
    std::vector<bool> widened(widths.size());
    qint64 texts = SumOf(widths);
    int part = Whole;
    for (size_t i = 0; i < widths.size();) {
        if (widened[i] || columns.Percents[i] * texts <= qint64(widths[i]) * part) {
            ++i;
            continue;
        }
        if (columns.Percents[i] >= part)
            return columns.Max; // no table is wide enough
        widened[i] = true;
        texts -= widths[i];
        part -= columns.Percents[i];
        i = 0; // the table is wider now, which may widen others, too
    }
    for (size_t i = 0; i < widths.size(); ++i)
        if (widened[i])
            widths[i] = int(std::min<qint64>((texts * columns.Percents[i] + part - 1) / part, MaxLength));
    return widths;
}

std::vector<int> SpreadWithTableWidth(const TColumnRanges& columns, int width) {
    const size_t count = columns.Min.size();
    std::vector<int> widths = columns.Min;
    std::vector<int> active(count); // the percentages that can still be kept
    std::vector<int> free(count);
    std::vector<int> slack(count);
    for (size_t i = 0; i < count; ++i) {
        const int share = Scale(width, columns.Percents[i], Whole);
        if (columns.Percents[i] == 0) {
            free[i] = 1;
            slack[i] = columns.Max[i] - columns.Min[i];
        } else if (share > widths[i]) {
            widths[i] = share;
            active[i] = columns.Percents[i];
        }
    }

    const int room = width - SumOf(widths);
    if (room >= 0) {
        const bool anyFree = SumOf(free) > 0;
        const bool bySlack = SumOf(slack) > 0 && SumOf(slack) >= room / 4;
        if (!anyFree && SumOf(active) == 0)
            widths.front() += room;
        else
            AddShares(widths, room, !anyFree ? active : bySlack ? slack : free);
        return widths;
    }

    // Too wide: columns shrink in proportion to their percentages, but none below its minimum.
    while (SumOf(active) > 0) {
        const std::vector<int> losses = Shares(SumOf(widths) - width, active);
        bool frozen = false;
        for (size_t i = 0; i < count; ++i)
            if (active[i] > 0 && widths[i] - losses[i] < columns.Min[i]) {
                widths[i] = columns.Min[i];
                active[i] = 0;
                frozen = true;
            }
        if (frozen)
            continue;
        for (size_t i = 0; i < count; ++i)
            widths[i] -= losses[i];
        break;
    }
    return widths;
}

std::vector<int> SpreadByContent(const TColumnRanges& columns, int width) {
    TColumnRanges kept = columns;
    if (width < columns.Total().Max && SumOf(columns.Percents) <= Whole)
        KeepPercentages(kept, width);
    std::vector<int> widths = kept.Min;
    Raise(widths, kept.Max, width);
    Raise(widths, columns.Max, width);
    Raise(widths, FullWidths(columns), width);
    return widths;
}
