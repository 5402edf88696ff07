#pragma once

#include "cxPCTypes.h"

#include <vector>

// The room that a painter leaves for tabs, for one set of navigator buttons.
struct TcxPCTabsLayoutData {
    TRect TabsRect;          // the band that tabs may occupy
    TRect RowsRect;          // where rows are stacked
    int NearExtraDepth = 0;  // added to the area of the top or left tabs
    int FarExtraDepth = 0;   // added to the start of the area of the bottom or right tabs
    int SideSeparation = 0;  // least distance of the two areas
    int AvailableLength = 0; // for tabs along the strip; none can be placed when it isn't positive
};

// How tabs are arranged, whatever their number and sizes.
struct TcxPCArrangement {
    TcxTabPosition TabPosition = tpTop;
    bool MultiLine = false;
    bool Rotate = false; // text runs across the strip
    bool TopToBottomText = false;
    bool RaggedRight = false;
    bool ScrollOpposite = false; // rows behind the current one move to the other side of the page
    bool ReordersRows = true;    // the current row lies at the page

    // Text runs vertically.
    bool IsVerticalTab() const { return TcxPCAxis::Along(TabPosition).IsVertical() != Rotate; }
    // Tabs are placed from the far end of the strip backwards.
    bool IsReverseLayout() const {
        return IsVerticalTab() && TcxPCAxis::Along(TabPosition).IsVertical() != TopToBottomText;
    }
    TcxPCRotation TextRotation() const {
        if (!IsVerticalTab())
            return TcxPCRotation::None;
        return TopToBottomText ? TcxPCRotation::Clockwise : TcxPCRotation::CounterClockwise;
    }
};

struct TcxPCLayoutInput {
    TcxPCArrangement Arrangement;
    TcxPCNavigatorButtons Navigator; // that show when the tabs don't fit
    TcxPCTabsLayoutData WithoutNavigator;
    TcxPCTabsLayoutData WithNavigator;
    TPoint Spacing;          // between tabs, as they lie without Rotate
    TPoint MinVisibleExtent; // less of a tab isn't shown
    int TabHeight = 0;       // across the text
    std::vector<int> Widths; // of the visible tabs, along their text
    int MinTabWidth = 0;
    int MaxRotatedTabWidth = 0; // 0: none
    int FirstShownTab = 0;      // of a single line, as it was scrolled
    int CurrentTab = -1;        // its row may move. All tabs are named by their visible index

    int Gap() const { return Arrangement.Rotate ? Spacing.Y : Spacing.X; }
    int RowGap() const { return Arrangement.Rotate ? Spacing.X : Spacing.Y; }
};

struct TcxPCTabPlace {
    TPoint Origin;
    int Width = 0;   // along the text
    int BaseRow = 0; // before rows are reordered
    int Row = 0;     // from the top or left
};

struct TcxPCLayout {
    std::vector<TcxPCTabPlace> Tabs;
    TcxPCNavigatorButtons NavButtons;
    int FirstShownTab = -1;
    int LastShownTab = -1;
    bool LastTabFullyShown = false;
    int RowCount = 0;
    int NearSideRowCount = 0; // rows at the top or left of the page
    int RowDepth = 0;
    TRect TopLeftTabsArea;
    TRect BottomRightTabsArea;
};

TcxPCLayout LayOutTabs(const TcxPCLayoutInput& input);

// Arranges the rows of several lines again after a change of the current tab or of ScrollOpposite.
void ReorderRows(const TcxPCLayoutInput& input, TcxPCLayout& layout);

// The depth of a row, by the tabs that are shown.
int CalculateRowDepth(const TcxPCLayoutInput& input, const TcxPCLayout& layout);

// The first tab that a single line must show so that `tab` is seen.
int FirstShownTabFor(const TcxPCLayoutInput& input, const TcxPCLayout& layout, int tab);
