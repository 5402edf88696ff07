#include "GridDBFixture.h"

#include "Application.h"
#include "cxEditRepositoryItems.h"
#include "cxGrids.h"

// A column shows and edits its field as the field says.

namespace {

class ColumnFieldsTest : public GridDBTableTest {
protected:
    ColumnFieldsTest() {
        Base->Execute(
            "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(10));"
            "INSERT INTO towns VALUES (1, 'Bonn'), (2, 'Oslo'), (3, 'Riga');"
            "CREATE TABLE visits (id INTEGER PRIMARY KEY, code VARCHAR(5), note VARCHAR(9), day DATE,"
            " hour TIME, start INTEGER, target INTEGER);"
            "INSERT INTO visits VALUES (1, 'a', 'b', '2024-05-03', '12:30:00', 3, 2),"
            " (2, 'c', 'd', '2024-05-04', '13:30:00', 1, 1)");
        Towns->SetDatabase(Base.get());
        Towns->TableName = "towns";
        Towns->SetActive(true);
        Table->TableName = "visits";
        for (const char* name : {"id", "start", "target"})
            AddField<TIntegerField>(name);
        for (const char* name : {"code", "note"})
            AddField<TField>(name);
        for (const char* name : {"day", "hour"})
            AddField<TDateTimeField>(name);
        AddField<TField>("startName")->SetLookup({"start", Towns.get(), "id", "name"});
        AddField<TField>("targetName")->SetLookup({"target", Towns.get(), "id", "name"});
    }
    template <class T>
    T* Field(const char* name) const {
        return static_cast<T*>(Table->FieldByName(name));
    }
    void Show(const std::vector<const char*>& fields) {
        for (size_t i = 0; i < fields.size(); ++i)
            Column(int(i))->DataBinding()->SetFieldName(fields[i]);
        Open();
    }
    QString Shown(int column) const {
        TcxGridTableView& view = *View;
        TcxGridDataCells cells(view, view.Site()->DrawingCanvas());
        TcxGridDataCellRoom room;
        room.Bounds = {0, 0, 100, 20};
        EXPECT_TRUE(cells.Make(view.ViewData().RecordAt(0), Column(column), room));
        return static_cast<TcxCustomTextEditViewInfo*>(cells.Cell.EditViewInfo)->Text;
    }
    void TypeInto(int column, const QString& text) {
        desktop.Click(View->Site()->Handle(), Middle(0, column));
        desktop.Key('A', ssCtrl);
        desktop.Type(text);
        desktop.Click(View->Site()->Handle(), Middle(1, 0));
    }
    QString Stored(const QString& column) const {
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base.get());
        query->SQL = "SELECT " + column + " FROM visits";
        query->SetActive(true);
        return VarToStr(query->Fields()[0]->Value());
    }

    Owned<TDbTable> Towns = NewOwned<TDbTable>(nullptr);
};

} // namespace

// Also those of several columns with the same editor.
TEST_F(ColumnFieldsTest, HaveTheirFormatsAndSizes) {
    Field<TDateTimeField>("day")->DisplayFormat = "yyyy/mm/dd";
    Field<TDateTimeField>("hour")->OnGetText = [](TField* field, QString& text, bool forDisplay) {
        text = forDisplay ? "at noon" : VarToStr(field->Value());
    };
    Show({"day", "hour"});
    EXPECT_EQ(Shown(0), "2024/05/03");
    EXPECT_EQ(Shown(1), "at noon");
    EXPECT_EQ(View->DataController()->DisplayTextAt(0, 0), "2024/05/03");
    Free(Column(2));

    auto* shared = New<TcxEditRepositoryTextItem>(Form.get());
    Column(0)->SetRepositoryItem(shared);
    Column(1)->SetRepositoryItem(shared);
    Column(0)->DataBinding()->SetFieldName("code");
    Column(1)->DataBinding()->SetFieldName("note");
    desktop.Process();
    TypeInto(0, "1234567890");
    TypeInto(1, "1234567890");
    EXPECT_EQ(Stored("code || ' ' || note"), "12345 123456789");
}

TEST_F(ColumnFieldsTest, LimitNoEditOfTheFormThatSharesTheirSettings) {
    auto* shared = New<TcxEditRepositoryTextItem>(Form.get());
    Column(0)->SetRepositoryItem(shared);
    Show({"code"});
    auto* edit = Add<TcxTextEdit>({0, 350, 200, 375});
    edit->SetRepositoryItem(shared);
    for (const bool isOpen : {true, false}) {
        Table->SetActive(isOpen);
        edit->SetText("");
        edit->SetFocus();
        desktop.Process();
        desktop.Type("1234567890");
        EXPECT_EQ(edit->Text(), "1234567890") << isOpen;
    }
    Table->SetActive(true);
    desktop.Process();
    TypeInto(0, "1234567890");
    EXPECT_EQ(Stored("code"), "12345");
}

TEST_F(ColumnFieldsTest, LetChooseWhatIsLookedUp) {
    Show({"id", "startName", "targetName"});
    EXPECT_EQ(Shown(1), "Riga");
    EXPECT_EQ(Shown(2), "Oslo");
    TypeInto(1, "b");
    TypeInto(2, "r");
    EXPECT_EQ(Shown(1), "Bonn");
    EXPECT_EQ(Shown(2), "Riga");
    EXPECT_EQ(Stored("start || ' ' || target"), "1 3");

    const auto roads = NewOwned<TDbQuery>(nullptr);
    roads->SetDatabase(Base.get());
    roads->SQL = "SELECT id + 10 id, 'to ' || name name FROM towns";
    roads->SetActive(true);
    Field<TField>("startName")->SetLookup({"start", roads.get(), "id", "name"});
    TypeInto(1, "to r");
    EXPECT_EQ(Shown(1) + ' ' + Stored("start"), "to Riga 13");
}

// All of these have values of one type: texts, or moments.
TEST_F(ColumnFieldsTest, HaveTheEditorOfTheFieldThatTheyShowNow) {
    Show({"startName", "hour", "day"});
    for (const auto& [first, second, shown] :
         {std::tuple("code", "day", "a 5/3/2024"), {"startName", "hour", "Riga 12:30:00"}}) {
        Column(0)->DataBinding()->SetFieldName(first);
        Column(1)->DataBinding()->SetFieldName(second); // the third column may show it, too
        EXPECT_EQ(Shown(0) + ' ' + Shown(1), shown);
    }
    Table->SetActive(false);
    Column(0)->DataBinding()->SetFieldName("code");
    Column(2)->DataBinding()->SetFieldName("hour");
    Table->SetActive(true);
    EXPECT_EQ(Shown(0) + ' ' + Shown(2), "a 12:30:00");
}

TEST_F(ColumnFieldsTest, LetChooseWhatIsKnownByTwoKeys) {
    Base->Execute("CREATE TABLE halls (town INTEGER, number INTEGER, name VARCHAR(10));"
                  "INSERT INTO halls VALUES (3, 2, 'Dome'), (3, 1, 'Arena'), (1, 2, 'Club')");
    const auto halls = NewOwned<TDbTable>(nullptr);
    halls->SetDatabase(Base.get());
    halls->TableName = "halls";
    halls->SetActive(true);
    AddField<TField>("hall")->SetLookup({"start;target", halls.get(), "town;number", "name"});
    Show({"id", "hall"});
    for (const auto& [text, shown, keys] : {std::tuple("ar", "Arena", "31"), {"cl", "Club", "12"}}) {
        TypeInto(1, text);
        EXPECT_EQ(Shown(1), shown);
        EXPECT_EQ(Stored("start || target"), keys);
    }
    desktop.Click(View->Site()->Handle(), Middle(0, 1));
    desktop.Key('A', ssCtrl);
    desktop.Key(VK_BACK);
    desktop.Click(View->Site()->Handle(), Middle(1, 0));
    EXPECT_EQ(Stored("quote(start) || quote(target)"), "NULLNULL");
    const TVariant nowhere =
        View->DataController()->FilterFieldValue(0, *View->DataController()->Fields().FieldAt(1));
    Column(1)->DataBinding()->AddFilterCriterion(nullptr, focEqual, nowhere, {}, true);
    View->DataController()->Filter()->SetActive(true);
    EXPECT_EQ(View->DataController()->RowTotal(), 1);
}

// By the keys, which are chosen by their texts.
TEST_F(ColumnFieldsTest, AreFilteredByWhatIsLookedUp) {
    InitGrids();
    Show({"id", "startName", "targetName"});
    for (const QString town : {"Bonn", "Riga"}) {
        desktop.Then([&] {
            desktop.Key(VK_TAB);
            desktop.Type(town.toLower());
            desktop.Key(VK_RETURN);
        });
        View->Filtering()->CustomizeFilter(*Column(1));
        EXPECT_EQ(View->DataController()->RowTotal(), 1);
        EXPECT_EQ(View->DataController()->Filter()->BuildCaption(), "(startName = " + town + ")");
    }
    View->DataController()->Filter()->SetAutoDataSetFilter(true);
    EXPECT_EQ(Table->Filter(), "(start = 3)");
}

// As SQLite knows them, not only those that are named as the fields are.
TEST_F(ColumnFieldsTest, OrderAndKnowRecordsByNumbersOfAnyDeclaration) {
    for (const char* type : {"NUMBER", "NUM", "MEDIUMINT", "UNSIGNED BIG INT", ""}) {
        SCOPED_TRACE(type);
        const bool isMixed = !*type;
        Base->Execute(QString("DROP TABLE IF EXISTS things; CREATE TABLE things (code %1 UNIQUE, name TEXT);"
                              "INSERT INTO things VALUES (10, 'a'), (%2, 'b'), (9, 'c'), (2.5, 'd')")
                          .arg(type, isMixed ? "'x'" : "11"));
        Table = NewOwned<TDbTable>(nullptr);
        Table->SetDatabase(Base.get());
        Table->TableName = "things";
        Source->SetDataSet(Table.get());
        View->DataController()->SetKeyFieldNames("code");
        Show({"code", "name"});
        Column(0)->SetSortOrder(soAscending);
        desktop.Process();
        for (int row = 0; row < 4; ++row) {
            desktop.Click(View->Site()->Handle(), Middle(row, 1));
            desktop.Type(QString::number(row));
        }
        View->DataController()->Editing().PostEditing();
        EXPECT_TRUE(desktop.MessageBoxes.empty());
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base.get());
        query->SQL = "SELECT group_concat(code || ':' || name) FROM (SELECT * FROM things ORDER BY code)";
        query->SetActive(true);
        EXPECT_EQ(VarToStr(query->Fields()[0]->Value()),
                  isMixed ? "2.5:0,9:1,10:2,x:3" : "2.5:0,9:1,10:2,11:3");
    }
}

// A file can hold them in a column that is declared for whole numbers.
TEST_F(ColumnFieldsTest, ShowAndKeepDecimals) {
    Base->Execute("UPDATE visits SET start = 2.5 WHERE id = 1");
    Show({"id", "start", "code"});
    EXPECT_EQ(Shown(1), "2.5");
    TypeInto(2, "new");
    EXPECT_EQ(Stored("code || start"), "new2.5");
}

// Until it is taken back or can be saved, whoever closes the form.
TEST_F(ColumnFieldsTest, KeepTheirFormOpenWithWhatCannotBeSaved) {
    Base->Execute("CREATE TRIGGER t BEFORE UPDATE ON visits WHEN new.code = 'x'"
                  " BEGIN SELECT RAISE(ABORT, 'Not x'); END");
    Show({"code", "note", "id"});
    TForm* main = nullptr;
    Application().CreateForm(main);
    main->Show();
    const std::function<void()> ways[] = {
        [&] { desktop.CloseWindow(Form->Handle()); },
        [&] { desktop.CloseWindow(main->Handle()); },
        [] { Application().Terminate(); },
        [&] { // in a form that it has been docked into
            Form->SetParent(main);
            desktop.CloseWindow(main->Handle());
            Form->SetParent(nullptr);
        },
    };
    const auto type = [&](const QString& text) {
        desktop.Click(View->Site()->Handle(), Middle(0, 0));
        desktop.Key('A', ssCtrl);
        desktop.Type(text);
    };
    for (const auto& close : ways) {
        type("x");
        desktop.MessageBoxes.clear();
        desktop.Answer(mrOk, [&] { EXPECT_TRUE(Form->Visible()); });
        close();
        EXPECT_EQ(desktop.MessageBoxes.size(), 1) << &close - ways;
        EXPECT_TRUE(Form->Visible() && main->Visible() && !Application().Terminated()) << &close - ways;
        EXPECT_EQ(Shown(0), "x") << &close - ways;
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Shown(0), "a") << &close - ways;
    }
    type("new");
    desktop.CloseWindow(main->Handle());
    EXPECT_TRUE(Application().Terminated());
    EXPECT_EQ(Stored("code"), "new");
    Free(main);
}

// The dataset is filtered anew when a column goes.
TEST_F(ColumnFieldsTest, GoWithTheirFilter) {
    Show({"code", "note", "id"});
    View->DataController()->Filter()->SetAutoDataSetFilter(true);
    const auto filterBy = [this](int column) {
        Column(column)->DataBinding()->AddFilterCriterion(nullptr, focEqual, "a", {}, true);
        View->DataController()->Filter()->SetActive(true);
        desktop.Process();
        EXPECT_EQ(Table->RecordCount(), 1);
    };
    filterBy(0);
    Free(Column(0));
    EXPECT_EQ(Table->RecordCount(), 2);
    Column(0)->DataBinding()->SetFieldName("code");
    filterBy(0);
    Free(Grid);
    EXPECT_EQ(Table->RecordCount(), 2);
}

TEST_F(ColumnFieldsTest, LeaveTheFilterOfAnotherView) {
    Show({"id", "code", "note"});
    const auto filterBy = [](TcxGridDBTableView* view, const char* code) {
        TcxDBDataFilterCriteria& filter = *view->DataController()->Filter();
        filter.SetAutoDataSetFilter(true);
        filter.ClearItems();
        filter.CreateItemIn(nullptr, view->Items()[1], focEqual, code, code);
        filter.SetActive(true);
    };
    filterBy(View, "a");
    for (const char* code : {"a", "c"}) {
        auto* other = New<TcxGridDBTableView>(Form.get());
        other->SetParentComponent(Grid);
        other->Assign(View);
        filterBy(other, code);
        EXPECT_EQ(Table->FieldByName("code")->Text(), code);
        Free(other);
        desktop.Process();
        EXPECT_EQ(View->DataController()->RowTotal(), 1);
        EXPECT_EQ(Shown(1), "a");
    }
}

// Giving up an edit reads the dataset anew, which looks at all columns.
TEST_F(ColumnFieldsTest, GoWithTheirFilterWhileAnEditCannotBeSaved) {
    Show({"id", "code", "note"});
    TcxDBDataController& data = *View->DataController();
    data.SetKeyFieldNames("id");
    data.DataModeController()->SetSmartRefresh(true);
    Column(1)->DataBinding()->AddFilterCriterion(nullptr, focEqual, "a", {}, true);
    View->Controller().MoveFocusToRow(0);
    data.Editing().PutEditValue(0, 2, TcxEditedForm::Value); // the other record's key
    desktop.Answer(IDOK);                                    // told that it isn't saved
    Free(Column(1));
    desktop.Process();
    EXPECT_EQ(data.Filter()->BuildCaption(), "");
    EXPECT_EQ(data.RowTotal(), 2);
    EXPECT_EQ(Shown(1), "b");
}

// The records are read or placed anew then. What can't be saved stays in its cell, and the setting as it was.
TEST_F(ColumnFieldsTest, SaveWhatIsEditedBeforeASettingChanges) {
    Base->Execute("CREATE TRIGGER t BEFORE UPDATE ON visits WHEN new.code = 'x'"
                  " BEGIN SELECT RAISE(ABORT, 'Not x'); END");
    Show({"id", "code", "note"});
    TcxDBDataController& data = *View->DataController();
    TcxDBDataModeController& mode = *data.DataModeController();
    auto* other = New<TcxGridDBTableView>(Form.get());
    other->SetParentComponent(Grid);
    const auto settings = [&] {
        return QString("%1 %2 %3 %4 %5 %6 %7 %8")
            .arg(data.KeyFieldNames(), Column(2)->DataBinding()->FieldName())
            .arg(mode.GridMode())
            .arg(mode.SmartRefresh())
            .arg(mode.SyncMode())
            .arg(View->OptionsView()->NewItemRow())
            .arg(Column(2)->GroupIndex())
            .arg(other->DataController()->DataSource() != nullptr);
    };
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"column", [&] { View->CreateColumn()->DataBinding()->SetFieldName("day"); }},
        {"field", [&] { Column(2)->DataBinding()->SetFieldName("target"); }},
        {"other view", [&] { other->DataController()->SetDataSource(Source.get()); }},
        {"no other view", [&] { other->DataController()->SetDataSource(nullptr); }},
        {"view copied", [&] { other->Assign(View); }},
        {"keys", [&] { data.SetKeyFieldNames("id"); }},
        {"smart refresh", [&] { mode.SetSmartRefresh(true); }},
        {"new row", [&] { View->OptionsView()->SetNewItemRow(true); }},
        {"group", [&] { Column(2)->SetGroupIndex(0); }},
        {"ungroup", [&] { Column(2)->SetGroupIndex(-1); }},
        {"some records", [&] { mode.SetGridMode(true); }},
        {"group them", [&] { Column(2)->SetGroupIndex(0); }},
        {"ungroup them", [&] { Column(2)->SetGroupIndex(-1); }},
        {"all records", [&] { mode.SetGridMode(false); }},
        {"no keys", [&] { data.SetKeyFieldNames(""); }},
        {"unsynchronized", [&] { mode.SetSyncMode(false); }},
    };
    for (const auto& [name, change] : changes) {
        SCOPED_TRACE(name);
        View->ViewData().UnfoldAll();
        View->Controller().MoveFocusToRow(data.RowOfRecord(0, true));
        View->Controller().PutFocusedItem(Column(1));
        desktop.Process();
        View->Site()->SetFocus();
        const QString old = settings(), text = QString(name).left(3);
        if (qstrcmp(name, "column") != 0) {
            desktop.Type("x");
            EXPECT_THROW(change(), Exception);
            EXPECT_EQ(settings(), old);
            EXPECT_EQ(Table->State(), dsEdit);
            EXPECT_EQ(View->Controller().Editing().Edit()->DisplayText(), "x");
            desktop.Key(VK_ESCAPE);
            desktop.Key(VK_ESCAPE);
        }
        desktop.Type(text);
        change();
        EXPECT_EQ(Stored("code"), text);
    }
    EXPECT_TRUE(desktop.MessageBoxes.empty());
}

// In grid mode the dataset tells which records there are.
TEST_F(ColumnFieldsTest, SaveWhatIsEditedBeforeAllRecordsAreSelected) {
    View->DataController()->DataModeController()->SetGridMode(true);
    View->OptionsSelection()->SetMultiSelect(true);
    Show({"id", "code", "note"});
    desktop.Click(View->Site()->Handle(), Middle(0, 1));
    desktop.Type("new");
    desktop.Key(VK_RETURN);
    desktop.Key('A', ssCtrl);
    EXPECT_EQ(View->DataController()->Selection().SelectedRowCount(), 2);
    EXPECT_EQ(Stored("code"), "new");
}

TEST_F(ColumnFieldsTest, EditTheNumberThatAHandlerShowsAsAText) {
    Show({"id", "start"});
    Column(1)->SetPropertiesClassName("TcxSpinEditProperties");
    Column(1)->OnGetDisplayText = [](TcxCustomGridTableItem*, const TcxCustomGridRecord&, QString& text) {
        text += " km";
    };
    desktop.Process();
    EXPECT_EQ(Shown(1), "3 km");
    desktop.Click(View->Site()->Handle(), Middle(0, 1));
    EXPECT_EQ(View->Controller().Editing().Edit()->DisplayText(), "3");
}
