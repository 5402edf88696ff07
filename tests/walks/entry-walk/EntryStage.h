#pragma once

#include "ControlFixture.h"
#include "Database.h"
#include "DbTables.h"
#include "EntryKinds.h"
#include "EntrySetup.h"
#include "cxDropDownEdit.h"
#include "cxGrid.h"

// Where somebody sees or enters something. An editor that stands alone is a record by itself.
struct TEntryCell {
    static constexpr int NewRecord = 0;

    int Id = -1; // of its record
    int Column = -1;

    auto operator<=>(const TEntryCell&) const = default;
    explicit operator bool() const { return Column >= 0; }
    QString Name() const; // "b3"
};
using TEntrySheet = std::map<TEntryCell, QString>;

// What the file or the data hold, and how a cell has to show it.
struct TStoredEntry {
    QString Value, Text;
};

// A form with some editors that stand alone, or with a table that has a column for each.
//
//   EntryStage.cpp    making it
//   EntrySheets.cpp   what is seen and kept
class TEntryStage {
public:
    static constexpr int Columns = 4; // two of the walk's kind, one of another, one of plain text

    explicit TEntryStage(const TEntrySetup& setup);

    bool Has(TEntrySettings setting) const { return Setup_.Has(setting); }
    const TEntryKind& KindOf(TEntryCell cell) const { return KindOf(cell.Column); }
    bool IsFrozen(TEntryCell cell) const;    // nobody may change it
    bool IsGroupedBy(TEntryCell cell) const; // in any view
    QString AcceptedAs(TEntryCell cell, const QString& typed) const;

    // What is seen
    TEntrySheet Seen() const; // also what is hidden in closed groups
    TEntryCell Focus() const;
    TcxCustomEdit* Edit() const; // in use, or null
    bool HasTyped() const;       // something that its record doesn't have yet
    TcxCustomDropDownEdit* OpenWindow() const;
    std::vector<TEntryCell> CellsInSight() const;
    TRect Bounds(TEntryCell cell) const; // in Window()
    bool IsInSight(const TRect& bounds) const;
    std::set<int> SelectedRecords() const; // by their ids

    // What is kept
    std::map<TEntryCell, TStoredEntry> Stored() const;
    std::map<int, int> Masters() const;    // of all details, by their ids
    bool IsSettled(TEntryCell cell) const; // nothing of its record is being edited
    bool IsInFile() const { return Setup_.Place >= epDataset; }
    void WriteElsewhere(TEntryCell cell, const QString& text); // as another program does
    void ReadAnew();

    // Where he is
    HWND Window() const { return View ? View->Site()->Handle() : Form->Handle(); }
    Owned<TForm> Form;
    QPointer<TcxCustomGridTableView> View; // null: there is none
    int Master() const;                    // whose details these are, or 0
    void FollowFocus();                    // he may have come to another view
    bool TurnToOtherView();                // false: there is none

private:
    const TEntryKind& KindOf(int column) const;
    void FillBase();
    void Prepare(TcxCustomEditProperties& properties, int column);
    void AddEdits();
    TcxGrid* AddGrid(int top);
    void AddView(TcxGrid* grid, TcxGridLevel* parent, TDataSource* source);
    void ShowView();
    TcxCustomGridTableView* MakeView();
    void BindItem(TcxCustomGridTableItem& item, const QString& field);
    void CopyRecords();
    std::vector<TcxCustomGridTableView*> OpenViews() const;
    // The one behind the columns shows the number of the record.
    static TcxCustomGridTableItem* Item(const TcxCustomGridTableView& view, int column);
    void ReadView(const TcxCustomGridTableView& view, TEntrySheet& seen) const;
    static int IdAt(const TcxCustomGridTableView& view, int record);
    QString TextOfValue(int column, const TVariant& value) const;
    static int IdEditedIn(const TDbTable& table); // below 0: none
    void ReadFile(const char* table, std::map<TEntryCell, TStoredEntry>& stored) const;
    static int IdOf(const TcxCustomGridRecord& record);
    std::optional<int> RowOf(int id) const;

    const TEntrySetup Setup_;
    std::vector<TcxCustomEdit*> Edits_;
    std::vector<TcxCustomGridTableView*> Views_; // without the details
    int LastId_ = 0;
    Owned<TDatabase> Base_ = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table_, Details_, Towns_;
    Owned<TDataSource> Source_, DetailSource_, TownSource_;
};
