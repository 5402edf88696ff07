#pragma once

#include "cxDataStorage.h"

class TcxCustomDataProvider;

// Records that are kept elsewhere. The controller knows each by a handle and asks for its values when it
// needs them. A source that changes tells its provider with SourceDataChanged, also when the provider asked
// for records to be added or deleted. But the controller knows of the values that it sets itself: to tell of
// them would end the user's edit, which could neither be cancelled nor refused by OnBeforePost any more.
class TcxExternalDataSource {
public:
    virtual ~TcxExternalDataSource();

    virtual void LoadRecords() = 0; // gives each record to the current provider's StoreHandle

    virtual TVariant Value(int handle, int itemIndex) = 0;
    virtual QString DisplayText(int handle, int itemIndex);
    virtual void SetValue(int handle, int itemIndex, const TVariant& value) = 0;

    virtual int AppendRecord() = 0;
    virtual int InsertRecord(int beforeHandle);
    virtual bool CanInsert() const { return false; }
    virtual void DeleteRecord(int handle) = 0;
    virtual void SetRecordCount(int count) = 0;

    virtual bool SupportsKeys() const { return false; }
    virtual TVariant RecordKey(int handle);
    virtual bool HasChildren(int record, int relation);

    // How values are compared: as data in the form of their type, by the source, or else as variants.
    virtual bool IsNativeCompare() const { return false; }
    virtual const void* ValueData(int handle, int itemIndex); // null for Null
    virtual bool IsCustomCompare() const { return false; }
    virtual int CompareValues(int handle1, int handle2, int itemIndex);

    TcxCustomDataProvider* CurrentProvider = nullptr; // the one that is asking now
    TcxCustomDataProvider* Provider = nullptr;        // the first one that it was attached to
    std::vector<TcxCustomDataProvider*> Providers;    // all: the details of many records share one source
};
