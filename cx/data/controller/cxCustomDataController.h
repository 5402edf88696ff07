#pragma once

#include "cxDataControllerDetails.h"
#include "cxDataControllerEditing.h"
#include "cxDataControllerGroups.h"
#include "cxDataControllerInfo.h"
#include "cxDataControllerSelection.h"
#include "cxDataFields.h"
#include "cxDataFilter.h"
#include "cxDataProvider.h"
#include "cxDataRelations.h"
#include "cxDataSearch.h"
#include "cxDataSummary.h"
#include "cxFieldComparison.h"
#include "cxUpdateInfos.h"

#include "Components.h"

class TcxSaveObject;
class TCustomAction;

// Tells the controller when a component dies that one of its fields uses.
class TcxDataControllerNotifier : public TComponent {
    Q_OBJECT

public:
    using TComponent::Create;
    virtual void Create(TcxCustomDataController* controller);

protected:
    void Notification(TComponent* component, TOperation operation) override;

private:
    TcxCustomDataController* Controller_ = nullptr;
};

// The records behind a grid or a list: items (columns) with their values, and what is shown of them:
// filtered, sorted and grouped rows, with focus, selection, editing and details. It draws nothing. Its view
// gives it the items and is told of changes, once for each outermost BeginUpdate and EndUpdate.
//
// A record index is a record's place in the storage, which sorting doesn't change. A row index is a place
// among the rows. -1 is none.
class TcxCustomDataController : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(TcxDataFilterCriteria* Filter READ Filter WRITE SetFilter)
    Q_PROPERTY(TcxDataControllerOptions Options READ Options WRITE SetOptions)
    Q_PROPERTY(TcxDataSummary* Summary READ Summary WRITE SetSummary)
    Q_PROPERTY(TcxDataControllerCompareEvent OnCompare MEMBER OnCompare)
    Q_PROPERTY(TNotifyEvent OnDataChanged MEMBER OnDataChanged)
    Q_PROPERTY(TNotifyEvent OnGroupingChanged MEMBER OnGroupingChanged)
    Q_PROPERTY(TcxDataRecordChangedEvent OnRecordChanged MEMBER OnRecordChanged)
    Q_PROPERTY(TNotifyEvent OnSortingChanged MEMBER OnSortingChanged)

public:
    // Two records, the item, their two values, and the result: below 0, 0 or above 0.
    using TcxDataControllerCompareEvent =
        TEvent<TcxCustomDataController*, int, int, int, const TVariant&, const TVariant&, int&>;
    using TcxDataRecordChangedEvent = TEvent<TcxCustomDataController*, int, int>;
    using TcxRecordEvent = TEvent<QObject*, int>;
    using TcxDetailAllowEvent = TEvent<QObject*, int, bool&>;

    TcxCustomDataController();
    ~TcxCustomDataController() override;

    virtual void Create(TComponent* owner);
    void Assign(const TPersistent* source) override;

    TComponent* Owner() const { return Owner_; }
    TPersistent* GetOwner() const override { return Owner_; }
    bool IsDestroying() const { return Destroying_ || (Owner_ && Owner_->IsBeingFreed()); }
    bool OwnerLoading() const;
    bool OwnerDestroying() const;
    virtual void OwnerLoaded(); // reports the changes that were held back while it was loading

    // Its parts.
    TcxDataFilterCriteria* Filter() const { return Filter_.get(); }
    void SetFilter(TcxDataFilterCriteria* source) { Filter_->Assign(source); }
    TcxDataSummary* Summary() const { return Summary_.get(); }
    void SetSummary(TcxDataSummary* source) { Summary_->Assign(source); }
    TcxDataControllerOptions Options() const { return Options_; }
    void SetOptions(TcxDataControllerOptions options);
    TcxDataControllerEditing& Editing() { return Editing_; }
    const TcxDataControllerEditing& Editing() const { return Editing_; }
    TcxDataControllerDetails& Details() { return Details_; }
    TcxDataControllerGroups& Groups() { return Groups_; }
    TcxDataControllerSelection& Selection() const { return *Selection_; }
    TcxDataControllerSearch& Search() { return Search_; }
    TcxCustomDataControllerInfo& Info() const { return *Info_; }
    TcxCustomDataProvider& Provider() const { return *Provider_; }
    TcxDataStorage& Storage() const { return *Storage_; }
    TcxCustomDataFieldList& Fields() const { return *Fields_; }
    TcxDataControllerNotifier& Notifier() const { return *Notifier_; }

    // Changes

    // Changes between the two are told once, by the outermost EndUpdate. It may raise: a TcxDataUpdate calls
    // both safely.
    void BeginUpdate();
    void EndUpdate();
    // The same, and what is expanded and selected is found again by the records' ids or keys.
    void BeginPreservingUpdate();
    void EndPreservingUpdate();

    // The view sets this to be told of changes.
    std::function<void(const TcxUpdateControlInfo& info)> OnUpdateControl;
    void TellControl(const TcxUpdateControlInfo& info);
    // Listeners besides the view, called in the order in which they were added.
    void AddDataChangedListener(const TNotifyEvent& listener);
    void RemoveDataChangedListener(const TNotifyEvent& listener);

    TcxDataControllerCompareEvent OnCompare;
    TNotifyEvent OnDataChanged, OnGroupingChanged, OnSortingChanged;
    TcxDataRecordChangedEvent OnRecordChanged; // before OnDataChanged, when one record changed
    TNotifyEvent OnBeforeInsert, OnAfterInsert, OnBeforePost, OnAfterPost, OnBeforeCancel, OnAfterCancel,
        OnAfterDelete;
    TcxRecordEvent OnBeforeDelete, OnNewRecord;
    TcxDetailAllowEvent OnDetailExpanding, OnDetailCollapsing;
    TcxRecordEvent OnDetailExpanded, OnDetailCollapsed;

    void FlagChanges(TcxViewChanges changes);
    void RequestRecordUpdate(TcxDataChangeKind kind, int itemIndex, int record);
    void RequestFullUpdate();               // filters, sorts, groups and sums anew
    void RequestInfoUpdate(bool onlyTexts); // of the sums, else their values, too
    void ApplyFilterChange();

    // Items

    virtual void AddItem(QObject* item);      // raises "Item already exists"
    void EndEditingBeforeDrop(QObject* item); // called while the view still has all items
    void DropItem(QObject* item);
    void ReorderFields(); // in the order of ItemObject
    virtual QObject* ItemObject(int index) const = 0;
    int CountItems() const { return Fields_->ItemFieldCount(); }

    // The numbers by which streams name the items; -1: none.
    virtual int ItemIDOf(const QObject* item) const;
    QObject* ItemWithID(int id) const;

    const TcxValueType* ValueTypeClassOfItem(int itemIndex) const;
    virtual void SetItemValueType(int itemIndex, const TcxValueType* type);
    virtual void ItemValueTypeChanged(int itemIndex) { Q_UNUSED(itemIndex) }
    bool ItemTextStored(int itemIndex) const;
    void SetItemTextStored(int itemIndex, bool value);
    bool ItemCompareAsTextFlag(int itemIndex) const;
    void ChangeItemComparedAsText(int itemIndex, bool value);
    bool ItemComparedAsText(int itemIndex) const;
    virtual bool ItemSortsByDisplayText(int itemIndex, bool defaultValue) const;
    virtual QString ItemFilterCaption(const QObject* item) const;
    virtual QString ItemFilterFieldName(const QObject* item) const;

    // Records and values

    int StoredRecordCount() const { return Storage_->RecordCount(); }
    void ChangeStoredRecordCount(int count);
    TVariant ValueAt(int record, int itemIndex) const;
    void ChangeValueAt(int record, int itemIndex, const TVariant& value);
    virtual QString DisplayTextAt(int record, int itemIndex) const;
    void ChangeDisplayTextAt(int record, int itemIndex, const QString& text);
    virtual QString FilterDisplayText(int record, int itemIndex) const; // the text that a search compares
    virtual QString GroupDisplayText(int record, int itemIndex) const;
    // The text and value of a row; a group's row has those of the item that it is grouped by.
    QString RowDisplayText(const TcxRowInfo& row, int& itemIndex) const;
    TVariant RowValue(const TcxRowInfo& row, int itemIndex) const;

    int AddNewRecord();
    int InsertRecordAt(int record);
    void RemoveRecord(int record);
    void ShiftRecord(int record, int to); // keeps its id and details; not for an external source
    void CopyRecord(int source, int dest);

    // Rows and focus

    int RowTotal() const { return Info_->RowCount(); }
    TcxRowInfo FillRowInfo(int rowIndex) const { return Info_->GetRowInfo(rowIndex); }
    int RowOfRecord(int record, bool makeVisible) const;
    int CurrentRowIndex() const { return Info_->FocusedRowIndex(); }
    int CurrentRecordIndex() const { return Info_->FocusedRecordIndex(); }
    bool MoveToRow(int rowIndex); // false when the focus may not leave
    void MoveToRecord(int record);
    void FocusFirstRow();
    void FocusLastRow();
    void FocusNextRow();
    void FocusPriorRow();
    void MoveBy(int distance);
    bool AtFirstRow() const;
    bool AtLastRow() const;
    void FocusLastRecordIfNone();
    virtual bool CanChangeFocusedRow() { return true; }
    virtual void RefreshFocus();
    using TRowVisitor = std::function<void(int rowIndex, const TcxRowInfo& row)>;
    virtual void VisitRows(bool selectedOnly, const TRowVisitor& visit);

    // A record to come back to.
    virtual bool HasSavedRecord() const { return SavedRecordId_.has_value(); }
    virtual bool IsSavedRecordRow(int rowIndex) const;
    void SaveFocusedRecordAndNotify();
    void RestoreSavedRecordIfAny();
    void ForgetSavedRecordAndNotify();

    // In grid mode only some records around the source's cursor are loaded, in the source's order.
    bool InGridMode() const { return Provider_->GridModeActive(); }
    void ScrollGridModeBuffer(int distance);
    // Whether the source has more records after those that are loaded, or before them.
    bool HasRecordsBeyond(bool forward) const { return Provider_->HasRecordsBeyond(forward); }

    // What an editing view answers

    virtual bool CanSelectRow(int rowIndex) const;
    virtual TcxEditedForm ItemEditedForm(int itemIndex) const;
    virtual void UpdateEditData() {}                        // puts the open editor's value into the record
    virtual bool IsBeingTyped() const { return false; }     // the user has typed into the open editor
    virtual void RecordRenumbered(qint64 old, qint64 now) { // saving gave the record a new id
        Q_UNUSED(old)
        Q_UNUSED(now)
    }
    virtual bool FocusItemEditor(int itemIndex);
    virtual void RefreshSource() {}
    virtual bool HandleActionExecute(TCustomAction& action);
    virtual bool HandleActionUpdate(TCustomAction& action);

    int FindRecordByFields(int record, const std::vector<const TcxCustomDataField*>& fields) const;

    // Sorting

    void ChangeSortOrder(int itemIndex, TcxDataSortOrder order);
    void ChangeSortIndex(int itemIndex, int sortIndex);
    void ClearSortOrders(bool keepGroupedItems);
    TcxDataSortOrder SortOrderOfItem(int itemIndex) const;
    int SortIndexOfItem(int itemIndex) const;

    // The controller as a detail of another one

    // Either the pattern for a relation, with master record -1, or a clone for one master record.
    enum class TDetailRole { None, Level, Clone };
    TDetailRole DetailRole() const;
    bool IsDetailLevelController() const { return DetailRole() == TDetailRole::Level; }
    bool IsDetail() const { return OwningRelation_ != nullptr; }
    TcxCustomDataRelation* OwningRelation() const { return OwningRelation_; }
    TcxCustomDataController* OwningMaster() const;
    int OwningMasterRecord() const { return MasterRecord_; }
    TcxCustomDataController* RootController();
    TcxCustomDataController* DetailLevelController();
    virtual void LinkToRelation(TcxCustomDataRelation* relation, int masterRecord);
    void AssignRelation(TcxCustomDataRelation* relation, bool detailLevel);
    void LoseMaster(); // the master or its record has gone; notifies nobody
    // Whether its records are those of this master record, also after the master was read anew.
    virtual bool HoldsDetailsOf(int masterRecord) const {
        Q_UNUSED(masterRecord)
        return false;
    }
    void SetIsDetailLevel(bool value);
    void ForgetWhoHasDetails(); // a master's record may have got its first detail, or have lost its last one
    virtual void SyncDetailCursor() {}

    // For the parts of the controller and for descendants

    void ValidateItemIndex(int itemIndex) const;
    void ValidateRecordIndex(int record) const;
    void ValidateRecordAndItem(int record, int itemIndex) const;

    TVariant FieldValue(int record, const TcxCustomDataField& field) const;
    virtual QString FieldDisplayText(int record, const TcxCustomDataField& field) const;
    virtual TVariant ReadFieldValue(int record, const TcxCustomDataField& field) const;
    virtual TVariant FilterFieldValue(int record, const TcxCustomDataField& field) const; // for filters
    // The storage's column with the values of FilterFieldValue; null when any of them comes from elsewhere. A
    // class whose FilterFieldValue computes the values of a field must return null for it here.
    virtual const TcxValueDef* FilterValueDef(const TcxCustomDataField& field) const;
    TVariant FieldsValue(int record, const std::vector<const TcxCustomDataField*>& fields) const;
    TVariant GroupValues(int record) const; // an array by level
    TVariant ComparableValue(int record, const TcxCustomDataField& field) const;
    int CompareRecords(int record1, int record2, const TcxCustomDataField& field) const;
    TcxFieldComparison ComparisonOf(const TcxCustomDataField& field) const;
    bool SortsByDisplayText(const TcxCustomDataField& field) const;

    TcxCustomDataField* AddField();
    TcxCustomDataField* AddInternalField();
    virtual std::unique_ptr<TcxCustomDataField> MakeField(TcxCustomDataFieldList& list);
    virtual std::unique_ptr<TcxCustomDataProvider> MakeProvider();
    virtual std::unique_ptr<TcxDataSelection> MakeSelection();
    virtual std::unique_ptr<TcxDataControllerSelection> MakeControllerSelection();
    virtual std::unique_ptr<TcxCustomDataRelation> MakeRelation(TcxCustomDataRelationList& list,
                                                                QObject* item);
    virtual TcxDataFilterCriteria* MakeFilter();
    virtual TcxDataSummary* MakeSummary();
    virtual ClassOf<TcxDataSummaryItem> SummaryItemClass() const;
    virtual ClassOf<TcxDataSummaryGroupItemLink> SummaryGroupItemLinkClass() const;

    virtual bool IsProviderField(const TcxCustomDataField& field) const;
    virtual bool HasRecordKeys() const;
    // Whether it finds its records again after reading them anew.
    bool RecognizesRecords() const { return HasRecordKeys() || Provider_->HasLastingIds(); }
    virtual void CollectKeyFields(std::vector<const TcxCustomDataField*>& fields) const;
    bool HasExternalSource() const { return Provider_->ExternalSource() != nullptr; }
    virtual bool IsStructureReady() const;
    virtual bool InGridModeUpdate() const { return InGridMode() && LayoutPending_; }
    virtual bool GridModeSearch(const QString& text, bool forward, bool fromNext);
    virtual void LinkField(TcxCustomDataField& field) { Q_UNUSED(field) }
    virtual void LinkAllFields();
    void FieldRemoving(TcxCustomDataField& field);
    virtual void ComponentRemoved(TComponent* component);
    virtual void ActiveStateChanged(bool active);
    void ProviderLayoutChanged(int kind);
    virtual void SourceScrolled(int distance);
    virtual void RebuildStructure();
    virtual void ReloadRecords();
    void UpdateGroupingMode(); // called before the rows are built
    TcxCustomDataField* RecordHandleField() const { return RecordHandleField_; }

    virtual bool BeforeRecordFocusChange(int record);
    virtual int ProviderFocusedRecord() const;
    virtual void CheckRecordFocusChange();
    virtual int RecordForEditing() const { return CurrentRecordIndex(); }
    virtual void EnsureBrowseMode() {}
    virtual bool OnlyReads() const { return false; } // true: never saves or cancels the source's edit
    // While an editor uses the records as its list.
    void AddLookupLock() { ++LookupLockCount_; }
    void ReleaseLookupLock() { --LookupLockCount_; }
    bool HasLookupLock() const { return LookupLockCount_ > 0; }

    virtual bool AllowDetailExpanding(int record, bool expand);
    virtual int DefaultDetailRelationIndex() const { return 0; }
    virtual std::unique_ptr<TcxDetailLinkObject> MakeDetailObject(TcxCustomDataRelation& relation,
                                                                  int record);
    virtual TcxCustomDataController* ControllerOfDetailObject(TcxDetailLinkObject* object) const;
    virtual void StructureChanged(TcxCustomDataRelation* relation);

    // Set when these change; the next pass of Info_ reports and clears them.
    bool GroupingChanged = false, SortingChanged = false, RecordsReloaded = false;

protected:
    void BeforeDestruction() override;
    void Destroy() override;

    virtual bool SavedRecordGone() const;
    virtual void ForgetSavedRecord() { SavedRecordId_.reset(); }
    virtual void RestoreSavedRecord();
    virtual bool SaveFocusedRecord(); // whether the view must be told; never in grid mode
    void AfterDataReloaded();

private:
    friend class TcxDataControllerDetails;

    bool PrepareSorting(); // false: the controller has gone
    template <class ToSource, class ToStorage>
    void ChangeAt(int record, int itemIndex, ToSource toSource, ToStorage toStorage);
    bool IsOfGroup(const TcxRowInfo& row) const;
    int RecordOfRow(const TcxRowInfo& row, int& itemIndex) const;
    bool HasRecord(int record) const; // below 0: the copy of the edited record, or the row for new records
    // The same as RequestRecordUpdate, when the info knows which records were touched.
    void RequestTouchedUpdate(TcxDataChangeKind kind, int itemIndex, int record);
    void SendPendingChanges();
    void TellDataChanged();
    void TellFocusChanged();
    void TellSortingChanged();
    void TellListeners(TcxDataChangeKind kind, int itemIndex, int record);
    void UpdateStructure(bool reread);
    void RefreshStructure(bool reread);
    void ReadRecords(qint64 focused);
    void ReadRecordsOneByOne();
    bool ReadRecord(TcxValueDefReader& reader); // false: the controller has gone
    void CopyRecordToSource(int source, int dest);

    // What changed since it was last told.
    struct TChangeRecord {
        bool Noted = false;
        TcxDataChangeKind Kind = dcFull;
        int ItemIndex = -1;
        int RecordIndex = -1;

        void Add(TcxDataChangeKind kind, int itemIndex, int recordIndex);
    };

    TComponent* Owner_ = nullptr;
    bool Destroying_ = false;
    bool Active_ = false;
    TcxDataControllerOptions Options_ = {dcoAssignGroupingValues | dcoAssignMasterDetailKeys |
                                         dcoSaveExpanding};

    Owned<TcxDataControllerNotifier> Notifier_;
    std::unique_ptr<TcxDataStorage> Storage_;
    std::unique_ptr<TcxCustomDataFieldList> Fields_;
    std::unique_ptr<TcxCustomDataProvider> Provider_;
    std::unique_ptr<TcxCustomDataControllerInfo> Info_;
    std::unique_ptr<TcxDataControllerSelection> Selection_;
    Owned<TcxDataFilterCriteria> Filter_;
    Owned<TcxDataSummary> Summary_;
    TcxDataControllerEditing Editing_{*this};
    TcxDataControllerDetails Details_{*this};
    TcxDataControllerGroups Groups_{*this};
    TcxDataControllerSearch Search_{*this};
    TcxCustomDataField* RecordHandleField_ = nullptr;

    std::vector<std::shared_ptr<TNotifyEvent>> Listeners_;
    TcxViewChanges PendingChanges_;
    TChangeRecord Change_;
    bool DataChangeDeferred_ = false;
    bool StructureReady_ = false, StructureUpdating_ = false, LayoutPending_ = false;
    bool TellingSorting_ = false;
    int PreservingDepth_ = 0;
    std::unique_ptr<TcxSaveObject> SaveObject_;
    int LookupLockCount_ = 0;

    std::optional<qint64> SavedRecordId_;

    TcxCustomDataRelation* OwningRelation_ = nullptr;
    int MasterRecord_ = -1;
    bool IsDetailLevel_ = false;
};

// BeginUpdate and EndUpdate as a scope. Call Close() at its end: EndUpdate may raise there. When the scope is
// left by an exception, its end raises nothing.
class TcxDataUpdate {
public:
    explicit TcxDataUpdate(TcxCustomDataController& controller);
    ~TcxDataUpdate();
    TcxDataUpdate(const TcxDataUpdate&) = delete;
    TcxDataUpdate& operator=(const TcxDataUpdate&) = delete;

    void Close();

private:
    TcxCustomDataController& Controller_;
    DestroyGuard Gone_;
    bool Open_ = true;
};
