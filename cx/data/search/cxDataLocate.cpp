#include "cxDataLocate.h"

#include "cxCustomDataController.h"

// What the reader doesn't provide stays as it was.
void TcxDataControllerKeyLocateObject::ReadKeyRecord(const TcxValueDefReader& reader) {
    if (KeyRecord_ == 0)
        KeyRecord_ = Controller_.Storage().AllocateInternalRecord();
    Controller_.Storage().ReadRecordFrom(KeyRecord_, reader, true);
}

int TcxDataControllerKeyLocateObject::FindRecord() const {
    return KeyRecord_ == 0 ? -1 : Controller_.FindRecordByFields(KeyRecord_, KeyFields);
}

void TcxDataControllerKeyLocateObject::FreeKeyRecord() {
    if (const int record = std::exchange(KeyRecord_, 0))
        Controller_.Storage().DeleteRecord(record);
}
