#pragma once

#include "cxDB.h"
#include "cxDataFilter.h"

class TcxDBDataController;

// The filter of a dataset-bound controller. It can leave the work to the dataset.
class TcxDBDataFilterCriteria : public TcxDataFilterCriteria {
    Q_OBJECT
    Q_PROPERTY(bool AutoDataSetFilter READ AutoDataSetFilter WRITE SetAutoDataSetFilter)
    Q_PROPERTY(QString DateTimeFormat READ DateTimeFormat WRITE SetDateTimeFormat)
    Q_PROPERTY(bool IgnoreOrigin READ IgnoreOrigin WRITE SetIgnoreOrigin)
    Q_PROPERTY(bool SupportedLike MEMBER SupportedLike)
    Q_PROPERTY(bool TranslateBetween MEMBER TranslateBetween)
    Q_PROPERTY(bool TranslateIn MEMBER TranslateIn)
    Q_PROPERTY(TcxDBDataFilterBeforeChangeEvent OnBeforeChange MEMBER OnBeforeChange)
    Q_PROPERTY(
        TcxDBDataFilterFormatFilterTextValueEvent OnFormatFilterTextValue MEMBER OnFormatFilterTextValue)

public:
    using TcxDBDataFilterBeforeChangeEvent =
        TEvent<TcxDBDataFilterCriteria*, TDataSet*, const QString&>; // the filter's text
    using TcxDBDataFilterFormatFilterTextValueEvent =
        TEvent<TcxDBDataFilterCriteria*, const TVariant&, QString&>;

    void Assign(const TPersistent* source) override;
    void ResetToDefaults() override;

    TcxDBDataController& Controller() const;

    bool AutoDataSetFilter() const { return AutoDataSetFilter_; } // the dataset filters
    void SetAutoDataSetFilter(bool value);
    bool IgnoreOrigin() const { return IgnoreOrigin_; } // filters name fields by FieldName, not by Origin
    void SetIgnoreOrigin(bool value);
    bool IsFilterApplied() const override;

    // A handler filters the dataset itself. The controller doesn't filter then.
    TcxDBDataFilterBeforeChangeEvent OnBeforeChange;
    TcxDBDataFilterFormatFilterTextValueEvent OnFormatFilterTextValue; // may change how a value is written

    void DataSetOpened();
    void DataModeChanged(); // checks whether the dataset or the controller has to filter now
    void CopyEvents(const TcxFilterCriteria& source) override;
    void AdjustValueText(const TcxFilterCriteriaItem& item, const TVariant& value,
                         QString& text) const override;

protected:
    std::unique_ptr<TcxFilterCriteriaItem> MakeItem() override;
    void CriteriaChanged() override;

private:
    bool AutoFilterApplies() const;
    void FilterDataSet(); // or removes the filter once it no longer applies
    void UnfilterDataSet();

    bool AutoDataSetFilter_ = false;
    bool DataSetFilters_ = false; // AutoFilterApplies() at the last change
    QString GivenFilter_;         // to the dataset
    bool IgnoreOrigin_ = true;
};

// Puts operators into the words that a kind of datasets understands.
class TcxDBFilterOperatorAdapter : public TcxDBAdapterItem {
    Q_OBJECT

public:
    Q_INVOKABLE TcxDBFilterOperatorAdapter() = default;

    virtual std::unique_ptr<TcxFilterOperator> ReplaceOperator(std::unique_ptr<TcxFilterOperator> op,
                                                               TcxFilterCriteriaItem& item,
                                                               const TDataSet& dataSet);
};

TcxDBAdapterList& FilterOperatorAdapters();
