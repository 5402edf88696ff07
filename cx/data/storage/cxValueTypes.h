#pragma once

#include "cxValuePools.h"

// How one column of values lies in the records: in a fixed number of bytes, its area. Each type has one
// object, compared by address: ValueType<TcxIntegerValueType>().
//
// "Data" below is the address of a value: of the area itself, or of the text, variant or decimal whose handle
// the area holds. It is null for no value.
class TcxValueType {
public:
    virtual ~TcxValueType() = default;

    virtual const TcxValueType* Parent() const { return nullptr; }
    bool InheritsFrom(const TcxValueType* type) const;

    virtual int DataSize() const { return 0; }
    virtual TVarKind VariantKind() const { return TVarKind::Variant; }
    virtual bool IsText() const { return false; }

    // Converts a value to the type's kind; false when that cannot be done. Null passes.
    virtual bool ConvertValue(TVariant& value) const;

    virtual const void* AreaToData(const TcxValuePools& pools, const quint8* area) const;
    // Writes a value that is not Null. Raises EVariantError before anything changes.
    virtual void StoreArea(TcxValuePools& pools, quint8* area, const TVariant& value) const;
    virtual void ReleaseArea(TcxValuePools& pools, quint8* area) const;

    virtual TVariant DataValue(const void* data) const;
    virtual QString DataDisplayText(const void* data) const; // "" when there is none
    virtual int CompareData(const void* a, const void* b) const;

    // A number that orders as CompareData does: a lesser value never has a greater key. True when equal keys
    // also mean equal values, so that a sort need not look at the values again.
    virtual bool SortKey(const void* data, quint64& key) const;
};

template <class T>
const TcxValueType* ValueType() {
    static const T type;
    return &type;
}

class TcxStringValueType : public TcxValueType {};
class TcxWideStringValueType : public TcxStringValueType {};
class TcxSmallintValueType : public TcxValueType {};
class TcxIntegerValueType : public TcxValueType {};
class TcxWordValueType : public TcxValueType {};
class TcxBooleanValueType : public TcxValueType {};
class TcxFloatValueType : public TcxValueType {};
class TcxCurrencyValueType : public TcxValueType {};
class TcxDateTimeValueType : public TcxValueType {};
class TcxLargeIntValueType : public TcxValueType {};
class TcxFMTBcdValueType : public TcxValueType {};
class TcxSQLTimeStampValueType : public TcxValueType {};
class TcxVariantValueType : public TcxValueType {};
class TcxObjectValueType : public TcxIntegerValueType {}; // an object that the record owns
