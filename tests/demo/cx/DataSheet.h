#pragma once

#include "Database.h"
#include "DbTables.h"
#include "RecordEdits.h"
#include "cxButtons.h"
#include "cxCheckBox.h"
#include "cxCurrencyEdit.h"
#include "cxDBLookupComboBox.h"

#include <QTemporaryDir>

// The players of a club in a database file: a list to choose one from, a box to find one, and editors for the
// chosen one. Whatever goes wrong is told, and what was typed stays.
class TDataSheet : public TCustomControl {
    Q_OBJECT

public:
    Q_INVOKABLE TDataSheet() = default;
    void Create(TComponent* owner) override;

    void Dress(TcxLookAndFeelKind kind, bool native);

protected:
    void Destroy() override;

private:
    // For what else the sheet shows of the record.
    class TLink : public TDataLink {
    public:
        explicit TLink(TDataSheet& sheet) : Sheet_(sheet) { VisualControl = true; }
        void ActiveChanged() override { Sheet_.ShowState(); }
        void DataSetChanged() override { Sheet_.ShowState(); }
        void DataSetScrolled(int) override { Sheet_.ShowState(); }
        void EditingChanged() override { Sheet_.ShowState(); }

    private:
        TDataSheet& Sheet_;
    };

    void OpenTables();
    Owned<TDbTable> NewTable(const char* name);
    template <class T>
    T* Add(const QString& caption, const TRect& bounds);
    template <class T>
    T* AddBelowLabel(const QString& caption, int left, int top, int width);
    TcxCheckBox* AddCheckBox(const QString& caption, int top);
    TcxButton* AddButton(const QString& caption, int column, const std::function<void()>& press);
    TcxLookupComboBox* AddLookup(const QString& caption, int top, TDataSource* source, const QString& fields);
    void AddEditors();
    void AddTroubles();

    void ShowState();

    QTemporaryDir Folder_;
    Owned<TDatabase> Base_;
    Owned<TDatabase> OtherProgram_; // that writes into the file now
    Owned<TDbTable> Players_;
    Owned<TDbTable> Towns_;
    Owned<TDataSource> PlayerSource_;
    Owned<TDataSource> TownSource_;
    TRecordEdits Edits_;
    std::unique_ptr<TLink> Link_;

    TcxLookupComboBox* Find_ = nullptr;
    std::vector<TcxButton*> EditingButtons_; // of use while a player is edited
    std::vector<TcxLookAndFeel*> Looks_;
};
