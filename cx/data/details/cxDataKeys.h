#pragma once

#include "Variant.h"

#include <memory>
#include <vector>

class TcxCustomDataController;
class TcxDetailLinkObject;

// Which details were expanded and which rows selected, by what their records are known by, so that both
// survive reading the records anew.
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
        std::unique_ptr<TcxDetailLinkObject> Link; // shows the same details afterwards
        std::unique_ptr<TcxSaveObject> Clone;      // else what is to be there again; null: nothing
    };
    struct TSelectedKey {
        TVariant Key;
        int Record;         // as it was
        int NewRecord = -1; // where it was found again
    };

    bool IsEmpty() const { return DetailKeys_.empty() && SelectedKeys_.empty(); }
    void SaveDetails(TcxCustomDataController& controller);
    void SaveSelection(TcxCustomDataController& controller);
    void RestoreDetails(TcxCustomDataController& controller);
    void RestoreSelection(TcxCustomDataController& controller);

    std::vector<TDetailKey> DetailKeys_; // both in the order of their keys
    std::vector<TSelectedKey> SelectedKeys_;
};
