#pragma once

#include "cxGridCustomTableController.h"

class TcxGridCardView;

// The user's way through cards, and the edges that size them.
class TcxGridCardViewController : public TcxCustomGridTableController {
public:
    explicit TcxGridCardViewController(TcxGridCardView& view);

    void ScrollByLine(bool forward) override; // by a column of cards, or a row of them

    TCursor CursorAt(const TcxGridHitTest& hit) const override;
    bool HitTestStartsDrag(const TcxGridHitTest& hit) const override {
        return hit.HitCode == ghtCardSeparator;
    }
    std::unique_ptr<TcxDragAndDropObject> MakeDragObject(const TcxGridHitTest& press) override;
    bool TakesDialogKey(int key, TShiftState shift) const override;

protected:
    void HandleKey(int& key, TShiftState shift) override;
    bool IsRecordMovingKey(int key, bool focusMoved) const override;

private:
    TcxGridCardView& Cards() const;
    bool HandleItemKey(int key, TShiftState shift);
    void HandleCardKey(int key);
    void MoveAcross(bool forward);
    int RowBeside(int row, int top, bool forward) const; // in the next column; -1: none is seen
    void LeaveDetails(bool forward);
};

// Sizes all cards by the edge of one. They follow the mouse.
class TcxGridCardSizingObject : public TcxDragAndDropObject {
public:
    TcxGridCardSizingObject(TcxGridCardView& view, const TcxGridHitTest& press);

    bool StartsAtOnce() const override { return true; }

protected:
    void TrackDrag(TPoint point, bool& accepted) override;
    void StopDragging(bool accepted) override;
    TCursor CursorForAcceptance(bool) const override { return crHSplit; }

private:
    QPointer<TcxGridCardView> View_;
    const TcxGridHitTest Press_;
    const int OldWidth_;
};
