#pragma once

#include "DataLinks.h"
#include "Fields.h"

class TDatabase;
class TTableRows;
struct TDbColumn;
struct TTableSource;
struct TSqlCondition;
struct sqlite3;

enum TDataSetState { dsInactive, dsBrowse, dsEdit, dsInsert };

namespace DataSetOptions {
enum TLocateOption {
    loCaseInsensitive = 1, // for texts
    loPartialKey = 2,      // for texts: "Os" finds "Oslo", and "2" the number 20
    loImpatient = 4,       // raises at once when another program writes
};
Q_DECLARE_FLAGS(TLocateOptions, TLocateOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(TLocateOptions)

enum TFilterOption { foCaseInsensitive = 1 };
Q_DECLARE_FLAGS(TFilterOptions, TFilterOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(TFilterOptions)
} // namespace DataSetOptions
using namespace DataSetOptions;

// Rows of a database with a cursor, whose record the fields read and write. What is written is saved by Post.
// Moves, new records, filters and closing first save or end an edit.
class TDataSet : public TComponent {
    Q_OBJECT

public:
    TDataSet();
    ~TDataSet() override;

    TDatabase* Database() const { return Database_; }
    void SetDatabase(TDatabase* database); // while the dataset is closed

    bool Active() const { return State_ != dsInactive; }
    void SetActive(bool active);
    TDataSetState State() const { return State_; }
    bool IsEditing() const { return State_ == dsEdit || State_ == dsInsert; }
    bool Modified() const { return Modified_; }
    void ClearModified() { Modified_ = false; } // moving on then discards the edit, unless more is written
    bool CanModify() const;
    bool IsOutdated() const; // a query's rows: the database was written to since they were read
    bool IsSequenced() const { return true; }
    bool IsUniDirectional() const { return false; }

    // The cursor
    bool Bof() const { return Bof_; }
    bool Eof() const { return Eof_; }
    bool IsEmpty() const { return ShownCount() == 0; }
    void First();
    void Last();
    void Next() { MoveBy(1); }
    void Prior() { MoveBy(-1); }
    int MoveBy(int distance); // returns how many rows it has moved
    int RecNo() const;        // from 1; -1 in a new record
    void SetRecNo(int number);
    int RecordCount() const;      // without a new one
    int PlaceOf(qint64 id) const; // from 0, counting a new record, too; -1: it isn't there

    // Names and values as "a;b" and a list of two.
    bool Locate(const QString& names, const TVariant& values, TLocateOptions options = {});
    TVariant Lookup(const QString& names, const TVariant& values, const QString& resultNames,
                    TLocateOptions options = {}); // doesn't move the cursor
    QString LookupText(const QString& names, const TVariant& values, const QString& resultName); // as shown
    TVariant FieldValues(const QString& names) const { return FieldValuesOf(GetFieldList(names)); }
    void SetFieldValues(const QString& names, const TVariant& values) {
        AssignFieldValues(GetFieldList(names), values);
    }

    QString Bookmark() const;                          // empty in a new record
    qint64 RowId() const { return IdAt(ReadPlace()); } // Bookmark() as a number; a new record has one, too
    qint64 IdAt(int place) const;
    void SetBookmark(const QString& bookmark);
    bool BookmarkValid(const QString& bookmark) const { return RowOf(bookmark) >= 0; }
    int CompareBookmarks(const QString& a, const QString& b) const; // by the order of the rows

    // Editing
    void Edit();
    void Insert();
    void Append();
    void Post();
    void Cancel();
    void Delete();
    void DeleteRecords(QStringList bookmarks); // all that still exist, or none when it raises
    bool CheckBrowseMode(); // ends an edit; false when a handler closed or freed the dataset, or edits again
    void Refresh();

    // What was written into the record so far. TakeBack undoes what was written between two of these, but
    // leaves columns alone that were written again later.
    struct TEdits {
        std::vector<TVariant> Values;
        std::vector<int> Written; // how often
        bool Modified = false;
    };
    TEdits Edits() const { return {Edited_, Written_, Modified_}; }
    void TakeBack(const TEdits& before, const TEdits& after);

    void DisableControls() { ++Disabled_; }
    void EnableControls();
    bool ControlsDisabled() const { return Disabled_ > 0; }

    // Fields
    const std::vector<TField*>& Fields() const { return Fields_; }
    bool DefaultFields() const { return DefaultFields_; } // none was made in code
    TField* FindField(const QString& name) const;
    TField* FieldByName(const QString& name) const; // raises EDatabaseError
    std::vector<TField*> GetFieldList(const QString& names) const;

    // Filter: "[Name] LIKE 'A%' AND (Points > 5 OR Points IS NULL)". A text that can't be parsed raises, and
    // the old filter stays.
    const QString& Filter() const { return Filter_.Text; }
    void SetFilter(const QString& text) { ApplyFilter({text, Filter_.Options, Filter_.On}); }
    TFilterOptions FilterOptions() const { return Filter_.Options; }
    void SetFilterOptions(TFilterOptions options) { ApplyFilter({Filter_.Text, options, Filter_.On}); }
    bool Filtered() const { return Filter_.On; }
    void SetFiltered(bool filtered) { ApplyFilter({Filter_.Text, Filter_.Options, filtered}); }

protected:
    void Destroy() override;
    void Notification(TComponent* component, TOperation operation) override;

    virtual TTableSource OpenSource(const std::shared_ptr<sqlite3>& connection) = 0;
    virtual QString RowOrder() const { return {}; } // column names, as "a;b"

private:
    friend class TDataLink;
    friend class TDataSource;
    friend class TField;
    friend class TLookupLink;

    struct TFilter {
        QString Text;
        TFilterOptions Options;
        bool On = false;
        bool operator==(const TFilter& other) const = default;
    };

    void CheckActive() const;
    void CheckCanModify() const;
    void CloseAnyway();

    TDataLinks Links(bool all = false) const;
    void TakeWhatIsTyped();
    void Tell(int news = 0);
    void TellLooks(const TRowChanges& ofRows);

    // Rows are those of Rows_. Places count the new record, too.
    int ShownCount() const;
    int ReadPlace() const { return ReadPlace_ >= 0 ? ReadPlace_ : Cursor_; }
    void SetReadPlace(int place) { ReadPlace_ = place == std::max(Cursor_, 0) ? -1 : place; }
    int RowAt(int place) const; // -1: the new record, or none
    int RowOf(const QString& bookmark) const;
    void MoveTo(int place, bool bof, bool eof);
    void ReadWindowsAround(int place);
    void StandAt(int place); // tells no link; -1: keeps the place, though its record has gone
    void BeginInsert(int place);
    void LeaveEditState();

    std::unique_ptr<TTableRows> OpenRows();
    void UseSeenRecords(const std::function<void()>& use);
    bool ShowWrites(); // false when a handler closed or freed the dataset
    void DeleteRows(const std::vector<int>& rows);
    TSqlCondition FilterCondition(const TFilter& filter, const std::vector<TDbColumn>& columns) const;
    void ApplyFilter(const TFilter& filter);
    int FindRow(const QString& names, const TVariant& values, TLocateOptions options) const; // -1: none
    TVariant RowValues(int row, const QString& names) const;
    bool MakeCondition(const QString& names, const TVariant& values, TLocateOptions options,
                       TSqlCondition& condition) const; // false: no record can have such values

    void AddField(TField* field);
    void RemoveField(TField* field);
    void BindFields(const std::vector<TDbColumn>& columns);
    void MakeDefaultFields(const std::vector<TDbColumn>& columns);
    TVariant ColumnValue(int column) const;
    bool HasOtherTypes(int column) const;
    void WriteColumn(TField* field, int column, const TVariant& value);
    TField* FieldToFill() const; // that lacks the value which it must have; null: none does
    [[noreturn]] void RefuseWithout(TField* field);

    TDatabase* Database_ = nullptr;
    std::vector<TDataSource*> Sources_;
    std::vector<TField*> Fields_;
    bool DefaultFields_ = true;
    TFilter Filter_;

    std::unique_ptr<TTableRows> Rows_; // null while closed
    TDataSetState State_ = dsInactive;
    int EditNumber_ = 0; // counts the edits, so that links notice a new one
    int Cursor_ = -1;
    int NewPlace_ = -1;                                 // of the record that is being inserted
    qint64 NewId_ = std::numeric_limits<qint64>::min(); // its id until it is saved; else the last one's
    int ReadPlace_ = -1; // what the fields read instead of the record at the cursor
    bool Bof_ = true;
    bool Eof_ = true;

    std::vector<TVariant> Seen_;   // as the record was when somebody began to edit it
    std::vector<TVariant> Edited_; // Empty for a picture that wasn't read
    std::vector<int> Written_;     // how often
    bool Modified_ = false;

    int Disabled_ = 0;
    bool MakingText_ = false; // while a field's OnGetText runs
    const int RegionalListener_;
};
