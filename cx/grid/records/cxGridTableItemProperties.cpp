#include "Guards.h"
#include "MessageQueue.h"
#include "cxEdit.h"
#include "cxEditRegisteredRepositoryItems.h"
#include "cxEditRepositoryItems.h"
#include "cxEditViewData.h"
#include "cxGridCustomTableView.h"
#include "cxGridDataCells.h"
#include "cxGridTableItem.h"

QString TcxCustomGridTableItem::PropertiesClassName() const {
    return Properties_ ? PropertiesClass().Name() : QString();
}

void TcxCustomGridTableItem::SetPropertiesClassName(const QString& name) {
    SetPropertiesClass(RegisteredEditProperties().ClassNamed(name));
}

ClassOf<TcxCustomEditProperties> TcxCustomGridTableItem::PropertiesClass() const {
    return ClassOf<TcxCustomEditProperties>::Of(Properties_.get());
}

void TcxCustomGridTableItem::SetPropertiesClass(ClassOf<TcxCustomEditProperties> propertiesClass) {
    if (propertiesClass == PropertiesClass())
        return;
    ReplaceEditor([&] {
        Properties_.reset(propertiesClass ? propertiesClass.New(this) : nullptr);
        if (Properties_)
            Properties_->OnPropertiesChanged = [this](QObject*) { ReactToPropertiesChange(); };
    });
}

void TcxCustomGridTableItem::SetProperties(const TcxCustomEditProperties* properties) {
    if (Properties_ && properties)
        Properties_->Assign(properties);
}

void TcxCustomGridTableItem::SetRepositoryItem(TcxEditRepositoryItem* item) {
    if (item != RepositoryItem_)
        ReplaceEditor([&] { Follow(&TcxCustomGridTableItem::RepositoryItem_, item); });
}

void TcxCustomGridTableItem::ReplaceEditor(const std::function<void()>& replace) {
    WhileAlive(
        this, [this] { ChangeEditingState(false); }, replace, [this] { ReactToPropertiesChange(); },
        [this] {
            if (View_)
                View_->Controller().Editing().ShowEditAlways();
        });
}

// The properties in use

// The program may have freed the default editor.
static TcxEditRepositoryItem* PlainTextItem() {
    TcxEditDataRegisteredRepositoryItems& items = DataRepositoryItemsInstance();
    if (!items.DefaultItem())
        items.SetDefaultItem(NewSharedItem<TcxEditRepositoryTextItem>());
    return items.DefaultItem();
}

TcxCustomEditProperties* TcxCustomGridTableItem::ChosenProperties() const {
    if (RepositoryItem_)
        return RepositoryItem_->Properties();
    if (Properties_)
        return Properties_.get();
    if (!DefaultItem_) {
        TcxEditRepositoryItem* item = DataBinding_->DefaultRepositoryItem();
        const_cast<TcxCustomGridTableItem*>(this)->Follow(&TcxCustomGridTableItem::DefaultItem_,
                                                          item ? item : PlainTextItem());
    }
    return DefaultItem_->Properties();
}

// A handler may give the properties of an edit on a form: those go on asking the data of that edit.
TcxCustomEditProperties* TcxCustomGridTableItem::JoinToData(TcxCustomEditProperties* properties) const {
    if (properties && View_ && !qobject_cast<TcxCustomEdit*>(properties->Owner()))
        properties->AnswerFor(DataBinding_->ValuesProvider());
    return properties;
}

TcxCustomEditProperties* TcxCustomGridTableItem::EffectiveProperties() const {
    return View_ ? JoinToData(ChosenProperties()) : nullptr;
}

TcxCustomEditProperties* TcxCustomGridTableItem::PropertiesForRecord(const TcxCustomGridRecord& record) {
    TcxCustomEditProperties* const own = EffectiveProperties();
    if (!OnGetProperties_)
        return own;
    TcxCustomEditProperties* properties = own;
    const DestroyGuard gone(this);
    OnGetProperties_(this, record, properties);
    if (gone.Fired())
        return nullptr;
    return properties == own ? EffectiveProperties() : JoinToData(properties); // `own` may have been replaced
}

void TcxCustomGridTableItem::SetOnGetProperties(const TcxGridGetPropertiesEvent& event) {
    OnGetProperties_ = event;
    NoteSizeChange();
}

void TcxCustomGridTableItem::Follow(TFollowedItem place, TcxEditRepositoryItem* item) {
    TcxEditRepositoryItem* old = std::exchange(this->*place, item);
    if (old && old != RepositoryItem_ && old != DefaultItem_)
        old->RemoveListener(this);
    if (item)
        item->AddListener(this);
}

void TcxCustomGridTableItem::ItemRemoved(TcxEditRepositoryItem& item) {
    if (&item == DefaultItem_)
        Follow(&TcxCustomGridTableItem::DefaultItem_, nullptr);
    if (&item != RepositoryItem_)
        return;
    WhileAlive(
        this, [this] { DespiteErrors([this] { ChangeEditingState(false); }); },
        [this] {
            if (!IsBeingEdited())
                return;
            View_->Controller().Editing().EndTyping(); // an invalid text is lost
            View_->Controller().Editing().Close(/*accept*/ false);
        },
        [this] { SetRepositoryItem(nullptr); });
}

void TcxCustomGridTableItem::PropertiesChanged(TcxEditRepositoryItem&) {
    ReactToPropertiesChange();
}

void TcxCustomGridTableItem::RefreshProperties() {
    Follow(&TcxCustomGridTableItem::DefaultItem_, nullptr);
    ReactToPropertiesChange();
}

void TcxCustomGridTableItem::ReactToPropertiesChange() {
    if (IsDestroying())
        return;
    NoteSizeChange();
    if (!View_)
        return;
    WhileAlive(
        this,
        [this] {
            if (SortIndex() >= 0 ||
                GroupIndex() >= 0) // the rows may stand in the order of texts that have changed
                View_->DataController()->RequestFullUpdate();
        },
        [this] { View_->Controller().Editing().TakeUpRecord(); });
}

int TcxCustomGridTableItem::DefaultCellHeight(TcxCanvas& canvas, const TFont& font) const {
    const TcxCustomEditProperties* properties = EffectiveProperties();
    const auto style = NewOwned<TcxEditStyle>(nullptr, true);
    style->SetFont(&font);
    const int height = properties->NewViewData(*style, /*isInplace*/ true)
                           ->MeasureEdit(canvas, TVariant::Null(), {.Width = 0})
                           .Height;
    return height == 0 ? 0 : height + 2;
}

namespace {

// The rows to measure. If BestFitMaxRecordCount limits them, they begin at the top row of the view.
struct TRowRange {
    int First, End;
};

TRowRange RowsToMeasure(const TcxCustomGridTableView& view) {
    const int count = view.DataController()->RowTotal();
    const int limit = view.OptionsBehavior()->BestFitMaxRecordCount();
    if (limit == 0)
        return {0, count};
    const int top = std::max(view.Controller().TopRecordIndex(), 0);
    return {top, std::min(top + limit, count)};
}

} // namespace

int TcxCustomGridTableItem::ComputeBestFitWidth() {
    const QPointer<TcxCustomGridTableView> view = View_;
    const DestroyGuard guard(this);
    view->NeedSite(); // it may not have been seen yet
    TcxGridDataCells cells(*view, SharedScreenCanvas());
    int width = EmptyCellWidth();
    const auto [first, end] = RowsToMeasure(*view);
    for (int row = first; row < end && !guard.Fired(); ++row) {
        const TcxCustomGridRecord record = view->ViewData().RecordAt(row);
        if (record.HasDataCells())
            width = std::max(width, cells.MeasureWidth(record, this));
    }
    return guard.Fired() ? 0 : width;
}

int TcxCustomGridTableItem::EmptyCellWidth() const {
    const auto style = NewOwned<TcxEditStyle>(nullptr, true);
    style->SetFont(Styles_->ItemContentAttributes({}).Font);
    style->SetButtonTransparency(ShowsEditButtons(/*forFocusedRecord*/ true) ? ebtNone : ebtHideInactive);
    const auto editor = EffectiveProperties()->NewViewData(*style, /*isInplace*/ true);
    const int width = editor->MeasureEdit(SharedScreenCanvas(), TVariant::Null()).Width;
    return width == 0 ? 0 : width + 2;
}
