#pragma once

#include "cxEditRepository.h"
#include "cxGridCellViewInfo.h"
#include "cxGridItemDataBinding.h"
#include "cxGridItemOptions.h"
#include "cxGridTableStyles.h"
#include "cxStoredObject.h"

#include <map>

class TcxCustomEditData;
class TcxCustomGridTableView;

using TcxGridTableDataCellCustomDrawEvent =
    TEvent<TcxCustomGridTableView*, TcxCanvas&, const TcxCustomGridCellViewInfo&, bool& /*done*/>;
using TcxGridGetDisplayTextEvent = TEvent<TcxCustomGridTableItem*, TcxCustomGridRecord, QString&>;
using TcxGridGetPropertiesEvent =
    TEvent<TcxCustomGridTableItem*, TcxCustomGridRecord, TcxCustomEditProperties*&>;
using TcxGridGetFilterDisplayTextEvent = TEvent<TcxCustomGridTableItem*, const TVariant&, QString&>;
using TcxGridGetFilterValuesEvent = TEvent<TcxCustomGridTableItem*, TcxDataFilterValueList*>;

// One field of a table view as the user sees it: a column, or a row of a card. It joins a field of the data
// with the editor that shows and edits it.
//
//   cxGridTableItem.cpp             life, caption, sizes, place in the data
//   cxGridTableItemProperties.cpp   which editor it has
//   cxGridTableItemRights.cpp       what the user may do with it
//   cxGridTableItemValue.cpp        what is edited in the focused record
class TcxCustomGridTableItem : public TComponent,
                               public IcxStoredObject,
                               private IcxEditRepositoryItemListener {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(QString PropertiesClassName READ PropertiesClassName WRITE SetPropertiesClassName)
    Q_PROPERTY(TcxCustomEditProperties* Properties READ Properties WRITE SetProperties)
    Q_PROPERTY(TcxEditRepositoryItem* RepositoryItem READ RepositoryItem WRITE SetRepositoryItem)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(TNotifyEvent PropertiesEvents MEMBER PropertiesEvents)
    Q_PROPERTY(TNotifyEvent StylesEvents MEMBER StylesEvents)
    Q_PROPERTY(TcxGridTableDataCellCustomDrawEvent OnCustomDrawCell MEMBER OnCustomDrawCell)
    Q_PROPERTY(TcxGridGetDisplayTextEvent OnGetDisplayText MEMBER OnGetDisplayText)
    Q_PROPERTY(TcxGridGetPropertiesEvent OnGetProperties READ OnGetProperties WRITE SetOnGetProperties)

public:
    void Create(TComponent* owner) override;
    bool IsGoing() const override;
    const TPersistent* Whole() const override;
    void Assign(const TPersistent* source) override;
    bool StoresProperty(const QByteArray& name) const override;
    std::optional<bool> IsPropertySet(const QByteArray& name) const override;
    void DefineProperties(TFormFiler& filer) override;

    // In its view
    TcxCustomGridTableView* GridView() const { return View_; } // null: in none
    TComponent* GetParentComponent() const override;
    void SetParentComponent(TComponent* parent) override;
    int ID() const { return ID_; }       // the same as long as it is in its view
    int Index() const { return Index_; } // in the view and in its data; -1 without a view
    void MoveToIndex(int index);
    int VisibleIndex() const; // among the items that are shown; -1: it isn't

    // Its parts
    TcxGridItemDataBinding* DataBinding() const { return DataBinding_.get(); } // null without a view
    TcxCustomGridTableItemOptions* Options() const { return Options_.get(); }
    void SetOptions(const TcxCustomGridTableItemOptions* options) { Options_->Assign(options); }
    TcxCustomGridTableItemStyles* Styles() const { return Styles_.get(); }
    void SetStyles(const TcxCustomGridTableItemStyles* styles) { Styles_->Assign(styles); }

    QString Caption() const; // the data's, until it is set
    void SetCaption(const QString& caption);
    TAlignment HeaderAlignmentHorz() const { return HeaderAlignmentHorz_; }
    void SetHeaderAlignmentHorz(TAlignment alignment);
    TcxAlignmentVert HeaderAlignmentVert() const { return HeaderAlignmentVert_; }
    void SetHeaderAlignmentVert(TcxAlignmentVert alignment);

    virtual bool Visible() const { return Visible_; }
    void SetVisible(bool visible);
    virtual bool IsVisibleForLayout() const { return Visible(); }
    bool WasVisibleBeforeGrouping() const { return VisibleBeforeGrouping_; }

    // Sizes
    int Width() const; // the data's, until it is set
    void SetWidth(int width);
    virtual void SetWidthWhileSizing(int width) { SetWidth(width); } // by the user, or to the content
    int MinWidth() const;                                            // its width, when it can't be sized
    void SetMinWidth(int width);
    virtual int ComputeBestFitWidth(); // 0: unknown
    void FitWidthToContent();
    void ForgetAssignedSizes(); // and the caption

    // In the data
    int GroupIndex() const; // the level that is grouped by it; -1: none
    void SetGroupIndex(int index);
    void RestoreGroupIndex(int index); // the same, from a form or a stored layout
    TcxDataSortOrder SortOrder() const;
    void SetSortOrder(TcxDataSortOrder order);
    int SortIndex() const;
    void SetSortIndex(int index);
    TVariant FocusedRecordValue() const; // as its editor takes it
    bool PutEditedValue(const TVariant& value);
    TVariant InFormOfColumn(const TVariant& value, bool isTime) const; // as the column's texts have it

    // The editor that shows and edits it: that of the repository item, else its own, else the usual one for
    // the type of its values. What is left open there the data decide.
    QString PropertiesClassName() const;
    void SetPropertiesClassName(const QString& name); // one that isn't known: no own properties
    ClassOf<TcxCustomEditProperties> PropertiesClass() const;
    void SetPropertiesClass(ClassOf<TcxCustomEditProperties> propertiesClass);
    TcxCustomEditProperties* Properties() const { return Properties_.get(); }
    void SetProperties(const TcxCustomEditProperties* properties);
    TcxEditRepositoryItem* RepositoryItem() const { return RepositoryItem_; }
    void SetRepositoryItem(TcxEditRepositoryItem* item);
    // Null without a view. Several items may share them: they answer for the one that asked last.
    TcxCustomEditProperties* EffectiveProperties() const;
    TcxCustomEditProperties* PropertiesForRecord(const TcxCustomGridRecord& record); // asks OnGetProperties
    void RefreshProperties(); // after the type of its values has changed
    int DefaultCellHeight(TcxCanvas& canvas, const TFont& font) const;

    // What the user may do
    virtual bool EditingAllowed() const; // in the focused record
    virtual bool FilteringAllowed(bool byButton) const;
    virtual bool FocusingAllowed() const;
    virtual bool GroupingAllowed() const;
    bool HidingAllowed() const;
    bool IncSearchAllowed() const;
    virtual bool MovingAllowed() const;
    virtual bool SizingAllowed() const { return true; }
    bool SortingAllowed() const;
    virtual bool FilterButtonAllowed() const { return FilteringAllowed(/*byButton*/ false); }
    bool ShowsEditButtons(bool forFocusedRecord) const;
    virtual bool ScrollsHorizontally() const { return true; }

    // What the user does
    bool Focused() const;
    void ChangeFocusedState(bool focused); // false: to the next one, if there is any
    bool IsBeingEdited() const;
    void ChangeEditingState(bool editing);
    void EndIncSearch();
    // What its editors remember, by their class: records may have different ones.
    std::map<const QMetaObject*, std::shared_ptr<TcxCustomEditData>> EditData;

    // Its settings in a stored layout
    QString StoredObjectName() const override;
    QStringList ListStoredProperties() const override;
    TVariant ReadStoredProperty(const QString& name) const override;
    void WriteStoredProperty(const QString& name, const TVariant& value) override;

    TNotifyEvent PropertiesEvents, StylesEvents; // forms can name them; they are never called
    TcxGridTableDataCellCustomDrawEvent OnCustomDrawCell;
    TcxGridGetDisplayTextEvent OnGetDisplayText;
    TcxGridGetFilterDisplayTextEvent OnGetFilterDisplayText;
    TcxGridGetFilterValuesEvent OnGetFilterValues;
    const TcxGridGetPropertiesEvent& OnGetProperties() const { return OnGetProperties_; }
    void SetOnGetProperties(const TcxGridGetPropertiesEvent& event);

protected:
    void Destroy() override;

    virtual Owned<TcxCustomGridTableItemOptions> MakeOptions();
    virtual Owned<TcxCustomGridTableItemStyles> MakeStyles();
    virtual void NoteLayoutChange(); // does nothing while the item isn't shown
    void NoteSizeChange();
    int AssignedMinWidth() const { return MinWidth_; }

private:
    friend class TcxCustomGridTableView;

    void AttachToView(TcxCustomGridTableView* view);
    bool IsSettled() const; // it and its view are neither loading nor dying

    void ItemRemoved(TcxEditRepositoryItem& item) override;
    void PropertiesChanged(TcxEditRepositoryItem& item) override;
    using TFollowedItem = TcxEditRepositoryItem* TcxCustomGridTableItem::*;
    void Follow(TFollowedItem place, TcxEditRepositoryItem* item); // instead of the one in `place`
    TcxCustomEditProperties* ChosenProperties() const;
    TcxCustomEditProperties* JoinToData(TcxCustomEditProperties* properties) const;
    void ReplaceEditor(const std::function<void()>& replace); // by another kind
    void ReactToPropertiesChange();
    int EmptyCellWidth() const;

    TcxCustomGridTableView* View_ = nullptr;
    int ID_ = -1;
    int Index_ = -1;
    Owned<TcxGridItemDataBinding> DataBinding_;
    Owned<TcxCustomGridTableItemOptions> Options_;
    Owned<TcxCustomGridTableItemStyles> Styles_;

    std::optional<QString> Caption_;
    TAlignment HeaderAlignmentHorz_ = taLeftJustify;
    TcxAlignmentVert HeaderAlignmentVert_ = vaTop;
    bool Visible_ = true;
    bool VisibleBeforeGrouping_ = true;
    std::optional<int> Width_;
    int MinWidth_ = 20;

    Owned<TcxCustomEditProperties> Properties_;
    TcxEditRepositoryItem* RepositoryItem_ = nullptr;
    TcxEditRepositoryItem* DefaultItem_ = nullptr; // used without RepositoryItem_ and Properties_
    TcxGridGetPropertiesEvent OnGetProperties_;
};
