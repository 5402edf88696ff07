#pragma once

#include "cxGridCustomTableView.h"

// A word is all that the user types until he does anything else, as pressing a button or the keys of a
// command. It belongs to the record in which he began it. If that record goes meanwhile, the rest of the word
// is refused, so that it doesn't get into the record that takes its place. If the program moves the focus
// away and back, he types on. There is one user, and so one word for all grids.
class TcxGridWord {
public:
    static constexpr qint64 GoneRecord = std::numeric_limits<qint64>::max(); // no other gets this id

    static TcxGridWord& OfUser();

    void Begin(TcxCustomGridTableView& view, qint64 record);
    void Await(TcxCustomGridTableView& view, qint64 record); // the next letter begins it in this new record
    void EndIn(const TcxCustomGridTableView& view);

    bool IsFor(const TcxCustomGridTableView& view) const { return View_ == &view; } // begun or awaited there
    bool IsBegunFor(const TcxCustomGridTableView& view) const { return IsBegun_ && IsFor(view); }
    bool IsLostFor(const TcxCustomGridTableView& view) const; // its record has gone
    bool IsIn(const TcxCustomGridTableView& view, qint64 record) const {
        return IsBegunFor(view) && RecordId_ == record;
    }

    // What happens to its record
    void FocusLedAwayFrom(const TcxCustomGridTableView& view);
    void RecordRenumbered(const TcxCustomGridTableView& view, qint64 old, qint64 now);

    int SelStart = 0, SelLength = 0; // in its editor, when that was closed

private:
    static void WatchUser();

    QPointer<TcxCustomGridTableView> View_;
    qint64 RecordId_ = 0;
    bool IsBegun_ = false;
};
