#include "cxGridDBData.h"

#include "cxContainer.h"
#include "cxEditDBRegisteredRepositoryItems.h"
#include "cxGridDataAnswers.h"
#include "cxGridSite.h"
#include "cxStoredTexts.h"

template class TcxGridDataOf<TcxDBDataController>;

// Columns

bool TcxGridDBDefaultValuesProvider::DataHasDisplayFormat(bool forEditing) const {
    return forEditing ? TcxCustomDBEditDefaultValuesProvider::DataHasDisplayFormat(forEditing)
                      : static_cast<TcxGridItemDBDataBinding*>(Owner())->HasCustomDisplayText();
}

void TcxGridItemDBDataBinding::Create(TcxCustomGridTableItem* item) {
    TcxGridItemDataBinding::Create(item);
    Provider_ = NewOwned<TcxGridDBDefaultValuesProvider>(this);
}

void TcxGridItemDBDataBinding::Assign(const TPersistent* source) {
    if (const auto* binding = qobject_cast<const TcxGridItemDBDataBinding*>(source))
        SetFieldName(binding->FieldName());
    TcxGridItemDataBinding::Assign(source);
}

TcxDBDataController& TcxGridItemDBDataBinding::Data() const {
    return static_cast<TcxDBDataController&>(*DataController());
}

const QString& TcxGridItemDBDataBinding::FieldName() const {
    return Data().FieldNameOfItem(Item()->Index());
}

void TcxGridItemDBDataBinding::SetFieldName(const QString& name) {
    Data().ChangeItemFieldName(Item()->Index(), name);
}

TField* TcxGridItemDBDataBinding::Field() const {
    return Data().FieldOfItem(Item()->Index());
}

QString TcxGridItemDBDataBinding::DefaultCaptionText() const {
    return Field() ? Field()->DisplayName() : FieldName();
}

int TcxGridItemDBDataBinding::DefaultItemWidth() const {
    const TFont* font = Field() ? Item()->Styles()->ItemContentAttributes({}).Font : nullptr;
    if (!font) // a view has one as soon as it is in a grid
        return TcxGridItemDataBinding::DefaultItemWidth();
    TcxCanvas& canvas = SharedScreenCanvas();
    canvas.ReplaceFont(*font);
    return canvas.MeasureTextWidth("0") * Field()->DisplayWidth + 4;
}

TAlignment TcxGridItemDBDataBinding::DefaultAlignment() const {
    return Field() ? Field()->Alignment : TcxGridItemDataBinding::DefaultAlignment();
}

TcxEditRepositoryItem* TcxGridItemDBDataBinding::DefaultRepositoryItem() const {
    return DBRepositoryItemsInstance().ItemForField(Field());
}

TcxCustomEditDefaultValuesProvider* TcxGridItemDBDataBinding::ValuesProvider() {
    Provider_->BindField(Field());
    return Provider_.get();
}

// The dataset's part in scrolling

void TcxGridDBDataController::Create(TcxCustomGridTableView* view) {
    TcxGridDataOf::Create(view);
    Provider().DataLink().Margin = 2; // the rows beside the focused one may be seen, too
}

Owned<TcxGridItemDataBinding> TcxGridDBDataController::MakeItemDataBinding(TcxCustomGridTableItem* item) {
    return NewOwned<TcxGridItemDBDataBinding>(item);
}

bool TcxGridDBDataController::GridModeScrollingActive() const {
    return InGridMode() && DataSetSequenced() && OwnerGridView()->RecordsHaveEqualHeight();
}

void TcxGridDBDataController::RecheckBufferSize() {
    const int count = DefaultGridModeBufferCount();
    if (std::exchange(CheckedBufferCount_, count) != count)
        RefreshGridModeBuffer();
}

static bool IsAtEnd(const TcxCustomDataController& data, bool forward) {
    return data.CurrentRowIndex() == (forward ? data.RowTotal() - 1 : 0) && !data.HasRecordsBeyond(forward);
}

// Unlike a key, the wheel begins no new record at an end.
bool TcxGridDBDataController::ScrollRecords(bool forward) {
    if (!GridModeScrollingActive())
        return false;
    if (!IsAtEnd(*this, forward))
        OwnerGridView()->Controller().StepRecord(forward, /*select*/ false);
    return true;
}

bool TcxGridDBDataController::ScrollPage(bool forward) {
    if (!GridModeScrollingActive())
        return false;
    const auto layout = OwnerGridView()->Layout();
    const int page = std::max((layout ? layout->VisibleRowCount : 1) - 1, 1);
    const int number = ScrollPosition() + 1 + (forward ? page : -page);
    if (!IsAtEnd(*this, forward) && OwnerGridView()->Controller().Leave(TcxGridLeave::Record))
        MoveDataSetRecNo(std::clamp(number, 1, std::max(DataSetRecordCount(), 1)));
    return true;
}

int TcxGridDBDataController::ScrollPosition() const {
    if (!GridModeScrollingActive())
        return -1;
    if (!Editing().EditStateFlags().testFlag(esInserting))
        LastPosition_ = std::max(DataSetRecNo() - 1, 0);
    return LastPosition_;
}

int TcxGridDBDataController::ScrollRange() const {
    if (!GridModeScrollingActive())
        return -1;
    const auto layout = OwnerGridView()->Layout();
    return DataSetRecordCount() + (layout ? layout->VisibleRowCount : 1) - 1;
}

bool TcxGridDBDataController::SetScrollPosition(int position) {
    if (!GridModeScrollingActive())
        return false;
    if (position != ScrollPosition() && OwnerGridView()->Controller().Leave(TcxGridLeave::Record))
        MoveDataSetRecNo(position + 1);
    return true;
}

bool TcxGridDBDataController::IsAtBOF() const {
    return InGridMode() ? AtFirstRow() : TcxGridDataOf::IsAtBOF();
}

bool TcxGridDBDataController::IsAtEOF() const {
    return InGridMode() ? AtLastRow() : TcxGridDataOf::IsAtEOF();
}

int TcxGridDBDataController::DefaultGridModeBufferCount() const {
    const int estimate = OwnerGridView()->GridModeBufferEstimate();
    return estimate > 0 ? estimate : TcxGridDataOf::DefaultGridModeBufferCount();
}

void TcxGridDBDataController::GridModeScrolled() {
    const DestroyGuard gone(this);
    TcxGridDataOf::GridModeScrolled();
    if (!gone.Fired() && OwnerGridView()->Site())
        OwnerGridView()->Site()->RefreshScrollBars();
}

void TcxGridDBDataController::DetailActiveChanged(bool active) {
    TcxGridDataOf::DetailActiveChanged(active);
    OwnerGridView()->ReevaluateNavigators();
}

const TField* TcxGridDBDataController::FieldInEditor() const {
    const TcxCustomGridTableItem* item = OwnerGridView()->Controller().Editing().EditingItem();
    return item ? FieldOfItem(item->Index()) : nullptr;
}

// An item keeps the editor that it was given; else it has the usual one of its field.
bool TcxGridDBDataController::ItemEditorFitsField(int itemIndex) const {
    const TcxCustomGridTableItem* item = ListItem(OwnerGridView()->Items(), itemIndex);
    const TcxEditRepositoryItem* usual = item->DataBinding()->DefaultRepositoryItem();
    return item->Properties() || item->RepositoryItem() || !usual ||
           item->EffectiveProperties() == usual->Properties();
}

// Its filter in a stored layout

std::optional<TVariant> TcxGridDBDataController::ReadFilterProperty(const QString& name) const {
    if (name == "FilterAutoDataSetFilter")
        return Filter()->AutoDataSetFilter();
    return std::nullopt;
}

bool TcxGridDBDataController::WriteFilterProperty(const QString& name, const TVariant& value) {
    if (name != "FilterAutoDataSetFilter")
        return false;
    Filter()->SetAutoDataSetFilter(BooleanFromStoredText(VarToStr(value)));
    return true;
}
