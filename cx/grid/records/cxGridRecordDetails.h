#pragma once

#include "cxGridRecord.h"

class TcxCustomGridView;
class TcxGridLevel;

// The views below a master record, one for each level. One of them is shown while the record is expanded.
class TcxGridRecordDetails {
public:
    explicit TcxGridRecordDetails(const TcxCustomGridRecord& master) : Master_(master) {}

    int Count() const;
    TcxCustomGridView* View(int index) const; // made when it is missing; null: there is none

    bool Exist() const; // in any visible level
    bool AreShown() const;
    int ActiveIndex() const;              // -1: none
    void SetActiveIndex(int index) const; // calls OnActiveTabChanged
    TcxCustomGridView* ActiveView() const;
    TcxGridLevel* ActiveLevel() const;

    // Where the focus can go. None: the master is collapsed or has no details.
    TcxCustomGridRecord FirstRecord() const;
    TcxCustomGridRecord LastRecord() const; // may be a detail of a detail

private:
    TcxCustomGridRecord Master_;
};
