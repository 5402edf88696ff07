#pragma once

#include "cxGapList.h"
#include "cxRecordBlocks.h"
#include "cxValueTypes.h"

#include <functional>
#include <limits>

class TcxCustomDataField;

// One column of the storage: where its values lie in each record.
class TcxValueDef {
public:
    const TcxValueType* ValueType() const { return ValueType_; }
    TcxCustomDataField* LinkedItem() const { return Field_; } // the field it serves
    bool IsStored() const { return Offset_ != NotStored; }    // in the records numbered from 0
    bool IsTextStored() const { return TextStored_; }         // keeps display texts beside the values
    bool IsTextType() const { return ValueType_->IsText(); }

private:
    friend class TcxDataStorage;

    static constexpr int NotStored = -1;

    // A mark that there is a value, the value's area and, where display texts are kept, the handle of one.
    int Size() const { return 1 + ValueType_->DataSize() + (TextStored_ ? int(sizeof(quint32)) : 0); }
    int OffsetIn(int record) const { return record < 0 ? InternalOffset_ : Offset_; }

    const TcxValueType* ValueType_ = nullptr;
    TcxCustomDataField* Field_ = nullptr;
    bool Stored_ = true; // has its place even when the storage leaves columns out
    bool TextStored_ = false;
    int Offset_ = NotStored, InternalOffset_ = NotStored;
};

// Where the values of a whole record come from.
class TcxValueDefReader {
public:
    virtual ~TcxValueDefReader() = default;

    virtual TVariant ReadValue(const TcxValueDef* def) const;
    virtual QString ReadDisplayText(const TcxValueDef* def) const;
    virtual bool SkipsValueDef(const TcxValueDef* def) const;
};

// The records of one controller. Those numbered from 0 are its data and may leave out columns whose values
// come from elsewhere; negative ones are scratch records with all columns. A record takes no memory before
// something is written into it and reads as Null.
class TcxDataStorage {
public:
    TcxDataStorage() = default;
    ~TcxDataStorage() { ClearRecords(false); }
    TcxDataStorage(const TcxDataStorage&) = delete;
    TcxDataStorage& operator=(const TcxDataStorage&) = delete;

    TcxValueDef* AddValueDef(const TcxValueType* type, TcxCustomDataField* field, bool stored,
                             bool textStored);
    void RemoveValueDef(TcxValueDef* def);
    void RelinkValueDef(TcxValueDef* def, TcxCustomDataField* field) { def->Field_ = field; }
    int ValueDefCount() const { return int(Defs_.size()); }
    TcxValueDef* ValueDef(int index) const { return Defs_[index].get(); }

    // Whether columns that are not to be stored take no place, as when the values come from elsewhere. A
    // change drops all values.
    void SetHonourStoredFlags(bool value);

    int RecordCount() const { return Records_.Count(); }
    int AddRecord();
    void InsertRecord(int index);
    void DeleteRecord(int index); // a negative number can be allocated again
    void MoveRecord(int index, int newIndex);
    void ChangeRecordCount(int count);
    void ClearRecords(bool keepInternal);
    int AllocateInternalRecord(); // a scratch record: answers its negative number
    std::function<void()> InternalRecordsCleared;

    // Identifies a record while it moves and others come and go. New records get a fresh id, those read from
    // a source the source's.
    qint64 RecordId(int record) const { return Ids_[record]; }
    void SetRecordId(int record, qint64 id) { Ids_[record] = id; }
    int RecordWithId(qint64 id, int expected) const; // looks at `expected` first; -1: there is none

    TVariant RecordValue(int record, const TcxValueDef* def) const;
    TVariant ExactValue(int record, const TcxValueDef* def) const; // for another record
    // Changes nothing when it raises.
    void SetRecordValue(int record, const TcxValueDef* def, const TVariant& value);
    void MoveValues(const TcxValueDef* from,
                    const TcxValueDef* to); // all records', to a column of the same type
    QString RecordDisplayText(int record, const TcxValueDef* def) const;
    void SetRecordDisplayText(int record, const TcxValueDef* def, const QString& text);
    int CompareRecords(int record1, int record2, const TcxValueDef* def) const; // Null before every value
    const void* DataOf(int record, const TcxValueDef* def) const; // null for Null; good until the next change

    // Columns of a TcxObjectValueType.
    TcxRecordObject* RecordObject(int record, const TcxValueDef* def) const;
    void SetRecordObject(int record, const TcxValueDef* def, std::unique_ptr<TcxRecordObject> object);

    // Fills the record; with onlyProvided it leaves the columns alone that the reader skips.
    void ReadRecordFrom(int record, const TcxValueDefReader& reader, bool onlyProvided);

private:
    TcxRecordBlocks& BlocksOf(int record) { return record < 0 ? InternalBlocks_ : Blocks_; }
    quint32 BlockOf(int record) const;
    const quint8* ValuePlace(int record, const TcxValueDef* def) const; // null when nothing is there
    quint8* WritableValuePlace(int record, const TcxValueDef* def);
    void ReleaseValue(quint8* place, const TcxValueDef* def);
    void ReleaseDisplayText(quint8* place, const TcxValueDef* def);
    void DropBlock(int record);

    struct TArea { // the records of one kind
        TcxGapList<quint32>& Records;
        TcxRecordBlocks& Blocks;
        int& SpareRoom;
        int TcxValueDef::*Offset; // of a column in each block
        bool HoldsAll;            // also columns that are not to be stored
    };
    TArea StoredArea();
    TArea InternalArea();
    void Place(TcxValueDef& def, const TArea& area);
    void LayOut(const TArea& area);

    std::vector<std::unique_ptr<TcxValueDef>> Defs_;
    bool HonourStoredFlags_ = false;
    TcxGapList<quint32> Records_, InternalRecords_;      // their blocks, 0 for none
    TcxGapList<qint64> Ids_;                             // of those numbered from 0
    qint64 LastId_ = std::numeric_limits<qint64>::min(); // for new records; below the ids of all sources
    std::vector<bool> InternalUsed_;
    TcxRecordBlocks Blocks_, InternalBlocks_;
    int SpareRoom_ = 0, InternalSpareRoom_ = 0; // at the end of each block
    TcxValuePools Pools_;
};
