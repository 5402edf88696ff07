#include "cxDataSearch.h"

bool TcxDataControllerSearch::StartSearch(int, const QString&) {
    return false;
}

bool TcxDataControllerSearch::SearchNext(bool) {
    return false;
}

void TcxDataControllerSearch::StopSearch() {}

int TcxDataControllerSearch::TypedItemIndex() const {
    return -1;
}

void TcxDataControllerSearch::FieldRemoved(const TcxCustomDataField*) {}
