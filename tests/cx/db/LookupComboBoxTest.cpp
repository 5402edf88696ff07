#include "../core/ControlFixture.h"
#include "Database.h"
#include "DbTables.h"
#include "FormText.h"
#include "Handlers.h"
#include "cxDBEdit.h"
#include "cxDBEditRepository.h"
#include "cxDBEditors.h"
#include "cxEditDBRegisteredRepositoryItems.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxVariants.h"

namespace {

// A combo box that looks up towns. Their ids aren't their places, and two are called alike.
class LookupComboBoxTest : public ControlTest {
protected:
    LookupComboBoxTest() {
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        Base->Open(":memory:");
        Base->Execute("CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(20), land VARCHAR(10));"
                      "INSERT INTO towns VALUES (10, 'Rome', 'Italy'), (20, 'Oslo', 'Norway'),"
                      " (30, 'Riga', 'Latvia'), (40, 'Rome', 'Georgia'), (50, 'Bonn', 'Germany');"
                      "CREATE TABLE players (id INTEGER PRIMARY KEY, name VARCHAR(10), town INTEGER);"
                      "INSERT INTO players VALUES (1, 'Ann', 20), (2, 'Bob', 50)");
        Towns = OpenTable("towns");
        Source->SetDataSet(Towns.get());
        Other = Add<TcxTextEdit>({10, 250, 130, 275});
        AddCombo();
        Form->Show();
    }
    ~LookupComboBoxTest() override {
        Form.reset();
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
    }

    Owned<TDbTable> OpenTable(const char* name) {
        auto table = NewOwned<TDbTable>(nullptr);
        table->SetDatabase(Base.get());
        table->TableName = name;
        table->SetActive(true);
        return table;
    }
    Owned<TDbTable> OpenPlayers() { // each with the name of his town
        auto players = NewOwned<TDbTable>(nullptr);
        players->SetDatabase(Base.get());
        players->TableName = "players";
        for (const char* name : {"id", "name", "town", "townName"}) {
            auto* field = New<TField>(players.get());
            field->FieldName = name;
            if (field->FieldName == "townName")
                field->SetLookup({"town", Towns.get(), "id", "name"});
            field->SetDataSet(players.get());
        }
        players->SetActive(true);
        return players;
    }
    void AddCombo() {
        Combo = Add<TcxLookupComboBox>({10, 10, 210, 35});
        Properties().SetKeyFieldNames("id");
        Properties().SetListFieldNames("name;land");
        Properties().SetListSource(Source.get());
    }
    TcxLookupComboBoxProperties& Properties() const { return *Combo->Properties(); }
    TcxLookupDBGrid& List() const { return *Properties().ListGrid(); }
    void DropDown() { desktop.Click(Combo->Handle(), {190, 10}); }
    void ClickRow(int row) {
        desktop.Click(List().Handle(), List().Layout().CellRect(row, 0).TopLeft() + TPoint{3, 3});
    }
    std::string Value() const { return VarToStr(Combo->EditValue()).toStdString(); }

    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Towns;
    Owned<TDataSource> Source = NewOwned<TDataSource>(nullptr);
    TcxTextEdit* Other = nullptr;
    QPointer<TcxLookupComboBox> Combo;
};

TEST_F(LookupComboBoxTest, ChoosesRecordsByMouseAndKeys) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        Properties().SetGridMode(gridMode);
        Combo->SetEditValue(30);
        EXPECT_EQ(Combo->Text(), "Riga");
        Combo->SetFocus();
        DropDown();
        EXPECT_EQ(List().FocusedRowIndex(), 2);
        ClickRow(3);
        EXPECT_FALSE(Combo->PopupShown());
        EXPECT_EQ(Value(), "40");
        DropDown();
        desktop.MoveTo(List().Handle(), List().Layout().CellRect(1, 0).TopLeft() + TPoint{3, 3});
        desktop.Type("r"); // finds the other town with that name
        desktop.Key(VK_ESCAPE);
        Combo->PostInput();
        EXPECT_EQ(Value(), "40");
        desktop.Type("os");
        EXPECT_EQ(Combo->Text(), "Oslo");
        desktop.Key(VK_RETURN);
        Other->SetFocus();
        EXPECT_EQ(Value(), "20");
        Combo->SetFocus();
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Value(), "30");
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Value(), "20");
        Other->SetFocus();
    }
}

TEST_F(LookupComboBoxTest, AsksOnceWhetherARecordMayBeChosen) {
    for (const bool allows : {false, true}) {
        int asked = 0;
        Combo->OnEditing = [&](QObject*, bool& allow) {
            ++asked;
            allow = allows;
        };
        Combo->SetEditValue(30);
        DropDown();
        ClickRow(3);
        Combo->PostInput();
        EXPECT_EQ(Value(), allows ? "40" : "30");
        EXPECT_EQ(asked, 1);
    }
}

// Though another town with that name comes first, and what was typed may have been saved meanwhile.
TEST_F(LookupComboBoxTest, ReturnsToItsRecordWhenKeysAreTakenBack) {
    Properties().ImmediateDropDown = false;
    for (const bool immediatePost : {false, true})
        for (const bool undoes : {false, true}) {
            Properties().ImmediatePost = immediatePost;
            Combo->SetEditValue(40);
            Combo->SetFocus();
            desktop.Type("o");
            undoes ? desktop.Key('Z', ssCtrl) : desktop.Key(VK_BACK);
            EXPECT_EQ(Combo->Text(), "Rome");
            desktop.Key(VK_F4);
            desktop.Key(VK_F4);
            Other->SetFocus();
            EXPECT_EQ(Value(), "40") << immediatePost << undoes;
        }
}

TEST_F(LookupComboBoxTest, KnowsThatNothingIsChosen) {
    EXPECT_EQ(Combo->SelectedItemIndex(), -1);
}

TEST_F(LookupComboBoxTest, ShowsDaysAndTimesAsTheirFieldsDo) {
    Base->Execute("CREATE TABLE visits (id INTEGER PRIMARY KEY, day DATE, hour TIME);"
                  "INSERT INTO visits VALUES (1, '2001-02-03 04:05', '00:00')");
    const auto visits = OpenTable("visits");
    Source->SetDataSet(visits.get());
    Combo->SetEditValue(1);
    for (const char* name : {"day", "hour"})
        for (const bool gridMode : {false, true}) {
            Properties().SetGridMode(gridMode);
            Properties().SetListFieldNames(name);
            EXPECT_EQ(Combo->Text(), visits->FieldByName(name)->DisplayText()) << name << gridMode;
        }
}

// Also where a letter and its vowel sign make one character, or a letter slips into a number.
TEST_F(LookupComboBoxTest, FindsAnythingThatCanBeTyped) {
    Base->Execute(
        "INSERT INTO towns VALUES (125, 'नेपाल', ''), (126, 'नेपाली', ''), (127, 'เชียงใหม่', ''),"
        " (128, 'Isparta', ''), (129, 'İzmir', '');"
        "ALTER TABLE towns ADD founded DATE; UPDATE towns SET founded = '1624-07-15' WHERE id = 20");
    Towns->SetActive(false);
    Towns->SetActive(true);
    const auto find = [this](const QString& keys) {
        Combo->SetEditValue(10);
        Combo->SetFocus();
        for (const QChar key : keys)
            key == '\b' ? desktop.Key(VK_BACK) : desktop.Type(key);
        Other->SetFocus();
        return Value();
    };
    for (const bool gridMode : {true, false}) {
        Properties().SetGridMode(gridMode);
        EXPECT_EQ(find("नेपाल"), "125");
        EXPECT_EQ(find("नेपाली"), "126");
        EXPECT_EQ(find("เชี"), "127");
        EXPECT_EQ(find("izm"), "129");
        EXPECT_EQ(find("IZMIR"), "129");
        Properties().SetListFieldNames("id");
        EXPECT_EQ(find("12o\b6"), "126");
        Properties().SetListFieldNames("founded");
        EXPECT_EQ(find("7/1"), "20");
        Properties().SetListFieldNames("name;land");
    }
}

// A handler can add what was typed to the list.
TEST_F(LookupComboBoxTest, TakesNewTextsThatAHandlerAdds) {
    Properties().SetDropDownListStyle(lsEditList);
    Properties().OnNewLookupDisplayText = [&](QObject*, const QString& text) {
        Towns->Append();
        Towns->FieldByName("name")->SetValue(text);
        Towns->Post();
    };
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        Properties().SetGridMode(gridMode);
        Combo->SetEditValue(20);
        Combo->SetFocus();
        desktop.Type(gridMode ? "Turku" : "Ulm");
        Other->SetFocus();
        EXPECT_EQ(Value(), gridMode ? "52" : "51");
        EXPECT_EQ(Combo->Text(), gridMode ? "Turku" : "Ulm");
    }
}

// Others may show the same dataset, or edit a record of it.
TEST_F(LookupComboBoxTest, LeavesTheDataSetWhereItIs) {
    Towns->SetRecNo(4);
    Towns->Edit();
    Towns->FieldByName("land")->SetValue("Texas");
    Combo->SetFocus();
    desktop.Type("bo");
    desktop.Key(VK_RETURN);
    desktop.Key(VK_UP);
    DropDown();
    ClickRow(2);
    EXPECT_EQ(Value(), "30");
    EXPECT_EQ(Towns->RecNo(), 4);
    EXPECT_EQ(Towns->State(), dsEdit);
    Towns->Post();
    EXPECT_EQ(VarToStr(Towns->FieldByName("land")->Value()), "Texas");
}

TEST_F(LookupComboBoxTest, FollowsItsList) {
    Combo->SetEditValue(50);
    for (const bool gridMode : {false, true}) {
        Properties().SetGridMode(gridMode);
        const QString name = gridMode ? "Bern" : "Bari";
        Towns->Last();
        Towns->Edit();
        Towns->FieldByName("name")->SetValue(name);
        Towns->Post();
        EXPECT_EQ(Combo->Text(), name);
    }
    Towns->SetActive(false);
    EXPECT_EQ(Combo->Text(), "");
    DropDown();
    EXPECT_FALSE(Combo->PopupShown());
    Towns->SetActive(true);
    EXPECT_EQ(Combo->Text(), "Bern");
    EXPECT_EQ(Value(), "50");
    Towns.reset();
    EXPECT_EQ(Combo->Text(), "");
    desktop.Type("b");
    EXPECT_EQ(Combo->Text(), "");
}

// Where many are shown they are read in one go.
TEST_F(LookupComboBoxTest, KnowsAllTextsOfALongList) {
    Base->Execute("WITH RECURSIVE n(i) AS (SELECT 701 UNION ALL SELECT i - 1 FROM n WHERE i > 101)"
                  "INSERT INTO towns SELECT i, 'Town ' || i, NULL FROM n WHERE i % 100 > 0");
    Towns->Refresh();
    for (int id = 700; id >= 0; --id)
        EXPECT_EQ(Properties().DisplayTextOf(id), VarToStr(Towns->Lookup("id", id, "name")));
}

TEST_F(LookupComboBoxTest, KeysHaveOneOrSeveralFields) {
    Properties().SetKeyFieldNames("name;land");
    Properties().SetListFieldNames("land");
    EXPECT_TRUE(
        VariantsCompareEqual(Properties().EmptyKey(), TVariant::Array({TVariant::Null(), TVariant::Null()})));
    Combo->SetEditValue(TVariant::Array({"Rome", "Georgia"}));
    EXPECT_EQ(Combo->Text(), "Georgia");
    Combo->SetText("Italy");
    EXPECT_TRUE(VariantsCompareEqual(Combo->EditValue(), TVariant::Array({"Rome", "Italy"})));
    for (const bool gridMode : {false, true}) {
        Properties().SetGridMode(gridMode);
        EXPECT_EQ(Properties().DisplayTextOf("Rome"), "");
        EXPECT_EQ(Properties().DisplayTextOf(TVariant::Array({"Rome", "Italy", "Europe"})), "");
    }
    Combo->SetEditValue(TVariant::Null());
    Properties().SetKeyFieldNames("land"); // is the text itself
    EXPECT_TRUE(Properties().EditValueIsText());
    Combo->SetText("Norway");
    EXPECT_EQ(Value(), "Norway");
}

// The columns are those of the fields, unless they say otherwise.
TEST_F(LookupComboBoxTest, ColumnsTakeAfterTheirFields) {
    TcxLookupDBGridColumns& columns = *Properties().ListColumns();
    EXPECT_EQ(columns.Items(0)->Width(), 204);
    EXPECT_EQ(columns.Items(0)->Caption(), "name");
    Towns->FieldByName("name")->DisplayLabel = "Town";
    EXPECT_EQ(columns.Items(0)->Caption(), "Town");
    columns.Add()->SetFieldName("missing");
    EXPECT_EQ(columns.Items(2)->Width(), 64);
    EXPECT_EQ(columns.Items(2)->Caption(), "missing");
    EXPECT_EQ(columns.ColumnByFieldName("LAND"), columns.Items(1));
}

// The text is that of a place among the columns.
TEST_F(LookupComboBoxTest, TextsFollowMovedColumns) {
    Combo->SetEditValue(30);
    EXPECT_EQ(Combo->Text(), "Riga");
    Properties().ListColumns()->Items(1)->SetIndex(0);
    Combo->SetEditValue(20);
    EXPECT_EQ(Combo->Text(), "Norway");
    Combo->SetEditValue(30);
    EXPECT_EQ(Combo->Text(), "Latvia");
}

TEST_F(LookupComboBoxTest, ComesBackFromAForm) {
    Towns->SetName("Towns");
    Source->SetName("Source");
    auto* combo = Add<TcxLookupComboBox>({10, 50, 210, 75});
    combo->SetName("Combo");
    auto* source = New<TDataSource>(Form.get());
    source->SetName("List");
    TcxLookupComboBoxProperties& properties = *combo->Properties();
    properties.SetListSource(source);
    properties.SetListFieldNames("name;land");
    properties.SetKeyFieldNames("id");
    properties.SetListFieldIndex(1);
    properties.ListColumns()->Items(0)->SetCaption("Town");
    Form->Hide();
    const QString text = WriteFormText(Form.get());
    const auto copy = NewOwned<TForm>(nullptr);
    ReadFormText(text, copy.get());
    const auto* read = qobject_cast<TcxLookupComboBox*>(copy->FindComponent("Combo"));
    ASSERT_TRUE(read);
    EXPECT_EQ(WriteFormText(copy.get()).toStdString(), text.toStdString());
    EXPECT_EQ(read->Properties()->ListFieldNames(), "name;land");
    EXPECT_EQ(read->Properties()->ListFieldIndex(), 1);
    EXPECT_EQ(read->Properties()->KeyFieldNames(), "id");
    EXPECT_EQ(read->Properties()->ListSource(), copy->FindComponent("List"));
    EXPECT_EQ(read->Properties()->ListColumns()->Items(0)->Caption(), "Town");
}

// A field that looks its value up says itself where.
TEST_F(LookupComboBoxTest, LookupFieldsDecide) {
    const Owned<TDbTable> players = OpenPlayers();
    TField* field = players->FieldByName("townName");
    const auto provider = NewOwned<TcxCustomDBEditDefaultValuesProvider>(nullptr);
    provider->BindField(field);
    auto* combo = Add<TcxLookupComboBox>({10, 50, 210, 75});
    TcxLookupComboBoxProperties& properties = *combo->Properties();
    properties.SetListFieldNames("land;name");
    properties.SetListFieldIndex(1);
    properties.AttachDefaultValuesProvider(provider.get());
    properties.NotifyChanged();
    EXPECT_NO_THROW(properties.SetListFieldNames("name"));
    combo->SetEditValue(50);
    EXPECT_EQ(combo->Text(), "Bonn");
    EXPECT_EQ(properties.DisplayTextOf("Bonn"), "Bonn"); // a cell has the text already
    EXPECT_EQ(properties.ListSource(), nullptr);
    EXPECT_THROW(properties.SetKeyFieldNames("land"), EDatabaseError);
    EXPECT_THROW(properties.SetListSource(Source.get()), EDatabaseError);

    const auto circle = NewOwned<TDataSource>(nullptr);
    circle->SetDataSet(players.get());
    provider->BindField(players->FieldByName("town"));
    properties.NotifyChanged();
    EXPECT_THROW(properties.SetListSource(circle.get()), EDatabaseError);
    EXPECT_EQ(properties.ListSource(), nullptr);
    properties.SetListSource(Source.get());
    EXPECT_EQ(properties.ListSource(), Source.get());
    properties.AttachDefaultValuesProvider(nullptr);
}

// The database has no column for such a field.
TEST_F(LookupComboBoxTest, FindsNothingInALargeListByAFieldThatIsLookedUp) {
    const Owned<TDbTable> players = OpenPlayers();
    Source->SetDataSet(players.get());
    Properties().SetListFieldNames("townName;name");
    Properties().SetGridMode(true);
    Combo->SetFocus();
    desktop.Type("Os");
    Other->SetFocus();
    EXPECT_TRUE(desktop.MessageBoxes.empty());
    EXPECT_EQ(Value(), "");
}

TEST_F(LookupComboBoxTest, FieldsHaveTheirUsualEditors) {
    Base->Execute("CREATE TABLE kinds (a BOOLEAN, b DATE, c TIME, d DATETIME, e MEMO, f CURRENCY, g FLOAT,"
                  " h VARCHAR(5), i INTEGER, j BLOB, k GRAPHIC)");
    Base->Execute(
        "INSERT INTO kinds VALUES (1, '2024-05-17', '12:30:00', '2024-05-17 12:30:00', 'a note', 7.5, 2.25,"
        " 'text', 3, x'00FF', x'00FF'), (NULL, NULL, NULL, NULL, NULL, NULL, NULL, NULL, NULL, NULL, NULL)");
    const auto kinds = OpenTable("kinds");
    const TcxEditDBRegisteredRepositoryItems& items = DBRepositoryItemsInstance();
    const auto classOf = [&](const TField* field) {
        return QString(items.ItemForField(field)->Properties()->metaObject()->className());
    };
    const std::pair<const char*, const char*> cases[] = {
        {"a", "TcxCheckBoxProperties"}, {"b", "TcxDateEditProperties"}, {"c", "TcxTimeEditProperties"},
        {"d", "TcxDateEditProperties"}, {"e", "TcxMemoProperties"},     {"f", "TcxCurrencyEditProperties"},
        {"g", "TcxMaskEditProperties"}, {"h", "TcxMaskEditProperties"}, {"i", "TcxMaskEditProperties"},
        {"j", "TcxBlobEditProperties"}, {"k", "TcxImageProperties"},
    };
    for (const auto& [name, properties] : cases)
        EXPECT_EQ(classOf(kinds->FieldByName(name)), properties) << name;
    EXPECT_EQ(classOf(nullptr), "TcxMaskEditProperties");

    const auto source = NewOwned<TDataSource>(nullptr);
    source->SetDataSet(kinds.get());
    auto* list = Add<TcxLookupDBGrid>({0, 0, 700, 100});
    Form->SetWidth(700);
    list->SetColumnFieldNames("a;b;c;d;e;f;g;h;i;j;k");
    list->SetDataSource(source.get());
    desktop.Process(); // all of them show a value, and none
    static_cast<TFloatField*>(kinds->FieldByName("f"))->Currency = false;
    EXPECT_EQ(classOf(kinds->FieldByName("f")), "TcxMaskEditProperties");
    kinds->FieldByName("a")->SetLookup({"i", Towns.get(), "id", "name"});
    EXPECT_EQ(classOf(kinds->FieldByName("a")), "TcxLookupComboBoxProperties");
    kinds->FieldByName("a")->SetLookup({});
    Free(items.ItemForField(kinds->FieldByName("a")));
    EXPECT_EQ(classOf(kinds->FieldByName("a")), "TcxMaskEditProperties");
}

// The fields' own handlers make the texts, also while the list is painted.
TEST_F(LookupComboBoxTest, HandlersOfFieldsMayDoAnything) {
    TField* name = Towns->FieldByName("name");
    TField* land = Towns->FieldByName("land");
    const TDeeds more = {
        {"closes the dataset", [&] { Towns->SetActive(false); }},
        {"closes the list", [&] { Combo->ClosePopup(/*accept*/ true); }},
    };
    Free(Combo);
    for (const bool gridMode : {false, true})
        TryHandlers(
            {EventOf(name, "OnGetText", &TField::OnGetText), EventOf(land, "OnGetText", &TField::OnGetText)},
            DeedsTo(Combo, Other, more), [&](TBadHandler& handler) {
                Towns->SetActive(true);
                AddCombo();
                Properties().SetGridMode(gridMode);
                handler.Bind();
                Attempt([&] {
                    if (Combo) // the field reads its texts again as it gets the handler
                        Combo->SetEditValue(20);
                });
                desktop.Click(Form->Handle(), {200, 20});
                desktop.Type("ri");
                desktop.Key(VK_DOWN);
                desktop.Key(VK_RETURN);
                Attempt([&] { Towns->Refresh(); });
                name->OnGetText = land->OnGetText = nullptr;
                Other->SetEditValue("");
                Other->SetFocus();
                desktop.Type("x");
                EXPECT_EQ(Other->Text(), "x");
                Free(Combo);
            });
}

// Whoever dies first, and whether the list is open.
TEST_F(LookupComboBoxTest, PartsDieInAnyOrder) {
    const TDeeds deaths = {
        {"table", [&] { Towns.reset(); }}, {"source", [&] { Source.reset(); }},
        {"base", [&] { Base->Close(); }},  {"columns", [&] { Properties().ListColumns()->Clear(); }},
        {"combo", [&] { Free(Combo); }},
    };
    for (const TDeed& first : deaths)
        for (const TDeed& second : deaths) {
            if (&first == &second)
                continue;
            SCOPED_TRACE(first.Name + " " + second.Name);
            Combo->SetEditValue(20);
            DropDown();
            ASSERT_TRUE(Combo->PopupShown());
            first.Do();
            desktop.Key(VK_DOWN);
            desktop.Process();
            if (Combo || second.Name != "columns")
                second.Do();
            desktop.Key(VK_DOWN);
            desktop.Key(VK_RETURN);
            Other->SetFocus();
            Free(Combo);
            if (!Base->Connected()) {
                Towns.reset();
                Base->Open(":memory:");
                Base->Execute(
                    "CREATE TABLE towns (id INTEGER PRIMARY KEY, name VARCHAR(20), land VARCHAR(10));"
                    "INSERT INTO towns VALUES (10, 'Rome', 'Italy'), (20, 'Oslo', 'Norway')");
            }
            if (!Towns)
                Towns = OpenTable("towns");
            if (!Source)
                Source = NewOwned<TDataSource>(nullptr);
            Source->SetDataSet(Towns.get());
            AddCombo();
        }
}

} // namespace
