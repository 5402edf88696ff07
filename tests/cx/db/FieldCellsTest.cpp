#include "Buttons.h"
#include "EditorKinds.h"
#include "Edits.h"
#include "GridDBFixture.h"
#include "Regional.h"
#include "cxTimeEdit.h"

#include <QTemporaryDir>

// What is typed into the cells of a table arrives in the file: in every type of column, by every editor that
// can write it, and however the cell is left.

namespace {

struct TWriting {
    const char* Keys;
    const char* Stored; // of bytes only their number
};

enum TOwnKeys { None, Arrows, Enter }; // that lead nowhere else

void TypeOver(const QString& keys) {
    desktop.Key('A', ssCtrl);
    desktop.Type(keys);
}

void TypeBelow(const QString& keys) { // the click has dropped it down
    desktop.Key(VK_HOME, ssCtrl);
    desktop.Key(VK_END, ssCtrl | ssShift);
    desktop.Type(keys);
    desktop.Key(VK_F4);
}

void StepTo(const QString& end) {
    desktop.Key(end == "0" ? VK_HOME : VK_END);
}

void StepFromMiddle(const QString& end) {
    desktop.Key(end == "0" ? VK_UP : VK_DOWN);
}

void PastePicture(const QString& size) {
    desktop.ClipboardContent.Image = QImage(size.toInt(), size.toInt(), QImage::Format_RGB32);
    desktop.ClipboardContent.Image.fill(Qt::red);
    desktop.Key('V', ssCtrl);
}

struct TColumn {
    const char* Declaration;
    const char* Editor; // empty: the one that columns of this type have by themselves
    TWriting Writings[2];
    TOwnKeys OwnKeys = None;
    void (*Write)(const QString& keys) = TypeOver;
};

constexpr TColumn Columns[] = {
    {"VARCHAR(9)", "", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}},
    {"INTEGER", "", {{"12", "12"}, {"-7", "-7"}}},
    {"BIGINT", "", {{"5000000000", "5000000000"}, {"6", "6"}}},
    {"FLOAT", "", {{"1.25", "1.25"}, {"0.5", "0.5"}}},
    {"CURRENCY", "", {{"1234.5", "1234.5"}, {"7.25", "7.25"}}},
    {"NUMERIC(10,2)", "", {{"52.52", "52.52"}, {"3.5", "3.5"}}},
    {"DATE", "", {{"5/3/2024", "'2024-05-03'"}, {"12/24/2023", "'2023-12-24'"}}},
    {"TIME", "", {{"123000", "'12:30:00'"}, {"081500", "'08:15:00'"}}, Arrows},
    {"DATETIME", "", {{"5/3/2024", "'2024-05-03 00:00:00'"}, {"12/24/2023", "'2023-12-24 00:00:00'"}}},
    {"BOOLEAN", "", {{"", "1"}, {"", "0"}}},
    {"MEMO", "", {{"Dear Ann", "'Dear Ann'"}, {"Dear Bob", "'Dear Bob'"}}, Enter},
    {"VARCHAR(9)", "TcxTextEditProperties", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}},
    {"VARCHAR(9)", "TcxMaskEditProperties", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}},
    {"VARCHAR(9)", "TcxMemoProperties", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}, Enter},
    {"VARCHAR(9)", "TcxComboBoxProperties", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}},
    {"VARCHAR(9)", "TcxButtonEditProperties", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}},
    {"VARCHAR(9)", "TcxPopupEditProperties", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}},
    {"VARCHAR(9)", "TcxHyperLinkEditProperties", {{"a.org", "'a.org'"}, {"b.org", "'b.org'"}}},
    {"VARCHAR(9)", "TcxMRUEditProperties", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}},
    {"INTEGER", "TcxSpinEditProperties", {{"12", "12"}, {"-7", "-7"}}, Arrows},
    {"FLOAT", "TcxCalcEditProperties", {{"1.25", "1.25"}, {"0.5", "0.5"}}},
    {"FLOAT", "TcxCurrencyEditProperties", {{"1.25", "1.25"}, {"0.5", "0.5"}}},
    {"VARCHAR(9)", "TcxImageComboBoxProperties", {{"1", "'1'"}, {"2", "'2'"}}},
    {"INTEGER", "TcxColorComboBoxProperties", {{"1", "1"}, {"2", "2"}}},
    {"INTEGER", "TcxTrackBarProperties", {{"0", "0"}, {"10", "10"}}, Arrows, StepTo},
    {"VARCHAR(9)", "TcxRadioGroupProperties", {{"0", "'0'"}, {"2", "'2'"}}, Arrows, StepFromMiddle},
    {"TEXT", "TcxDateEditProperties", {{"5/3/2024", "'2024-05-03'"}, {"12/24/2023", "'2023-12-24'"}}},
    {"MEMO", "TcxBlobEditProperties", {{"Ann", "'Ann'"}, {"Bob", "'Bob'"}}, None, TypeBelow},
    {"GRAPHIC", "", {{"2", "70"}, {"3", "90"}}, None, PastePicture},
    {"BLOB", "TcxImageProperties", {{"2", "70"}, {"3", "90"}}, None, PastePicture},
};
constexpr int ColumnCount = int(std::size(Columns)), RecordCount = 5, Edited = 2;

class FieldCellsTest : public GridDBTableTest {
protected:
    FieldCellsTest() {
        Form->SetBounds(0, 0, 2500, 300);
        Grid->SetBounds(0, 0, 2500, 200);
        View->OptionsView()->SetDataRowHeight(20); // also with pictures
        while (!View->Items().empty())
            Free(View->Items().back());
        const QString file = Folder.filePath("things.db");
        Base->Open(file);
        Base->Execute("PRAGMA synchronous = OFF"); // the disk needn't keep it
        QStringList names, values;
        for (int i = 0; i < ColumnCount; ++i) {
            names += QString("c%1 %2").arg(i).arg(Columns[i].Declaration);
            values += QString("iif(typeof(c%1) = 'blob', length(c%1), quote(c%1))").arg(i);
        }
        Base->Execute("CREATE TABLE things (id INTEGER PRIMARY KEY, " + names.join(", ") + ")");
        for (int i = 0; i < RecordCount; ++i)
            Base->Execute("INSERT INTO things (id) VALUES (NULL)");
        Table->TableName = "things";
        for (int i = 0; i < ColumnCount; ++i) {
            TcxGridDBColumn* column = View->CreateColumn();
            column->DataBinding()->SetFieldName(QString("c%1").arg(i));
            column->SetPropertiesClassName(Columns[i].Editor);
            if (column->Properties())
                AddChoices(*column->Properties());
            column->SetWidth(80);
        }
        Button = Add<TButton>({0, 210, 80, 230});
        Other = Add<TEdit>({100, 210, 180, 230});
        OtherBase->Open(file);
        File->SetDatabase(OtherBase.get());
        File->SQL = "SELECT " + values.join(", ") + " FROM things ORDER BY id";
    }

    // As another program finds them: the texts of all records one behind the other
    QStringList Stored() const {
        File->SetActive(false);
        QStringList values;
        for (File->SetActive(true); !File->Eof(); File->Next())
            for (const TField* field : File->Fields())
                values += VarToStr(field->Value());
        return values;
    }
    void Click(int record, int column) {
        const int row = View->DataController()->RowOfRecord(record, false);
        desktop.Click(View->Site()->Handle(), Middle(row, column));
    }

    QTemporaryDir Folder;
    TButton* Button;
    TEdit* Other;
    Owned<TDatabase> OtherBase = NewOwned<TDatabase>(nullptr);
    Owned<TDbQuery> File = NewOwned<TDbQuery>(nullptr);
};

TEST_F(FieldCellsTest, BringWhatIsTypedIntoTheFile) {
    Open();
    const struct {
        const char* Name;
        std::function<void(int column)> Leave;
        TOwnKeys Keys = None;
    } ways[] = {
        {"Enter", [](int) { desktop.Key(VK_RETURN); }, Enter},
        {"Tab", [](int) { desktop.Key(VK_TAB); }},
        {"Shift+Tab", [](int) { desktop.Key(VK_TAB, ssShift); }},
        {"Down", [](int) { desktop.Key(VK_DOWN); }, Arrows},
        {"Up", [](int) { desktop.Key(VK_UP); }, Arrows},
        {"cell beside it", [&](int column) { Click(Edited, column == 0); }},
        {"cell below it", [&](int) { Click(Edited + 1, 1); }},
        {"button",
         [&](int) {
             desktop.Click(Button->Handle(), {5, 5});
         }},
        {"other control",
         [&](int) {
             desktop.Click(Other->Handle(), {5, 5});
         }},
        {"header",
         [&](int column) {
             const TRect header = View->Layout()->Items[column].Header.Bounds;
             desktop.Click(View->Site()->Handle(), header.TopLeft() + TPoint{8, 5});
         }},
        {"closed form", [&](int) { desktop.CloseWindow(Form->Handle()); }},
        {"button, then closed form",
         [&](int) {
             desktop.Click(Button->Handle(), {5, 5});
             desktop.CloseWindow(Form->Handle());
         }},
    };
    for (const auto& [name, leave, keys] : ways)
        for (int i = 0; i < ColumnCount; ++i) {
            if (keys != None && keys == Columns[i].OwnKeys)
                continue;
            QStringList expected = Stored();
            QString& value = expected[Edited * ColumnCount + i];
            const TWriting& writing = Columns[i].Writings[value == Columns[i].Writings[0].Stored];
            Click(Edited, i);
            Columns[i].Write(writing.Keys);
            leave(i);
            if (Form->Visible())
                Click(0, 0);
            else
                Form->Show();
            value = writing.Stored;
            const QStringList stored = Stored();
            for (int each = 0; each < stored.size(); ++each)
                EXPECT_EQ(stored[each], expected[each])
                    << name << ", " << Columns[i].Declaration << ' ' << Columns[i].Editor << ": record "
                    << each / ColumnCount << ", column " << each % ColumnCount;
        }
}

// A new record has it from the start, as that of its group. Nobody has entered anything else there.
TEST_F(FieldCellsTest, TakeWhatIsWrittenThoughItIsWhatTheyHave) {
    Open();
    TVariant given;
    TField* field = nullptr;
    View->DataController()->OnNewRecord = [&](QObject*, int) { field->SetValue(given); };
    for (int i = 0; i < ColumnCount; ++i) {
        SCOPED_TRACE(testing::Message() << Columns[i].Declaration << ' ' << Columns[i].Editor);
        const char* keys = Columns[i].Writings[0].Keys;
        Click(Edited, i);
        Columns[i].Write(keys);
        Click(0, 0);
        field = Table->FieldByName(QString("c%1").arg(i));
        given = Table->Lookup("id", Edited + 1, field->FieldName);
        desktop.Key(VK_INSERT);
        Click(View->Controller().FocusedRecord().DataRecordIndex(), i);
        Columns[i].Write(keys);
        Click(Edited, 0);
        EXPECT_EQ(Table->RecordCount(), RecordCount + 1);
        Base->Execute(QString("DELETE FROM things WHERE id > %1").arg(RecordCount));
        Table->Refresh();
        desktop.Process();
    }
}

TEST_F(FieldCellsTest, HoldNothingWhenTheyAreEmptied) {
    Open();
    for (int i = 0; i < ColumnCount; ++i) {
        const QString editor = Columns[i].Editor;
        const bool isChosen =
            editor == "TcxImageComboBoxProperties" || editor == "TcxColorComboBoxProperties";
        if (Columns[i].Write != TypeOver || Columns[i].Declaration == QString("BOOLEAN") || isChosen)
            continue;
        for (const int key : {VK_DELETE, VK_BACK}) {
            const QStringList expected = Stored();
            Click(Edited, i);
            Columns[i].Write(Columns[i].Writings[0].Keys);
            Click(0, 0);
            Click(Edited, i);
            desktop.Key('A', ssCtrl);
            desktop.Key(key);
            Click(0, 0);
            EXPECT_EQ(Stored(), expected) << Columns[i].Declaration << ' ' << Columns[i].Editor;
        }
    }
}

// Nothing is seen there any more.
TEST_F(FieldCellsTest, HoldNoTimeOnceItsLettersAreDeletedOneByOne) {
    Open();
    const QStringList expected = Stored();
    const int column = 7;
    ASSERT_EQ(Columns[column].Declaration, QString("TIME"));
    Column(column)->SetPropertiesClassName("TcxTimeEditProperties");
    const struct {
        const char* Typed;
        int Deleted;
        bool IsStored = false; // before they are deleted from the end
    } cases[] = {{"25", 2}, {"3", 1}, {"0:00", 4}, {"12:30:15", 8, true}, {"0:00", 20, true}};
    for (const bool uses24Hours : {true, false})
        for (const auto& [typed, deleted, isStored] : cases) {
            auto* properties = static_cast<TcxTimeEditProperties*>(Column(column)->Properties());
            properties->SetUse24HourFormat(uses24Hours);
            Click(Edited, column);
            TypeOver(typed);
            if (isStored) {
                Click(0, 0);
                Click(Edited, column);
                desktop.Key(VK_END);
            }
            for (int i = 0; i < deleted; ++i)
                desktop.Key(VK_BACK);
            Click(0, 0);
            EXPECT_EQ(Stored(), expected) << uses24Hours << ' ' << typed;
        }
}

// By the editors that the columns have by themselves, in the user's region.
TEST_F(FieldCellsTest, TakeWhatWasMeant) {
    Open();
    const struct {
        const char *Region, *Declaration, *Text;
        const char* Stored; // null: what was there
    } cases[] = {
        {"en_US", "FLOAT", "1,5", "1.5"},
        {"en_US", "FLOAT", "1,234.50", "1234.5"},
        {"en_US", "NUMERIC(10,2)", "(1,234.50)", "-1234.5"},
        {"en_US", "CURRENCY", "$1,234.50", "1234.5"},
        {"en_US", "INTEGER", "10,000", "10000"},
        {"en_US", "INTEGER", "1.5", nullptr},
        {"en_US", "BIGINT", "5,000,000,000", "5000000000"},
        {"en_US", "TIME", "9:30", "'09:30:00'"},
        {"en_US", "TIME", "2:05 PM", "'14:05:00'"},
        {"en_US", "TIME", "0:00", "'00:00:00'"},
        {"en_US", "DATE", "2024-05-08", "'2024-05-08'"},
        {"en_US", "DATE", "5/8/202", nullptr},
        {"en_US", "DATETIME", "5/8/2024 2:30 PM", "'2024-05-08 14:30:00'"},
        {"de_DE", "FLOAT", "1.5", "1.5"},
        {"de_DE", "NUMERIC(10,2)", "1.234,50", "1234.5"},
        {"de_DE", "CURRENCY", "1.234,50 €", "1234.5"},
        {"de_DE", "CURRENCY", "1 000", nullptr}, // not 1
        {"de_DE", "INTEGER", "2.500", "2500"},
        {"de_DE", "INTEGER", "1,5", nullptr},
        {"de_DE", "TIME", "9:30", "'09:30:00'"},
        {"de_DE", "DATE", "12.10.23", "'2023-10-12'"},
        {"de_DE", "DATETIME", "8.5.2024 14:30", "'2024-05-08 14:30:00'"},
        {"ja_JP", "FLOAT", "1,234.5", "1234.5"},
        {"ja_JP", "TIME", "14:05", "'14:05:00'"},
        {"ja_JP", "TIME", "９：３０", "'09:30:00'"},
        {"ja_JP", "DATE", "2024/5/8", "'2024-05-08'"},
        {"ja_JP", "DATE", "２０２４／５／８", "'2024-05-08'"},
    };
    for (const bool isPasted : {false, true})
        for (const auto& [region, declaration, text, stored] : cases) {
            SCOPED_TRACE(QString("%1 %2: %3 %4").arg(region, declaration, text).arg(isPasted).toStdString());
            SetRegional(TRegionalSettings(QLocale(region)));
            const auto column = std::ranges::find_if(
                Columns, [&](const TColumn& each) { return each.Declaration == QString(declaration); });
            const int i = int(column - Columns);
            QStringList expected = Stored();
            if (stored)
                expected[Edited * ColumnCount + i] = stored;
            Click(Edited, i);
            desktop.Key('A', ssCtrl);
            desktop.Beeps = 0;
            desktop.ClipboardContent.Text = text;
            if (isPasted)
                desktop.Key('V', ssCtrl);
            else
                desktop.Type(text);
            if (!stored && !isPasted)
                desktop.Answer(IDOK);
            desktop.Key(VK_RETURN);
            EXPECT_EQ(desktop.Beeps > 0, !stored && (isPasted || QString(declaration) == "INTEGER"));
            if (!stored)
                desktop.Key(VK_ESCAPE);
            Click(0, 0);
            EXPECT_EQ(Stored(), expected);
        }
}

// What it saves in the midst of a date may be one already.
TEST_F(FieldCellsTest, TakeWholeDatesThoughTheProgramSavesMeanwhile) {
    Open();
    const int column = 6;
    ASSERT_EQ(Columns[column].Declaration, QString("DATE"));
    const struct {
        const char *Region, *Begun, *Rest, *Stored;
    } cases[] = {{"en_US", "1/2/20", "24", "'2024-01-02'"},
                 {"de_DE", "1.2.20", "23", "'2023-02-01'"},
                 {"ja_JP", "2020/1/2", "4", "'2020-01-24'"}};
    for (const auto& [region, begun, rest, stored] : cases) {
        SetRegional(TRegionalSettings(QLocale(region)));
        Click(Edited, column);
        desktop.Type(begun);
        Table->Post();
        desktop.Process();
        desktop.Type(rest);
        Click(0, 0);
        EXPECT_EQ(Stored()[Edited * ColumnCount + column], stored) << region;
    }
}

// The rest of a number that was begun there is understood here.
TEST_F(FieldCellsTest, KeepWhatWasTypedInAnotherRegion) {
    Open();
    const struct {
        const char *Region, *Next, *Declaration, *Text, *Rest, *Stored;
    } cases[] = {{"en_US", "de_DE", "DATE", "9/8/2024", "", "'2024-09-08'"},
                 {"de_DE", "ja_JP", "DATE", "8.9.2024", "", "'2024-09-08'"},
                 {"ja_JP", "en_US", "DATETIME", "2024/9/8 14:30", "", "'2024-09-08 14:30:00'"},
                 {"en_US", "de_DE", "TIME", "1:05 PM", "", "'13:05:00'"},
                 {"de_DE", "en_US", "FLOAT", "1,250", "", "1.25"},
                 {"de_DE", "en_US", "FLOAT", "1,", "5", "1.5"},
                 {"en_US", "de_DE", "CURRENCY", "1,234.5", "", "1234.5"},
                 {"en_US", "de_DE", "VARCHAR(9)", "Mary", " Ann", "'Mary Ann'"}};
    for (const bool looksAway : {false, true})
        for (const auto& [region, next, declaration, text, rest, stored] : cases) {
            SCOPED_TRACE(QString("%1 %2 %3").arg(region, text).arg(looksAway).toStdString());
            const auto column = std::ranges::find_if(
                Columns, [&](const TColumn& each) { return each.Declaration == QString(declaration); });
            const int i = int(column - Columns);
            SetRegional(TRegionalSettings(QLocale(region)));
            Click(Edited, i);
            TypeOver(text);
            if (looksAway)
                desktop.Activate(NoWindow);
            SetRegional(TRegionalSettings(QLocale(next)));
            desktop.Activate(Form->Handle());
            desktop.Type(rest);
            Click(0, 0);
            EXPECT_EQ(Stored()[Edited * ColumnCount + i], stored);
        }
}

// Also where the user's currency has fewer.
TEST_F(FieldCellsTest, KeepTheDecimalsOfAmounts) {
    const int column = 4;
    ASSERT_EQ(Columns[column].Declaration, QString("CURRENCY"));
    const struct {
        const char *Region, *Amount, *Shown, *Corrected;
    } cases[] = {{"ja_JP", "2.5", "￥2.5", "12.5"},
                 {"ja_JP", "2", "￥2", "12"},
                 {"en_US", "2.345", "$2.345", "12.345"},
                 {"de_DE", "2.5", "2,50 €", "12.5"}};
    for (const auto& [region, amount, shown, corrected] : cases) {
        SetRegional(TRegionalSettings(QLocale(region)));
        Base->Execute(QString("UPDATE things SET c%1 = %2").arg(column).arg(amount));
        Table->SetActive(false);
        Open();
        EXPECT_EQ(View->DataController()->DisplayTextAt(Edited, column), shown);
        Click(Edited, column);
        desktop.Key(VK_HOME);
        desktop.Type("1");
        Click(0, 0);
        EXPECT_EQ(Stored()[Edited * ColumnCount + column], corrected) << region;
    }
}

TEST_F(FieldCellsTest, KeepAllDigitsOfGreatNumbers) {
    Open();
    const int column = 2;
    ASSERT_EQ(Columns[column].Declaration, QString("BIGINT"));
    for (const char* editor :
         {"", "TcxSpinEditProperties", "TcxCalcEditProperties", "TcxCurrencyEditProperties"}) {
        Column(column)->SetPropertiesClassName(editor);
        for (const char* number : {"4111111111111111", "9007199254740993"}) {
            Click(Edited, column);
            TypeOver(number);
            Click(0, 0);
            EXPECT_EQ(Stored()[Edited * ColumnCount + column], number) << editor;
            Click(Edited, column);
            desktop.Key(VK_END);
            desktop.Type("1");
            desktop.Key(VK_BACK);
            Click(0, 0);
            EXPECT_EQ(Stored()[Edited * ColumnCount + column], number) << editor;
        }
    }
}

// Of a date with its time, also the part that isn't edited.
TEST_F(FieldCellsTest, KeepTheFormOfMomentsInTexts) {
    Open();
    const int column = int(std::size(Columns)) - 4;
    ASSERT_EQ(Columns[column].Editor, QString("TcxDateEditProperties"));
    const QString name = QString("c%1").arg(column);
    const struct {
        const char *Editor, *Old, *Typed, *Stored;
    } cases[] = {
        {"TcxDateEditProperties", "", "5/9/2024", "2024-05-09"},
        {"TcxDateEditProperties", "unknown", "5/9/2024", "2024-05-09"},
        {"TcxDateEditProperties", "2024/5/8", "5/9/2024", "2024/05/09"},
        {"TcxDateEditProperties", "2024-05-08T14:30:15Z", "5/9/2024", "2024-05-09T14:30:15Z"},
        {"TcxDateEditProperties", "2024-05-08 14:30", "5/9/2024", "2024-05-09 14:30"},
        {"TcxDateEditProperties", "2024-05-08 14:30:15.250", "5/9/2024", "2024-05-09 14:30:15.250"},
        {"TcxTimeEditProperties", "", "9:30", "09:30:00"},
        {"TcxTimeEditProperties", "", "0:00", "00:00:00"},
        {"TcxTimeEditProperties", "14:05", "9:30", "09:30"},
        {"TcxTimeEditProperties", "14:05", "\b", ""},
        {"TcxTimeEditProperties", "2:05:00 PM", "9:30", "9:30:00 AM"},
        {"TcxTimeEditProperties", "2:05:00 PM", "0:00", "12:00:00 AM"},
        {"TcxTimeEditProperties", "2024-05-08 14:30:15", "9:30", "2024-05-08 09:30:00"},
        {"TcxTimeEditProperties", "14:30:15.250", "9:30", "09:30:00.000"},
    };
    for (const auto& [editor, old, typed, stored] : cases) {
        SCOPED_TRACE(QString("%1 %2").arg(editor, old).toStdString());
        Column(column)->SetPropertiesClassName(editor);
        Base->Execute(
            QString("UPDATE things SET %1 = nullif('%2', '') WHERE id = %3").arg(name, old).arg(Edited + 1));
        Table->Refresh();
        Click(Edited, column);
        TypeOver(typed);
        Click(0, 0);
        EXPECT_EQ(Stored()[Edited * ColumnCount + column], *stored ? QString("'%1'").arg(stored) : "NULL");
    }
}

TEST_F(FieldCellsTest, GiveHandlersOfTheirFieldsTimesAsTexts) {
    Open();
    const int column = 7;
    ASSERT_EQ(Columns[column].Declaration, QString("TIME"));
    Table->FindField(QString("c%1").arg(column))->OnSetText = [](TField* field, const QString& text) {
        field->SetValue(text);
    };
    for (const auto& [typed, stored] : {std::pair("9:30", "'09:30:00'"), {"0:00", "'00:00:00'"}}) {
        Click(Edited, column);
        TypeOver(typed);
        Click(0, 0);
        EXPECT_EQ(Stored()[Edited * ColumnCount + column], stored);
    }
}

// As others may have stored it: SQLite takes any value.
TEST_F(FieldCellsTest, ShowWhatIsNotOfTheirColumnsTypeUntilItIsTypedOver) {
    Open();
    for (const bool gridMode : {false, true}) {
        View->DataController()->DataModeController()->SetGridMode(gridMode);
        for (int column = 1; column < 9; ++column) { // numbers and moments
            SCOPED_TRACE(testing::Message()
                         << Columns[column].Declaration << (gridMode ? " in grid mode" : ""));
            const auto stored = [&] { return Stored()[Edited * ColumnCount + column]; };
            Base->Execute(QString("UPDATE things SET c%1 = 'n/a'").arg(column));
            Table->Refresh();
            desktop.Process();
            EXPECT_EQ(View->DataController()->DisplayTextAt(Edited, column), "n/a");
            Click(Edited, column);
            desktop.Process();
            Click(Edited, 0);
            TypeOver(gridMode ? "Ann" : "Bob");
            Click(0, 0);
            EXPECT_EQ(stored(), "'n/a'");
            Click(Edited, column);
            TypeOver(Columns[column].Writings[0].Keys);
            Click(0, 0);
            EXPECT_EQ(stored(), Columns[column].Writings[0].Stored);
        }
    }
}

TEST_F(FieldCellsTest, KeepTheLineBreaksOfOthers) {
    Open();
    const int column = 10;
    ASSERT_EQ(Columns[column].Declaration, QString("MEMO"));
    for (const char* lineBreak : {"\n", "\r\n"}) {
        const QString text = QStringLiteral("Dear%1Ann").arg(lineBreak);
        Base->Execute(QString("UPDATE things SET c%1 = '%2'").arg(column).arg(text));
        Table->Refresh();
        Click(Edited, column);
        desktop.Key(VK_END, ssCtrl);
        desktop.Type("a");
        Click(0, 0);
        EXPECT_EQ(Stored()[Edited * ColumnCount + column], "'" + text + "a'");
    }
    Base->Execute(QString("UPDATE things SET c%1 = 'Dear'").arg(column)); // has none yet
    Table->Refresh();
    Click(Edited, column);
    desktop.Key(VK_END, ssCtrl);
    desktop.Key(VK_RETURN, ssCtrl);
    desktop.Type("a");
    Click(0, 0);
    EXPECT_EQ(Stored()[Edited * ColumnCount + column], "'Dear\r\na'");
}

// A number in a cell stands at its right, and while it is edited at its left.
TEST_F(GridDBTableTest, TypesAtTheDigitThatWasClickedWhereNothingIsSelected) {
    Base->Execute("DELETE FROM people; INSERT INTO people VALUES (1234, 'Ann', 1), (1235, 'Bob', 2)");
    Open();
    const struct {
        const char *Editor, *Behind; // the digit that is clicked
    } cases[] = {{"TcxTextEditProperties", "34"},
                 {"TcxCurrencyEditProperties", "34.00"},
                 {"TcxSpinEditProperties", "34"}};
    for (const auto& [editor, behind] : cases) {
        TcxGridDBColumn* column = Column(0);
        column->SetWidth(200);
        column->SetPropertiesClassName(editor);
        column->Properties()->setProperty("AutoSelect", false);
        desktop.Click(View->Site()->Handle(), Middle(1, 1));
        const auto layout = View->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(0), layout->Items[0]);
        desktop.Click(View->Site()->Handle(),
                      {cell.Right - 3 - 10 * int(QString(behind).size()), cell.Top + 8});
        const auto* edit = static_cast<TcxCustomTextEdit*>(View->Controller().Editing().Edit());
        EXPECT_EQ(edit->SelStart(), 2) << editor;
    }
}

// The spin buttons come with the editor, under the mouse.
TEST_F(GridDBTableTest, StepsNoNumberThatIsDoubleClicked) {
    Open();
    Column(2)->SetPropertiesClassName("TcxSpinEditProperties");
    desktop.Process();
    const char* values[] = {"1.5", "3"};
    for (const int row : {0, 1}) { // on its last digit, above and below
        const auto layout = View->Layout();
        const TRect cell = layout->CellBounds(*layout->PlaceOfRow(row), layout->Items[2]);
        desktop.DoubleClick(View->Site()->Handle(),
                            {cell.Right - 8, row == 0 ? cell.Top + 5 : cell.Bottom - 5});
        desktop.Key(VK_RETURN);
        Table->CheckBrowseMode();
        EXPECT_EQ(VarToStr(Table->FieldByName("money")->Value()), values[row]);
        desktop.Clock.Advance(1000);
    }
}

} // namespace
