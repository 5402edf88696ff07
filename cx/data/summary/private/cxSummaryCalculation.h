#pragma once

#include "cxDataSummary.h"

// Adds up records for the items of a summary.
class TcxSummaryCalculation {
public:
    explicit TcxSummaryCalculation(const TcxDataSummary& summary);

    // Over these positions of the record list: an array of values, by item.
    TVariant Summarize(const TcxDataSummaryItems& items, int firstPosition, int lastPosition);

private:
    struct TRunning {
        TVariant Value; // Empty while there is none
        int Count = 0;
    };

    void ListRecords();
    void Accumulate(TcxDataSummaryItem& item, int record, TRunning& running) const;
    void Add(const TcxDataSummaryItem& item, TVariant value, TRunning& running) const;
    static TVariant Combine(TcxSummaryKind kind, const TVariant& a, const TVariant& b);
    bool AddNumbers(const TcxDataSummaryItem& item, int firstPosition, int lastPosition,
                    TRunning& running) const;
    static TVariant Finish(const TcxDataSummaryItem& item, const TRunning& running);

    const TcxCustomDataController& Controller_;
    const bool IgnoreNull_, OnlySelected_;
    bool Listed_ = false;
    std::vector<int> Records_; // of the record list, -1 for those that don't count
};
