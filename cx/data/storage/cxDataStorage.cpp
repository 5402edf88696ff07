#include "cxDataStorage.h"

#include <QtEndian>

TVariant TcxValueDefReader::ReadValue(const TcxValueDef*) const {
    return TVariant::Null();
}

QString TcxValueDefReader::ReadDisplayText(const TcxValueDef*) const {
    return {};
}

bool TcxValueDefReader::SkipsValueDef(const TcxValueDef*) const {
    return false;
}

// Columns

TcxValueDef* TcxDataStorage::AddValueDef(const TcxValueType* type, TcxCustomDataField* field, bool stored,
                                         bool textStored) {
    Defs_.push_back(std::make_unique<TcxValueDef>());
    TcxValueDef* def = Defs_.back().get();
    def->ValueType_ = type;
    def->Field_ = field;
    def->Stored_ = stored;
    def->TextStored_ = textStored;
    for (const TArea& area : {StoredArea(), InternalArea()})
        Place(*def, area);
    return def;
}

// Behind the other columns, where no record has anything yet, if there is room.
void TcxDataStorage::Place(TcxValueDef& def, const TArea& area) {
    if (!area.HoldsAll && !def.Stored_)
        return;
    if (area.SpareRoom < def.Size()) {
        LayOut(area);
        return;
    }
    def.*area.Offset = area.Blocks.BlockSize() - area.SpareRoom;
    area.SpareRoom -= def.Size();
}

// The column's room stays unused until the next one comes: a table that is freed loses its columns one by
// one, and each would move all records.
void TcxDataStorage::RemoveValueDef(TcxValueDef* def) {
    const auto place =
        std::find_if(Defs_.begin(), Defs_.end(), [def](const auto& it) { return it.get() == def; });
    for (int record = -InternalRecords_.Count(); record < RecordCount(); ++record)
        if (ValuePlace(record, def)) {
            ReleaseDisplayText(WritableValuePlace(record, def), def);
            ReleaseValue(WritableValuePlace(record, def), def);
        }
    Defs_.erase(place);
}

void TcxDataStorage::SetHonourStoredFlags(bool value) {
    if (value == HonourStoredFlags_)
        return;
    for (int record = 0; record < RecordCount(); ++record)
        DropBlock(record);
    HonourStoredFlags_ = value;
    LayOut(StoredArea());
}

TcxDataStorage::TArea TcxDataStorage::StoredArea() {
    return {Records_, Blocks_, SpareRoom_, &TcxValueDef::Offset_, !HonourStoredFlags_};
}

TcxDataStorage::TArea TcxDataStorage::InternalArea() {
    return {InternalRecords_, InternalBlocks_, InternalSpareRoom_, &TcxValueDef::InternalOffset_, true};
}

// Gives each column its place and moves the records, with spare room for more columns: several are often
// added in a row, and each would move all records again.
void TcxDataStorage::LayOut(const TArea& area) {
    struct TMove {
        int From, To, Size;
    };
    std::vector<TMove> moves;
    int size = 0;
    for (const auto& def : Defs_) {
        int& offset = def.get()->*area.Offset;
        const int from = std::exchange(offset, area.HoldsAll || def->Stored_ ? size : TcxValueDef::NotStored);
        if (offset == TcxValueDef::NotStored)
            continue;
        if (from != TcxValueDef::NotStored)
            moves.push_back({from, size, def->Size()});
        size += def->Size();
    }
    area.SpareRoom = area.Records.Count() > 0 ? size / 2 : 0;
    TcxRecordBlocks newBlocks(size + area.SpareRoom);
    for (int i = 0; i < area.Records.Count(); ++i)
        if (quint32& block = area.Records[i]) {
            const quint32 newBlock = moves.empty() ? 0 : newBlocks.Allocate();
            for (const auto& [from, to, count] : moves)
                memcpy(newBlocks[newBlock] + to, area.Blocks[block] + from, count);
            block = newBlock;
        }
    area.Blocks = std::move(newBlocks);
}

// Records

quint32 TcxDataStorage::BlockOf(int record) const {
    const TcxGapList<quint32>& records = record < 0 ? InternalRecords_ : Records_;
    const int index = record < 0 ? -(record + 1) : record;
    return index < records.Count() ? records[index] : 0;
}

int TcxDataStorage::AddRecord() {
    InsertRecord(RecordCount());
    return RecordCount() - 1;
}

void TcxDataStorage::InsertRecord(int index) {
    Records_.Insert(index, 0);
    Ids_.Insert(index, ++LastId_);
}

void TcxDataStorage::DeleteRecord(int index) {
    DropBlock(index);
    if (index < 0) {
        InternalUsed_[-(index + 1)] = false;
    } else {
        Records_.Delete(index);
        Ids_.Delete(index);
    }
}

void TcxDataStorage::MoveRecord(int index, int newIndex) {
    const auto move = [=](auto& items) {
        const auto item = items[index];
        items.Delete(index);
        items.Insert(newIndex, item);
    };
    move(Records_);
    move(Ids_);
}

void TcxDataStorage::ChangeRecordCount(int count) {
    count = std::max(count, 0);
    for (int record = RecordCount() - 1; record >= count; --record)
        DropBlock(record);
    const int oldCount = RecordCount();
    Records_.SetCount(count);
    Ids_.SetCount(count);
    for (int record = oldCount; record < count; ++record)
        Ids_[record] = ++LastId_;
}

int TcxDataStorage::RecordWithId(qint64 id, int expected) const {
    for (const int record : {expected, expected + 1, expected - 1}) // another may have come or gone before it
        if (record >= 0 && record < RecordCount() && Ids_[record] == id)
            return record;
    for (int record = 0; record < RecordCount(); ++record)
        if (Ids_[record] == id)
            return record;
    return -1;
}

void TcxDataStorage::ClearRecords(bool keepInternal) {
    if (!keepInternal && InternalRecords_.Count() > 0) {
        for (int record = -InternalRecords_.Count(); record < 0; ++record)
            DropBlock(record);
        InternalRecords_.SetCount(0);
        InternalUsed_.clear();
        if (InternalRecordsCleared)
            InternalRecordsCleared();
    }
    ChangeRecordCount(0);
}

int TcxDataStorage::AllocateInternalRecord() {
    const auto place = std::find(InternalUsed_.begin(), InternalUsed_.end(), false);
    const int index = int(place - InternalUsed_.begin());
    if (place == InternalUsed_.end()) {
        InternalUsed_.push_back(false);
        InternalRecords_.Insert(index, 0);
    }
    InternalUsed_[index] = true;
    return -(index + 1);
}

// Objects of the record may look into the storage while they die: it has no block any more then.
void TcxDataStorage::DropBlock(int record) {
    const quint32 block = BlockOf(record);
    if (!block)
        return;
    (record < 0 ? InternalRecords_[-(record + 1)] : Records_[record]) = 0;
    quint8* content = BlocksOf(record)[block];
    for (const auto& def : Defs_)
        if (const int offset = def->OffsetIn(record); offset != TcxValueDef::NotStored) {
            ReleaseDisplayText(content + offset, def.get());
            ReleaseValue(content + offset, def.get());
        }
    BlocksOf(record).Release(block);
}

// Values

const quint8* TcxDataStorage::ValuePlace(int record, const TcxValueDef* def) const {
    const quint32 block = BlockOf(record);
    const int offset = def->OffsetIn(record);
    if (!block || offset == TcxValueDef::NotStored)
        return nullptr;
    return (record < 0 ? InternalBlocks_ : Blocks_)[block] + offset;
}

quint8* TcxDataStorage::WritableValuePlace(int record, const TcxValueDef* def) {
    if (def->OffsetIn(record) == TcxValueDef::NotStored)
        return nullptr;
    quint32& block = record < 0 ? InternalRecords_[-(record + 1)] : Records_[record];
    if (!block)
        block = BlocksOf(record).Allocate();
    return BlocksOf(record)[block] + def->OffsetIn(record);
}

void TcxDataStorage::ReleaseDisplayText(quint8* place, const TcxValueDef* def) {
    quint8* text = place + 1 + def->ValueType_->DataSize();
    if (!def->TextStored_ || !qFromUnaligned<quint32>(text))
        return;
    Pools_.Texts.Remove(qFromUnaligned<quint32>(text));
    memset(text, 0, sizeof(quint32));
}

// Clears the area before its content dies: the destructor may look here.
void TcxDataStorage::ReleaseValue(quint8* place, const TcxValueDef* def) {
    if (!std::exchange(*place, false))
        return;
    std::array<quint8, sizeof(TTimeStamp)> area;
    memcpy(area.data(), place + 1, def->ValueType_->DataSize());
    memset(place + 1, 0, def->ValueType_->DataSize());
    def->ValueType_->ReleaseArea(Pools_, area.data());
}

const void* TcxDataStorage::DataOf(int record, const TcxValueDef* def) const {
    const quint8* place = ValuePlace(record, def);
    return place && *place ? def->ValueType_->AreaToData(Pools_, place + 1) : nullptr;
}

TVariant TcxDataStorage::RecordValue(int record, const TcxValueDef* def) const {
    const void* data = DataOf(record, def);
    return data ? def->ValueType_->DataValue(data) : TVariant::Null();
}

TVariant TcxDataStorage::ExactValue(int record, const TcxValueDef* def) const {
    const void* data = DataOf(record, def);
    return data ? def->ValueType_->ExactValue(data) : TVariant::Null();
}

void TcxDataStorage::SetRecordValue(int record, const TcxValueDef* def, const TVariant& value) {
    if (VarIsNull(value)) {
        if (ValuePlace(record, def))
            ReleaseValue(WritableValuePlace(record, def), def);
    } else if (quint8* place = WritableValuePlace(record, def)) {
        def->ValueType_->StoreArea(Pools_, place + 1, value);
        *place = true;
    }
}

void TcxDataStorage::MoveValues(const TcxValueDef* from, const TcxValueDef* to) {
    const int size = 1 + from->ValueType_->DataSize();
    for (int record = -InternalRecords_.Count(); record < RecordCount(); ++record)
        if (ValuePlace(record, from)) {
            quint8* place = WritableValuePlace(record, from);
            memcpy(WritableValuePlace(record, to), place, size);
            memset(place, 0, size);
        }
}

QString TcxDataStorage::RecordDisplayText(int record, const TcxValueDef* def) const {
    if (!def->TextStored_)
        return def->ValueType_->DataDisplayText(DataOf(record, def));
    const quint8* place = ValuePlace(record, def);
    const quint32 text = place ? qFromUnaligned<quint32>(place + 1 + def->ValueType_->DataSize()) : 0;
    return text ? Pools_.Texts[text] : QString();
}

void TcxDataStorage::SetRecordDisplayText(int record, const TcxValueDef* def, const QString& text) {
    quint8* place = def->TextStored_ ? WritableValuePlace(record, def) : nullptr;
    if (!place)
        return;
    place += 1 + def->ValueType_->DataSize();
    if (const quint32 handle = qFromUnaligned<quint32>(place))
        Pools_.Texts[handle] = text;
    else
        qToUnaligned(Pools_.Texts.Add(text), place);
}

int TcxDataStorage::CompareRecords(int record1, int record2, const TcxValueDef* def) const {
    return def->ValueType_->CompareData(DataOf(record1, def), DataOf(record2, def));
}

TcxRecordObject* TcxDataStorage::RecordObject(int record, const TcxValueDef* def) const {
    const void* data = DataOf(record, def);
    const quint32 handle = data ? qFromUnaligned<quint32>(data) : 0;
    return handle ? Pools_.Objects[handle].get() : nullptr;
}

void TcxDataStorage::SetRecordObject(int record, const TcxValueDef* def,
                                     std::unique_ptr<TcxRecordObject> object) {
    SetRecordValue(record, def, TVariant::Null());
    if (!object)
        return;
    quint8* place = WritableValuePlace(record, def);
    qToUnaligned(Pools_.Objects.Add(std::move(object)), place + 1);
    *place = true;
}

// A handler that makes a text may take away records and columns.
void TcxDataStorage::ReadRecordFrom(int record, const TcxValueDefReader& reader, bool onlyProvided) {
    for (size_t i = 0; i < Defs_.size(); ++i) {
        TcxValueDef* def = Defs_[i].get();
        if (def->OffsetIn(record) == TcxValueDef::NotStored || (onlyProvided && reader.SkipsValueDef(def)))
            continue;
        SetRecordValue(record, def, reader.ReadValue(def));
        if (!def->TextStored_)
            continue;
        const QString text = reader.ReadDisplayText(def);
        if (i >= Defs_.size() || Defs_[i].get() != def || record >= RecordCount())
            return;
        SetRecordDisplayText(record, def, text);
    }
}
