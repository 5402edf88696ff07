#pragma once

#include "cxGridLayout.h"

#include <functional>

// A line of a card before it has a place.
struct TcxGridCardLineSettings {
    QPointer<TcxCustomGridTableItem> Item{}; // handlers may remove it while the others are asked
    bool HasCaption = true;
    int Height = 0;
};

struct TcxGridCardSettings {
    TcxCustomGridRecord Record{};
    int CaptionWidth = 0;
    std::vector<TcxGridCardLineSettings> Lines{};

    int LinesHeight() const;
};

// The settings from which the layout of a card view is built. What depends on a record is a function.
struct TcxGridCardViewSettings {
    TRect Room;             // inside the frame, with the scroll bars
    TSize ScrollBars;       // 0: one that never shows
    int NavigatorWidth = 0; // 0: none

    bool HasColumns = true; // cards flow down columns, else along rows
    int CardWidth = 200;
    int CardBorderWidth = 2;
    int SeparatorWidth = 2;                                // between columns, or between rows
    std::vector<QPointer<TcxCustomGridTableItem>> Items{}; // handlers may remove them

    int CardCount = 0;
    int TopCard = 0;
    int CardHeight = 0; // of all; 0: each has its own
    std::function<TcxGridCardSettings(int rowIndex)> Card;

    int ContentWidth() const { return std::max(CardWidth - 2 * CardBorderWidth, 0); }
};

std::shared_ptr<const TcxGridLayout> BuildCardLayout(const TcxGridCardViewSettings& settings);

// How many cards are seen whole when this one is the last; at least one.
int CardsFittingUpTo(const TcxGridCardViewSettings& settings, int rowIndex);
