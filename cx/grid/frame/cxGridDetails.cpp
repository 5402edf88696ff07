#include "cxGridDetails.h"

#include "cxControlRoutines.h"
#include "cxGrid.h"
#include "cxGridCustomTableView.h"
#include "cxGridRecordDetails.h"

namespace {

constexpr int EmptyHeight = 100; // without a view
constexpr int TabTextIndent = GridCellTextOffset + 5;

TRect WithoutEdges(const TRect& rect, TcxBorders borders, int width) {
    return {rect.Left + (borders & bLeft ? width : 0), rect.Top + (borders & bTop ? width : 0),
            rect.Right - (borders & bRight ? width : 0), rect.Bottom - (borders & bBottom ? width : 0)};
}

} // namespace

TcxGridDetailsArea::TcxGridDetailsArea(TcxCustomGrid& grid) : Grid_(&grid), Level_(grid.RootLevel()) {}

TcxGridDetailsArea::TcxGridDetailsArea(const TcxCustomGridRecord& master)
    : Grid_(master.GridView()->Grid()), Level_(master.GridView()->Level()), Master_(master) {}

TcxGridLevel* TcxGridDetailsArea::ActiveLevel() const {
    return Master_ ? Master_.Details().ActiveLevel() : Grid_->ActiveLevel();
}

TcxCustomGridView* TcxGridDetailsArea::ActiveView() const {
    return Master_ ? Master_.Details().ActiveView() : Grid_->ActiveView();
}

TcxCustomGridView* TcxGridDetailsArea::ShownView() const {
    return ShownView_;
}

void TcxGridDetailsArea::ActivateLevel(TcxGridLevel* level) const {
    if (Master_)
        Master_.Details().SetActiveIndex(level->IndexInParent());
    else
        level->Activate(true);
}

// Places. Styles and views are asked for by events, after which all may have gone.

TcxGridDetailsSettings TcxGridDetailsArea::Settings() const {
    if (!Level_)
        return {};
    const TcxGridLevelOptions& options = *Level_->Options();
    TcxGridDetailsSettings settings;
    settings.TabsPosition = options.DetailTabsPosition();
    settings.FrameWidth = options.DetailFrameWidth();
    settings.TabEdgeWidth = Grid_->PainterClass()->TabEdgeWidth(settings.TabsPosition == dtpLeft);
    if (settings.TabsPosition == dtpNone)
        return settings;
    const TcxGridLevel* active = ActiveLevel();
    const auto visible = Level_->VisibleChildren();
    for (const auto& level : std::vector<QPointer<TcxGridLevel>>(visible.begin(), visible.end())) {
        const TcxViewParams params = level ? Level_->Styles()->TabParams(level) : TcxViewParams();
        if (!Level_)
            return {};
        if (!level)
            continue;
        TcxCanvas& canvas = Grid_->DrawingCanvas();
        const int height = canvas.MeasureFontHeight(*params.Font);
        settings.Tabs.push_back(
            {level, {canvas.MeasureTextWidth(level->Caption()), height}, level == active});
    }
    return settings;
}

TcxGridDetailsSize TcxGridDetailsArea::MeasureIn(TSize room) const {
    const TcxGridDetailsSettings settings = Settings();
    const QPointer<TcxCustomGridView> view = Level_ ? ActiveView() : nullptr;
    if (!Level_)
        return {};
    const int limit = Level_->LimitDetailHeight(room.Height);
    const int most = Level_->LimitDetailHeight(TRect::Farthest);
    const TRect viewRoom = BuildDetailsLayout(settings, {0, 0, room.Width, limit}).View;
    TcxGridDetailsSize size{.Size = {room.Width, EmptyHeight}};
    if (view)
        size = view->MeasureIn(viewRoom.Size());
    const int height = std::max(size.Size.Height + limit - viewRoom.Height(), HeightOfTabColumn(settings));
    // A view that can't do with the room reaches beyond it, as far as the level allows. What the level cuts
    // off isn't seen by scrolling the master either.
    const bool isOver = size.Size.Height > viewRoom.Height();
    return {.Size = {room.Width, std::min(height, isOver ? most : limit)},
            .IsCut = limit < most && (size.IsCut || isOver)};
}

TcxControl* TcxGridDetailsArea::Window() const {
    return Master_ ? static_cast<TcxControl*>(Master_.GridView()->Site()) : Grid_;
}

void TcxGridDetailsArea::Place(const TRect& bounds, const TRect& room) {
    Layout_ = BuildDetailsLayout(Settings(), bounds);
    Room_ = room;
    ShownView_ = Level_ ? ActiveView() : nullptr;
    if (ShownView_)
        ShownView_->ShowSite(Window());
    if (ShownView_)
        ShownView_->Site()->SetBoundsRect(Layout_.View);
    if (ShownView_)
        CutSite();
    if (Level_)
        TrackMouse(Window()->ScreenToClient(GetMousePosition()));
}

void TcxGridDetailsArea::CutSite() const {
    const TRect seen = Layout_.View.Intersected(Room_);
    const TPoint corner = Layout_.View.TopLeft();
    const HWND site = ShownView_->Site()->HandleAllocated() ? ShownView_->Site()->Handle() : NoWindow;
    SetWindowRegion(site, seen == Layout_.View ? std::nullopt
                                               : std::optional<QRegion>(seen.Moved(-corner.X, -corner.Y)));
}

void TcxGridDetailsArea::TrackMouse(std::optional<TPoint> point) {
    const TcxGridLevelTab* tab = point ? TabAt(*point) : nullptr;
    TcxGridLevel* level =
        tab && Grid_->PainterClass()->NativeTabSideInset(TcxSide::Left) ? tab->Level : nullptr;
    if (std::exchange(HotTab_, level) != level)
        Window()->InvalidateArea(Layout_.Tabs);
}

const TcxGridLevelTab* TcxGridDetailsArea::TabAt(TPoint point) const {
    const auto found = std::ranges::find_if(Layout_.LevelTabs, [&](const TcxGridLevelTab& tab) {
        return tab.Level && tab.Bounds.Contains(point);
    });
    return found == Layout_.LevelTabs.end() ? nullptr : &*found;
}

TcxGridHitTest TcxGridDetailsArea::HitTestAt(TPoint point) const {
    if (ShownView_ && Layout_.View.Contains(point))
        return ShownView_->HitTestAt(point - Layout_.View.TopLeft());
    TcxGridHitTest hit;
    hit.Pos = point;
    hit.GridView = Master_.GridView();
    if (const TcxGridLevelTab* tab = TabAt(point)) {
        hit.HitCode = ghtLevelTab;
        hit.Level = tab->Level;
        hit.Record = Master_;
    }
    return hit;
}

// Painting

void TcxGridDetailsArea::Paint(TcxCanvas& canvas) const {
    const TRect seen = Layout_.Bounds.Intersected(Room_);
    if (!Level_ || !canvas.IsAreaVisible(seen))
        return;
    {
        const TcxClipScope clip(canvas);
        canvas.NarrowClipRect(seen);
        PaintAll(canvas);
    }
    canvas.CutClipRect(seen);
}

void TcxGridDetailsArea::PaintAll(TcxCanvas& canvas) const {
    canvas.PaintFrameSides(Layout_.Frame, Level_->Options()->EffectiveFrameColor(),
                           Level_->Options()->DetailFrameWidth());
    if (!Layout_.Tabs.Empty())
        PaintTabs(canvas);
    if (Level_)
        canvas.FillColor(Layout_.View, Grid_->Color());
}

void TcxGridDetailsArea::PaintTabs(TcxCanvas& canvas) const {
    const TcxPainter painter = Grid_->PainterClass();
    const bool column = Level_->Options()->DetailTabsPosition() == dtpLeft;
    const TcxClipScope clip(canvas);
    canvas.NarrowClipRect(Layout_.Tabs);
    canvas.FillColor(Layout_.Tabs, Level_->Styles()->TabsBackgroundParams().Color);
    painter->PaintTabStrip(canvas, Layout_.Strip, column ? bLeft | bTop | bBottom : bLeft | bTop | bRight,
                           column);
    for (const TcxGridLevelTab& tab : Layout_.LevelTabs) {
        if (!tab.Level)
            continue;
        const TcxViewParams params = Level_->Styles()->TabParams(tab.Level);
        if (!Level_)
            return;
        if (!tab.Level)
            continue;
        if (painter->NativeTabInset(column)) {
            painter->PaintTab(canvas, {.Bounds = tab.Bounds,
                                       .Borders = tab.Borders,
                                       .Text = tab.Level->Caption(),
                                       .State = tab.Active             ? cxbsPressed
                                                : tab.Level == HotTab_ ? cxbsHot
                                                                       : cxbsNormal,
                                       .Vertical = column,
                                       .Font = params.Font,
                                       .TextColor = params.TextColor,
                                       .BkColor = params.Color});
            continue;
        }
        const int edge = painter->TabEdgeWidth(column);
        const TRect inner = WithoutEdges(tab.Bounds, tab.Borders, edge);
        canvas.FillColor(inner, params.Color);
        canvas.ReplaceFont(*params.Font);
        canvas.WrappedFont().SetColor(params.TextColor);
        canvas.WrappedBrush().SetStyle(bsClear);
        canvas.PaintText(tab.Level->Caption(), inner.Inflated(-TabTextIndent, -GridCellTextOffset),
                         tfSingleLine | (column ? tfVCenter : tfTop));
        for (const auto& [side, strip] :
             {std::pair(TcxSide::Left, TRect{tab.Bounds.Left, tab.Bounds.Top, inner.Left, tab.Bounds.Bottom}),
              {TcxSide::Top, {inner.Left, tab.Bounds.Top, inner.Right, inner.Top}},
              {TcxSide::Right, {inner.Right, tab.Bounds.Top, tab.Bounds.Right, tab.Bounds.Bottom}},
              {TcxSide::Bottom, {inner.Left, inner.Bottom, inner.Right, tab.Bounds.Bottom}}})
            if (!strip.Empty())
                painter->PaintTabEdge(canvas, strip, side, tab.Borders, column);
    }
}
