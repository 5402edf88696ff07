#pragma once

#include "GridFixture.h"
#include "cxGridBandedTableView.h"

// A form filled by a grid with a banded table that has neither bands nor columns yet.
class BandedTest : public GridTest {
protected:
    BandedTest() { MakeBandedTable(); }
    void MakeBandedTable() { // in place of the grid's other one
        Free(Table);
        Bands = New<TcxGridBandedTableView>(Form.get());
        Table = Bands;
        Table->SetParentComponent(Grid);
        Grid->ActiveLevel()->SetGridView(Table);
    }

    TcxGridBand* AddBand(const QString& caption = {}, TcxGridBandFixedKind kind = fkNone) {
        TcxGridBand* band = Bands->Bands()->Add();
        band->SetCaption(caption);
        band->SetFixedKind(kind);
        return band;
    }
    // At the end of a row, which may be a new one.
    TcxGridBandedColumn* AddTo(TcxGridBand* band, const QString& caption, int row = 0) {
        TcxGridBandedColumn* column = Bands->CreateColumn();
        column->SetCaption(caption);
        column->Position()->SetBandIndex(band->Index());
        column->Position()->SetRowIndex(row);
        return column;
    }
    // Its columns as "A B / C".
    static QString Arrangement(const TcxGridBand* band) {
        QStringList rows;
        for (const TcxGridBandRow& row : band->Rows().All()) {
            QStringList captions;
            for (const TcxGridBandedColumn* column : row.Columns)
                captions << column->Caption();
            rows << captions.join(' ');
        }
        return rows.join(" / ");
    }

    QPointer<TcxGridBandedTableView> Bands;
};
