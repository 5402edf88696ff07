#include "cxGridTableItem.h"

#include "FormText.h"
#include "MessageQueue.h"
#include "UsableSize.h"
#include "cxControlRoutines.h"
#include "cxGridCustomTableView.h"

void TcxCustomGridTableItem::Create(TComponent* owner) {
    TComponent::Create(owner);
    Options_ = MakeOptions();
    Styles_ = MakeStyles();
}

Owned<TcxCustomGridTableItemOptions> TcxCustomGridTableItem::MakeOptions() {
    return NewOwned<TcxCustomGridTableItemOptions>(this);
}

Owned<TcxCustomGridTableItemStyles> TcxCustomGridTableItem::MakeStyles() {
    return NewOwned<TcxCustomGridTableItemStyles>(this);
}

void TcxCustomGridTableItem::Destroy() {
    if (View_)
        DespiteErrors([&] { View_->DiscardItem(this); });
    Follow(&TcxCustomGridTableItem::RepositoryItem_, nullptr);
    Follow(&TcxCustomGridTableItem::DefaultItem_, nullptr);
    Properties_.reset();
    Styles_.reset();
    Options_.reset();
    TComponent::Destroy();
}

bool TcxCustomGridTableItem::IsGoing() const {
    return TComponent::IsGoing() || (View_ && View_->IsGoing());
}

const TPersistent* TcxCustomGridTableItem::Whole() const {
    return View_ ? View_->Whole() : nullptr;
}

void TcxCustomGridTableItem::Assign(const TPersistent* source) {
    const auto* item = qobject_cast<const TcxCustomGridTableItem*>(source);
    if (!item)
        return TComponent::Assign(source);
    if (DataBinding_ && item->DataBinding_)
        DataBinding_->Assign(item->DataBinding());
    Caption_ = item->Caption_;
    SetGroupIndex(item->GroupIndex());
    SetHeaderAlignmentHorz(item->HeaderAlignmentHorz());
    SetHeaderAlignmentVert(item->HeaderAlignmentVert());
    MinWidth_ = item->MinWidth_;
    SetOptions(item->Options());
    SetPropertiesClass(item->PropertiesClass());
    SetProperties(item->Properties());
    SetRepositoryItem(item->RepositoryItem());
    SetSortOrder(item->SortOrder());
    SetStyles(item->Styles());
    SetTag(item->Tag());
    SetVisible(item->Visible_);
    Width_ = item->Width_;
    OnCustomDrawCell = item->OnCustomDrawCell;
    OnGetDisplayText = item->OnGetDisplayText;
    OnGetFilterDisplayText = item->OnGetFilterDisplayText;
    OnGetFilterValues = item->OnGetFilterValues;
    SetOnGetProperties(item->OnGetProperties());
    NoteSizeChange();
}

// A form's text

std::optional<bool> TcxCustomGridTableItem::IsPropertySet(const QByteArray& name) const {
    if (name == "Caption")
        return Caption_.has_value();
    if (name == "Width")
        return Width_.has_value();
    return TComponent::IsPropertySet(name);
}

bool TcxCustomGridTableItem::StoresProperty(const QByteArray& name) const {
    if (name == "Caption" && Caption_ && Caption_->isEmpty())
        return false; // IsCaptionAssigned tells of it
    if (name == "SortOrder")
        return SortIndex() >= 0; // a grouped column has an order without being sorted
    return TComponent::StoresProperty(name);
}

// Else a caption that was emptied on purpose would look like one that was never set.
void TcxCustomGridTableItem::DefineProperties(TFormFiler& filer) {
    TComponent::DefineProperties(filer);
    filer.DefineProperty(
        QStringLiteral("IsCaptionAssigned"), [this](const TFormValue&) { SetCaption(Caption_.value_or("")); },
        [] {
            return TFormValue{TFormValue::TKind::Name, 0, QStringLiteral("True")};
        },
        Caption_ && Caption_->isEmpty());
}

// In its view

TComponent* TcxCustomGridTableItem::GetParentComponent() const {
    return View_;
}

void TcxCustomGridTableItem::SetParentComponent(TComponent* parent) {
    auto* view = qobject_cast<TcxCustomGridTableView*>(parent);
    if (view && view->ItemClass().MetaObject()->cast(this)) // a column of bands doesn't fit into other tables
        view->AdoptItem(this);
}

void TcxCustomGridTableItem::AttachToView(TcxCustomGridTableView* view) {
    View_ = view;
    DataBinding_ = view ? view->DataHooks().MakeItemDataBinding(this) : nullptr;
    if (!view)
        Follow(&TcxCustomGridTableItem::DefaultItem_, nullptr);
}

void TcxCustomGridTableItem::MoveToIndex(int index) {
    if (View_)
        View_->RelocateItem(this, index);
}

int TcxCustomGridTableItem::VisibleIndex() const {
    if (!View_)
        return -1;
    const auto items = View_->VisibleItems();
    const auto found = std::find(items.begin(), items.end(), this);
    return found == items.end() ? -1 : int(found - items.begin());
}

bool TcxCustomGridTableItem::IsSettled() const {
    return View_ && !IsLoading() && !IsDestroying() && !View_->IsBeingLoaded() && !View_->IsBeingDestroyed();
}

void TcxCustomGridTableItem::NoteLayoutChange() {
    if (View_ && (IsVisibleForLayout() || GroupIndex() >= 0))
        View_->PostLayoutChange();
}

void TcxCustomGridTableItem::NoteSizeChange() {
    if (View_)
        View_->PostSizeChange();
}

// How it is shown

QString TcxCustomGridTableItem::Caption() const {
    return Caption_ ? *Caption_ : DataBinding_ ? DataBinding_->DefaultCaptionText() : QString();
}

void TcxCustomGridTableItem::SetCaption(const QString& caption) {
    const bool same = caption == Caption();
    if (same && !IsLoading())
        return;
    Caption_ = caption;
    if (!same)
        NoteLayoutChange();
}

void TcxCustomGridTableItem::SetHeaderAlignmentHorz(TAlignment alignment) {
    if (std::exchange(HeaderAlignmentHorz_, alignment) != alignment)
        NoteLayoutChange();
}

void TcxCustomGridTableItem::SetHeaderAlignmentVert(TcxAlignmentVert alignment) {
    if (std::exchange(HeaderAlignmentVert_, alignment) != alignment)
        NoteLayoutChange();
}

void TcxCustomGridTableItem::SetVisible(bool visible) {
    if (std::exchange(Visible_, visible) != visible && View_)
        View_->ItemVisibilityChanged(this, visible);
}

// Sizes

int TcxCustomGridTableItem::Width() const {
    if (Width_)
        return *Width_;
    return std::max(DataBinding_ ? DataBinding_->DefaultItemWidth() : 64, SizingAllowed() ? MinWidth_ : 0);
}

void TcxCustomGridTableItem::SetWidth(int width) {
    width = UsableSize(width, SizingAllowed() ? MinWidth_ : 0);
    if (IsSettled() && width == Width())
        return;
    Width_ = width;
    NoteSizeChange();
}

int TcxCustomGridTableItem::MinWidth() const {
    return SizingAllowed() ? MinWidth_ : Width();
}

void TcxCustomGridTableItem::SetMinWidth(int width) {
    width = UsableSize(width);
    if (width == MinWidth_)
        return;
    if (!IsLoading() && Width() < width)
        Width_ = width; // and stays as wide when it might be narrower again
    MinWidth_ = width;
    NoteSizeChange();
}

void TcxCustomGridTableItem::FitWidthToContent() {
    if (!View_ || !View_->Grid() || View_->ServesAsPattern())
        return;
    const TcxWaitCursor wait;
    const DestroyGuard guard(this);
    const int width = ComputeBestFitWidth();
    if (!guard.Fired() && width > 0)
        SetWidthWhileSizing(width);
}

void TcxCustomGridTableItem::ForgetAssignedSizes() {
    Caption_.reset();
    Width_.reset();
    NoteSizeChange();
}

// In the data

int TcxCustomGridTableItem::GroupIndex() const {
    return View_ ? View_->DataController()->Groups().LevelOfItem(Index_) : -1;
}

void TcxCustomGridTableItem::SetGroupIndex(int index) {
    const int old = GroupIndex();
    if (!View_ || index == old)
        return;
    const TcxWaitCursor wait;
    if (old < 0)
        VisibleBeforeGrouping_ = Visible_;
    View_->DataController()->Groups().MoveItemToLevel(Index_, index);
}

// Stored layouts don't tell whether a grouped column was visible before it was grouped: it counts as visible.
void TcxCustomGridTableItem::RestoreGroupIndex(int index) {
    if (!View_)
        return;
    View_->StoredGrouping_.Put(this, index);
    VisibleBeforeGrouping_ |= GroupIndex() >= 0;
}

TcxDataSortOrder TcxCustomGridTableItem::SortOrder() const {
    return View_ ? View_->DataController()->SortOrderOfItem(Index_) : soNone;
}

void TcxCustomGridTableItem::SetSortOrder(TcxDataSortOrder order) {
    if (!View_ || order == SortOrder())
        return;
    const TcxWaitCursor wait;
    View_->DataController()->ChangeSortOrder(Index_, order);
}

int TcxCustomGridTableItem::SortIndex() const {
    return View_ ? View_->DataController()->SortIndexOfItem(Index_) : -1;
}

void TcxCustomGridTableItem::SetSortIndex(int index) {
    if (!View_ || index == SortIndex())
        return;
    const TcxWaitCursor wait;
    View_->DataController()->ChangeSortIndex(Index_, index);
}

// Its settings in a stored layout

QString TcxCustomGridTableItem::StoredObjectName() const {
    return View_ && !View_->StorageName.isEmpty() ? QString::number(ID_) : Name();
}

QStringList TcxCustomGridTableItem::ListStoredProperties() const {
    return {"AlignmentHorz", "Index", "Visible", "SortOrder", "SortIndex"};
}

TVariant TcxCustomGridTableItem::ReadStoredProperty(const QString& name) const {
    if (name == "AlignmentHorz")
        return int(EffectiveProperties()->HorzAlignment());
    if (name == "Index")
        return Index_;
    if (name == "Visible")
        return Visible_; // as it is when it isn't the preview
    if (name == "SortOrder")
        return int(SortOrder());
    if (name == "SortIndex")
        return SortIndex();
    return TVariant::Null();
}

void TcxCustomGridTableItem::WriteStoredProperty(const QString& name, const TVariant& value) {
    if (name == "AlignmentHorz") {
        const auto alignment = TAlignment(value.ToInteger());
        if (alignment == EffectiveProperties()->HorzAlignment())
            return;
        if (!RepositoryItem_ && !Properties_) // it has only the default ones, which all columns share
            SetPropertiesClass(ClassOf<TcxCustomEditProperties>::Of(EffectiveProperties()));
        EffectiveProperties()->SetHorzAlignment(alignment);
    } else if (name == "Index") {
        View_->StoredIndexes_.Put(this, value.ToInteger());
    } else if (name == "Visible") {
        SetVisible(value.ToBoolean());
    } else if (name == "SortOrder") {
        SetSortOrder(TcxDataSortOrder(value.ToInteger()));
    } else if (name == "SortIndex") {
        View_->StoredSorting_.Put(this, value.ToInteger());
        if (value.ToInteger() < 0) // a grouped column has an order without being sorted
            SetSortOrder(soNone);
    } else if (name == "GroupIndex") {
        RestoreGroupIndex(value.ToInteger());
    }
}
