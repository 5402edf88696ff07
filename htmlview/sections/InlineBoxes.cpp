#include "InlineBoxes.h"

#include "DocumentRoot.h"

void TInlineList::Begin(int sourceIndex, const TProperties& style) {
    InlineRec record{sourceIndex, INT_MAX, style.Serial(), {}};
    ConvertBox(style.GetBoxVariants(), 200, 200, style.Units(), record.Box);
    Records_.push_back(record);
    WidestBorder_ =
        std::max({WidestBorder_, record.Box.BorderWidth(sdTop), record.Box.BorderWidth(sdBottom)});
}

void TInlineList::End(int sourceIndex, const TProperties& style) {
    const auto record = std::find_if(Records_.rbegin(), Records_.rend(),
                                     [&](const InlineRec& item) { return item.Serial == style.Serial(); });
    if (record != Records_.rend())
        record->End = sourceIndex;
}

void TInlineList::Clear() {
    Records_.clear();
    WidestBorder_ = 0;
    InSource_ = true;
}

std::vector<const TInlineList::InlineRec*> TInlineList::Within(int firstPos, int count,
                                                               const TSectionList& document) {
    if (std::exchange(InSource_, false))
        for (InlineRec& record : Records_) {
            const bool isMark = record.Start == record.End; // a picture or a control, which is one character
            record.Start = document.SourceToDocPos(record.Start);
            if (record.End != INT_MAX) // else it was never closed
                record.End = isMark ? record.Start + 1 : document.SourceToDocPos(record.End);
            if (record.Start == record.End) // an empty element can still be seen
                --record.Start;
        }
    std::vector<const InlineRec*> found;
    for (const InlineRec& record : Records_)
        if (record.Start < firstPos + count && record.End > firstPos)
            found.push_back(&record);
    return found;
}
