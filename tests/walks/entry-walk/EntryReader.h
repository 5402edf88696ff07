#pragma once

#include "EntryDeeds.h"

// Knows how all looked before a deed, and what somebody expects to see after it.
class TEntryReader {
public:
    explicit TEntryReader(const TEntryStage& stage);

    bool IsEditing() const; // something isn't saved
    // What is wrong after a deed: the broken rule, and behind a colon where. Empty: nothing.
    QString Check(TMayChange may);

private:
    struct TSettled {
        QString Value, Text;
        bool IsWritten = false; // since then, or since he is there
    };

    void FollowNewRecord(TEntrySheet& before, TEntryCell& written);
    void Begin(TEntrySheet& before, int id, TEntryCell written);
    void JoinGroup(TEntrySheet& before, int id, TEntryCell written);
    bool NewLooksAsBegun(const TEntrySheet& sheet) const;

    QString CheckSeen(const TEntrySheet& before, const TMayChange& may) const;
    QString CheckTakenBack(const TEntrySheet& before, TEntryCell at) const;
    QString CheckStored() const;
    QString CheckMasters() const;
    TEntrySheet BeforeEdit(TEntrySheet sheet, int id) const;
    QString Compare(const char* rule, const TEntrySheet& expected, const TMayChange& may = {}) const;
    bool Same(TEntryCell cell, const QString& a, const QString& b) const;

    void NoteSettled();
    void NoteArrival(const TEntrySheet& before);

    const TEntryStage& Stage_;
    TEntrySheet Seen_;
    std::map<TEntryCell, TSettled> Settled_; // before he began with the record
    std::map<int, int> Masters_;             // of details, by their ids
    TEntryCell At_;                          // where he is
    QPointer<TcxCustomGridTableView> View_;
    QString Arrived_; // what stood there when he came, or was taken from him last
};
