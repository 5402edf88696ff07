#include "cxDBDataDetails.h"

#include "DbTables.h"
#include "cxDBData.h"
#include "cxVariants.h"

static TParams* ParamsOf(const TDataSet& dataSet) {
    return dataSet.property("Params").value<TParams*>();
}

bool TcxDBProviderDetailFilterAdapter::IsCurrentQuery(TDataSet& dataSet, const QString& names,
                                                      const TVariant& values) {
    const TParams* params = ParamsOf(dataSet);
    return params && dataSet.Active() && VariantsCompareEqual(params->ParamValues(names), values);
}

bool TcxDBProviderDetailFilterAdapter::ReopenWithParams(TDataSet& dataSet, const QString& names,
                                                        const TVariant& values) {
    TParams* params = ParamsOf(dataSet);
    if (!params)
        return false;
    if (IsCurrentQuery(dataSet, names, values) && !dataSet.IsOutdated()) {
        dataSet.First();
        return false;
    }
    const DestroyGuard gone(&dataSet);
    WithControlsDisabled(dataSet, [&] {
        dataSet.SetActive(false);
        if (gone.Fired())
            return;
        params->SetParamValues(names, values);
        dataSet.SetActive(true);
    });
    return !gone.Fired();
}

bool TcxDBProviderDetailFilterAdapter::DetailFirst(TDataSet& dataSet, const QString& names,
                                                   const TVariant& values, bool sqlMode) {
    if (sqlMode)
        return ReopenWithParams(dataSet, names, values);
    dataSet.Locate(names, values);
    return false;
}

TcxDBAdapterList& DetailFilterAdapters() {
    static TcxDBAdapterList list = [] {
        TcxDBAdapterList standard;
        standard.Register(ClassOf<TDataSet>::Of(),
                          ClassOf<TcxDBAdapterItem>::Of<TcxDBProviderDetailFilterAdapter>());
        return standard;
    }();
    return list;
}

// The relation

TcxDBDataRelation::~TcxDBDataRelation() {
    if (TcxDBDataField* field = std::exchange(MasterKeyField_, nullptr))
        field->List().FreeField(field);
}

TcxDBDataController& TcxDBDataRelation::Master() const {
    return static_cast<TcxDBDataController&>(OwnerController());
}

TcxDBDataController* TcxDBDataRelation::DetailLevel() const {
    TcxCustomDataController* level = DetailController();
    if (!level)
        level = Master().RootController()->Details().FindDetailLevel(Item());
    return qobject_cast<TcxDBDataController*>(level);
}

void TcxDBDataRelation::FieldRemoved(const TcxCustomDataField* field) {
    if (field == MasterKeyField_)
        MasterKeyField_ = nullptr;
}

bool TcxDBDataRelation::HasKeys() const {
    return MasterKeyField_ && DetailLevel() && !DetailLevel()->MasterDetailKeyNames().isEmpty();
}

TVariant TcxDBDataRelation::MasterKeyValues(int masterRecord) const {
    Master().ValidateRecordIndex(masterRecord);
    if (!HasKeys())
        return {};
    std::vector<const TcxCustomDataField*> keys;
    MasterKeyField_->CollectKeyDataFields(keys);
    return Master().FieldsValue(masterRecord, keys);
}

void TcxDBDataRelation::RebuildMasterKeyField() {
    if (const TcxDBDataController* level = DetailLevel())
        Master().BuildKeyField(MasterKeyField_, level->MasterKeyFieldNames());
}

// A copy doesn't know its pattern before its controller has a master.
void TcxDBDataRelation::AssignRelation(const TcxCustomDataRelation& source) {
    if (const auto* field = static_cast<const TcxDBDataRelation&>(source).MasterKeyField_)
        Master().BuildKeyField(MasterKeyField_, field->FieldName());
}

void TcxDBDataRelation::KeyNamesChanged() {
    if (Master().DetailRole() != TcxCustomDataController::TDetailRole::Clone)
        NotifyChanged();
}
