#pragma once

#include "cxCustomDataController.h"
#include "cxDBDataDetails.h"
#include "cxDBDataField.h"
#include "cxDBDataFilter.h"
#include "cxDBDataMode.h"
#include "cxDBDataProvider.h"
#include "cxDBDataSelection.h"
#include "cxDBDataSummary.h"

// A data controller whose records are those of a dataset. Its items are bound to fields by name, and the
// focused record and the dataset's cursor keep in step. Where key fields are named, they identify the
// records.
//
//   cxDBData.cpp          fields, values, keys, grid mode
//   cxDBDataFocus.cpp     how the focus and the dataset's cursor keep in step, and masters with their details
//   cxDBDataDetails.cpp   what the controller does as the detail of a master, and as the master of details
class TcxDBDataController : public TcxCustomDataController {
    Q_OBJECT
    Q_PROPERTY(
        TcxDBDataModeController* DataModeController READ DataModeController WRITE SetDataModeController)
    Q_PROPERTY(TDataSource* DataSource READ DataSource WRITE SetDataSource)
    Q_PROPERTY(QString DetailKeyFieldNames READ DetailKeyFieldNames WRITE SetDetailKeyFieldNames)
    Q_PROPERTY(QString KeyFieldNames READ KeyFieldNames WRITE SetKeyFieldNames)
    Q_PROPERTY(QString MasterKeyFieldNames READ MasterKeyFieldNames WRITE SetMasterKeyFieldNames)
    Q_PROPERTY(TcxDBDataDetailHasChildrenEvent OnDetailHasChildren MEMBER OnDetailHasChildren)

public:
    // Record, relation, names and values of the keys of its details, answer.
    using TcxDBDataDetailHasChildrenEvent =
        TEvent<TcxDBDataController*, int, int, const QString&, const TVariant&, bool&>;

    using TcxCustomDataController::Create;
    void Create(TComponent* owner) override;
    void Assign(const TPersistent* source) override;
    void OwnerLoaded() override;

    TcxDBDataProvider& Provider() const {
        return static_cast<TcxDBDataProvider&>(TcxCustomDataController::Provider());
    }
    TcxDBDataFilterCriteria* Filter() const {
        return static_cast<TcxDBDataFilterCriteria*>(TcxCustomDataController::Filter());
    }

    TcxDBDataModeController* DataModeController() const { return DataModeController_.get(); }
    void SetDataModeController(TcxDBDataModeController* source) { DataModeController_->Assign(source); }
    TDataSource* DataSource() const { return Provider().DataLink().DataSource(); }
    void SetDataSource(TDataSource* source);
    TDataSet* DataSet() const { return Provider().DataSet(); }

    // Names of fields, as "a;b".
    const QString& KeyFieldNames() const { return KeyFieldNames_; }
    void SetKeyFieldNames(const QString& names);
    const QString& DetailKeyFieldNames() const { return DetailKeyFieldNames_; }
    void SetDetailKeyFieldNames(const QString& names) { ChangeKeyNames(DetailKeyFieldNames_, names); }
    const QString& MasterKeyFieldNames() const { return MasterKeyFieldNames_; } // in the master's dataset
    void SetMasterKeyFieldNames(const QString& names) { ChangeKeyNames(MasterKeyFieldNames_, names); }
    TcxDBDataDetailHasChildrenEvent OnDetailHasChildren;

    // Items

    void ChangeItemFieldName(int itemIndex, const QString& name);
    TField* FieldOfItem(int itemIndex) const; // null when the item has no field
    const QString& FieldNameOfItem(int itemIndex) const;
    void SetItemValueType(int itemIndex, const TcxValueType* type) override;
    QString ItemFilterFieldName(const QObject* item) const override;

    // The dataset

    int DataSetRecordCount() const;
    int DataSetRecNo() const; // -1 while it is closed
    void MoveDataSetRecNo(int number);
    bool DataSetSequenced() const;
    void RefreshGridModeBuffer();
    void RefreshSource() override;

    // Records by their keys

    int FindRecordByKeys(const TVariant& keyValues) const; // -1: not loaded
    bool LocateByKey(const TVariant& keyValues);
    TcxDBDataSelection& SelectedRecords() const {
        return static_cast<TcxDBDataSelection&>(Info().Selection());
    }
    QString SelectedBookmark(int index) const; // both only in grid mode
    QString AnchorBookmark() const;
    bool HasRecordKeys() const override;
    QString DisplayTextAt(int record, int itemIndex) const override;
    QString GroupDisplayText(int record, int itemIndex) const override;
    void CollectKeyFields(std::vector<const TcxCustomDataField*>& fields) const override;
    virtual int FindCursorRecordIndex() const { return Provider().CursorRecord(); } // -1: not loaded

    // Common to all data controllers

    void SyncDetailCursor() override { PositionDetailForMaster(); }
    bool CanChangeFocusedRow() override;
    void RefreshFocus() override;
    void VisitRows(bool selectedOnly, const TRowVisitor& visit) override;
    bool HandleActionExecute(TCustomAction& action) override;
    bool HandleActionUpdate(TCustomAction& action) override;
    void LinkToRelation(TcxCustomDataRelation* relation, int masterRecord) override;
    bool HoldsDetailsOf(int masterRecord) const override;

    // For its parts and for descendants

    virtual void DetailActiveChanged(bool active) { Q_UNUSED(active) }
    virtual void DataSourceReplaced() {}
    virtual void NewRecordInitialized(int record) { Q_UNUSED(record) }
    virtual const TField* FieldInEditor() const { return nullptr; } // whose value the view edits now
    virtual bool ItemEditorFitsField(int itemIndex) const;          // else it is the one of another field
    virtual int DefaultGridModeBufferCount() const;
    virtual void GridBufferShifted() { FlagChanges(vcLayout); }
    virtual void GridModeScrolled() {}
    virtual TcxDBProviderDetailFilterAdapter& DetailFilterAdapter() const;

    // Makes or frees `field`, as `names` need it.
    void BuildKeyField(TcxDBDataField*& field, const QString& names);
    void UnlinkAllFields();
    TVariant CursorKeyValues() const;
    TVariant RecordKeyValues(int record) const;

    void EndDetailEditing();

    // As the detail of a master.
    bool IsDetailClone() const { return DetailRole() == TDetailRole::Clone; }
    QString MasterDetailKeyNames() const; // empty unless both sides are named
    const TVariant& MasterKeyValues() const { return MasterKeyValues_; }
    bool CursorIsInOtherMaster() const; // the record at the dataset's cursor has another master
    bool DetailHoldsOtherMaster() const;
    void PositionDetailForMaster();
    void LoseFocusToOtherDetail();
    void SaveDetailsOf(int masterRecord);
    void DropDetailsOfOtherKeys(); // whose master's key values have changed

    QString FieldDisplayText(int record, const TcxCustomDataField& field) const override;
    TVariant ReadFieldValue(int record, const TcxCustomDataField& field) const override;
    TVariant FilterFieldValue(int record, const TcxCustomDataField& field) const override;
    const TcxValueDef* FilterValueDef(const TcxCustomDataField& field) const override;
    bool IsProviderField(const TcxCustomDataField& field) const override;
    std::unique_ptr<TcxCustomDataField> MakeField(TcxCustomDataFieldList& list) override;
    std::unique_ptr<TcxCustomDataProvider> MakeProvider() override;
    std::unique_ptr<TcxDataSelection> MakeSelection() override;
    std::unique_ptr<TcxDataControllerSelection> MakeControllerSelection() override;
    std::unique_ptr<TcxCustomDataRelation> MakeRelation(TcxCustomDataRelationList& list,
                                                        QObject* item) override;
    TcxDataFilterCriteria* MakeFilter() override;
    ClassOf<TcxDataSummaryItem> SummaryItemClass() const override;

    bool IsStructureReady() const override { return true; }
    bool InGridModeUpdate() const override;
    bool GridModeSearch(const QString& text, bool forward, bool fromNext) override;
    void LinkField(TcxCustomDataField& field) override;
    void RebuildStructure() override;
    void ReloadRecords() override;
    void StructureChanged(TcxCustomDataRelation* relation) override;
    bool BeforeRecordFocusChange(int record) override;
    int RecordForEditing() const override;
    void EnsureBrowseMode() override;
    bool AllowDetailExpanding(int record, bool expand) override;

private:
    TcxDBDataField& ItemField(int itemIndex) const;
    TcxDBDataRelation* MasterRelation() const;
    void ForEachOpenDetail(const std::function<void(TcxDBDataController& detail, int relation)>& visit);
    void CheckGridMode() const;
    void ChangeKeyNames(QString& current, const QString& names); // that link detail and master
    TVariant SubFieldValues(int record, const TcxDBDataField& field) const;
    QString TextInPlaceOfValue(int record, int itemIndex) const;
    bool MoveCursorTo(int record);
    void FollowCursor(bool hasMoved);
    bool CanSyncUpward() const;
    TcxDBDataController* SyncMasterChain();
    TcxDBDataController* FocusedDetailController(int relation);

    Owned<TcxDBDataModeController> DataModeController_;
    QString KeyFieldNames_, DetailKeyFieldNames_, MasterKeyFieldNames_;
    TcxDBDataField* KeyField_ = nullptr;
    TVariant MasterKeyValues_; // of the master record whose details these are
    QString FollowedRecord_;   // bookmark of the record that FollowCursor saw last

    bool RefreshingBuffer_ = false;
};
