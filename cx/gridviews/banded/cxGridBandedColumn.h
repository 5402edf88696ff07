#pragma once

#include "cxGridBands.h"
#include "cxGridColumn.h"

class TcxGridBandedColumn;
class TcxGridBandedTableView;

// Where a column stands: in which band, in which of its rows, at which place there. Each is -1 for a column
// that stands nowhere, which is not seen.
class TcxGridBandedColumnPosition : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int BandIndex READ BandIndex WRITE SetBandIndex)
    Q_PROPERTY(int ColIndex READ ColIndex WRITE SetColIndex)
    Q_PROPERTY(int LineCount READ LineCount WRITE SetLineCount)
    Q_PROPERTY(int RowIndex READ RowIndex WRITE SetRowIndex)

public:
    void Create(TcxGridBandedColumn* column) { Column_ = column; }
    TPersistent* GetOwner() const override;
    void Assign(const TPersistent* source) override;

    TcxGridBand* Band() const { return Band_; } // null: none
    int BandIndex() const { return Band_ ? Band_->Index() : -1; }
    void SetBandIndex(int index); // to the end of its first row
    int RowIndex() const { return Band_ ? Band_->Rows().PlaceOf(Column_).Row : -1; }
    void SetRowIndex(int index); // to its end; behind the last row: to a new one
    int ColIndex() const { return Band_ ? Band_->Rows().PlaceOf(Column_).Col : -1; }
    void SetColIndex(int index);                  // before the column that is there now
    TcxGridBandRows::TPlace VisiblePlace() const; // among the rows and columns that are visible
    int LineCount() const { return LineCount_; }  // its height
    void SetLineCount(int count);

private:
    friend class TcxGridBand;
    friend class TcxGridBandedColumn;
    friend class TcxGridBandedTableView;

    // What a form or a stored layout asks for. It waits until all columns are there.
    struct TWish {
        std::optional<int> Band, Row, Col;
    };

    TcxGridBandedTableView* View() const;
    void Join(TcxGridBand* band);   // null: none
    void MoveTo(TcxGridBand* band); // without telling the view
    void PutInto(int row, int col);
    void JoinWantedBand();

    TcxGridBandedColumn* Column_ = nullptr;
    TcxGridBand* Band_ = nullptr;
    int LineCount_ = 1;
    TWish Wish_;
};

class TcxGridBandedColumnOptions : public TcxGridColumnOptions {
    Q_OBJECT
    Q_PROPERTY(bool VertSizing READ VertSizing WRITE SetVertSizing)

public:
    void Assign(const TPersistent* source) override;

    bool VertSizing() const { return VertSizing_; }
    void SetVertSizing(bool allowed);

private:
    bool VertSizing_ = true;
};

// Its band's style of cells comes before the view's.
class TcxGridBandedColumnStyles : public TcxGridColumnStyles {
    Q_OBJECT

protected:
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;
};

// A column that stands in a band.
class TcxGridBandedColumn : public TcxGridColumn {
    Q_OBJECT
    Q_PROPERTY(TcxGridBandedColumnOptions* Options READ Options WRITE SetOptions)
    Q_PROPERTY(TcxGridBandedColumnPosition* Position READ Position WRITE SetPosition)
    Q_PROPERTY(TcxGridBandedColumnStyles* Styles READ Styles WRITE SetStyles)

public:
    Q_INVOKABLE TcxGridBandedColumn() = default;
    void Create(TComponent* owner) override;
    void Assign(const TPersistent* source) override;

    TcxGridBandedTableView* GridView() const;
    TcxGridBandedColumnOptions* Options() const {
        return static_cast<TcxGridBandedColumnOptions*>(TcxGridColumn::Options());
    }
    TcxGridBandedColumnPosition* Position() const { return Position_.get(); }
    void SetPosition(const TcxGridBandedColumnPosition* position) { Position_->Assign(position); }
    TcxGridBandedColumnStyles* Styles() const {
        return static_cast<TcxGridBandedColumnStyles*>(TcxGridColumn::Styles());
    }

    bool IsVisibleForLayout() const override;
    bool ScrollsHorizontally() const override;
    bool VertSizingAllowed() const override;
    int LineCount() const override { return Position_->LineCount(); }
    bool HasPlace() const override { return Position_->Band(); }

    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;

protected:
    Owned<TcxCustomGridTableItemOptions> MakeOptions() override;
    Owned<TcxCustomGridTableItemStyles> MakeStyles() override;

private:
    friend class TcxGridBandedColumnPosition;

    Owned<TcxGridBandedColumnPosition> Position_;
};
