#pragma once

#include "cxSortingFields.h"

#include <memory>

class TcxCustomDataController;

// The order of the records by some fields. How each field is compared is settled once, when this is made.
class TcxRecordOrder {
public:
    TcxRecordOrder(TcxCustomDataController& controller, const TcxSortingFieldList& fields);
    ~TcxRecordOrder();
    TcxRecordOrder(TcxRecordOrder&&) noexcept;
    TcxRecordOrder& operator=(TcxRecordOrder&&) noexcept;

    // Makes comparisons of these records quick: worth it when all of them will be compared.
    void Prepare(const std::vector<int>& records);

    int Count() const { return int(Fields_.size()); }
    // By one field and its direction; 0 when the two belong into one group.
    int CompareField(int index, int record1, int record2) const;
    // By all fields; equal ones in the order in which they are stored, so that only a record equals itself.
    int Compare(int record1, int record2) const;

    void Sort(std::vector<int>& records);

private:
    struct TField;

    std::vector<std::unique_ptr<TField>> Fields_;
};
