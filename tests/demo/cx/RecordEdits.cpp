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
    edit->OnEditing = [this](QObject*, bool& allowed) { allowed = Edit(); };
    edit->OnExit = edit->OnOtherWindow = [this](QObject*) { TakeInput(); };
    Inputs_.push_back({edit, field, NewOwned<TcxCustomDBEditDefaultValuesProvider>(nullptr)});
    ActiveChanged();
}

// False when a handler has freed this object, as with the whole form. It may also free single edits: what can
// call handlers comes last in `act`.
template <class F>
bool TRecordEdits::ForEach(F act) {
    for (size_t i = 0; i < Inputs_.size(); ++i)
        if (Inputs_[i].Edit && !WhileAlive(Inputs_[i].Data.get(), [&] { act(Inputs_[i]); }))
            return false;
    return true;
}

bool TRecordEdits::IsEditing() const {
    return Active() && DataSet()->IsEditing();
}

bool TRecordEdits::TInput::Differs() const {
    return !VariantsCompareEqual(Edit->EditValue(), Value());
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

void TRecordEdits::ShowRecord() {
    ForEach([](const TInput& input) { input.Edit->SetEditValue(input.Value()); });
}

// While the record is being edited, what the user is typing stays.
void TRecordEdits::DataSetChanged() {
    IsEditing() ? RecordChanged(nullptr) : ShowRecord();
}

// Others write into the record, too. An edit that went on showing the old value would save that.
void TRecordEdits::RecordChanged(TField* written) {
    ForEach([=](const TInput& input) {
        if ((!written || written == input.Data->Field()) && input.Differs())
            input.Edit->SetEditValue(input.Value());
    });
}

// From the edits to the record

// The field's SetText makes Null of an emptied text.
void TRecordEdits::TakeInput() {
    if (!IsEditing() || !ForEach([](const TInput& input) { input.Edit->PostInput(); }))
        return;
    ForEach([this](const TInput& input) {
        if (!IsEditing() || !input.Differs())
            return;
        const TVariant value = input.Edit->EditValue();
        TField& field = *input.Data->Field();
        VarIsStr(value) ? field.SetText(value.ToText()) : field.SetValue(value);
    });
}
