#include "cxGridLayout.h"

#include "cxGridCustomTableView.h"
#include "cxGridLevel.h"
#include "cxGridTableItem.h"

bool TcxGridHitTest::IsSameAs(const TcxGridHitTest& other) const {
    return HitCode == other.HitCode && GridView == other.GridView && Level == other.Level &&
           Record == other.Record && Item == other.Item && Container == other.Container &&
           Index == other.Index;
}

bool TcxGridHitTest::IsOnRecord() const {
    return HitCode == ghtRecord || HitCode == ghtCell || HitCode == ghtPreview || HitCode == ghtRowIndicator;
}

const TcxGridItemPlace* TcxGridLayout::PlaceOf(const TcxCustomGridTableItem* item) const {
    const auto found = std::find_if(Items.begin(), Items.end(),
                                    [&](const TcxGridItemPlace& place) { return place.Item == item; });
    return item && found != Items.end() ? &*found : nullptr;
}

const TcxGridRowPlace* TcxGridLayout::PlaceOfRow(int rowIndex) const {
    const auto found = std::find_if(Rows.begin(), Rows.end(), [&](const TcxGridRowPlace& place) {
        return place.Record.RowIndex() == rowIndex;
    });
    return found == Rows.end() ? nullptr : &*found;
}

TRect TcxGridLayout::CellBounds(const TcxGridRowPlace& row, const TcxGridItemPlace& item) const {
    return {item.CellLeft, row.Cells.Top, item.CellRight, row.Cells.Bottom};
}

TcxGridHitTest TcxGridLayout::HitTestAt(TPoint point) const {
    TcxGridHitTest hit;
    hit.Pos = point;
    if (Header.Contains(point)) {
        hit.HitCode = ghtHeader;
        for (const TcxGridItemPlace& item : Items)
            if (item.Header.Bounds.Contains(point)) {
                hit.HitCode = ghtColumnHeader;
                hit.Container = TcxGridContainer::Header;
                hit.Item = item.Item;
            }
        return hit;
    }
    for (const TcxGridRowPlace& row : Rows) {
        if (!row.Bounds.Contains(point) || !RowsArea.Contains(point))
            continue;
        hit.HitCode = ghtRecord;
        hit.Record = row.Record;
        for (const TcxGridItemPlace& item : Items)
            if (row.Kind != TcxGridRowKind::Group && CellBounds(row, item).Contains(point)) {
                hit.HitCode = ghtCell;
                hit.Item = item.Item;
            }
    }
    return hit;
}
