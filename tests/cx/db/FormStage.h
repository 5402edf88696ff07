#pragma once

#include "../grid/FilterLink.h"
#include "AnyHandler.h"
#include "Database.h"
#include "DbTables.h"
#include "Dice.h"
#include "Edits.h"
#include "Forms.h"
#include "Handlers.h"
#include "cxCustomFilterControl.h"
#include "cxEdit.h"
#include "cxPageControl.h"

// A form with editors of any kind, some of them on pages and in boxes, and perhaps a filter builder.
// Everything here may have gone at any moment.
class TFormStage {
public:
    // The handler is called in each event of the form, its controls and their settings.
    TFormStage(TDice& any, const TDo& handler);
    ~TFormStage();

    void AddEdit(TWinControl* parent);
    void ShareSettings(TcxCustomEdit& edit); // through a repository

    // Null: there is none.
    TcxCustomEdit* AnyEdit() const { return AnyOf(Edits_); }
    TWinControl* AnyBox() const { return AnyOf(Boxes_); } // the form, a page, or another that holds controls
    TcxTabSheet* AnyPage() const;

    QPointer<TForm> Form;
    QPointer<TEdit> Other;
    QPointer<TcxPageControl> Pages;
    QPointer<TFilterLink> Link;
    QPointer<TcxFilterControl> Builder;
    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    QPointer<TDbTable> Towns; // that some editors look their texts up in
    QPointer<TDataSource> Source;

private:
    void OpenTowns();
    void AddBoxes();
    void AddFilterBuilder();
    void ChooseSettings(TcxCustomEditProperties& properties);

    template <class T>
    T* Add(const TRect& bounds) {
        T* control = New<T>(Form);
        control->SetBoundsRect(bounds);
        control->SetParent(Form);
        AnyHandler_.HearAllOf(*control);
        return control;
    }
    template <class T>
    T* AnyOf(const std::vector<QPointer<T>>& all) const {
        return all.empty() ? nullptr : all[size_t(Any_(int(all.size())))].data();
    }

    TDice& Any_;
    TAnyHandler AnyHandler_;
    std::vector<QPointer<TcxCustomEdit>> Edits_;
    std::vector<QPointer<TWinControl>> Boxes_;
};
