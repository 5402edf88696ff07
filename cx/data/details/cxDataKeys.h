#pragma once

#include "Variant.h"

#include <memory>
#include <vector>

class TcxCustomDataController;

// Which details were expanded and which rows selected, by the keys of their records, so that both survive
// reading the records anew.
class TcxSaveObject {
public:
    TcxSaveObject();
    ~TcxSaveObject();

    void Save(TcxCustomDataController& controller);
    void Restore(TcxCustomDataController& controller);

private:
    struct TDetailKey;
    struct TSelectedKey;

    std::vector<TDetailKey> DetailKeys_;
    std::vector<TSelectedKey> SelectedKeys_;
};
