#include "cxExternalDataSource.h"

#include "cxDataProvider.h"

TcxExternalDataSource::~TcxExternalDataSource() {
    while (!Providers.empty())
        try {
            Providers.back()->SourceGone(); // removes itself from Providers
        } catch (...) {                     // the other providers must be told, too
        }
}

QString TcxExternalDataSource::DisplayText(int handle, int itemIndex) {
    return VarToStr(Value(handle, itemIndex));
}

int TcxExternalDataSource::InsertRecord(int) {
    return AppendRecord();
}

TVariant TcxExternalDataSource::RecordKey(int) {
    return TVariant::Null();
}

bool TcxExternalDataSource::HasChildren(int, int) {
    return false;
}

const void* TcxExternalDataSource::ValueData(int, int) {
    return nullptr;
}

int TcxExternalDataSource::CompareValues(int, int, int) {
    return 0;
}
