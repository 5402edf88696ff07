#pragma once

#include "ControlFixture.h"
#include "Database.h"
#include "DbTables.h"
#include "cxDropDownEdit.h"
#include "cxGrid.h"
#include "cxGridDBTableView.h"

#include <map>
#include <set>

// A kind of editors, with what stands in its fields and what people type there.
struct TEntryKind {
    const char *Name, *Properties;
    char Type; // t text, i whole number, m money, f fraction, d date, h time, b yes or no, p picture
    QStringList Stored;
    QStringList Typed;
    std::map<QByteArray, QVariant> Settings;
};
const std::vector<TEntryKind>& EntryKinds();

enum class TEntryPlace { Alone, Table, Dataset };

// What is drawn for the first column. The others have the usual settings.
enum TEntrySetting {
    esReadOnly,
    esNoEditing, // a handler forbids it
    esAsks,      // a handler looks at each value
    esCorrects,  // a handler writes small letters instead
    esRefuses,   // a handler refuses each value
    esHideCursor,
    esClearKey,
    esImmediatePost,
    esImmediateUpdateText,
    esAlwaysShowEditor,
    esEnterGoesOn,
    esTabGoesOn,
    esValidateOnEnter,
    esNoAutoSelect,
    esLateEditor,
    esIncSearch,
    esSorted,
    esGrouped,
    esGridMode,
    esLimits,
    esSettingCount
};
const char* NameOf(TEntrySetting setting);

struct TEntryCell {
    int Id = 0; // of the record
    int Column = -1;
    auto operator<=>(const TEntryCell&) const = default;
    explicit operator bool() const { return Column >= 0; }
};

// A form with editors that stand alone, or with a table that has a column for each.
class TEntryStage {
public:
    static constexpr int Columns = 4; // two of the walk's kind, one of another, one of plain text

    TEntryStage(TEntryPlace place, int kind, int otherKind, int settings);
    ~TEntryStage();

    bool Has(TEntrySetting setting) const { return Settings_ >> setting & 1; }
    bool IsFrozen(int column) const;
    const TEntryKind& KindOf(int column) const;

    TcxCustomEdit* Edit() const; // in use, or null
    TcxCustomDropDownEdit* OpenWindow() const;
    TEntryCell Focus() const;
    std::vector<TEntryCell> Cells() const; // in sight
    TRect Bounds(TEntryCell cell) const;   // in Window()
    HWND Window() const;
    bool IsSettled() const;                // nothing is being edited
    bool IsSettled(TEntryCell cell) const; // nor its record

    std::map<TEntryCell, QString> Stored() const;
    std::map<TEntryCell, QString> Shown() const; // in the file's records, or in the editors
    QString ShownAt(TEntryCell cell) const;
    void Reopen(); // everything anew from the file

    const TEntryPlace Place;
    Owned<TForm> Form;
    TcxGridTableView* View = nullptr;
    TcxCustomEdit* Edits[Columns] = {};

private:
    void MakeForm();
    void Prepare(TcxCustomEditProperties& properties, int column);
    void FillBase();
    int RowOf(int id) const;
    int IdOf(int row) const;

    const int Kind_, OtherKind_, Settings_;
    Owned<TDatabase> Base_ = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table_, Towns_;
    Owned<TDataSource> Source_, TownSource_;
};
