#pragma once

#include "cxDataStorage.h"

class TcxCustomDataProvider;

// Records that are kept elsewhere. The controller knows each by a handle and asks for its values when it
// needs them.
class TcxExternalDataSource {
public:
    virtual ~TcxExternalDataSource();

    virtual void LoadRecords() = 0; // gives the provider's StoreHandle each record

    virtual TVariant Value(int handle, int itemIndex) = 0;
    virtual QString DisplayText(int handle, int itemIndex);
    virtual void SetValue(int handle, int itemIndex, const TVariant& value);

    virtual int AppendRecord();
    virtual int InsertRecord(int beforeHandle);
    virtual bool CanInsert() const { return false; }
    virtual void DeleteRecord(int handle);
    virtual void SetRecordCount(int count);

    virtual bool SupportsKeys() const { return false; }
    virtual TVariant RecordKey(int handle);
    virtual bool HasChildren(int record, int relation);

    // Either the data as the value type has it, or a comparison of its own, or neither: then the values are.
    virtual bool IsNativeCompare() const { return false; }
    virtual const void* ValueData(int handle, int itemIndex);
    virtual bool IsCustomCompare() const { return false; }
    virtual int CompareValues(int handle1, int handle2, int itemIndex);

    TcxCustomDataProvider* CurrentProvider = nullptr; // who is asking
    TcxCustomDataProvider* Provider = nullptr;        // to whom it was attached first
};
