#pragma once

#include "FormControls.h"

class TRadioButtonFormControlObj;

// The radio buttons of one name, in any letter case. Without a name they don't exclude each other.
struct TRadioGroup {
    std::vector<TRadioButtonFormControlObj*> Buttons; // in the order of the text
    TRadioButtonFormControlObj* TabStop = nullptr;    // the checked one, else the first
};

class ThtmlForm {
public:
    ThtmlForm(TSectionList& document, const TAttributeList* attributes); // null: for what lies outside of any
    ~ThtmlForm();

    void AddControl(std::unique_ptr<TFormControlObj> control);
    TRadioGroup& RadioGroup(const QString& name) { return RadioGroups_[name.toLower()]; }

    void Submit(const QString& extra);             // of the button that was clicked: "name=value", or empty
    void ResetControls(const DestroyGuard& guard); // of the button that asks for it
    QStringList CollectValues() const;

private:
    TSectionList& Document_;
    QString Method_ = "Get";
    QString Action_;
    QString Target_;
    QString EncType_;
    std::vector<std::unique_ptr<TFormControlObj>> Controls_;
    std::map<QString, TRadioGroup> RadioGroups_;
};

// The forms of a document and their controls in the order of the text.
class TDocumentForms {
public:
    explicit TDocumentForms(TSectionList& document) : Document_(document) {}
    ~TDocumentForms();

    ThtmlForm& AddForm(const TAttributeList* attributes);
    void Register(TFormControlObj& control);
    void DetachControls(); // from the panel
    void Clear();

    void SizeControls();                              // before layout
    void BeginPaint();                                // none is shown yet
    void HideUndisplayed();                           // after layout: the Tab key passes them over
    void HideUnshown();                               // after a painting that followed a scroll
    std::vector<QStringList> CollectFormData() const; // "name=value" for each form
    const std::vector<TFormControlObj*>& Controls() const { return Controls_; }

private:
    TSectionList& Document_;
    std::vector<std::unique_ptr<ThtmlForm>> Forms_;
    std::vector<TFormControlObj*> Controls_;
};
