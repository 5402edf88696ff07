#pragma once

#include "cxGraphics.h"
#include "cxGridLayout.h"
#include "cxGridLevel.h"

class TcxControl;
class TcxCustomGrid;

// The settings from which the places of tabs and view are computed.
struct TcxGridDetailsSettings {
    TcxGridDetailTabsPosition TabsPosition = dtpNone;
    int FrameWidth = 0;
    int TabEdgeWidth = 0;

    struct TTab {
        TcxGridLevel* Level = nullptr;
        TSize Text;
        bool Active = false;
    };
    std::vector<TTab> Tabs;
};

struct TcxGridLevelTab {
    QPointer<TcxGridLevel> Level;
    TRect Bounds;
    TcxBorders Borders;
    bool Active = false;
};

// The tabs of levels along an edge, and the frame with the view of the active one.
struct TcxGridDetailsLayout {
    TRect Bounds;
    TRect Tabs;  // empty: none
    TRect Strip; // along the frame: the tabs reach into it
    std::vector<TcxGridLevelTab> LevelTabs;
    TRect Frame;
    TRect View;
};
TcxGridDetailsLayout BuildDetailsLayout(const TcxGridDetailsSettings& settings, const TRect& bounds);
int HeightOfTabColumn(const TcxGridDetailsSettings& settings); // 0: the tabs lie elsewhere

// A room in which the children of a level are seen: the details of one master record, or the whole grid with
// its top levels.
class TcxGridDetailsArea {
public:
    explicit TcxGridDetailsArea(TcxCustomGrid& grid);
    explicit TcxGridDetailsArea(const TcxCustomGridRecord& master);

    TcxGridLevel* ActiveLevel() const;     // null: none
    TcxCustomGridView* ActiveView() const; // made when it is missing
    TcxCustomGridView* ShownView() const;  // the one that Place has shown
    void ActivateLevel(TcxGridLevel* level) const;

    TcxGridDetailsSize MeasureIn(TSize room) const; // the size that it needs, within `room`
    // Also places the active view. Only what lies in `room` is seen.
    void Place(const TRect& bounds, const TRect& room);
    const TcxGridDetailsLayout& Layout() const { return Layout_; }
    const TcxGridLevelTab* TabAt(TPoint point) const;
    TcxGridHitTest HitTestAt(TPoint point) const;
    void Paint(TcxCanvas& canvas) const; // later paintings leave its area alone

    // Some looks highlight the tab under the mouse. No point: the mouse has left.
    void TrackMouse(std::optional<TPoint> point);

private:
    TcxGridDetailsSettings Settings() const;
    TcxControl* Window() const; // in which it lies
    void CutSite() const;
    void PaintAll(TcxCanvas& canvas) const;
    void PaintTabs(TcxCanvas& canvas) const;

    QPointer<TcxCustomGrid> Grid_;
    QPointer<TcxGridLevel> Level_; // whose children are shown
    TcxCustomGridRecord Master_;   // none: the whole grid
    TcxGridDetailsLayout Layout_;
    TRect Room_;
    QPointer<TcxCustomGridView> ShownView_;
    QPointer<TcxGridLevel> HotTab_;
};
