#pragma once

#include "cxDBData.h"
#include "cxLookupGrid.h"

// One column of a lookup grid, which shows a field of the list's dataset.
class TcxLookupDBGridColumn : public TcxLookupGridColumn {
    Q_OBJECT
    Q_PROPERTY(QString FieldName READ FieldName WRITE SetFieldName)

public:
    Q_INVOKABLE TcxLookupDBGridColumn() = default;
    void Assign(const TPersistent* source) override;

    QString FieldName() const;
    void SetFieldName(const QString& name);
    TField* Field() const; // null while there is none
    void BindFieldDefaults();

protected:
    QString DefaultCaption() const override;
    int DefaultWidth() const override;
    TcxEditRepositoryItem* DefaultRepositoryItem() const override;
    Owned<TcxCustomEditDefaultValuesProvider> CreateDefaultValuesProvider() override;

private:
    TcxDBDataController* DataController() const; // null without a grid
};

class TcxLookupDBGridColumns : public TcxLookupGridColumns {
    Q_OBJECT

public:
    TcxLookupDBGridColumn* Items(int index) const {
        return static_cast<TcxLookupDBGridColumn*>(TcxLookupGridColumns::Items(index));
    }
    TcxLookupDBGridColumn* Add() { return static_cast<TcxLookupDBGridColumn*>(TcxLookupGridColumns::Add()); }
    TcxLookupDBGridColumn* ColumnByFieldName(const QString& name) const; // null when there is none
};

// A lookup grid whose rows are the records of a dataset. Its focus leaves the dataset's cursor alone.
class TcxCustomLookupDBGrid : public TcxCustomLookupGrid {
    Q_OBJECT

public:
    TcxDBDataController* DataController() const {
        return static_cast<TcxDBDataController*>(TcxCustomLookupGrid::DataController());
    }
    TcxLookupDBGridColumns* Columns() const {
        return static_cast<TcxLookupDBGridColumns*>(TcxCustomLookupGrid::Columns());
    }
    void SetColumnFieldNames(const QString& names); // one column for each, as "a;b"

    TDataSource* DataSource() const { return DataController()->DataSource(); }
    void SetDataSource(TDataSource* source) { DataController()->SetDataSource(source); }
    QString KeyFieldNames() const { return DataController()->KeyFieldNames(); }
    void SetKeyFieldNames(const QString& names) { DataController()->SetKeyFieldNames(names); }

protected:
    ClassOf<TcxLookupGridColumn> ColumnClass() const override;
    Owned<TcxLookupGridColumns> CreateColumns() override;
    Owned<TcxCustomDataController> CreateDataController() override;
    void DataChanged() override;

    void FillScrollBarData() override;
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override;

private:
    bool ScrollsThroughDataSet() const; // of which it holds only a part
};

class TcxLookupDBGrid : public TcxCustomLookupDBGrid {
    Q_OBJECT
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString KeyFieldNames READ KeyFieldNames WRITE SetKeyFieldNames)
    Q_PROPERTY(TcxLookupDBGridColumns* Columns READ Columns WRITE SetColumns)
    Q_PROPERTY(TcxLookupGridOptions* Options READ Options WRITE SetOptions)

public:
    Q_INVOKABLE TcxLookupDBGrid() = default;

    void SetColumns(const TcxLookupDBGridColumns* columns) { Columns()->Assign(columns); }
};
