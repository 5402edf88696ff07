#include "RecordEdits.h"

#include "cxVariants.h"

// The edits may live on, and then call nobody.
TRecordEdits::~TRecordEdits() {
    for (const TInput& input : Inputs_)
        if (input.Edit) {
            input.Edit->OnEditing = nullptr;
            input.Edit->OnExit = input.Edit->OnOtherWindow = nullptr;
        }
}

void TRecordEdits::Bind(TcxCustomEdit* edit, const QString& field) {
    auto provider = NewOwned<TcxCustomDBEditDefaultValuesProvider>(nullptr);
    edit->OnEditing = [this, edit, data = provider.get()](QObject*, bool& allowed) {
        allowed = false;
        InAnyCase(
            data, [&] { allowed = Edit(); }, // which may free this
            [&] {
                if (!allowed) // another program may have changed the record, which is shown now
                    ShowRecordIn(*edit);
            });
    };
    edit->OnExit = edit->OnOtherWindow = [this](QObject*) { TakeInput(); };
    Inputs_.push_back({edit, field, std::move(provider)});
    ActiveChanged();
}

// False when a handler has freed this object, as with the whole form. It may also free single edits: what can
// call handlers comes last in `act`.
template <class F>
bool TRecordEdits::ForEach(F act) {
    for (TInput& input : Inputs_)
        if (input.Edit && !WhileAlive(input.Data.get(), [&] { act(input); }))
            return false;
    return true;
}

bool TRecordEdits::IsEditing() const {
    return Active() && DataSet()->IsEditing();
}

// From the record to the edits

// An edit asks what its field can hold whenever it gets the provider, even the same one again.
void TRecordEdits::ActiveChanged() {
    const auto findField = [this](const TInput& input) {
        input.Data->BindField(Active() ? DataSet()->FieldByName(input.FieldName) : nullptr);
        input.Edit->OwnProperties()->AttachDefaultValuesProvider(input.Data.get());
    };
    if (ForEach(findField))
        ShowRecord();
}

void TRecordEdits::TInput::Show() {
    const TVariant value = Value(); // of its own, as handlers may free this
    Given = value;
    WhileAlive(
        Data.get(), [&] { Edit->SetEditValue(value); },
        [this] { Held = Edit ? Edit->EditValue() : TVariant(); });
}

void TRecordEdits::ShowRecordIn(TcxCustomEdit& edit) {
    for (TInput& input : Inputs_)
        if (input.Edit == &edit && !VariantsCompareEqual(input.Value(), input.Held)) {
            edit.ShowCellValue(input.Held = input.Value());
            edit.SelectAllText();
        }
}

void TRecordEdits::ShowRecord() {
    ForEach([](TInput& input) { input.Show(); });
}

// While the record is being edited, what the user has changed stays.
void TRecordEdits::DataSetChanged() {
    IsEditing() ? RecordChanged(nullptr) : ShowRecord();
}

// Others write into the record, too. An edit that went on showing the old value would save that.
void TRecordEdits::RecordChanged(TField* written) {
    ForEach([=](TInput& input) {
        const TVariant value = input.Value();
        if ((written && written != input.Data->Field()) || VariantsCompareEqual(value, input.Given))
            return;
        if (VariantsCompareEqual(value, input.Edit->EditValue())) // taken from this edit, whose text stays
            input.Given = input.Held = value;
        else
            input.Show();
    });
}

// From the edits to the record

void TRecordEdits::TakeInput() {
    const auto post = [](const TInput& input) { input.Edit->TakeTypedValue(); };
    // The field's SetText makes Null of an emptied text.
    const auto write = [this](const TInput& input) {
        const TVariant value = input.Edit->EditValue();
        if (!IsEditing() || VariantsCompareEqual(value, input.Held))
            return;
        TField& field = *input.Data->Field();
        VarIsStr(value) ? field.SetText(value.ToText()) : field.SetValue(value);
    };
    // The record still has its old value when the field has refused the text, or made that of it.
    const auto showOld = [](TInput& input) {
        if (!VariantsCompareEqual(input.Edit->EditValue(), input.Held))
            input.Show();
    };
    if (IsEditing() && ForEach(post) && ForEach(write))
        ForEach(showOld);
}
