#include "cxDBLookupEdit.h"

#include "Asking.h"
#include "Database.h"
#include "cxDB.h"
#include "cxDBEdit.h"
#include "cxVariants.h"

#include <map>

// Settings

void TcxCustomDBLookupEditProperties::Destroy() {
    TcxCustomLookupEditProperties::Destroy();
    LookupSource_.reset();
}

void TcxCustomDBLookupEditProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomLookupEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomDBLookupEditProperties*>(&source);
    if (other && !IsDefinedByField())
        SetKeyFieldNames(other->KeyFieldNames());
}

void TcxCustomDBLookupEditProperties::SetKeyFieldNames(const QString& names) {
    RefuseFieldDefined();
    ListGrid()->SetKeyFieldNames(names);
}

QString TcxCustomDBLookupEditProperties::ListFieldNames() const {
    QStringList names;
    for (int i = 0; i < ListGrid()->Columns()->Count(); ++i)
        names += ListGrid()->Columns()->Items(i)->FieldName();
    return names.join(';');
}

void TcxCustomDBLookupEditProperties::SetListFieldNames(const QString& names) {
    const bool changes = names != ListFieldNames();
    const DestroyGuard guard(this);
    {
        const TListWork work(*this);
        ListGrid()->ChangeAtOnce([&] {
            ListGrid()->SetColumnFieldNames(names);
            EnsureLookupResultColumn();
        });
    }
    if (guard.Fired())
        return;
    ClampListFieldIndex();
    if (changes)
        NotifyChanged();
}

int TcxCustomDBLookupEditProperties::ListFieldIndex() const {
    const TField* field = BoundLookupField();
    if (!field)
        return TcxCustomLookupEditProperties::ListFieldIndex();
    const TcxLookupDBGridColumn* column =
        ListGrid()->Columns()->ColumnByFieldName(field->Lookup().ResultField);
    return column ? column->Index() : -1;
}

void TcxCustomDBLookupEditProperties::SetListFieldIndex(int index) {
    RefuseFieldDefined();
    TcxCustomLookupEditProperties::SetListFieldIndex(index);
}

void TcxCustomDBLookupEditProperties::SetCachedLookup(bool cached) {
    if (std::exchange(CachedLookup_, cached) != cached)
        NotifyChanged();
}

void TcxCustomDBLookupEditProperties::NotifyChanged() {
    if (!TcxCustomLookupEditProperties::ListGrid() ||
        FollowingField_) // still being created, or called by `follow`
        return;
    const auto follow = [this] {
        const TcxHeldValue<bool> following(this, FollowingField_, true);
        const TListWork work(*this);
        Texts_.ClearItems();
        ListDataController().DataModeController()->SetGridMode(IsCachedLookup());
        SyncWithLookupField();
        EnsureLookupResultColumn();
    };
    WhileAlive(this, follow, [this] { TcxCustomLookupEditProperties::NotifyChanged(); });
}

// The lookup field

TField* TcxCustomDBLookupEditProperties::BoundField() const {
    const auto* provider = qobject_cast<const TcxCustomDBEditDefaultValuesProvider*>(DefaultValuesProvider());
    return provider ? provider->Field() : nullptr;
}

TField* TcxCustomDBLookupEditProperties::BoundLookupField() const {
    TField* field = BoundField();
    return field && field->IsLookup() ? field : nullptr;
}

void TcxCustomDBLookupEditProperties::RefuseFieldDefined() const {
    if (IsDefinedByField())
        throw EDatabaseError("Property already defined by lookup field");
}

// Looking a value up in the dataset that is being edited would move its cursor.
void TcxCustomDBLookupEditProperties::CheckCircularLink(const TField* field, const TDataSource* source) {
    if (field && field->DataSet() && source && source->DataSet() == field->DataSet())
        throw EDatabaseError("Circular datalinks are not allowed");
}

// The list becomes that of the lookup field. It keeps its columns as long as the same one is the result.
void TcxCustomDBLookupEditProperties::SyncWithLookupField() {
    const TField* field = BoundLookupField();
    if (!field) {
        LookupSource_.reset();
        ResultField_.clear();
        return;
    }
    const TField::TLookup& lookup = field->Lookup();
    if (!LookupSource_ || LookupSource_->DataSet() != lookup.DataSet) {
        LookupSource_ = NewOwned<TDataSource>(nullptr);
        LookupSource_->SetDataSet(lookup.DataSet);
    }
    ListGrid()->SetDataSource(LookupSource_.get());
    if (std::exchange(ResultField_, lookup.ResultField) != lookup.ResultField &&
        !ListGrid()->Columns()->ColumnByFieldName(lookup.ResultField))
        ListGrid()->SetColumnFieldNames(lookup.ResultField);
    ListGrid()->SetKeyFieldNames(lookup.LookupKeyFields);
    TcxCustomLookupEditProperties::SetListFieldIndex(0); // any columns fit it
    CheckCircularLink(field, ListGrid()->DataSource());  // another column may have bound its field
}

void TcxCustomDBLookupEditProperties::EnsureLookupResultColumn() {
    const TField* field = BoundLookupField();
    const QString name = field ? field->Lookup().ResultField : QString();
    if (name.isEmpty() || ListGrid()->Columns()->ColumnByFieldName(name))
        return;
    TcxLookupDBGridColumn* column = ListGrid()->Columns()->Add();
    column->SetFieldName(name);
    column->SetIndex(0);
}

// What this kind of editors is like

TField* TcxCustomDBLookupEditProperties::ListField() const {
    const int column = EffectiveListFieldIndex();
    return column < 0 ? nullptr : ListGrid()->Columns()->Items(column)->Field();
}

// Null for a closed dataset, and for one that is being freed, whose fields still exist.
TDataSet* TcxCustomDBLookupEditProperties::OpenList() const {
    TDataSet* dataSet = ListDataController().DataSet();
    return dataSet && dataSet->Active() ? dataSet : nullptr;
}

TAlignment TcxCustomDBLookupEditProperties::DefaultHorzAlignment() const {
    const TField* field = ListField();
    return field ? field->Alignment : TcxCustomLookupEditProperties::DefaultHorzAlignment();
}

int TcxCustomDBLookupEditProperties::MaxLength() const {
    const TField* field = ListField();
    return field && !IsPropertySet("MaxLength").value_or(false) ? field->Size()
                                                                : TcxCustomLookupEditProperties::MaxLength();
}

ClassOf<TcxCustomEdit> TcxCustomDBLookupEditProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxCustomDBLookupEdit>();
}

bool TcxCustomDBLookupEditProperties::UsesTextForState(bool focused) const {
    return IsBoundToLookupField() || TcxCustomLookupEditProperties::UsesTextForState(focused);
}

TcxEditedForm TcxCustomDBLookupEditProperties::EditedForm() const {
    return IsBoundToLookupField() ? TcxEditedForm::Key : TcxCustomLookupEditProperties::EditedForm();
}

bool TcxCustomDBLookupEditProperties::IncrementalFiltering() const {
    return !IsCachedLookup() && TcxCustomLookupEditProperties::IncrementalFiltering();
}

bool TcxCustomDBLookupEditProperties::EditValueIsText() const {
    const TDataSet* dataSet = ListDataController().DataSet();
    const TField* key = dataSet ? dataSet->FindField(KeyFieldNames()) : nullptr;
    return key && key == ListField();
}

// Records and their keys

// What the dataset can't look for isn't there.
template <class TFind>
static auto FoundBy(TFind find) -> decltype(find()) {
    try {
        return find();
    } catch (const EVariantError&) {
    } catch (const EDatabaseError&) {
    }
    return {};
}

static int PartCount(const TVariant& key) {
    return VarIsArray(key) ? key.HighBound() - key.LowBound() + 1 : 1;
}

void TcxCustomDBLookupEditProperties::LockList() {
    TcxCustomLookupEditProperties::LockList();
    if (ListDataController().InGridMode())
        ++Locating_;
    if (Locating_ > 0)
        ListDataController().Provider().LocateStarted();
}

void TcxCustomDBLookupEditProperties::UnlockList() {
    if (Locating_ > 0) {
        ListDataController().Provider().LocateFinished();
        --Locating_;
    }
    TcxCustomLookupEditProperties::UnlockList();
}

// Lookup doesn't move the dataset's cursor, where another control may be editing.
std::optional<TVariant> TcxCustomDBLookupEditProperties::KeyOfText(const QString& text, bool partial) const {
    if (!IsCachedLookup())
        return TcxCustomLookupEditProperties::KeyOfText(text, partial);
    const TField* field = ListField();
    TDataSet* dataSet = OpenList();
    if (!field || !dataSet || KeyFieldNames().isEmpty())
        return std::nullopt;
    const auto find = [&](TLocateOptions options) {
        const TVariant key = dataSet->Lookup(field->FieldName, text, KeyFieldNames(), options);
        return VarIsNull(key) ? std::nullopt : std::optional(key);
    };
    return FoundBy([&] {
        if (partial && !text.isEmpty())
            return find(loCaseInsensitive | loPartialKey);
        const std::optional<TVariant> sameCase = find({});
        return sameCase ? sameCase : find(loCaseInsensitive);
    });
}

TVariant TcxCustomDBLookupEditProperties::KeyOfRecord(int record) const {
    return record < 0 ? EmptyKey() : ListDataController().RecordKeyValues(record);
}

bool TcxCustomDBLookupEditProperties::FocusListKey(const TVariant& key) {
    TcxDBDataController& data = ListDataController();
    if (FoundBy([&] { return data.LocateByKey(key); }))
        return true;
    if (!data.InGridMode())
        data.MoveToRow(-1);
    return false;
}

QString TcxCustomDBLookupEditProperties::KeyToDisplayText(const TVariant& key) const {
    const TField* lookup = BoundLookupField();
    const TField* field = lookup ? lookup : ListField(); // another one when columns were moved
    if (std::exchange(TextsField_, field) != field)
        Texts_.ClearItems();
    int index = 0;
    if (!Texts_.FindValue(key, index)) {
        const TAsking asking(Owner()); // the field's handler may make the text
        constexpr int many = 256;
        if (Texts_.Count() == many && !lookup && !IsCachedLookup())
            ReadAllTexts();
        const QString text =
            Texts_.FindValue(key, index) ? Texts_.ItemAt(index).DisplayText : FindDisplayText(key);
        if (!Texts_.FindValue(key, index)) // a handler may have added texts meanwhile
            Texts_.InsertItem(index, key, text);
        return text;
    }
    return Texts_.ItemAt(index).DisplayText;
}

// Reads all texts at once, as looking for each key would go through the whole list every time.
void TcxCustomDBLookupEditProperties::ReadAllTexts() const {
    const TcxDBDataController& data = ListDataController();
    const int column = EffectiveListFieldIndex();
    const auto isLess = [](const TVariant& a, const TVariant& b) { return CompareVariants(a, b) < 0; };
    std::map<TVariant, QString, decltype(isLess)> texts;
    for (int record = 0; column >= 0 && record < data.StoredRecordCount(); ++record)
        texts.try_emplace(data.RecordKeyValues(record),
                          data.DisplayTextAt(record, column)); // the first one with a key counts
    Texts_.ClearItems();
    for (const auto& [key, text] : texts)
        Texts_.InsertItem(Texts_.Count(), key, text);
}

// The text of a lookup field is found by the field's own settings: the list takes them only for an edit.
QString TcxCustomDBLookupEditProperties::FindDisplayText(const TVariant& editValue) const {
    const TVariant key = VarIsNull(editValue) ? EmptyKey() : editValue;
    if (PartCount(key) != PartCount(EmptyKey()))
        return {}; // no record has such a key
    if (const TField* field = BoundLookupField()) {
        const TField::TLookup& lookup = field->Lookup();
        return lookup.DataSet->Active()
                   ? lookup.DataSet->LookupText(lookup.LookupKeyFields, key, lookup.ResultField)
                   : QString();
    }
    const TcxDBDataController& data = ListDataController();
    const int column = EffectiveListFieldIndex();
    if (column < 0)
        return {};
    if (!IsCachedLookup()) {
        const int record = data.FindRecordByKeys(key);
        return record < 0 ? QString() : data.DisplayTextAt(record, column);
    }
    const TField* field = ListField();
    TDataSet* dataSet = OpenList();
    return field && dataSet && !KeyFieldNames().isEmpty()
               ? dataSet->LookupText(KeyFieldNames(), key, field->FieldName)
               : QString();
}

void TcxCustomDBLookupEditProperties::ListDataChanged() {
    if (!IsCachedLookup()) // else this also runs whenever other records are loaded
        Texts_.ClearItems();
    TcxCustomLookupEditProperties::ListDataChanged();
}

TVariant TcxCustomDBLookupEditProperties::EmptyKey() const {
    const TField* lookup = BoundLookupField();
    const auto count = SplitFieldNames(lookup ? lookup->Lookup().LookupKeyFields : KeyFieldNames()).size();
    return count < 2 ? TVariant::Null() : TVariant::Array(std::vector<TVariant>(count, TVariant::Null()));
}

// The control

ClassOf<TcxCustomEditProperties> TcxCustomDBLookupEdit::EditPropertiesClass() const {
    return ClassOf<TcxCustomEditProperties>::Of<TcxCustomDBLookupEditProperties>();
}

bool TcxCustomDBLookupEdit::IsValidChar(QChar character) const {
    const TField* field =
        static_cast<const TcxCustomDBLookupEditProperties*>(CurrentProperties())->ListField();
    return TakesOnlyItems(CurrentTextProperties()->TextEditingMode()) || !field ||
           field->IsValidChar(character);
}
