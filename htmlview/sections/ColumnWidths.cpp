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

void AddShares(std::span<int> values, int amount, std::span<const int> weights) {
    const std::vector<int> shares = Shares(amount, weights);
    for (size_t i = 0; i < values.size(); ++i)
        values[i] += shares[i];
}

TWidthRange RangeOf(const TColumnNeed& need, int pixels) {
    TWidthRange range = need.Range;
    if (pixels > 0 && need.Span == 1) {
        range.Max = std::max(range.Min, pixels + need.Around);
    } else if (pixels > 0) {
        range.Min = std::max(range.Min, pixels);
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
void Raise(std::span<int> widths, std::span<const int> wanted, int width) {
    std::vector<int> missing;
    for (size_t i = 0; i < widths.size(); ++i)
        missing.push_back(std::max(0, wanted[i] - widths[i]));
    AddShares(widths, std::clamp(width - SumOf(widths), 0, SumOf(missing)), missing);
}

// Columns with a percentage get it, the others their minimum. A column that can't be so narrow ignores its
// percentage. Percentages that leave the others too little shrink in proportion.
std::vector<int> KeepPercentages(const TColumnRanges& columns, int width) {
    std::vector<int> active = columns.Percents;
    while (true) {
        int room = width;
        for (size_t i = 0; i < active.size(); ++i)
            room -= active[i] > 0 ? 0 : columns.Min[i];
        std::vector<int> widths = Shares(std::min(room, Scale(width, SumOf(active), Whole)), active);
        const std::vector<int> before = active;
        for (size_t i = 0; i < active.size(); ++i)
            if (widths[i] < columns.Min[i]) {
                widths[i] = columns.Min[i];
                active[i] = 0;
            }
        if (active == before)
            return widths;
    }
}

} // namespace

TSpecWidth TSpecWidth::FromAttribute(const TAttribute& width) {
    return SpecWidthOf(width.Number, width.IsPercent());
}

TSpecWidth TSpecWidth::FromStyle(const TStyleValue& width, int ofHundred) {
    return SpecWidthOf(ofHundred, IsPercentText(width));
}

std::vector<int> Shares(int amount, std::span<const int> weights) {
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

TColumnRanges ColumnRanges(const std::vector<TColumnNeed>& needs, int columnCount, int tableWidth) {
    TColumnRanges columns(columnCount);
    for (const TColumnNeed& need : needs) {
        const std::span<int> percents = need.Under(columns.Percents);
        const std::span<int> pixels = need.Under(columns.Pixels);
        const std::span<int> mins = need.Under(columns.Min);
        const std::span<int> maxs = need.Under(columns.Max);
        const int ownPixels = tableWidth > 0 ? 0 : need.Width.Pixels();
        const TWidthRange range = RangeOf(need, ownPixels);

        // Columns that ask for a width get it first, the others what a wide heading needs beyond.
        const auto asked = [&](int needed) {
            std::vector<int> widths;
            for (size_t i = 0; i < percents.size(); ++i)
                widths.push_back(
                    std::max(pixels[i], Scale(std::max(tableWidth, needed), percents[i], Whole)));
            return widths;
        };
        Raise(maxs, asked(range.Max), range.Max);
        std::vector<int> others;
        for (size_t i = 0; i < percents.size(); ++i)
            others.push_back(percents[i] > 0 || pixels[i] > 0 ? 0 : maxs[i]);
        AddShares(maxs, std::max(0, range.Max - SumOf(maxs)), SumOf(others) > 0 ? others : asked(range.Max));

        // The minimums grow within the maximums: a heading that has room above the texts widens no column.
        Raise(mins, asked(range.Min), range.Min);
        Raise(mins, maxs, range.Min);

        RaisePercents(percents, PercentOf(need, tableWidth));
        if (ownPixels > 0 && need.Span == 1)
            pixels.front() = std::max(pixels.front(), range.Max);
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
    std::vector<int> widths = KeepPercentages(columns, width);
    std::vector<int> active; // the percentages that are kept
    std::vector<int> free;
    std::vector<int> texts; // the widths that break no text in the free columns
    std::vector<int> lacking;
    for (size_t i = 0; i < widths.size(); ++i) {
        active.push_back(widths[i] > columns.Min[i] ? columns.Percents[i] : 0);
        free.push_back(columns.Percents[i] == 0);
        texts.push_back(free[i] > 0 ? columns.Max[i] : widths[i]);
        lacking.push_back(texts[i] - widths[i]);
    }

    // Equal shares, unless the texts need much of the room.
    const int room = width - SumOf(widths);
    const bool byTexts = SumOf(lacking) > 0 && SumOf(lacking) >= room / 4;
    if (SumOf(free) + SumOf(active) == 0)
        widths.front() += room;
    else
        AddShares(widths, room, SumOf(free) == 0 ? active : byTexts ? lacking : free);

    // No text breaks while other columns have more room than they need.
    const std::vector<int> shared = widths;
    for (size_t i = 0; i < widths.size(); ++i)
        widths[i] = std::min(widths[i], texts[i]);
    Raise(widths, texts, width);
    Raise(widths, shared, width);
    return widths;
}

std::vector<int> SpreadByContent(const TColumnRanges& columns, int width) {
    std::vector<int> widths = columns.Min;
    std::vector<int> wanted = columns.Max;
    if (width < columns.Total().Max && SumOf(columns.Percents) <= Whole) {
        widths = KeepPercentages(columns, width);
        for (size_t i = 0; i < widths.size(); ++i)
            if (widths[i] > columns.Min[i])
                wanted[i] = widths[i];
    }
    Raise(widths, wanted, width);
    Raise(widths, columns.Max, width);
    Raise(widths, FullWidths(columns), width);
    return widths;
}
