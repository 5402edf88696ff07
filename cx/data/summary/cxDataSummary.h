#pragma once

#include "Collections.h"
#include "Events.h"
#include "Variant.h"

class TcxCustomDataController;
class TcxCustomDataField;
class TcxDataSummary;
class TcxDataSummaryItem;
class TcxDataSummaryItems;

namespace SummaryTypes {
Q_NAMESPACE

enum TcxSummaryKind { skNone, skSum, skMin, skMax, skCount, skAverage };
Q_ENUM_NS(TcxSummaryKind)
enum TcxSummaryPosition { spGroup, spFooter };
Q_ENUM_NS(TcxSummaryPosition)
enum TcxSummaryOption { soNullIgnore = 1, soSelectedRecords = 2 };
Q_DECLARE_FLAGS(TcxSummaryOptions, TcxSummaryOption)
Q_FLAG_NS(TcxSummaryOptions)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxSummaryOptions)
} // namespace SummaryTypes
using namespace SummaryTypes;

// The sums, counts and so on of a controller's columns, over all rows and for each group.
class TcxDataSummary : public TPersistent {
    Q_OBJECT

public:
    using TPersistent::Create;
    virtual void Create(TcxCustomDataController* controller);

    TcxCustomDataController& Controller() const { return *Controller_; }

    TcxSummaryOptions Options() const { return Options_; }
    void SetOptions(TcxSummaryOptions options);

    // Called at the end of each pass that changed data.
    void Recalculate();
    void OwnerLoaded(); // tells now what was held back while the owner was loading
    void RemoveFieldReferences(const TcxCustomDataField* field);

private:
    TcxCustomDataController* Controller_ = nullptr;
    TcxSummaryOptions Options_;
};
