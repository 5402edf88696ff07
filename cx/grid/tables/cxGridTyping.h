#pragma once

#include "cxGridCustomTableView.h"

// What the user is typing, and into which record: one text, until he does anything else, as pressing a button
// or the keys of a command. If the record goes meanwhile, the rest of the text is refused, so that it doesn't
// get into the record that takes its place. If the program moves the focus away and back, he types on. There
// is one user, and so one of these for all grids.
class TcxGridTyping {
public:
    static TcxGridTyping& OfUser();

    void Begin(TcxCustomGridTableView& view, std::optional<qint64> record); // none: it has gone
    void Await(TcxCustomGridTableView& view, qint64 record); // a new one: the next letter is for it
    void EndIn(const TcxCustomGridTableView& view);

    bool IsIn(const TcxCustomGridTableView& view) const { return View_ == &view; } // begun or awaited
    bool HasBegunIn(const TcxCustomGridTableView& view) const { return HasBegun_ && IsIn(view); }
    bool HasBegunIn(const TcxCustomGridTableView& view, qint64 record) const {
        return HasBegunIn(view) && RecordId_ == record;
    }
    bool HasLostRecordIn(const TcxCustomGridTableView& view) const;

    void FocusLeftRecord(const TcxCustomGridTableView& view);
    void RecordRenumbered(const TcxCustomGridTableView& view, qint64 old, qint64 now);

    int SelStart = 0, SelLength = 0; // in its editor, when that was closed

private:
    static void WatchUser();

    QPointer<TcxCustomGridTableView> View_;
    std::optional<qint64> RecordId_;
    bool HasBegun_ = false;
};
