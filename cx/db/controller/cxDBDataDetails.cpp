#include "cxDBDataDetails.h"

#include "DbTables.h"
#include "MessageQueue.h"
#include "cxDBData.h"
#include "cxSavingEdits.h"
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

// Takes the key names from `source`: a copy finds its DetailLevel() only once its controller has a master.
void TcxDBDataRelation::AssignRelation(const TcxCustomDataRelation& source) {
    if (const auto* field = static_cast<const TcxDBDataRelation&>(source).MasterKeyField_)
        Master().BuildKeyField(MasterKeyField_, field->FieldName());
}

void TcxDBDataRelation::KeyNamesChanged() {
    if (Master().DetailRole() != TcxCustomDataController::TDetailRole::Clone)
        NotifyChanged();
}

// Cursors that stay

static std::vector<const TDataSet*>& HeldDataSets() {
    static std::vector<const TDataSet*> held;
    return held;
}

TcxHeldCursor::TcxHeldCursor(const TDataSet* dataSet) {
    HeldDataSets().push_back(dataSet);
}

TcxHeldCursor::~TcxHeldCursor() {
    HeldDataSets().pop_back();
}

bool TcxHeldCursor::Holds(const TDataSet* dataSet) {
    return std::ranges::find(HeldDataSets(), dataSet) != HeldDataSets().end();
}

// The controller as the detail of a master

TcxDBDataRelation* TcxDBDataController::MasterRelation() const {
    return dynamic_cast<TcxDBDataRelation*>(OwningRelation());
}

void TcxDBDataController::ChangeKeyNames(QString& current, const QString& names) {
    if (names == current || !SaveEdited(*this))
        return;
    current = names;
    FollowedRecord_.clear(); // the record may have another master now: that alone moves no masters
    if (MasterRelation())
        MasterRelation()->KeyNamesChanged();
}

QString TcxDBDataController::MasterDetailKeyNames() const {
    return MasterKeyFieldNames_.isEmpty() ? QString() : DetailKeyFieldNames_;
}

void TcxDBDataController::LinkToRelation(TcxCustomDataRelation* relation, int masterRecord) {
    TcxDataUpdate update(*this);
    const bool alive =
        WhileAlive(this, [&] { TcxCustomDataController::LinkToRelation(relation, masterRecord); });
    const auto* masterRelation = alive && masterRecord >= 0 ? MasterRelation() : nullptr;
    if (masterRelation) {
        MasterKeyValues_ = masterRelation->MasterKeyValues(masterRecord);
        RebuildStructure(); // details of a query aren't in grid mode
    }
    update.Close();
}

// Compares key values, so it also works after the master has reloaded its records.
bool TcxDBDataController::HoldsDetailsOf(int masterRecord) const {
    const TcxDBDataRelation* relation = IsDetailClone() ? MasterRelation() : nullptr;
    return relation && VariantsCompareEqual(relation->MasterKeyValues(masterRecord), MasterKeyValues_);
}

TcxDBProviderDetailFilterAdapter& TcxDBDataController::DetailFilterAdapter() const {
    auto* adapter = DataSet() ? DetailFilterAdapters().Find(*DataSet()) : nullptr;
    if (!adapter)
        RaiseDataControllerError("DetailFilterController not found");
    return static_cast<TcxDBProviderDetailFilterAdapter&>(*adapter);
}

bool TcxDBDataController::CursorIsInOtherMaster() const {
    return Provider().IsSourceOpen() && !VarIsEmpty(MasterKeyValues_) &&
           !VariantsCompareEqual(DataSet()->FieldValues(DetailKeyFieldNames_), MasterKeyValues_);
}

// In SQL mode the query may have been opened for another master since.
bool TcxDBDataController::DetailHoldsOtherMaster() const {
    return DataModeController_->DetailInSQLMode() && !Provider().IsDetailPositioned() &&
           CursorIsInOtherMaster();
}

void TcxDBDataController::PositionDetailForMaster() {
    if (!DataModeController_->DetailInSQLMode() || !Provider().IsSourceOpen() || VarIsEmpty(MasterKeyValues_))
        return;
    const DestroyGuard gone(this);
    const bool isCurrent = Provider().IsDetailPositioned() &&
                           DataModeController_->DetailIsCurrentQuery(DetailKeyFieldNames_, MasterKeyValues_);
    if (isCurrent || gone.Fired() || !Provider().IsSourceOpen())
        return;
    DataSet()->CheckBrowseMode(); // else what is edited in another master's details would be cancelled
    if (gone.Fired() || !Provider().IsSourceOpen())
        return;
    Provider().DoSilently([this] { Provider().StepFirst(); });
}

void TcxDBDataController::LoseFocusToOtherDetail() {
    WhileAlive(
        this, [this] { Provider().SetDetailPositioned(false); }, [this] { Info().FocusRow(-1, true); });
}

// And as the master of details

void TcxDBDataController::StructureChanged(TcxCustomDataRelation* relation) {
    const DestroyGuard gone(this);
    TcxCustomDataController::StructureChanged(relation);
    TcxCustomDataRelationList& relations = Details().RelationList();
    for (int i = 0; !gone.Fired() && i < relations.RelationCount(); ++i)
        static_cast<TcxDBDataRelation*>(relations.RelationAt(i))->RebuildMasterKeyField();
}

bool TcxDBDataController::AllowDetailExpanding(int record, bool expand) {
    const auto focus = [=, this] {
        if (CurrentRecordIndex() != record)
            MoveToRecord(record);
    };
    const auto isFocused = [=, this] { return CurrentRecordIndex() == record; };
    // `focus` runs again if the first time has reloaded all records.
    if (InGridMode() && expand && !WhileAlive(this, focus, focus, isFocused))
        return false;
    return TcxCustomDataController::AllowDetailExpanding(record, expand);
}

void TcxDBDataController::ForEachOpenDetail(
    const std::function<void(TcxDBDataController& detail, int relation)>& visit) {
    const TcxHeldCursor held(DataSet());
    Details().RelationList().ForEachLinkObject([&](TcxDetailLinkObject& object, int relation) {
        if (auto* detail = qobject_cast<TcxDBDataController*>(ControllerOfDetailObject(&object)))
            visit(*detail, relation);
    });
}

// Before the master record goes. What can't be saved is lost, and the user sees the error.
void TcxDBDataController::SaveDetailsOf(int masterRecord) {
    ForEachOpenDetail([=](TcxDBDataController& detail, int) {
        if (detail.OwningMasterRecord() == masterRecord)
            DespiteErrors([&] { detail.EnsureBrowseMode(); });
    });
}

void TcxDBDataController::DropDetailsOfOtherKeys() {
    ForEachOpenDetail([this](TcxDBDataController& detail, int relation) {
        if (!detail.HoldsDetailsOf(detail.OwningMasterRecord()))
            WhileAlive(
                &detail, [&] { DespiteErrors([&] { detail.EnsureBrowseMode(); }); },
                [&] { Details().ClearDetailLinkObject(detail.OwningMasterRecord(), relation); });
    });
}

// Saves what is edited in the details before their controllers go or reload, which would cancel it. Saving
// may give a detail another master: the cursor doesn't follow it, as the user is about to work with this one.
void TcxDBDataController::EndDetailEditing() {
    const DestroyGuard gone(this);
    const TcxHeldCursor held(DataSet());
    const TcxCustomDataRelationList& relations = Details().RelationList();
    for (int i = 0; !gone.Fired() && i < relations.RelationCount(); ++i)
        if (auto* level = static_cast<TcxDBDataRelation*>(relations.RelationAt(i))->DetailLevel())
            level->EnsureBrowseMode();
}
