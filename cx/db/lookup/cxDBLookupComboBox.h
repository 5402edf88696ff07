#pragma once

#include "cxDBLookupEdit.h"
#include "cxEditOf.h"

class TcxLookupComboBoxProperties : public TcxCustomDBLookupEditProperties {
    Q_OBJECT
    Q_PROPERTY(bool GridMode READ GridMode WRITE SetGridMode)
    Q_PROPERTY(TcxLookupDBGridColumns* ListColumns READ ListColumns WRITE SetListColumns)
    Q_PROPERTY(TcxLookupGridOptions* ListOptions READ ListOptions WRITE SetListOptions)
    Q_PROPERTY(TDataSource* ListSource READ ListSource WRITE SetListSource)
    Q_PROPERTY(TNotifyEvent OnSortingChanged READ OnSortingChanged WRITE SetOnSortingChanged)

public:
    Q_INVOKABLE TcxLookupComboBoxProperties() = default;

    bool GridMode() const { return IsCachedLookup(); } // only some of the records are loaded
    void SetGridMode(bool gridMode) { SetCachedLookup(gridMode); }
    TcxLookupDBGridColumns* ListColumns() const { return ListGrid()->Columns(); }
    void SetListColumns(const TcxLookupDBGridColumns* columns);
    TcxLookupGridOptions* ListOptions() const { return ListGrid()->Options(); }
    void SetListOptions(const TcxLookupGridOptions* options) { ListGrid()->SetOptions(options); }
    TDataSource* ListSource() const { return IsDefinedByField() ? nullptr : ListGrid()->DataSource(); }
    void SetListSource(TDataSource* source);
    const TNotifyEvent& OnSortingChanged() const { return ListDataController().OnSortingChanged; }
    void SetOnSortingChanged(const TNotifyEvent& event) { ListDataController().OnSortingChanged = event; }

    ClassOf<TcxCustomEdit> EditControlClass() const override;

protected:
    void AssignSettings(const TcxCustomEditProperties& source) override;
};

class TcxCustomLookupComboBox : public TcxEditOf<TcxCustomDBLookupEdit, TcxLookupComboBoxProperties> {
    Q_OBJECT
};

// A text that stands for a record of another dataset, and the list to choose it from.
class TcxLookupComboBox : public TcxCustomLookupComboBox {
    Q_OBJECT
    Q_PROPERTY(TcxLookupComboBoxProperties* Properties READ PublishedProperties WRITE SetProperties)

public:
    Q_INVOKABLE TcxLookupComboBox() = default;
};
