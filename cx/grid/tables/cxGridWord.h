#pragma once

#include "cxGridCustomTableView.h"

// The user types one word at a time, wherever he is. It belongs to the record in which he began it until he
// does anything else: who presses a button, or the keys of a command, has seen where he is.
class TcxGridWord {
public:
    static constexpr qint64 GoneRecord = std::numeric_limits<qint64>::max(); // no other gets this id

    static TcxGridWord& OfUser();

    void Begin(TcxCustomGridTableView& view, qint64 record);
    void Await(TcxCustomGridTableView& view, qint64 record); // in a new one, into which nothing was put
    void EndIn(const TcxCustomGridTableView& view);

    // Others may lead the focus away meanwhile, and back again, or take the record away.
    bool IsFor(const TcxCustomGridTableView& view) const { return View_ == &view; }
    bool IsBegunFor(const TcxCustomGridTableView& view) const { return IsBegun_ && IsFor(view); }
    bool IsLostFor(const TcxCustomGridTableView& view) const;
    bool IsIn(const TcxCustomGridTableView& view, qint64 record) const {
        return IsBegun_ && View_ == &view && RecordId_ == record;
    }
    void FocusLedAwayFrom(const TcxCustomGridTableView& view);
    void FollowRecord(const TcxCustomGridTableView& view, qint64 old, qint64 now);

    int SelStart = 0, SelLength = 0; // in its editor, when that was closed

private:
    static void WatchUser();

    QPointer<TcxCustomGridTableView> View_;
    qint64 RecordId_ = 0;
    bool IsBegun_ = false;
};
