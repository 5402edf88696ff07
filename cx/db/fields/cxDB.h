#pragma once

#include "ClassOf.h"
#include "Fields.h"
#include "cxClasses.h"

class TDataSet;
class TcxValueType;

// What data-bound classes ask about the fields of datasets. Lists of names are texts as "a;b".

const TcxValueType* ValueTypeClassOfField(const TField* field); // null: that of texts
bool FieldCanBeModified(const TField* field, bool anyKind); // pictures and long texts: only with `anyKind`
bool FieldNeedsDisplayText(const TField* field,
                           bool forBinaryKinds); // because the value alone doesn't tell it
bool LookupKeyFieldsModifiable(const TField* field);

// Runs `act`, and lets the dataset's controls follow only once it is done.
void WithControlsDisabled(TDataSet& dataSet, const std::function<void()>& act);

QStringList SplitFieldNames(const QString& names);
bool HasSeveralFieldNames(const QString& names);
bool SameFieldName(const QString& a, const QString& b);
QString QuoteFieldName(const QString& name); // as filters take it
QString FieldFilterName(const TField* field, bool ignoreOrigin);

// What depends on the kind of a dataset. Has no state: one object serves all datasets of its kind.
class TcxDBAdapterItem : public TPersistent {
    Q_OBJECT
};

// The adapters by class of dataset. A class without one has that of its nearest ancestor.
class TcxDBAdapterList {
public:
    void Register(ClassOf<TDataSet> dataSetClass, ClassOf<TcxDBAdapterItem> adapterClass);
    void Unregister(ClassOf<TDataSet> dataSetClass, ClassOf<TcxDBAdapterItem> adapterClass);
    TcxDBAdapterItem* Find(const TDataSet& dataSet); // null when there is none

private:
    TcxRegisteredClassList<const QMetaObject> Classes_;
    std::vector<Owned<TcxDBAdapterItem>> Items_; // made when they are asked for
};
