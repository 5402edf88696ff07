#include "cxDataLocate.h"

void TcxDataControllerKeyLocateObject::ReadKeyRecord(const TcxValueDefReader&) {}

int TcxDataControllerKeyLocateObject::FindRecord() const {
    return -1;
}

void TcxDataControllerKeyLocateObject::FreeKeyRecord() {}
