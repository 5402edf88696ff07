#include "cxDBDataFilter.h"

#include "DataSets.h"
#include "Guards.h"
#include "cxDBData.h"
#include "cxDateUtils.h"
#include "cxSavingEdits.h"
#include "cxVariants.h"

// Operators

namespace {

class TcxFilterSQLNullOperator : public TcxFilterNullOperator {
public:
    using TcxFilterNullOperator::TcxFilterNullOperator;
    QString OperatorSymbol() const override { return QStringLiteral("IS"); }
};

class TcxFilterSQLNotNullOperator : public TcxFilterNotNullOperator {
public:
    using TcxFilterNotNullOperator::TcxFilterNotNullOperator;
    QString OperatorSymbol() const override { return QStringLiteral("IS NOT"); }
};

class TcxDBDataFilterCriteriaItem : public TcxDataFilterCriteriaItem {
protected:
    std::unique_ptr<TcxFilterOperator> MakeOperator() override {
        auto op = TcxDataFilterCriteriaItem::MakeOperator();
        const TDataSet* dataSet = static_cast<TcxDBDataController&>(Controller()).DataSet();
        auto* adapter =
            dataSet ? qobject_cast<TcxDBFilterOperatorAdapter*>(FilterOperatorAdapters().Find(*dataSet))
                    : nullptr;
        return adapter ? adapter->ReplaceOperator(std::move(op), *this, *dataSet) : std::move(op);
    }
};

} // namespace

std::unique_ptr<TcxFilterOperator>
TcxDBFilterOperatorAdapter::ReplaceOperator(std::unique_ptr<TcxFilterOperator> op,
                                            TcxFilterCriteriaItem& item, const TDataSet& dataSet) {
    if (!QString(dataSet.metaObject()->className()).contains("Query", Qt::CaseInsensitive))
        return op;
    if (dynamic_cast<TcxFilterNotNullOperator*>(op.get()))
        return std::make_unique<TcxFilterSQLNotNullOperator>(item);
    if (dynamic_cast<TcxFilterNullOperator*>(op.get()))
        return std::make_unique<TcxFilterSQLNullOperator>(item);
    return op;
}

TcxDBAdapterList& FilterOperatorAdapters() {
    static TcxDBAdapterList list = [] {
        TcxDBAdapterList standard;
        standard.Register(ClassOf<TDataSet>::Of(),
                          ClassOf<TcxDBAdapterItem>::Of<TcxDBFilterOperatorAdapter>());
        return standard;
    }();
    return list;
}

// The filter

TcxDBDataController& TcxDBDataFilterCriteria::Controller() const {
    return static_cast<TcxDBDataController&>(TcxDataFilterCriteria::Controller());
}

std::unique_ptr<TcxFilterCriteriaItem> TcxDBDataFilterCriteria::MakeItem() {
    return std::make_unique<TcxDBDataFilterCriteriaItem>();
}

void TcxDBDataFilterCriteria::Assign(const TPersistent* source) {
    Update([&] {
        TcxDataFilterCriteria::Assign(source);
        if (const auto* filter = qobject_cast<const TcxDBDataFilterCriteria*>(source)) {
            SetAutoDataSetFilter(filter->AutoDataSetFilter_);
            SetIgnoreOrigin(filter->IgnoreOrigin_);
        }
    });
}

void TcxDBDataFilterCriteria::ResetToDefaults() {
    Update([this] {
        TcxDataFilterCriteria::ResetToDefaults();
        SetAutoDataSetFilter(false);
        SetIgnoreOrigin(true);
    });
}

void TcxDBDataFilterCriteria::CopyEvents(const TcxFilterCriteria& source) {
    TcxDataFilterCriteria::CopyEvents(source);
    if (const auto* filter = qobject_cast<const TcxDBDataFilterCriteria*>(&source)) {
        OnBeforeChange = filter->OnBeforeChange;
        OnFormatFilterTextValue = filter->OnFormatFilterTextValue;
    }
}

// Dates in text columns are written as "2026-12-30", so that they sort by day.
void TcxDBDataFilterCriteria::AdjustValueText(const TcxFilterCriteriaItem& item, const TVariant& value,
                                              QString& text) const {
    const auto* field = static_cast<const TcxDBDataField*>(item.ItemLink().Field());
    if (IsDateVariant(value) && field && field->Field() && field->Field()->DataType() == ftString) {
        const TDateTime moment = value.ToDate();
        const QString time = TimePartOf(moment) == 0 ? "" : " hh':'nn':'ss";
        const QString form = DayNumberOf(moment) == 0 ? "hh':'nn':'ss" : "yyyy'-'mm'-'dd" + time;
        text = "'" + FormatDateTime(form, moment) + "'";
    }
    OnFormatFilterTextValue(const_cast<TcxDBDataFilterCriteria*>(this), value, text);
}

void TcxDBDataFilterCriteria::SetAutoDataSetFilter(bool value) {
    if (value == AutoDataSetFilter_ || !SaveEdited(Controller()))
        return;
    AutoDataSetFilter_ = value;
    NoteChange();
}

void TcxDBDataFilterCriteria::DataModeChanged() {
    if (DataSetFilters_ != AutoFilterApplies() && HasStoredData())
        NoteChange();
}

void TcxDBDataFilterCriteria::SetIgnoreOrigin(bool value) {
    if (value == IgnoreOrigin_ || !SaveEdited(Controller()))
        return;
    IgnoreOrigin_ = value;
    NoteChange();
}

// With SmartRefresh an edited record is read alone, and would escape the dataset's filter.
bool TcxDBDataFilterCriteria::AutoFilterApplies() const {
    return AutoDataSetFilter_ && !Controller().Provider().SmartRefreshActive();
}

// While the dataset has the filter of another view, the controller filters by this one.
bool TcxDBDataFilterCriteria::IsFilterApplied() const {
    const TDataSet* dataSet = Controller().DataSet();
    const bool dataSetFilters =
        AutoFilterApplies() && dataSet && dataSet->Filtered() && dataSet->Filter() == GivenFilter_;
    return TcxDataFilterCriteria::IsFilterApplied() && !OnBeforeChange && !dataSetFilters;
}

void TcxDBDataFilterCriteria::CriteriaChanged() {
    const DestroyGuard gone(this);
    const auto dataSet = [this] { return Controller().DataSet(); };
    if (IsBeingFreed() || Controller().IsBeingFreed())
        return;
    if (Controller().IsDestroying()) { // its columns go: the dataset doesn't keep their filter
        if (dataSet())
            UnfilterDataSet();
        return;
    }
    DataSetFilters_ = AutoFilterApplies();
    PrepareOperators();
    OrTakeBack([&] {
        WhileAlive(
            this, [this] { Controller().EnsureBrowseMode(); },
            [&] {
                if (OnBeforeChange && !Controller().OwnerLoading())
                    OnBeforeChange(this, dataSet(), BuildFilterExpression());
            },
            [&] {
                if (dataSet())
                    FilterDataSet();
            });
    });
    if (!gone.Fired())
        TcxDataFilterCriteria::CriteriaChanged();
    if (!gone.Fired() && Controller().Provider().FollowsFocus() && Controller().CurrentRecordIndex() == -1)
        Controller().RefreshFocus();
}

// The filter may have been set before the fields were known.
void TcxDBDataFilterCriteria::DataSetOpened() {
    if (Active() && Root().ItemCount() > 0)
        FilterDataSet();
}

// Removes the filter that was set here. A view in grid mode cannot filter by itself: its filter comes back.
void TcxDBDataFilterCriteria::UnfilterDataSet() {
    TDataSet& dataSet = *Controller().DataSet();
    const QString given = std::exchange(GivenFilter_, {});
    if (given.isEmpty() || dataSet.Filter() != given)
        return;
    for (const TcxDBDataProvider* each : Controller().Provider().Siblings()) {
        TcxDBDataFilterCriteria& filter = *each->Controller().Filter();
        if (each->GridModeActive() && filter.Active() && !filter.GivenFilter_.isEmpty())
            return filter.FilterDataSet();
    }
    dataSet.SetFiltered(false);
}

void TcxDBDataFilterCriteria::FilterDataSet() {
    if (!AutoFilterApplies())
        return UnfilterDataSet();
    TDataSet& dataSet = *Controller().DataSet();
    if (!dataSet.Active()) {
        dataSet.SetFiltered(false);
        return;
    }
    const QString text = BuildFilterExpression();
    const TFilterOptions options = Options() & fcoCaseInsensitive ? foCaseInsensitive : TFilterOptions();
    const bool filtered = Active() && !text.isEmpty();
    GivenFilter_ = text;
    if (dataSet.Filter() == text && dataSet.FilterOptions() == options && dataSet.Filtered() == filtered)
        return;
    WithControlsDisabled(dataSet, [&] {
        WhileAlive(
            &dataSet, [&] { dataSet.SetFilter(text); }, [&] { dataSet.SetFilterOptions(options); },
            [&] { dataSet.SetFiltered(filtered); });
    });
}
