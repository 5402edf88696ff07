#include "Buttons.h"
#include "Dice.h"
#include "Edits.h"
#include "GridDBFixture.h"
#include "Handlers.h"

#include <QTemporaryDir>

#include <map>
#include <set>

// A user types into tables with every type of field and of key, sorts, groups and filters them, while another
// program writes into the file. Beside it a plain list says what the file must hold. With SEED=1000 in the
// environment they do something else.

namespace {

struct TTyped {
    const char* Keys;
    const char* Stored; // null: can't be, so it is refused or changes nothing
};

struct TTypedField {
    const char* Name;
    const char* Declaration;
    std::vector<TTyped> Typed;
    const char* OwnKeys = ""; // which the editor needs itself
};

const std::vector<TTypedField> TypedFields = {
    {"whole",
     "INTEGER",
     {{"12", "12"}, {"-7", "-7"}, {"5000000000", "5000000000"}, {"-", nullptr}, {"", "NULL"}}},
    {"great", "BIGINT", {{"9007199254740993", "9007199254740993"}, {"6", "6"}}},
    {"small", "SMALLINT", {{"12", "12"}, {"5000000000", nullptr}, {"0", "0"}}},
    {"yes", "BOOLEAN", {{"", ""}}},
    {"float", "REAL", {{"1.25", "1.25"}, {"-0.5", "-0.5"}, {"", "NULL"}}},
    {"exact", "NUMERIC(10,2)", {{"52.52", "52.52"}, {"3.5", "3.5"}}},
    {"free", "DECIMAL", {{"52.520008", "52.520008"}, {"4", "4"}}},
    {"money", "CURRENCY", {{"1234.5", "1234.5"}, {"7.25", "7.25"}, {"", "NULL"}}},
    {"day", "DATE", {{"5/3/2024", "'2024-05-03'"}, {"12/24/2023", "'2023-12-24'"}, {"13/", nullptr}}},
    {"hour", "TIME", {{"123000", "'12:30:00'"}, {"081500", "'08:15:00'"}}, "Down Up PageDown"},
    {"moment", "DATETIME", {{"5/3/2024", "'2024-05-03 00:00:00'"}}},
    {"code", "VARCHAR(5)", {{"abcdefgh", "'abcde'"}, {"x'y", "'x''y'"}}},
    {"words", "TEXT", {{"Grüße, 日本 😀", "'Grüße, 日本 😀'"}, {"  ", "'  '"}}},
    {"memo", "MEMO", {{"Dear 😀 Ann", "'Dear 😀 Ann'"}, {"Bob", "'Bob'"}}, "Enter Down Up PageDown"},
    {"plain", "", {{"1.50", "'1.50'"}, {"Ann", "'Ann'"}}},
    {"start", "INTEGER", {}},
    // What it looks up by is stored.
    {"startName", nullptr, {{"b", "1"}, {"o", "2"}, {"r", "3000000000"}}, "Down Up PageDown"},
};

struct TKeys {
    const char* Declaration;
    const char* Names; // empty: the records have none that the table knows
};

constexpr TKeys KeyKinds[] = {
    {"id INTEGER PRIMARY KEY", "id"},
    {"id INTEGER PRIMARY KEY", ""},
    {"id BIGINT PRIMARY KEY DEFAULT (abs(random()))", "id"},
    {"id TEXT PRIMARY KEY DEFAULT (hex(randomblob(9)))", "id"},
    {"id INTEGER DEFAULT 5000000000, other TEXT DEFAULT (hex(randomblob(9))), PRIMARY KEY (id, other)",
     "id;other"},
    {"id INTEGER DEFAULT 7", ""},
};

class RandomFieldCellsTest : public GridDBTableTest {
protected:
    using TRecord = std::map<QString, QString>;
    using TRecords = std::map<QString, TRecord>; // by their marks, which nothing changes

    void MakeFile(const TKeys& keys) {
        const QString file = Folder.filePath("things.db");
        Base->Open(file);
        QString declarations = "mark TEXT NOT NULL DEFAULT (hex(randomblob(8)))";
        for (const TTypedField& field : TypedFields)
            if (field.Declaration)
                declarations += QString(", %1 %2").arg(field.Name, field.Declaration);
        QString declaration = keys.Declaration;
        const qsizetype primary = declaration.indexOf(", PRIMARY");
        const QString constraint = primary < 0 ? QString() : declaration.mid(primary);
        if (primary >= 0)
            declaration.truncate(primary);
        const QString idValue =
            QString(keys.Declaration).startsWith("id TEXT") ? "'k' || i" : "4000000000 + i";
        Base->Execute("PRAGMA synchronous = OFF;"
                      "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(10));"
                      "INSERT INTO towns VALUES (1, 'Bonn'), (2, 'Oslo'), (3000000000, 'Riga');"
                      "CREATE TABLE things (" +
                      declaration + ", picture BLOB DEFAULT x'0102', " + declarations + constraint +
                      ");"
                      "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 9) "
                      "INSERT INTO things (id, whole, words, money, start) SELECT " +
                      idValue +
                      ", i % 3, "
                      "CASE i WHEN 1 THEN '' WHEN 2 THEN NULL ELSE 'w' || i END, i * 1.5, i % 3 FROM n");
        OtherBase->Open(file);
        OtherBase->Execute("PRAGMA synchronous = OFF");
    }

    void Show(const TKeys& keys) {
        Form->SetBounds(0, 0, 2500, 500);
        Grid->SetBounds(0, 0, 2500, 400);
        View->OptionsView()->SetDataRowHeight(20);
        View->OptionsSelection()->SetMultiSelect(Dice(2));
        while (!View->Items().empty())
            Free(View->Items().back());
        Towns->SetDatabase(Base.get());
        Towns->TableName = "towns";
        Towns->SetActive(true);
        Table->TableName = "things";
        Table->IndexFieldNames = Dice(3) ? "" : "whole";
        AddFieldFor("mark", "TEXT");
        for (const QString& name : QString(keys.Names).split(';', Qt::SkipEmptyParts))
            AddFieldFor(name, name == "id" && !QString(keys.Declaration).startsWith("id TEXT") ? "INTEGER"
                                                                                               : "TEXT");
        AddFieldFor("picture", "BLOB");
        for (const TTypedField& field : TypedFields) {
            TField* made = AddFieldFor(field.Name, field.Declaration ? field.Declaration : "TEXT");
            if (!field.Declaration)
                made->SetLookup({"start", Towns.get(), "id", "name"});
            TcxGridDBColumn* column = View->CreateColumn();
            column->DataBinding()->SetFieldName(field.Name);
            column->SetWidth(110);
            Columns_.push_back(column);
        }
        MarkColumn = View->CreateColumn();
        MarkColumn->DataBinding()->SetFieldName("mark");
        MarkColumn->SetVisible(false);
        View->DataController()->SetKeyFieldNames(keys.Names);
        Button = Add<TButton>({0, 410, 80, 430});
        Other = Add<TEdit>({100, 410, 180, 430});
        Open();
        Model = Stored();
    }

    TField* AddFieldFor(const QString& name, const QString& declaration) {
        const auto is = [&](std::initializer_list<const char*> starts) {
            return std::ranges::any_of(starts,
                                       [&](const char* start) { return declaration.startsWith(start); });
        };
        if (is({"REAL", "NUM", "DEC", "CURR"})) {
            auto* number = AddField<TFloatField>(name);
            number->Currency = is({"CURR"});
            return number;
        }
        if (is({"INT", "BIGINT", "SMALL"}))
            return AddField<TIntegerField>(name);
        if (is({"DATE", "TIME"}))
            return AddField<TDateTimeField>(name);
        return is({"BOOL"}) ? AddField<TBooleanField>(name) : AddField<TField>(name);
    }

    TRecords Stored() const {
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(OtherBase.get());
        query->SQL = "SELECT mark, quote(picture) AS picture";
        for (const TTypedField& field : TypedFields)
            if (field.Declaration)
                query->SQL += QString(", quote(%1) AS %1").arg(field.Name);
        query->SQL += " FROM things";
        query->SetActive(true);
        TRecords records;
        for (; !query->Eof(); query->Next())
            for (const TField* field : query->Fields())
                records[VarToStr(query->Fields()[0]->Value())][field->FieldName] = VarToStr(field->Value());
        return records;
    }

    QString MarkAt(int row) const {
        const TcxCustomDataController& data = *View->DataController();
        return VarToStr(data.ValueAt(data.FillRowInfo(row).RecordIndex, MarkColumn->Index()));
    }
    HWND Site() const { return View->Site()->Handle(); }
    std::vector<int> DataRows() const {
        std::vector<int> rows;
        const auto layout = View->Layout();
        for (const TcxGridRowPlace& row : layout->Rows)
            if (row.Kind == TcxGridRowKind::Data && row.Bounds.Bottom <= layout->RowsArea.Bottom)
                rows.push_back(row.Record.RowIndex());
        return rows;
    }
    TPoint CellPoint(int row, int column) const {
        const auto layout = View->Layout();
        const TcxGridItemPlace* place = layout->PlaceOf(Columns_[size_t(column)]);
        if (!place || !layout->PlaceOfRow(row))
            return {-1, -1};
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(row), *place);
        return {(cell.Left + cell.Right) / 2, (cell.Top + cell.Bottom) / 2};
    }
    TPoint VisibleCellPoint(int row) const { // a column by which the records are grouped has none
        int column = 0;
        while (CellPoint(row, column).X < 0)
            ++column;
        return CellPoint(row, column);
    }

    void Say(const QString& text) { Log += text + "\n"; }

    void ReadyAnswers() {
        while (Ready < 12) {
            desktop.Answer(IDOK);
            ++Ready;
        }
        desktop.MessageBoxes.clear();
    }
    int Refusals() {
        const int count = int(desktop.MessageBoxes.size());
        for (const auto& box : desktop.MessageBoxes)
            Say("      told: " + box.Text);
        Ready -= count;
        desktop.MessageBoxes.clear();
        return count;
    }

    void DropAnswers() {
        while (Ready-- > 0)
            desktop.MessageBox("", "", 0);
    }

    // How a cell is left

    void Leave(const TTypedField& field) {
        const TDeed& way = Ways_[size_t(Dice(int(Ways_.size())))];
        const bool isForEditor = QString(field.OwnKeys).contains(way.Name.c_str());
        Say(QString("    leaves by ") + (isForEditor ? "Tab" : way.Name.c_str()));
        isForEditor ? desktop.Key(VK_TAB) : way.Do();
    }
    void ClickAnyCell() {
        const std::vector<int> rows = DataRows();
        desktop.Click(Site(), CellPoint(rows[Dice(int(rows.size()))], Dice(3)));
    }
    TPoint AnyHeader() {
        const auto layout = View->Layout();
        return layout->Items[Dice(int(layout->Items.size()))].Header.Bounds.TopLeft() + TPoint{8, 5};
    }
    void GroupOrUngroup() {
        const auto layout = View->Layout();
        if (layout->GroupHeaders.empty())
            desktop.Drag(Site(), AnyHeader(), layout->GroupByBox.TopLeft() + TPoint{20, 8});
        else
            desktop.Drag(Site(), layout->GroupHeaders[0].Bounds.TopLeft() + TPoint{8, 5},
                         layout->Header.TopLeft() + TPoint{400, 5});
    }
    void CloseAndShowForm() {
        desktop.CloseWindow(Form->Handle());
        if (!Form->Visible())
            Form->Show();
    }
    const TDeeds Ways_ = {
        {"Enter", [] { desktop.Key(VK_RETURN); }},
        {"Tab", [] { desktop.Key(VK_TAB); }},
        {"Shift+Tab", [] { desktop.Key(VK_TAB, ssShift); }},
        {"Down", [] { desktop.Key(VK_DOWN); }},
        {"Up", [] { desktop.Key(VK_UP); }},
        {"PageDown", [] { desktop.Key(VK_NEXT); }},
        {"F2", [] { desktop.Key(VK_F2); }},
        {"another cell", [this] { ClickAnyCell(); }},
        {"sorting", [this] { desktop.Click(Site(), AnyHeader()); }},
        {"grouping", [this] { GroupOrUngroup(); }},
        {"the group-by box",
         [this] {
             desktop.Click(Site(), View->Layout()->GroupByBox.TopLeft() + TPoint{600, 4});
         }},
        {"a button",
         [this] {
             desktop.Click(Button->Handle(), {5, 5});
         }},
        {"another control",
         [this] {
             desktop.Click(Other->Handle(), {5, 5});
         }},
        {"closing the form", [this] { CloseAndShowForm(); }},
    };

    // To another record, or out of the form: then all is saved.
    bool Finish() {
        for (int attempt = 0; attempt < 3; ++attempt) {
            if (!Table->IsEditing() && !View->Controller().Editing().Edit())
                return true;
            CloseAndShowForm();
        }
        desktop.Process();
        return !Table->IsEditing();
    }
    void GiveUp() {
        for (int i = 0; i < 4; ++i)
            desktop.Key(VK_ESCAPE);
        if (Table->IsEditing())
            Table->Cancel();
    }

    void TypeSomething(bool disturbed) {
        const std::vector<int> rows = DataRows();
        if (rows.empty())
            return;
        const int row = rows[Dice(int(rows.size()))], column = Dice(int(TypedFields.size()));
        const TTypedField& field = TypedFields[column];
        if (field.Typed.empty() || CellPoint(row, column).X < 0)
            return;
        const QString mark = MarkAt(row);
        const TTyped& typed = field.Typed[Dice(int(field.Typed.size()))];
        const bool isCheck = QString(field.Name) == "yes";
        const QString stored = field.Declaration ? field.Name : "start";
        const bool isThere = Model.contains(mark);
        const QString old = isThere ? Model[mark][stored] : QString();
        const QString wanted = isCheck ? (old == "1" ? "0" : "1") : typed.Stored ? typed.Stored : old;
        Say(QString("  types \"%1\" into %2 of %3, which holds %4").arg(typed.Keys, field.Name, mark, old));
        desktop.Click(Site(), CellPoint(row, column));
        desktop.Process();
        if (!desktop.MessageBoxes.empty()) { // who reads it types nothing there
            EXPECT_TRUE(disturbed);
            Refusals();
            GiveUp();
            return Compare(Stored());
        }
        if (!isCheck) {
            if (!View->Controller().Editing().Edit() && Dice(2))
                desktop.Key(VK_F2);
            desktop.Key('A', ssCtrl);
            if (!*typed.Keys)
                desktop.Key(VK_DELETE);
            for (const QChar key : QString(typed.Keys))
                if (desktop.MessageBoxes.empty())
                    desktop.Type(key);
            if (!desktop.MessageBoxes.empty()) {
                EXPECT_TRUE(disturbed || !typed.Stored);
                Refusals();
                GiveUp();
                return Compare(Stored());
            }
        }
        Leave(field);
        desktop.Process();
        const bool finished = Finish();
        const bool refused = Refusals() > 0;
        if (!finished)
            GiveUp();
        Check(mark, stored, wanted, old, refused, disturbed || !typed.Stored);
    }

    void Check(const QString& mark, const QString& name, const QString& wanted, const QString& old,
               bool refused, bool mayRefuse) {
        const TRecords stored = Stored();
        const bool isOld = stored.contains(mark) && stored.at(mark).at(name) == old;
        if (refused) {
            EXPECT_TRUE(mayRefuse) << "refused";
            if (isOld || !stored.contains(mark))
                return Compare(stored);
        }
        if (Model.contains(mark))
            Model[mark][name] = wanted;
        Compare(stored);
    }
    void Compare(const TRecords& stored) {
        for (const auto& [mark, record] : stored) {
            EXPECT_TRUE(Model.contains(mark)) << "a stranger " << mark.toStdString();
            for (const auto& [name, value] : record)
                EXPECT_EQ(value, Model[mark][name]) << name.toStdString() << " of " << mark.toStdString();
        }
        for (const auto& [mark, record] : Model)
            EXPECT_TRUE(stored.contains(mark)) << "lost " << mark.toStdString();
        Model = stored;
    }

    void CheckShown() {
        if (!Fresh)
            return;
        TcxCustomDataController& data = *View->DataController();
        if (const int record = data.CurrentRecordIndex(); record >= 0 && !Table->IsEditing()) {
            EXPECT_EQ(VarToStr(data.ValueAt(record, MarkColumn->Index())),
                      VarToStr(Table->FieldByName("mark")->Value()))
                << "the cursor is at another record than the focus";
        }
        const auto fresh = NewOwned<TDbTable>(nullptr);
        fresh->SetDatabase(OtherBase.get());
        fresh->TableName = "things";
        fresh->SetActive(true);
        for (const int row : DataRows()) {
            const int record = data.FillRowInfo(row).RecordIndex;
            const QString mark = MarkAt(row);
            if (!fresh->Locate("mark", mark)) {
                ADD_FAILURE() << "shows a record that isn't there: " << mark.toStdString();
                continue;
            }
            for (int i = 0; i < int(TypedFields.size()); ++i) {
                const TTypedField& field = TypedFields[i];
                if (field.Declaration) {
                    EXPECT_EQ(VarToStr(data.ValueAt(record, Columns_[size_t(i)]->Index())),
                              VarToStr(fresh->FieldByName(field.Name)->Value()))
                        << "shown " << field.Name << " of " << mark.toStdString();
                }
                const QString text = data.DisplayTextAt(record, Columns_[size_t(i)]->Index());
                const QString stored = Model[mark][field.Declaration ? field.Name : "start"];
                EXPECT_FALSE(text.isEmpty() && field.Declaration && stored != "NULL" && stored != "''" &&
                             QString(field.Name) != "yes")
                    << "blank: " << field.Name << " " << stored.toStdString();
            }
        }
        if (!View->DataController()->DataModeController()->GridMode() &&
            View->DataController()->Filter()->HasNoItems() && View->Layout()->GroupHeaders.empty()) {
            EXPECT_EQ(data.RowTotal(), int(Model.size()));
        }
    }

    void DisturbFile() {
        if (Model.size() < 3)
            return;
        const QString where =
            QString(" WHERE rowid = (SELECT rowid FROM things ORDER BY rowid LIMIT 1 OFFSET %1)")
                .arg(Dice(int(Model.size())));
        const QString acts[] = {
            "UPDATE things SET money = 99" + where,
            "DELETE FROM things" + where,
            "INSERT INTO things (words) VALUES ('new')",
            "DELETE FROM things WHERE rowid = (SELECT max(rowid) FROM things);"
            "INSERT INTO things (words) VALUES ('stranger')", // with the number of that row
            "VACUUM",
        };
        const QString& act = acts[Dice(int(std::size(acts)))];
        const bool isOther = Dice(2);
        Say(QString("  another %1 does %2").arg(isOther ? "program" : "table", act));
        (isOther ? OtherBase : Base)->Execute(act);
        Model = Stored();
        Fresh = false;
    }

    void InsertRecord() {
        if (DataRows().empty() || Model.size() >= 14)
            return;
        desktop.Click(Site(), VisibleCellPoint(DataRows()[0]));
        if (Refusals() > 0) // the record of that row has gone
            return;
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_INSERT);
        desktop.Process();
        // The new row's first cell has the focus or that which had it
        const auto* item = View->Controller().FocusedItem();
        if (!item)
            return;
        desktop.Type("12");
        desktop.Key(VK_RETURN);
        const bool finished = Finish();
        const bool refused = Refusals() > 0;
        if (!finished)
            GiveUp();
        const TRecords stored = Stored();
        EXPECT_FALSE(refused);
        EXPECT_EQ(stored.size(), Model.size() + 1);
        for (const auto& [mark, record] : stored)
            if (!Model.contains(mark)) {
                EXPECT_EQ(record.at(static_cast<const TcxGridDBColumn*>(item)->DataBinding()->FieldName()),
                          "12");
                Model[mark] = record;
            }
        Compare(stored);
    }

    void DeleteRecords() {
        const std::vector<int> rows = DataRows();
        if (rows.empty() || Model.size() <= 5)
            return;
        std::set<QString> marks;
        for (int count = View->OptionsSelection()->MultiSelect() ? 1 + Dice(3) : 1; count > 0; --count) {
            const int row = rows[Dice(int(rows.size()))];
            if (!marks.insert(MarkAt(row)).second)
                continue;
            Say("    " + MarkAt(row));
            desktop.Click(Site(), VisibleCellPoint(row), mbLeft,
                          marks.size() > 1 ? TShiftState(ssCtrl) : TShiftState());
            if (Refusals() > 0)
                return;
        }
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_DELETE, ssCtrl);
        desktop.Process();
        Refusals();
        const TRecords stored = Stored();
        for (const QString& mark : marks) {
            if (Fresh) {
                EXPECT_FALSE(stored.contains(mark)) << mark.toStdString();
            }
            if (!stored.contains(mark))
                Model.erase(mark);
        }
        Compare(stored);
    }

    void ChangeFilter() {
        TcxDataFilterCriteria& filter = *View->DataController()->Filter();
        if (!filter.HasNoItems())
            return filter.ClearItems();
        Columns_[0]->DataBinding()->AddFilterCriterion(nullptr, focNotEqual, 12, {}, true);
        filter.SetActive(true);
    }

    const TDeeds Deeds_ = {
        {"somebody writes", [this] { DisturbFile(); }},
        {"refresh",
         [this] {
             Table->Refresh();
             Fresh = true;
         }},
        {"grid mode",
         [this] {
             TcxDBDataModeController& mode = *View->DataController()->DataModeController();
             mode.SetGridMode(!mode.GridMode());
         }},
        {"smart refresh",
         [this] {
             TcxDBDataModeController& mode = *View->DataController()->DataModeController();
             mode.SetSmartRefresh(!mode.SmartRefresh());
         }},
        {"filter", [this] { ChangeFilter(); }},
        {"filter of the dataset",
         [this] {
             TcxDBDataFilterCriteria& filter = *View->DataController()->Filter();
             filter.SetAutoDataSetFilter(!filter.AutoDataSetFilter());
         }},
        {"insert", [this] { InsertRecord(); }},
        {"delete", [this] { DeleteRecords(); }},
    };

    void Step() {
        if (Dice(16) >= int(Deeds_.size()))
            return TypeSomething(/*disturbed*/ !Fresh);
        const TDeed& deed = Deeds_[size_t(Dice(int(Deeds_.size())))];
        Say("  " + QString::fromStdString(deed.Name));
        deed.Do();
    }

    void Run(const TKeys& keys, int dice, int steps) {
        Dice = TDice(60 + dice + qEnvironmentVariableIntValue("SEED"));
        MakeFile(keys);
        Show(keys);
        for (int step = 0; step < steps && !HasFailure(); ++step) {
            Say(QString("step %1").arg(step));
            ReadyAnswers();
            Step();
            desktop.Process();
            Refusals();
            View->ViewData().UnfoldAll();
            desktop.Process();
            CheckShown();
        }
        DropAnswers();
        if (HasFailure())
            ADD_FAILURE() << Log.right(2500).toStdString();
    }

    TDice Dice;
    QTemporaryDir Folder;
    TButton* Button = nullptr;
    TEdit* Other = nullptr;
    TcxGridDBColumn* MarkColumn = nullptr;
    Owned<TDatabase> OtherBase = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Towns = NewOwned<TDbTable>(nullptr);
    TRecords Model;
    bool Fresh = true;                      // nobody else has written since all was read
    std::vector<TcxGridDBColumn*> Columns_; // by field
    int Ready = 0;
    QString Log;
};

class RandomKeysTest : public RandomFieldCellsTest, public testing::WithParamInterface<int> {};

TEST_P(RandomKeysTest, KeepWhatIsTyped) {
    Run(KeyKinds[GetParam()], GetParam(), 25);
}

INSTANTIATE_TEST_SUITE_P(Keys, RandomKeysTest, testing::Range(0, int(std::size(KeyKinds))));

} // namespace
