#pragma once

#include "cxRecordShifts.h"

// The records that are shown, in their order, and where each of them stands.
class TcxRecordList {
public:
    TcxRecordList() = default;
    explicit TcxRecordList(const std::vector<int>& records) : Records_(records) {}

    int Count() const { return Records_.Count(); }
    int operator[](int position) const { return Records_[position]; } // -1: it has gone
    int PositionOf(int record) const;                                 // -1 when it isn't shown
    std::vector<int> ToVector() const { return Records_.ToVector(); }
    template <class F>
    int PartitionPoint(const F& isBefore) const {
        return Records_.PartitionPoint(isBefore);
    }

    void Insert(int position, int record);
    void Delete(int position);
    void Renumber(const TcxNewRecordNumbers& numbers); // records that have gone become -1
    bool DropGone();                                   // removes these; false when there are none

private:
    void NoteMove();
    void NotePlaces() const;
    void ForgetPlaces();

    TcxPiecedList<int> Records_;
    bool MayHaveGone_ = false;
    // Where each record stood when this was made. Every insertion or deletion since then moved it by one
    // place at most, so it is searched for near there. Made only after several calls of PositionOf.
    mutable std::vector<int> Places_;
    mutable int MoveCount_ = 0, QuestionCount_ = 0;
};
