#pragma once

#include "StyleProperties.h"

#include <vector>

class TSectionList;

// The boxes around inline elements with a border: where each begins and ends in the text.
class TInlineList {
public:
    struct InlineRec {
        int Start; // in the source; from the first painting on, positions of characters
        int End;
        int Serial; // of the element's style
        TBoxPixels Box;
    };

    void Begin(int sourceIndex, const TProperties& style);
    void End(int sourceIndex, const TProperties& style);
    void Clear();
    bool Empty() const { return Records_.empty(); }
    int WidestBorder() const { return WidestBorder_; } // above or below a box

    // The boxes around any of these characters, the outermost first.
    std::vector<const InlineRec*> Within(int firstPos, int count, const TSectionList& document);

private:
    std::vector<InlineRec> Records_;
    int WidestBorder_ = 0;
    bool InSource_ = true;
};
