#include "cxDB.h"

#include "DataSets.h"
#include "Guards.h"
#include "Text.h"
#include "cxFilterCriteria.h"
#include "cxValueTypes.h"

const TcxValueType* ValueTypeClassOfField(const TField* field) {
    switch (field ? field->DataType() : ftString) {
    case ftString:
        return ValueType<TcxStringValueType>();
    case ftInteger:
        return ValueType<TcxIntegerValueType>();
    case ftLargeint:
    case ftAutoInc:
        return ValueType<TcxLargeIntValueType>();
    case ftBoolean:
        return ValueType<TcxBooleanValueType>();
    case ftFloat:
        return ValueType<TcxFloatValueType>();
    case ftCurrency:
    case ftBCD:
        return ValueType<TcxCurrencyValueType>();
    case ftDate:
    case ftTime:
    case ftDateTime:
        return ValueType<TcxDateTimeValueType>();
    case ftUnknown:
    case ftMemo:
    case ftBlob:
    case ftGraphic:
        break;
    }
    return ValueType<TcxVariantValueType>();
}

bool FieldCanBeModified(const TField* field, bool anyKind) {
    return field->CanModify() && (anyKind || !field->IsBlob() || field->OnSetText);
}

bool FieldNeedsDisplayText(const TField* field, bool forBinaryKinds) {
    if (field->OnGetText->Assigned() || field->IsLookup() || !field->EditMask->isEmpty())
        return true;
    if (field->IsBlob() || qobject_cast<const TBooleanField*>(field))
        return forBinaryKinds;
    const auto* number = qobject_cast<const TNumericField*>(field);
    if (number && !(number->DisplayFormat->isEmpty() && number->EditFormat->isEmpty()))
        return true;
    const auto* money = qobject_cast<const TFloatField*>(field);
    const auto* date = qobject_cast<const TDateTimeField*>(field);
    return (money && money->Currency) || (date && !date->DisplayFormat->isEmpty());
}

bool LookupKeyFieldsModifiable(const TField* field) {
    if (!field->DataSet())
        return false;
    const auto keys = field->DataSet()->GetFieldList(field->Lookup().KeyFields);
    return !keys.empty() && std::ranges::all_of(keys, [](const TField* key) { return key->CanModify(); });
}

void WithControlsDisabled(TDataSet& dataSet, const std::function<void()>& act) {
    dataSet.DisableControls();
    InAnyCase(&dataSet, act, [&] { dataSet.EnableControls(); });
}

QStringList SplitFieldNames(const QString& names) {
    QStringList result;
    for (int position = 0; position < names.size();)
        result += ExtractSemicolonItem(names, position);
    return result;
}

bool HasSeveralFieldNames(const QString& names) {
    return SplitFieldNames(names).size() > 1;
}

bool SameFieldName(const QString& a, const QString& b) {
    return SameName(a, b);
}

// Filters write a "]" in the name as "]]".
QString QuoteFieldName(const QString& name) {
    const auto fits = [](QChar c) { return c == '_' || (c < QChar(128) && c.isLetterOrNumber()); };
    const bool isIdentifier =
        !name.isEmpty() && !name[0].isDigit() && std::all_of(name.begin(), name.end(), fits);
    return isIdentifier ? name : "[" + QString(name).replace("]", "]]") + "]";
}

QString FieldFilterName(const TField* field, bool ignoreOrigin) {
    if (!field)
        return {};
    return QuoteFieldName(ignoreOrigin || field->Origin.isEmpty() ? field->FieldName : field->Origin);
}

void TcxDBAdapterList::Register(ClassOf<TDataSet> dataSetClass, ClassOf<TcxDBAdapterItem> adapterClass) {
    Classes_.AddMapping(dataSetClass.MetaObject(), adapterClass.MetaObject());
}

void TcxDBAdapterList::Unregister(ClassOf<TDataSet> dataSetClass, ClassOf<TcxDBAdapterItem> adapterClass) {
    Classes_.RemoveMapping(dataSetClass.MetaObject(), adapterClass.MetaObject());
}

TcxDBAdapterItem* TcxDBAdapterList::Find(const TDataSet& dataSet) {
    const auto adapterClass =
        ClassOf<TcxDBAdapterItem>::FromMetaObject(Classes_.ClassFor(dataSet.metaObject()));
    if (!adapterClass)
        return nullptr;
    for (const auto& item : Items_)
        if (ClassOf<TcxDBAdapterItem>::Of(item.get()) == adapterClass)
            return item.get();
    return Items_.emplace_back(adapterClass.New()).get();
}
