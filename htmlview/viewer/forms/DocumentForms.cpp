#include "DocumentForms.h"

#include "DocumentRoot.h"

ThtmlForm::ThtmlForm(TSectionList& document, const TAttributeList* attributes) : Document_(document) {
    if (!attributes)
        return;
    if (const QString method = attributes->ValueOf(SymMethod); !method.isEmpty())
        Method_ = method.left(4);
    Action_ = attributes->ValueOf(SymAction);
    Target_ = attributes->ValueOf(SymTarget);
    EncType_ = attributes->ValueOf(SymEncType);
}

ThtmlForm::~ThtmlForm() = default;

void ThtmlForm::AddControl(std::unique_ptr<TFormControlObj> control) {
    Controls_.push_back(std::move(control));
}

QStringList ThtmlForm::CollectValues() const {
    QStringList values;
    for (const auto& control : Controls_) {
        QString text;
        for (int i = 0; control->GetSubmission(i, text); ++i)
            if (!text.isEmpty())
                values << text;
    }
    return values;
}

// A check box or radio button that changes calls OnObjectClick, whose handler may load another document.
void ThtmlForm::ResetControls(const DestroyGuard& guard) {
    std::vector<TFormControlObj*> controls;
    for (const auto& control : Controls_)
        controls.push_back(control.get());
    for (TFormControlObj* control : controls) {
        control->ResetValue();
        if (guard.Fired())
            return;
    }
}

TDocumentForms::~TDocumentForms() = default;

ThtmlForm& TDocumentForms::AddForm(const TAttributeList* attributes) {
    Forms_.push_back(std::make_unique<ThtmlForm>(Document_, attributes));
    return *Forms_.back();
}

void TDocumentForms::Register(TFormControlObj& control) {
    Controls_.push_back(&control);
}

// Handlers of a lost focus may free the viewer, which then calls this again.
void TDocumentForms::DetachControls() {
    for (auto control = Controls_.rbegin(); control != Controls_.rend(); ++control)
        if (TWinControl* window = (*control)->GetControl())
            window->SetParent(nullptr);
}

void TDocumentForms::Clear() {
    Controls_.clear();
    Forms_.clear();
}

void TDocumentForms::SizeControls() {
    for (TFormControlObj* control : Controls_)
        control->SizeControl();
}

std::vector<QStringList> TDocumentForms::CollectFormData() const {
    std::vector<QStringList> data;
    for (const auto& form : Forms_)
        data.push_back(form->CollectValues());
    return data;
}

void TDocumentForms::BeginPaint() {
    for (TFormControlObj* control : Controls_)
        control->Shown = false;
}

void TDocumentForms::HideUndisplayed() {
    for (const TFormControlObj* control : Controls_)
        if (TWinControl* window = control->GetControl(); window && !control->LaidOut)
            window->SetVisible(false);
}

void TDocumentForms::HideUnshown() {
    for (TFormControlObj* control : Controls_)
        if (!control->Shown)
            control->Hide();
}

void ThtmlForm::Submit(const QString& extra) {
    if (!Document_.Host.TakesSubmissions())
        return;
    QStringList results;
    for (const auto& control : Controls_) {
        QString text;
        for (int i = 0; !control->Disabled() && control->GetSubmission(i, text); ++i)
            if (!text.isEmpty())
                results << text;
    }
    if (!extra.isEmpty())
        results << extra;
    Document_.Host.Submit({Action_, Target_, EncType_, Method_, results});
}
