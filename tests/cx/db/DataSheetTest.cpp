#include "DataSheet.h"
#include "../core/ControlFixture.h"
#include "Regional.h"
#include "cxDBEdit.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxTimeEdit.h"

namespace {

// Edits the players of a database file as a user does.
class DataSheetTest : public ControlTest {
protected:
    DataSheetTest() {
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        Sheet = New<TDataSheet>(Form.get());
        Sheet->SetParent(Form.get());
        Form->SetBounds(100, 100, Sheet->Width(), Sheet->Height());
        Form->Show();
    }
    ~DataSheetTest() override {
        Form.reset();
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
    }

    TWinControl* Control(const char* name) const {
        return static_cast<TWinControl*>(Sheet->FindComponent(name));
    }
    QString Text(const char* name) const { return static_cast<TcxCustomEdit*>(Control(name))->DisplayText(); }
    void Press(const char* name) { desktop.Click(Control(name)->Handle(), {10, 10}); }
    QString Players(int column) const {
        const auto* list = static_cast<TcxLookupDBGrid*>(Control("Players"));
        QStringList texts;
        for (int row = 0; row < list->RowCount(); ++row)
            texts << list->DataController()->DisplayTextAt(
                list->DataController()->FillRowInfo(row).RecordIndex, column);
        return texts.join(',');
    }
    // What the user is told when the record can't be saved
    QString ErrorOfSaving() {
        desktop.Answer(IDOK);
        Press("Save");
        return desktop.MessageBoxes.empty() ? QString() : desktop.MessageBoxes.back().Text;
    }

    TDataSheet* Sheet = nullptr;
};

TEST_F(DataSheetTest, EditsByKeyboardAlone) {
    desktop.Key('P', ssAlt);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(Text("Name"), "Ben Okafor");
    EXPECT_EQ(Text("Town"), "Kiel");
    desktop.Key('T', ssAlt);
    desktop.Type("ro");
    desktop.Key(VK_DOWN); // the other Rome
    desktop.Key(VK_RETURN);
    desktop.Key(VK_TAB);
    desktop.Type("99");
    desktop.Key('S', ssAlt);
    EXPECT_TRUE(Players(1).startsWith("Bremen,Rome,"));
    EXPECT_TRUE(Players(2).startsWith("$1,250.00,$99.00,"));
    desktop.Key('F', ssAlt);
    desktop.Type("lu");
    desktop.Key(VK_RETURN);
    desktop.Key(VK_TAB);
    EXPECT_EQ(Text("Name"), "Luc Moreau");
    desktop.Type("Nobody");
    desktop.Key('U', ssAlt);
    EXPECT_EQ(Text("Name"), "Luc Moreau");
}

TEST_F(DataSheetTest, SortsNamesAsTheirReadersDo) {
    Press("New");
    desktop.Type("Éva Kiss");
    Press("Save");
    Press("Players"); // on the header of the names
    EXPECT_TRUE(Players(0).contains("David Lindqvist,Éva Kiss,Felix Novak")) << Players(0).toStdString();
}

// No button has these.
TEST_F(DataSheetTest, KeysWithAltTypeNothing) {
    desktop.Key('T', ssAlt);
    desktop.Key('K', ssAlt);
    desktop.Key('C', ssAlt);
    desktop.Key('5', ssAlt);
    desktop.Key(VK_TAB);
    EXPECT_EQ(Text("Town"), "Bremen");
    EXPECT_EQ(Text("Chips"), "$1,250.00");
}

TEST_F(DataSheetTest, FindsTheSamePlayerAgain) {
    for (int i = 0; i < 2; ++i) {
        desktop.Key('F', ssAlt);
        desktop.Type("an");
        desktop.Key(VK_RETURN);
        EXPECT_EQ(Text("Name"), "Anna Berg");
        desktop.Key('P', ssAlt);
        desktop.Key(VK_DOWN);
        EXPECT_EQ(Text("Name"), "Ben Okafor");
        EXPECT_EQ(Text("Find"), "Ben Okafor");
    }
}

TEST_F(DataSheetTest, TellsErrorsAndKeepsWhatWasTyped) {
    desktop.Key('E', ssAlt);
    desktop.Type("Ben Okafor"); // who exists
    EXPECT_TRUE(ErrorOfSaving().startsWith("Another record already has this value"));
    EXPECT_EQ(Text("Name"), "Ben Okafor");
    desktop.Key('N', ssAlt);
    desktop.Key('A', ssCtrl);
    desktop.Type("Berta Berg");
    Press("Thefileisreadonly");
    EXPECT_TRUE(ErrorOfSaving().startsWith("The database is read-only"));
    Press("Thefileisreadonly");
    Press("Anotherprogramwritesintoit");
    EXPECT_NE(ErrorOfSaving(), "");
    EXPECT_EQ(Text("Name"), "Berta Berg");
    Press("Anotherprogramwritesintoit");
    Press("Save");
    EXPECT_TRUE(Players(0).contains("Berta Berg"));
}

TEST_F(DataSheetTest, SharesItsRecordWithOthers) {
    TDataSet* players = static_cast<TcxLookupDBGrid*>(Control("Players"))->DataSource()->DataSet();
    desktop.Key('N', ssAlt);
    desktop.Key('A', ssCtrl);
    desktop.Type("Anna Holm");
    desktop.Key(VK_TAB);
    EXPECT_EQ(players->FieldByName("name")->Text(), "Anna Holm");
    players->FieldByName("chips")->SetValue(7); // as a table beside the edits does
    Press("Save");
    EXPECT_TRUE(Players(0).startsWith("Anna Holm,"));
    EXPECT_TRUE(Players(2).startsWith("$7.00,"));
}

TEST_F(DataSheetTest, HandsTextsToTheFieldAsTheUserTypedThem) {
    TField* name =
        static_cast<TcxLookupDBGrid*>(Control("Players"))->DataSource()->DataSet()->FieldByName("name");
    name->OnSetText = [](TField* field, const QString& text) { field->SetValue(text.toUpper()); };
    desktop.Key('E', ssAlt);
    desktop.Type("Ann");
    desktop.Key(VK_TAB);
    EXPECT_EQ(name->Text(), "ANN");
}

// Without knowing its field, a time edit can only be set to midnight.
TEST_F(DataSheetTest, ATimeIsEmptiedWhereItsFieldCanBe) {
    const auto base = NewOwned<TDatabase>(nullptr);
    base->Open(":memory:");
    base->Execute(
        "CREATE TABLE shops (id INTEGER PRIMARY KEY, opens TIME); INSERT INTO shops VALUES (1, '08:00')");
    const auto table = NewOwned<TDbTable>(nullptr);
    table->SetDatabase(base.get());
    table->TableName = "shops";
    table->SetActive(true);
    const auto opens = NewOwned<TcxCustomDBEditDefaultValuesProvider>(nullptr);
    opens->BindField(table->FieldByName("opens"));
    auto* edit = Add<TcxTimeEdit>({10, 370, 200, 391});
    edit->Properties()->AttachDefaultValuesProvider(opens.get());
    edit->SetEditValue(opens->Field()->Value());
    edit->SetFocus();
    desktop.Key('A', ssCtrl);
    desktop.Key(VK_DELETE);
    edit->PostInput();
    EXPECT_TRUE(VarIsNull(edit->EditValue()));
    edit->Properties()->AttachDefaultValuesProvider(nullptr);
}

TEST_F(DataSheetTest, AnEditHasRoomForWhatItsFieldHolds) {
    TDataSet* players = static_cast<TcxLookupDBGrid*>(Control("Players"))->DataSource()->DataSet();
    const auto name = NewOwned<TcxCustomDBEditDefaultValuesProvider>(nullptr);
    name->BindField(players->FieldByName("name"));
    auto* edit = Add<TcxTextEdit>({10, 370, 200, 391});
    edit->Properties()->AttachDefaultValuesProvider(name.get());
    edit->SetFocus();
    desktop.Type(QString(100, 'a'));
    EXPECT_EQ(edit->Text().size(), name->Field()->Size());
    edit->Properties()->AttachDefaultValuesProvider(nullptr);
}

TEST_F(DataSheetTest, TypesOnWhileTheProgramSaves) {
    TDataSet* players = static_cast<TcxLookupDBGrid*>(Control("Players"))->DataSource()->DataSet();
    for (const bool refreshes : {false, true})
        for (const auto& [region, begun, rest, chips] : {std::tuple("en_US", "1.", "5", "$1.50,"),
                                                         {"de_DE", "1,0", "5", "1,05 €,"},
                                                         {"ja_JP", "0.", "5", "￥0.5,"}}) {
            SetRegional(TRegionalSettings(QLocale(region)));
            desktop.Key('C', ssAlt);
            desktop.Type(begun);
            refreshes ? players->Refresh() : players->Post();
            desktop.Type(rest);
            Press("Save");
            EXPECT_TRUE(Players(2).startsWith(chips)) << refreshes << Players(2).toStdString();
        }
}

// He only looks something up there. Another window of the program may show the record, too.
TEST_F(DataSheetTest, NobodyIsAskedAboutHalfANumberWhileTheUserLooksIntoAnotherProgram) {
    const TField* chips =
        static_cast<TcxLookupDBGrid*>(Control("Players"))->DataSource()->DataSet()->FieldByName("chips");
    const Owned<TForm> other = NewOwned<TForm>(nullptr);
    other->Show();
    const struct {
        HWND Window;
        const char *Begun, *Rest, *Seen, *Chips;
    } cases[] = {{NoWindow, "-", "<7", "1250", "7"},
                 {NoWindow, "1", "5", "1250", "15"},
                 {other->Handle(), "-", "<8", "1250", "8"},
                 {other->Handle(), "1.", "5", "1", "1.5"}};
    for (const auto& [window, begun, rest, seen, left] : cases) {
        SCOPED_TRACE(testing::Message() << (window == NoWindow) << begun);
        desktop.Activate(Form->Handle());
        desktop.Key('C', ssAlt);
        desktop.Type(begun);
        desktop.Activate(window);
        EXPECT_EQ(chips->Text(), seen);
        desktop.Activate(Form->Handle());
        for (const QChar key : QString(rest))
            key == '<' ? desktop.Key(VK_BACK) : desktop.Type(key);
        desktop.Key(VK_TAB);
        EXPECT_EQ(chips->Text(), left);
        Press("Undo");
    }
    EXPECT_TRUE(desktop.MessageBoxes.empty());
}

} // namespace
