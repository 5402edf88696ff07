#pragma once

#include "cxValuePools.h"

class TStream;

// How one column of values lies in the records: in a fixed number of bytes, its area. Each type has one
// object, compared by address: ValueType<TcxIntegerValueType>().
//
// "Data" is the address of a value: of the area, which need not be aligned, or of the text, variant or
// decimal whose handle the area holds. It is null for no value.
class TcxValueType {
public:
    virtual ~TcxValueType() = default;

    virtual int DataSize() const { return 0; }
    virtual TVarKind VariantKind() const { return TVarKind::Variant; } // Variant: any
    virtual bool IsText() const { return false; }

    // Converts a value to the type's kind; false when that cannot be done. Null passes.
    bool ConvertValue(TVariant& value) const;

    virtual const void* AreaToData(const TcxValuePools& pools, const quint8* area) const;
    // Writes a value that is not Null. Raises EVariantError before anything changes.
    virtual void StoreArea(TcxValuePools& pools, quint8* area, const TVariant& value) const;
    virtual void ReleaseArea(TcxValuePools& pools, quint8* area) const;

    virtual TVariant DataValue(const void* data) const; // of a value that there is
    virtual TVariant ExactValue(const void* data) const { return DataValue(data); } // to be stored elsewhere
    virtual QString DataDisplayText(const void* data) const;                        // "" when there is none
    virtual int CompareData(const void* a, const void* b) const;

    // A number that orders as CompareData does: a lesser value never has a greater key. True when no other
    // value has the same one.
    virtual bool SortKey(const void* data, quint64& key) const;

    // For adding up values that are plain numbers.
    virtual bool IsWhole() const { return false; } // money counts in its smallest unit
    virtual qint64 WholeData(const void* data) const;
    virtual double FloatData(const void* data) const;

    // The value in a stream. Whether there is one is stored separately.
    virtual void SaveData(TStream& stream, const void* data) const;
    virtual void LoadArea(TcxValuePools& pools, quint8* area, TStream& stream) const;
};

template <class T>
const TcxValueType* ValueType() {
    static const T type;
    return &type;
}

// Values that fill their area: TStored there, and a variant by the functions of TRules.
template <class TRules>
class TcxPlainValueType : public TcxValueType {
public:
    int DataSize() const override;
    TVarKind VariantKind() const override;
    void StoreArea(TcxValuePools& pools, quint8* area, const TVariant& value) const override;
    TVariant DataValue(const void* data) const override;
    int CompareData(const void* a, const void* b) const override;
    bool SortKey(const void* data, quint64& key) const override;
    bool IsWhole() const override;
    qint64 WholeData(const void* data) const override;
    double FloatData(const void* data) const override;
    void SaveData(TStream& stream, const void* data) const override;
    void LoadArea(TcxValuePools& pools, quint8* area, TStream& stream) const override;
};

struct TcxSmallintRules;
struct TcxIntegerRules;
struct TcxWordRules;
struct TcxBooleanRules;
struct TcxFloatRules;
struct TcxCurrencyRules;
struct TcxDateTimeRules;
struct TcxLargeIntRules;
struct TcxSQLTimeStampRules;

class TcxSmallintValueType : public TcxPlainValueType<TcxSmallintRules> {};
class TcxIntegerValueType : public TcxPlainValueType<TcxIntegerRules> {};
class TcxWordValueType : public TcxPlainValueType<TcxWordRules> {};
class TcxBooleanValueType : public TcxPlainValueType<TcxBooleanRules> {};
class TcxFloatValueType : public TcxPlainValueType<TcxFloatRules> {};
class TcxCurrencyValueType : public TcxPlainValueType<TcxCurrencyRules> {};
class TcxDateTimeValueType : public TcxPlainValueType<TcxDateTimeRules> {};
class TcxLargeIntValueType : public TcxPlainValueType<TcxLargeIntRules> {};
class TcxSQLTimeStampValueType : public TcxPlainValueType<TcxSQLTimeStampRules> {};

// Values that lie in a pool.
template <class T>
class TcxPooledValueType : public TcxValueType {
public:
    int DataSize() const override { return sizeof(quint32); }
    const void* AreaToData(const TcxValuePools& pools, const quint8* area) const override;
    void StoreArea(TcxValuePools& pools, quint8* area, const TVariant& value) const override;
    void ReleaseArea(TcxValuePools& pools, quint8* area) const override;

protected:
    virtual T FromVariant(const TVariant& value) const = 0;
};

quint64 TextSortKey(QStringView text); // from its first characters

class TcxStringValueType : public TcxPooledValueType<QString> {
public:
    TVarKind VariantKind() const override { return TVarKind::String; }
    bool IsText() const override { return true; }
    TVariant DataValue(const void* data) const override;
    int CompareData(const void* a, const void* b) const override;
    bool SortKey(const void* data, quint64& key) const override;
    void SaveData(TStream& stream, const void* data) const override;
    void LoadArea(TcxValuePools& pools, quint8* area, TStream& stream) const override;

protected:
    QString FromVariant(const TVariant& value) const override;
};

class TcxWideStringValueType : public TcxStringValueType {
public:
    TVarKind VariantKind() const override { return TVarKind::OleStr; }
    TVariant DataValue(const void* data) const override;
    void SaveData(TStream& stream, const void* data) const override;
    void LoadArea(TcxValuePools& pools, quint8* area, TStream& stream) const override;
};

class TcxVariantValueType : public TcxPooledValueType<TVariant> {
public:
    TVariant DataValue(const void* data) const override;

protected:
    TVariant FromVariant(const TVariant& value) const override;
};

class TcxFMTBcdValueType : public TcxPooledValueType<TDecimal> {
public:
    TVarKind VariantKind() const override { return TVarKind::Decimal; }
    TVariant DataValue(const void* data) const override; // as editors take it, with at most 15 digits
    TVariant ExactValue(const void* data) const override { return *static_cast<const TDecimal*>(data); }
    QString DataDisplayText(const void* data) const override;
    int CompareData(const void* a, const void* b) const override;

protected:
    TDecimal FromVariant(const TVariant& value) const override;
};

// Objects that the record owns. They are given to the storage as they are, not as variants.
class TcxObjectValueType : public TcxValueType {
public:
    int DataSize() const override { return sizeof(quint32); }
    TVarKind VariantKind() const override { return TVarKind::Integer; }
    void ReleaseArea(TcxValuePools& pools, quint8* area) const override;
    TVariant DataValue(const void* data) const override;
    int CompareData(const void* a, const void* b) const override;
    void SaveData(TStream&, const void*) const override {}
    void LoadArea(TcxValuePools&, quint8*, TStream&) const override {}
};

// All types by their short names. More can be added.
struct TcxNamedValueType {
    QString ShortName;
    const TcxValueType* Type;
};
std::vector<TcxNamedValueType>& ValueTypeClassList();
