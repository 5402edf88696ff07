#pragma once

#include "cxGraphics.h"
#include "cxGridLayout.h"
#include "cxGridLevel.h"

class TcxControl;
class TcxCustomGrid;

// What the places of tabs and a view follow from.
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
    TRect Strip; // of the page that the tabs belong to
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
    TcxCustomGridView* ShownView() const;  // since it was placed
    void ActivateLevel(TcxGridLevel* level) const;

    TcxGridDetailsSize MeasureIn(TSize room) const; // what it would take of this
    // With the active view. Of both no more is seen than lies in the room.
    void Place(const TRect& bounds, const TRect& room);
    const TcxGridDetailsLayout& Layout() const { return Layout_; }
    const TcxGridLevelTab* TabAt(TPoint point) const;
    TcxGridHitTest HitTestAt(TPoint point) const;
    void Paint(TcxCanvas& canvas) const; // and cuts out what it painted

    // Some looks tell which tab the mouse is over. No point: it has left.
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
