#include "cxDataFilter.h"

#include "cxCustomDataController.h"
#include "cxVariants.h"

#include "FormText.h"
#include "Guards.h"
#include "Streams.h"

#include <QDateTime>

TPersistent* TcxDataFilterCriteria::GetOwner() const {
    return Controller_;
}

void TcxDataFilterCriteria::Create(TcxCustomDataController* controller) {
    Controller_ = controller;
    TcxFilterCriteria::Create();
}

void TcxDataFilterCriteria::BeforeDestruction() {
    Destroying_ = true;
    TcxFilterCriteria::BeforeDestruction();
}

void TcxDataFilterCriteria::Assign(const TPersistent* source) {
    BeginUpdate();
    try {
        TcxFilterCriteria::Assign(source);
        if (const auto* filter = qobject_cast<const TcxDataFilterCriteria*>(source))
            SetActive(filter->Active_);
    } catch (...) {
        CancelUpdate();
        throw;
    }
    EndUpdate();
}

void TcxDataFilterCriteria::CopyEvents(const TcxFilterCriteria& source) {
    TcxFilterCriteria::CopyEvents(source);
    if (const auto* filter = qobject_cast<const TcxDataFilterCriteria*>(&source))
        OnGetValueList = filter->OnGetValueList;
}

void TcxDataFilterCriteria::DefineProperties(TFormFiler& filer) {
    TcxFilterCriteria::DefineProperties(filer);
    filer.DefineProperty(
        QStringLiteral("Criteria"),
        [this](const TFormValue& value) {
            if (Controller_->OwnerLoading()) {
                StoredCriteria_ = value.Bytes;
                return;
            }
            TMemoryStream stream(value.Bytes);
            ReadFromStream(stream);
        },
        [this] {
            // Reading a form gives its columns new ids, so a filter in a form names them by their places.
            const TcxHeldValue<bool> byPlace(this, NamesItemsByPlace_, !IsWrittenAlone());
            TMemoryStream stream;
            WriteToStream(stream);
            TFormValue value;
            value.Kind = TFormValue::TKind::Bytes;
            value.Bytes = stream.Content();
            return value;
        },
        HasStoredData());
}

// In a form the columns come after the filter, which can only be read once they are there.
void TcxDataFilterCriteria::OwnerLoaded() {
    if (StoredCriteria_.isEmpty())
        return;
    TMemoryStream stream(StoredCriteria_);
    InAnyCase([&] { ReadFromStream(stream); }, [this] { StoredCriteria_.clear(); });
}

void TcxDataFilterCriteria::ReadAheadOfOwner() {
    if (StoredCriteria_.isEmpty())
        return;
    TMemoryStream stream(StoredCriteria_);
    BeginUpdate();
    InAnyCase([&] { ReadFromStream(stream); },
              [this] {
                  ForgetChange();
                  CancelUpdate();
              });
}

void TcxDataFilterCriteria::SetActive(bool value) {
    if (value == Active_)
        return;
    Active_ = value;
    WhileAlive(
        this, [this] { OrTakeBack([this] { PostEditing(); }); }, [this] { NoteChange(); });
}

bool TcxDataFilterCriteria::IsFilterApplied() const {
    return Active_ && Root().ItemCount() > 0 && !Controller_->InGridMode();
}

bool TcxDataFilterCriteria::IsQuiet() const {
    return Controller_->OwnerDestroying() || Controller_->OwnerLoading() || !StoredCriteria_.isEmpty();
}

void TcxDataFilterCriteria::PostEditing() {
    if (!IsQuiet() && !Controller_->Provider().IsSourceOpen())
        Controller_->Editing().PostEditing();
}

// When the step raises, as for an edit that can't be saved, the old filter comes back. Handlers may have had
// some rows filtered by the new one, so all are filtered again.
void TcxDataFilterCriteria::OrTakeBack(const std::function<void()>& step) {
    const DestroyGuard gone(this);
    try {
        step();
    } catch (...) {
        if (!gone.Fired()) {
            TakeBack();
            Controller_->RequestFullUpdate();
        }
        throw;
    }
}

void TcxDataFilterCriteria::KeepSettled() {
    TMemoryStream stream;
    WriteToStream(stream);
    Settled_ = {stream.Content(), Options(), PercentWildcard(), UnderscoreWildcard(), Active_};
}

void TcxDataFilterCriteria::TakeBack() {
    const TSettled before = Settled_;
    BeginUpdate();
    SetOptions(before.Options);
    SetPercentWildcard(before.PercentWildcard);
    SetUnderscoreWildcard(before.UnderscoreWildcard);
    if (before.Items.isEmpty()) {
        ClearItems();
    } else {
        TMemoryStream stream(before.Items);
        ReadFromStream(stream);
    }
    Active_ = before.Active;
    ForgetChange();
    CancelUpdate();
}

// The operators are made ready in any case: nothing else does it for a filter that comes with its form.
void TcxDataFilterCriteria::CriteriaChanged() {
    if (Destroying_)
        return;
    PrepareOperators();
    if (IsQuiet())
        return KeepSettled();
    WhileAlive(
        this, [this] { OrTakeBack([this] { PostEditing(); }); }, [this] { KeepSettled(); },
        [this] { Controller_->ApplyFilterChange(); }, [this] { OnChanged(this); });
}

std::unique_ptr<TcxDataFilterValueList> TcxDataFilterCriteria::CreateValueList() {
    return std::make_unique<TcxDataFilterValueList>(*this);
}

std::unique_ptr<TcxFilterCriteriaItem> TcxDataFilterCriteria::MakeItem() {
    return std::make_unique<TcxDataFilterCriteriaItem>();
}

TcxFilterItemLink TcxDataFilterCriteria::FieldLink(const TcxFilterItemLink& item) const {
    return item.Field() ? item : TcxFilterItemLink(Controller_->Fields().FieldByItem(item.Item()));
}

TcxFilterCriteriaItem* TcxDataFilterCriteria::CreateItemIn(TcxFilterCriteriaItemList* list,
                                                           const TcxFilterItemLink& item,
                                                           TcxFilterOperatorCode code, const TVariant& value,
                                                           const QString& displayValue) {
    return TcxFilterCriteria::CreateItemIn(list, FieldLink(item), code, value, displayValue);
}

TcxFilterCriteriaItem* TcxDataFilterCriteria::FindCriterionFor(const TcxFilterItemLink& item) const {
    return TcxFilterCriteria::FindCriterionFor(FieldLink(item));
}

int TcxDataFilterCriteria::ItemToStreamID(const TcxFilterItemLink& item) const {
    const TcxCustomDataField* field = NamesItemsByPlace_ ? FieldLink(item).Field() : nullptr;
    return field ? field->FieldIndex() : Controller_->ItemIDOf(item.Item());
}

TcxFilterItemLink TcxDataFilterCriteria::StreamIDToItem(int id) const {
    return Controller_->ItemWithID(id);
}

TcxCustomDataController& TcxDataFilterCriteriaItem::Controller() const {
    return static_cast<TcxDataFilterCriteria&>(OwnerCriteria()).Controller();
}

TcxFilterItemLink TcxDataFilterCriteriaItem::TargetItem() const {
    return ItemLink().Field() ? TcxFilterItemLink(ItemLink().Field()->Item) : TcxFilterItemLink();
}

// Dates can stand in a column of texts, as files or the user write them.

static bool HasDate(const TVariant& value) {
    if (!VarIsArray(value))
        return IsDateVariant(value);
    for (int i = value.LowBound(); i <= value.HighBound(); ++i)
        if (IsDateVariant(value[i]))
            return true;
    return false;
}

static bool IsAboutDates(const TcxFilterCriteriaItem& item) {
    return FilterOperatorOperand(item.OperatorCode()) == fodNone || HasDate(item.Value());
}

static TVariant DateOfText(const QString& text) {
    TDateTime date = 0;
    const QDateTime ofFile = QDateTime::fromString(QString(text).replace(' ', 'T'), Qt::ISODate);
    if (!ofFile.isValid())
        return TryStrToDateTime(text, date) ? TVariant::Date(date) : TVariant::Null();
    constexpr double dayLength = 24 * 60 * 60 * 1000;
    const QDate day = ofFile.date();
    date = EncodeDate(day.year(), day.month(), day.day());
    return TVariant::Date(date + ofFile.time().msecsSinceStartOfDay() / dayLength);
}

TVariant TcxDataFilterCriteriaItem::RecordValue(int record) const {
    if (!ItemLink().Field())
        return TVariant::Null();
    const TVariant value = Controller().FilterFieldValue(record, *ItemLink().Field());
    return VarIsStr(value) && IsAboutDates(*this) ? DateOfText(value.ToText()) : value;
}

TcxFilterColumn TcxDataFilterCriteriaItem::Column() const {
    const TcxValueDef* def = ItemLink().Field() ? Controller().FilterValueDef(*ItemLink().Field()) : nullptr;
    const bool readsDates = def && def->ValueType()->IsText() && IsAboutDates(*this);
    return {&Controller().Storage(), readsDates ? nullptr : def};
}

QString TcxDataFilterCriteriaItem::ItemCaption() const {
    const QObject* item = TargetItem().Item();
    return item ? Controller().ItemFilterCaption(item) : QString();
}

QString TcxDataFilterCriteriaItem::ItemName() const {
    const QObject* item = TargetItem().Item();
    return item ? Controller().ItemFilterFieldName(item) : QString();
}
