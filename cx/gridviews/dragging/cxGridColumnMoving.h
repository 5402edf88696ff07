#pragma once

#include "cxGridColumn.h"
#include "cxGridMoving.h"

// Moves a column: among the headers, to the groups and back, into the customization form and out of it.
class TcxGridColumnHeaderMovingObject : public TcxCustomGridMovingObject {
public:
    TcxGridColumnHeaderMovingObject(TcxGridTableView& view, const TcxGridHitTest& press);

protected:
    TcxGridColumn* Column() const; // null: it has gone meanwhile

    // Where it would land: before the header with that number. Negative: only the container counts.
    struct TPlace {
        TcxGridContainer Container = TcxGridContainer::None;
        int Zone = -1;
    };
    const TPlace& Place() const { return Place_; }
    virtual int HeaderZoneAt(TPoint point);
    virtual bool MayLandAt(int zone) const {
        Q_UNUSED(zone)
        return true;
    }
    virtual TRect HeaderPlace(int zone) const;
    virtual bool ChangesHeaderPosition(int zone) const;
    virtual void MoveToHeaderZone(int zone);
    virtual std::vector<int> HeaderPosition() const { return {Column()->VisibleIndex()}; }

    void StartDragging() override;
    TcxGridDraggedPicture TakePicture() override;
    bool FindPlace(TPoint point) override;
    std::optional<TRect> PlaceToPointAt() const override;
    bool CanRemove() const override;
    void Drop() override;

private:
    bool ChangesPosition() const;
    TRect GroupPlace(int zone) const;
    void DropOnHeader();
    void DropOnGroups();
    void Remove();

    const TcxGridHitTest Press_;
    QPointer<TcxCustomGridTableItem> Column_;
    TPlace Place_;
};
