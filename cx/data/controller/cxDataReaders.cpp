#include "cxDataReaders.h"

#include "cxCustomDataController.h"

namespace {

bool IsInternal(const TcxValueDef* def) {
    return def->LinkedItem()->IsInternalField();
}

} // namespace

void TcxValueDefUnboundReader::PutValue(const TcxCustomDataField* field, const TVariant& value) {
    for (auto& [known, knownValue] : Values_)
        if (known == field) {
            knownValue = value;
            return;
        }
    Values_.emplace_back(field, value);
}

TVariant TcxValueDefUnboundReader::ReadValue(const TcxValueDef* def) const {
    for (const auto& [field, value] : Values_)
        if (field == def->LinkedItem())
            return value;
    return TVariant::Null();
}

bool TcxValueDefUnboundReader::SkipsValueDef(const TcxValueDef* def) const {
    return IsInternal(def);
}

TVariant TcxValueDefRecordReader::ReadValue(const TcxValueDef* def) const {
    const TcxCustomDataField& field = *def->LinkedItem();
    const TcxValueDef* column = Controller_.FilterValueDef(field); // null when values come from elsewhere
    return column ? Controller_.Storage().ExactValue(Record_, column)
                  : Controller_.FieldValue(Record_, field);
}

QString TcxValueDefRecordReader::ReadDisplayText(const TcxValueDef* def) const {
    return IsInternal(def) ? QString() : Controller_.FieldDisplayText(Record_, *def->LinkedItem());
}

bool TcxValueDefRecordReader::SkipsValueDef(const TcxValueDef* def) const {
    return IsInternal(def);
}
