#pragma once

#include "Variant.h"

#include <memory>
#include <vector>

class TcxCustomDataController;
class TcxDetailLinkObject;

// Remembers which details were expanded and which rows selected, by the ids or keys of the records, so that
// both survive reading the records again.
class TcxSaveObject {
public:
    TcxSaveObject();
    ~TcxSaveObject();

    void Save(TcxCustomDataController& controller);
    void Restore(TcxCustomDataController& controller);

private:
    struct TDetailKey {
        TVariant Key;
        int Relation;
        std::unique_ptr<TcxDetailLinkObject> Link; // what shows the details, if it can be kept
        std::unique_ptr<TcxSaveObject> Clone; // else the state within the details; null: nothing to restore
    };
    struct TSelectedKey {
        TVariant Key;
        int Record;         // its number before
        int NewRecord = -1; // its number now
    };

    bool IsEmpty() const { return DetailKeys_.empty() && SelectedKeys_.empty(); }
    void SaveDetails(TcxCustomDataController& controller);
    void SaveSelection(TcxCustomDataController& controller);
    void RestoreDetails(TcxCustomDataController& controller);
    void RestoreSelection(TcxCustomDataController& controller);

    std::vector<TDetailKey> DetailKeys_; // both in the order of their keys
    std::vector<TSelectedKey> SelectedKeys_;
};
