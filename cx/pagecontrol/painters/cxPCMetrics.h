#pragma once

#include "cxPCTypes.h"

#include <vector>

// The sizes in which the painters differ, in pixels, and the places that follow from them.

// Amounts that are added to the edges of something above the page, for the side where it really lies.
constexpr TInsets TurnedToSide(const TInsets& amounts, TcxTabPosition side) {
    switch (side) {
    case tpBottom:
        return {amounts.Left, -amounts.Bottom, amounts.Right, -amounts.Top};
    case tpLeft:
        return {amounts.Top, amounts.Left, amounts.Bottom, amounts.Right};
    case tpRight:
        return {-amounts.Bottom, amounts.Left, -amounts.Top, amounts.Right};
    default:
        return amounts;
    }
}

// The room around the image and the text of a tab, before both are turned with the text.
struct TcxPCTabMargins {
    TInsets Image{};
    TInsets Text{};
    int TextIndentWithImages = 0; // more on the left when the control has images
};

struct TcxPCNavigatorMetrics {
    int Thickness = 20;
    int ArrowLength = 20;
    int GoLength = 12;         // beside tabs above or below the page
    int VerticalGoLength = 13; // beside others
    int Gap = 0;               // between buttons
    int Margin = 0;            // before the first and after the last
    int Distance = 0;          // from the edge of the control
};

struct TcxPCPainterMetrics {
    int MinTabHeight = 0;
    int MinTabWidth = 0;
    int TextPadding = 0;       // above and below the text together
    int ImagePadding = 0;      // the same for images
    int ImageWidthPadding = 0; // left and right of them
    int HeightBeyondTab = 0;   // counted in the control's TabHeight, but outside of the tab
    bool TakesAnyWidth = true; // TabWidth may be too small for any content
    TPoint Spacing{};
    TcxPCTabMargins Margins{};
    TcxPCTabMargins DownMargins{}; // of a tab that is down, or the current one

    // The strip, for tabs above the page
    TInsets Rows{};      // added to the room beside the navigator
    TInsets TabsArea{};  // added to the rows: where the current tab still shows
    int PageOverlap = 0; // how far the current tab reaches towards the page

    // The page
    int FrameInset = 0;
    int TabsDistance = 0;         // from the tabs
    int OppositeTabsDistance = 0; // from rows that have moved to the other side

    TcxPCNavigatorMetrics Navigator{};
};

// The buttons beside the tabs.
struct TcxPCNavigatorInput {
    TcxPCNavigatorMetrics Metrics;
    TcxTabPosition TabPosition = tpTop;
    TcxPCNavigatorPosition Position = npRightTop;
    TcxPCNavigatorButtons Buttons;
    TSize ControlSize;

    bool IsAtEnd() const; // of the strip
    int ButtonLength(TcxPCNavigatorButton button) const;
    int Length() const;
};
struct TcxPCButtonPlace {
    TcxPCNavigatorButton Button = nbNone;
    TRect Rect;
};
std::vector<TcxPCButtonPlace> PlaceNavigatorButtons(const TcxPCNavigatorInput& input);

// The image and the text of a tab. A text alone lies in the middle of its room, an image alone in that of the
// tab; with both, the text follows the image.
struct TcxPCContentInput {
    TRect Bounds;
    TcxPCRotation Rotation = TcxPCRotation::None; // of the text
    TcxPCTabMargins Margins{};
    int ImageBorder = 0;
    int ImageTextGap = 6;
    TSize ImageSize{}; // before it is turned; 0, 0 without an image

    int RoomForText() const;
    TRect PlaceText(TSize size) const;
    TRect PlaceImage(bool withText) const;

private:
    int TextStart() const;
    TSize Size() const;
    TRect Turned(const TRect& rect) const; // by Rotation, into Bounds
};
