#pragma once

#include "cxFilterControl.h"
#include "cxGridCustomTableController.h"
#include "cxGridCustomTableOptions.h"
#include "cxGridCustomView.h"
#include "cxGridData.h"
#include "cxGridNavigator.h"
#include "cxGridTableItem.h"
#include "cxGridViewData.h"
#include "cxStoredPlaces.h"

using TcxGridCanSelectRecordEvent = TEvent<TcxCustomGridTableView*, TcxCustomGridRecord, bool&>;
using TcxGridCellClickEvent = TEvent<TcxCustomGridTableView*, const TcxCustomGridCellViewInfo&, TMouseButton,
                                     TShiftState, bool& /*handled*/>;
using TcxGridEditingEvent = TEvent<TcxCustomGridTableView*, TcxCustomGridTableItem*, bool& /*allow*/>;
using TcxGridTableItemEvent = TEvent<TcxCustomGridTableView*, TcxCustomGridTableItem*>;
using TcxGridFocusedItemChangedEvent = TEvent<TcxCustomGridTableView*, TcxCustomGridTableItem* /*previous*/,
                                              TcxCustomGridTableItem* /*focused*/>;
using TcxGridFocusedRecordChangedEvent =
    TEvent<TcxCustomGridTableView*, TcxCustomGridRecord /*previous*/, TcxCustomGridRecord /*focused*/,
           bool /*the row for a new one got or lost it*/>;
using TcxGridInitEditEvent = TEvent<TcxCustomGridTableView*, TcxCustomGridTableItem*, TcxCustomEdit*>;

// Something within a view that a stored layout holds under a name of its own.
struct TcxGridStoredChild {
    QString Name;
    TPersistent* Object;
};

// The base of all views that show records with items: tables and cards.
//
//   cxGridCustomTableView.cpp         life, items, selection
//   cxGridCustomTableViewNotices.cpp  what the data tell
//   cxGridStoredLayout.cpp            its settings in a stored layout
class TcxCustomGridTableView : public TcxCustomGridView, public IcxStoredObject, public IcxFilterControl {
    Q_OBJECT
    Q_PROPERTY(TcxCustomDataController* DataController READ DataController WRITE SetDataController)
    Q_PROPERTY(TcxNavigatorControlButtons* NavigatorButtons READ NavigatorButtons WRITE SetNavigatorButtons)
    Q_PROPERTY(TcxGridCanSelectRecordEvent OnCanSelectRecord MEMBER OnCanSelectRecord)
    Q_PROPERTY(TcxGridCellClickEvent OnCellClick MEMBER OnCellClick)
    Q_PROPERTY(TcxGridTableDataCellCustomDrawEvent OnCustomDrawCell MEMBER OnCustomDrawCell)
    Q_PROPERTY(TcxGridEditingEvent OnEditing MEMBER OnEditing)
    Q_PROPERTY(TcxGridTableItemEvent OnEditChanged MEMBER OnEditChanged)
    Q_PROPERTY(TcxGridTableItemEvent OnEditValueChanged MEMBER OnEditValueChanged)
    Q_PROPERTY(TcxGridFocusedItemChangedEvent OnFocusedItemChanged MEMBER OnFocusedItemChanged)
    Q_PROPERTY(TcxGridFocusedRecordChangedEvent OnFocusedRecordChanged MEMBER OnFocusedRecordChanged)
    Q_PROPERTY(TcxGridInitEditEvent OnInitEdit MEMBER OnInitEdit)
    Q_PROPERTY(TNotifyEvent OnSelectionChanged MEMBER OnSelectionChanged)
    Q_PROPERTY(TNotifyEvent OnTopRecordIndexChanged MEMBER OnTopRecordIndexChanged)

public:
    void Create(TComponent* owner) override;
    void SetName(const QString& name) override; // also renames its items

    // Its parts
    TcxCustomDataController* DataController() const override { return DataController_.get(); }
    void SetDataController(const TcxCustomDataController* data) { DataController_->Assign(data); }
    IcxGridDataControllerHooks& DataHooks() const { return *DataHooks_; }
    TcxCustomGridTableController& Controller() const override { return *Controller_; }
    TcxCustomGridTableViewData& ViewData() const { return ViewData_; }
    TcxCustomGridTableViewStyles* Styles() const {
        return static_cast<TcxCustomGridTableViewStyles*>(TcxCustomGridView::Styles());
    }
    TcxCustomGridTableFiltering* Filtering() const { return Filtering_.get(); }
    TcxCustomGridTableOptionsBehavior* OptionsBehavior() const { return OptionsBehavior_.get(); }
    TcxCustomGridTableOptionsCustomize* OptionsCustomize() const { return OptionsCustomize_.get(); }
    TcxCustomGridTableOptionsData* OptionsData() const { return OptionsData_.get(); }
    TcxCustomGridTableOptionsSelection* OptionsSelection() const {
        return static_cast<TcxCustomGridTableOptionsSelection*>(TcxCustomGridView::OptionsSelection());
    }
    TcxCustomGridTableOptionsView* OptionsView() const {
        return static_cast<TcxCustomGridTableOptionsView*>(TcxCustomGridView::OptionsView());
    }

    TcxGridNavigator& Navigator() const { return *Navigator_; }
    TcxNavigatorControlButtons* NavigatorButtons() const { return &Navigator_->Buttons(); }
    void SetNavigatorButtons(const TcxNavigatorControlButtons* buttons) {
        NavigatorButtons()->Assign(buttons);
    }

    // Items
    const std::vector<TcxCustomGridTableItem*>& Items() const { return Items_; }
    virtual std::vector<TcxCustomGridTableItem*> VisibleItems() const;
    std::vector<TcxCustomGridTableItem*> FilterableItems() const;               // that the user may filter by
    TcxCustomGridTableItem* ItemByStoredName(const QString& name) const;        // null: none
    TcxCustomGridTableItem* ItemLike(const TcxCustomGridTableItem* item) const; // the one with the same ID
    virtual void AdoptItem(TcxCustomGridTableItem* item);                       // "Item already exists"
    virtual void DiscardItem(TcxCustomGridTableItem* item);
    void RelocateItem(TcxCustomGridTableItem* item, int index);
    virtual void ItemVisibilityChanged(TcxCustomGridTableItem* item, bool visible);
    void FocusAnyItem(); // if none has it
    virtual ClassOf<TcxCustomGridTableItem> ItemClass() const = 0;
    TcxCustomGridTableItem* CreateItem();
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;
    void SetChildOrder(TComponent* child, int order) override;

    // How records and cells show that they are selected
    bool ShowsRecordSelected(const TcxCustomGridRecord& record) const;
    bool ShowsCellSelected(const TcxCustomGridRecord& record, const TcxCustomGridTableItem* item) const;
    bool UsesActiveSelectionColors(const TcxCustomGridRecord& record) const;

    // What each kind of view decides
    virtual bool ShowsExpandButtonsForEmptyDetails() const { return true; }
    virtual bool ExpandsMasterRowOnDoubleClick() const { return true; }
    virtual bool RecordsShowDetails() const { return HasDetailLevels(); }
    virtual ClassOf<TcxDataSummaryItem> SummaryItemClassRef() const { return {}; }
    virtual ClassOf<TcxDataSummaryGroupItemLink> SummaryGroupLinkClassRef() const { return {}; }

    virtual bool HasVariableRowHeights() const { return OptionsView()->CellAutoHeight(); } // as texts need it
    virtual bool RecordsHaveEqualHeight() const { return !HasVariableRowHeights(); }
    virtual int GridModeBufferEstimate() const { return 0; } // records that any window may show; 0: unknown
    virtual int RowsFittingUpTo(int rowIndex) = 0; // that are seen whole when it is the lowest; at least one

    int DetailLevelIndex() const; // of the details that a record shows first; -1: none
    void DetailLevelsChanged() override;
    bool AllowsTabStop() const override;
    void ReevaluateNavigators() { Navigator_->UpdateEnabledStates(); }
    void RecordRenumbered(qint64 old, qint64 now); // as it is saved

    // Its settings in a stored layout
    bool StoresFilter = false, StoresSummary = false;
    QString StoredObjectName() const override { return TcxCustomGridView::StoredObjectName(); }
    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;
    virtual std::vector<TcxGridStoredChild> ListStoredChildren() const;
    TPersistent* CreateStoredChild(const QString& name, const QString& className); // null: not known

    TcxGridCanSelectRecordEvent OnCanSelectRecord;
    TcxGridCellClickEvent OnCellClick;
    TcxGridTableDataCellCustomDrawEvent OnCustomDrawCell;
    TcxGridEditingEvent OnEditing;
    TcxGridTableItemEvent OnEditChanged, OnEditValueChanged;
    TcxGridFocusedItemChangedEvent OnFocusedItemChanged;
    TcxGridFocusedRecordChangedEvent OnFocusedRecordChanged;
    TcxGridInitEditEvent OnInitEdit;
    TNotifyEvent OnFilterControlDialogShow; // the sender is the filter builder's dialog
    TNotifyEvent OnSelectionChanged;
    TNotifyEvent OnTopRecordIndexChanged;

protected:
    void Destroy() override;
    void CopyFromView(const TcxCustomGridView& source) override;
    void AfterSettingsApplied() override;
    void LayoutReplaced() override;
    void SeenFirst() override;

    // Its parts. A kind of view that adds something to one of them derives that, and makes it instead.
    virtual std::unique_ptr<TcxCustomGridTableController> MakeController();
    virtual Owned<TcxCustomDataController> MakeDataController(); // with IcxGridDataControllerHooks
    Owned<TcxCustomGridBackgroundBitmaps> MakeBackgroundBitmaps() override;
    Owned<TcxCustomGridOptionsSelection> MakeOptionsSelection() override;
    Owned<TcxCustomGridOptionsView> MakeOptionsView() override;
    virtual Owned<TcxCustomGridTableFiltering> MakeFiltering();
    virtual Owned<TcxCustomGridTableOptionsBehavior> MakeOptionsBehavior();
    virtual Owned<TcxCustomGridTableOptionsCustomize> MakeOptionsCustomize();
    virtual Owned<TcxCustomGridTableOptionsData> MakeOptionsData();
    Owned<TcxCustomGridViewStyles> MakeStyles() override;

private:
    friend class TcxCustomGridTableItem;

    void NumberItems();
    void FreeItems();
    void CopyOrders(const TcxCustomGridTableView& source);
    QString StoredCriteria() const;
    void RestoreCriteria(const QString& text);

    // Of the items that the user may filter by
    TcxFilterCriteria* GetCriteria() override;
    int GetItemCount() const override { return int(FilterableItems().size()); }
    QString GetItemCaption(int index) const override;
    QString GetItemFieldName(int) const override { return {}; }
    TcxFilterItemLink GetItemLink(int index) const override;
    TcxCustomEditProperties* GetItemProperties(int index) const override;
    const TcxValueType* GetItemValueTypeClass(int index) const override;

    void DataNotice(const TcxUpdateControlInfo& info);
    void FocusedRowMoved(int previousRow, int row);
    bool FollowsFocus(int previousRow, qint64 previousRecord) const;

    std::vector<TcxCustomGridTableItem*> Items_;
    int NextID_ = 0;
    TcxStoredPlaces StoredIndexes_{&TcxCustomGridTableItem::Index, &TcxCustomGridTableItem::MoveToIndex};
    TcxStoredPlaces StoredSorting_{&TcxCustomGridTableItem::SortIndex, &TcxCustomGridTableItem::SetSortIndex};
    TcxStoredPlaces StoredGrouping_{&TcxCustomGridTableItem::GroupIndex,
                                    &TcxCustomGridTableItem::SetGroupIndex};
    bool NewItemRowHadFocus_ = false;  // at the last OnFocusedRecordChanged
    qint64 ToldRecordId_ = cxNewRowId; // the same
    std::unique_ptr<TcxCustomGridTableController> Controller_;
    mutable TcxCustomGridTableViewData ViewData_{*this};
    Owned<TcxCustomDataController> DataController_;
    IcxGridDataControllerHooks* DataHooks_ = nullptr; // the same object as DataController_
    std::unique_ptr<TcxGridNavigator> Navigator_;
    Owned<TcxCustomGridTableFiltering> Filtering_;
    Owned<TcxCustomGridTableOptionsBehavior> OptionsBehavior_;
    Owned<TcxCustomGridTableOptionsCustomize> OptionsCustomize_;
    Owned<TcxCustomGridTableOptionsData> OptionsData_;
};
