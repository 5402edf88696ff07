#include "cxDataKeys.h"

struct TcxSaveObject::TDetailKey {};
struct TcxSaveObject::TSelectedKey {};

TcxSaveObject::TcxSaveObject() = default;
TcxSaveObject::~TcxSaveObject() = default;

void TcxSaveObject::Save(TcxCustomDataController&) {}

void TcxSaveObject::Restore(TcxCustomDataController&) {}
