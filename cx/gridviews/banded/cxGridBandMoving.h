#pragma once

#include "cxGridBandedColumn.h"
#include "cxGridColumnMoving.h"

// Where a column that is dragged over the headers would land, counted among what is visible.
struct TcxGridBandedColumnContainerZone {
    QPointer<TcxGridBand> Band; // null: nowhere
    TcxGridBandRows::TPlace Place;
    bool IsNewRow = false; // before that row, it gets one of its own
};

// Moves a column into another band, into another row there, or into a new one.
class TcxGridBandedColumnHeaderMovingObject : public TcxGridColumnHeaderMovingObject {
public:
    TcxGridBandedColumnHeaderMovingObject(TcxGridBandedTableView& view, const TcxGridHitTest& press);

protected:
    int HeaderZoneAt(TPoint point) override; // 0 stands for the zone that was found last
    bool MayLandAt(int) const override;
    bool ChangesHeaderPosition(int) const override;
    TRect HeaderPlace(int) const override;
    void MoveToHeaderZone(int) override;
    std::vector<int> HeaderPosition() const override;
    bool ArrowsPointDown() const override { return !(IsOverHeaders() && Zone_.IsNewRow); }
    TRect ArrowRoom() const override;

private:
    TcxGridBandedColumn* Column() const;
    bool IsOverHeaders() const { return Place().Container == TcxGridContainer::Header; }

    TcxGridBandedColumnContainerZone Zone_;
};

// Moves a band among those that are fixed at the same edge, hides it and shows it again.
class TcxGridBandHeaderMovingObject : public TcxCustomGridMovingObject {
public:
    TcxGridBandHeaderMovingObject(TcxGridBandedTableView& view, const TcxGridHitTest& press);

protected:
    void StartDragging() override;
    TcxGridDraggedPicture TakePicture() override;
    bool FindPlace(TPoint point) override;
    std::optional<TRect> PlaceToPointAt() const override;
    TRect ArrowRoom() const override;
    bool CanRemove() const override;
    void Drop() override;

private:
    TcxGridBandedTableView* Table() const;
    int PositionAt(TPoint point) const;
    bool ChangesPosition() const;
    int TargetIndex() const;

    const TcxGridHitTest Press_;
    QPointer<TcxGridBand> Band_;
    int Position_ = -1; // among the visible bands; -1: elsewhere
};
