#pragma once

#include "cxValueTypes.h"

#include <functional>

class TcxCustomDataField;
class TcxDataStorage;

// One column of the storage: where its values lie in each record.
class TcxValueDef {
public:
    const TcxValueType* ValueType() const { return ValueType_; }
    TcxCustomDataField* LinkedItem() const { return Field_; } // the field it serves
    bool IsStored() const;
    bool IsTextStored() const { return TextStored_ && IsStored(); } // keeps display texts beside the values
    bool IsTextType() const { return ValueType_->IsText(); }

    // Null before every value.
    int CompareData(const void* a, const void* b) const;

private:
    friend class TcxDataStorage;

    const TcxValueType* ValueType_ = nullptr;
    TcxCustomDataField* Field_ = nullptr;
    TcxDataStorage* Storage_ = nullptr;
    bool Stored_ = true;
    bool TextStored_ = false;
};

// Where the values of a whole record come from.
class TcxValueDefReader {
public:
    virtual ~TcxValueDefReader() = default;

    virtual TVariant ReadValue(const TcxValueDef* def) const;
    virtual QString ReadDisplayText(const TcxValueDef* def) const;
    virtual bool SkipsValueDef(const TcxValueDef* def) const;
};

// The records of one controller. Those numbered from 0 are its data; negative ones are scratch records, which
// hold every column. A record takes no memory before something is written into it and reads as Null.
class TcxDataStorage {
public:
    TcxDataStorage();
    ~TcxDataStorage();

    TcxValueDef* AddValueDef(const TcxValueType* type, TcxCustomDataField* field, bool stored,
                             bool textStored);
    void RemoveValueDef(TcxValueDef* def);
    void RelinkValueDef(TcxValueDef* def, TcxCustomDataField* field);
    int ValueDefCount() const;
    TcxValueDef* ValueDef(int index) const;

    // Whether columns that are not to be stored take no place, as when the values come from elsewhere. A
    // change drops all values.
    void SetHonourStoredFlags(bool value);
    bool HonoursStoredFlags() const;

    int RecordCount() const;
    int AddRecord();
    void InsertRecord(int index);
    void DeleteRecord(int index); // a negative one is free again
    void ChangeRecordCount(int count);
    void ClearRecords(bool keepInternal);
    int AllocateInternalRecord(); // its negative number
    bool IsInternalRecord(int index) const;
    std::function<void()> InternalRecordsCleared;

    TVariant RecordValue(int record, const TcxValueDef* def) const;
    void SetRecordValue(int record, const TcxValueDef* def,
                        const TVariant& value); // whole or, raising, not at all
    QString RecordDisplayText(int record, const TcxValueDef* def) const;
    void SetRecordDisplayText(int record, const TcxValueDef* def, const QString& text);
    int CompareRecords(int record1, int record2, const TcxValueDef* def) const;
    const void* DataOf(int record, const TcxValueDef* def) const; // null for Null; good until the next change

    // Columns of a TcxObjectValueType.
    TcxRecordObject* RecordObject(int record, const TcxValueDef* def) const;
    void SetRecordObject(int record, const TcxValueDef* def, std::unique_ptr<TcxRecordObject> object);

    // Fills the record; with onlyProvided it leaves the columns alone that the reader skips.
    void ReadRecordFrom(int record, const TcxValueDefReader& reader, bool onlyProvided);

private:
    struct TContent;
    std::unique_ptr<TContent> Content_;
};
