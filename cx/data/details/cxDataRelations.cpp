#include "cxDataRelations.h"

TcxCustomDataRelationList::~TcxCustomDataRelationList() = default;

TcxCustomDataRelation* TcxCustomDataRelationList::FindByItem(const QObject*) const {
    return nullptr;
}

void TcxCustomDataRelationList::FieldRemoved(const TcxCustomDataField*) {}
