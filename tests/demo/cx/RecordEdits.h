#pragma once

#include "DataSets.h"
#include "cxDBEdit.h"
#include "cxEdit.h"

#include <QPointer>

#include <list>

// Edits that show and change the record at a dataset's cursor, as beside a table. Programs may take this file
// and RecordEdits.cpp as they are.
class TRecordEdits : public TDataLink {
public:
    TRecordEdits() { VisualControl = true; }
    ~TRecordEdits() override;

    // Once for each edit, whose OnEditing, OnExit and OnOtherWindow it takes.
    void Bind(TcxCustomEdit* edit, const QString& field);

    void ActiveChanged() override;
    void DataSetChanged() override;
    void DataSetScrolled(int) override { DataSetChanged(); }
    void EditingChanged() override { ShowRecord(); } // what was typed may have been dropped
    void RecordChanged(TField* written) override;
    void UpdateData() override { TakeInput(); }

private:
    struct TInput {
        QPointer<TcxCustomEdit> Edit;
        QString FieldName;
        Owned<TcxCustomDBEditDefaultValuesProvider> Data; // has the field while the dataset is open
        // The record's value as the edit got it last, and what it made of that: Null of an unknown picture.
        TVariant Given = {}, Held = {};

        TVariant Value() const { return Data->Field() ? Data->Field()->Value() : TVariant::Null(); }
        void Show();
    };

    template <class F>
    bool ForEach(F act);
    bool IsEditing() const;
    void ShowRecord();
    void ShowRecordIn(TcxCustomEdit& edit);
    void TakeInput();

    std::list<TInput> Inputs_; // handlers may bind more
};
