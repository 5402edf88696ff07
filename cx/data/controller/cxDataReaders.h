#pragma once

#include "cxDataStorage.h"

class TcxCustomDataController;

// Values that were put in one by one; all others are Null.
class TcxValueDefUnboundReader : public TcxValueDefReader {
public:
    void PutValue(const TcxCustomDataField* field, const TVariant& value);
    void ClearValues() { Values_.clear(); }

    TVariant ReadValue(const TcxValueDef* def) const override;
    bool SkipsValueDef(const TcxValueDef* def) const override;

private:
    std::vector<std::pair<const TcxCustomDataField*, TVariant>> Values_;
};

// The values of another record.
class TcxValueDefRecordReader : public TcxValueDefReader {
public:
    TcxValueDefRecordReader(const TcxCustomDataController& controller, int record)
        : Controller_(controller), Record_(record) {}

    TVariant ReadValue(const TcxValueDef* def) const override;
    QString ReadDisplayText(const TcxValueDef* def) const override;
    bool SkipsValueDef(const TcxValueDef* def) const override;

private:
    const TcxCustomDataController& Controller_;
    int Record_;
};
