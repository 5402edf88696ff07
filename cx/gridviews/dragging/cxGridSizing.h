#pragma once

#include "cxDragAndDrop.h"
#include "cxGridLayout.h"

class TcxGridTableView;

// Sizes something by an edge of it. A line shows where the edge would be.
class TcxCustomGridSizingObject : public TcxDragAndDropObject {
public:
    TcxCustomGridSizingObject(TcxGridTableView& view, TPoint press);
    ~TcxCustomGridSizingObject() override;

    bool StartsAtOnce() const override { return true; }

protected:
    TcxGridTableView* View() const { return View_; } // null: it has gone meanwhile

    virtual bool IsHorizontal() const { return true; }
    virtual int Size() const = 0;                       // as it is
    virtual int LimitSize(int size) const = 0;          // to what it may be
    virtual TRect SizingLineBounds(int size) const = 0; // in the site
    virtual void ApplySize(int size) = 0;

    void StartDragging() override;
    void TrackDrag(TPoint point, bool& accepted) override;
    void StopDragging(bool accepted) override;
    TCursor CursorForAcceptance(bool) const override { return IsHorizontal() ? crcxHorzSize : crcxVertSize; }

private:
    int NewSize() const;
    void ShowLine();
    void HideLine();

    QPointer<TcxGridTableView> View_;
    const TPoint Press_;
    TPoint Point_;
    int StartSize_ = 0;
    int Line_ = 0; // 0: it isn't shown
};

class TcxGridColumnHorzSizingObject : public TcxCustomGridSizingObject {
public:
    TcxGridColumnHorzSizingObject(TcxGridTableView& view, const TcxGridHitTest& press)
        : TcxCustomGridSizingObject(view, press.Pos), Column_(press.Item) {}

protected:
    int Size() const override;
    int LimitSize(int size) const override;
    TRect SizingLineBounds(int size) const override;
    void ApplySize(int size) override;

private:
    const TcxGridItemPlace* Place() const;

    QPointer<TcxCustomGridTableItem> Column_;
};

// Sizes the rows of all records, or of all groups, by the edge of one.
class TcxGridRowSizingObject : public TcxCustomGridSizingObject {
public:
    TcxGridRowSizingObject(TcxGridTableView& view, const TcxGridHitTest& press)
        : TcxCustomGridSizingObject(view, press.Pos), Row_(press.Record) {}

protected:
    bool IsHorizontal() const override { return false; }
    int Size() const override;
    int LimitSize(int size) const override { return std::max(size, 0); } // 0: as its content needs it
    TRect SizingLineBounds(int size) const override;
    void ApplySize(int size) override;

private:
    const TcxGridRowPlace* Place() const;

    TcxCustomGridRecord Row_;
};

void SetRowHeight(TcxGridTableView& view, const TcxCustomGridRecord& row, int height);
