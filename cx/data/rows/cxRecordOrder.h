#pragma once

#include "cxSortingFields.h"

#include <memory>
#include <span>

class TcxCustomDataController;
struct TcxKeyedRecord;

// The order of the records by some fields. How each field is compared is settled once, when this is made.
class TcxRecordOrder {
public:
    TcxRecordOrder();
    TcxRecordOrder(const TcxCustomDataController& controller, const TcxSortingFieldList& fields);
    ~TcxRecordOrder();
    TcxRecordOrder& operator=(TcxRecordOrder&&) noexcept;

    // Keys make comparisons of these records quick. They are worth it when all records will be compared, and
    // good as long as no value changes.
    void PrepareKeys(const std::vector<int>& records);
    void DropKeys();

    int Count() const { return int(Fields_.size()); }
    // By one field and its direction; 0 when the two belong into one group.
    int CompareField(int index, int record1, int record2) const;
    // By all fields; equal ones as they are stored, so that only a record equals itself.
    int Compare(int record1, int record2) const;

    void Sort(std::vector<int>& records) const;

private:
    struct TField;

    int CompareFrom(int index, int record1, int record2) const;
    void SortFrom(int index, std::span<TcxKeyedRecord> items) const;

    std::vector<std::unique_ptr<TField>> Fields_;
};
