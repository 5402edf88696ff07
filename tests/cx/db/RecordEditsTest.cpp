#include "RecordEdits.h"
#include "GridDBFixture.h"
#include "cxCheckBox.h"
#include "cxCurrencyEdit.h"
#include "cxGridSite.h"
#include "cxImage.h"
#include "cxTimeEdit.h"

namespace {

// A table, and below it three edits that show its focused record.
class RecordEditsTest : public GridDBTableTest {
protected:
    RecordEditsTest() {
        Base->Execute("ALTER TABLE people ADD comes TIME; UPDATE people SET comes = '08:00'");
        Grid->SetHeight(200);
        View->OptionsData()->CancelOnExit = false;
        Edits->SetDataSource(Source.get());
        Edits->Bind(Name, "name");
        Edits->Bind(Money, "money");
        Edits->Bind(Comes, "comes");
        Open();
        Click(0);
    }
    void Click(int row) {
        desktop.Click(View->Site()->Handle(), Middle(row, 1));
        desktop.Process();
    }
    static void Write(const char* text) { // over what is there
        desktop.Key('A', ssCtrl);
        desktop.Key(VK_DELETE);
        desktop.Type(text);
    }
    QString Record() const {
        return Table->FieldByName("name")->Text() + Table->FieldByName("money")->Text();
    }
    QString Shown() const { return Name->Text() + VarToStr(Money->EditValue()); }

    TcxTextEdit* Name = Add<TcxTextEdit>({0, 210, 100, 231});
    TcxCurrencyEdit* Money = Add<TcxCurrencyEdit>({110, 210, 200, 231});
    TcxTimeEdit* Comes = Add<TcxTimeEdit>({210, 210, 300, 231});
    std::unique_ptr<TRecordEdits> Edits = std::make_unique<TRecordEdits>();
};

TEST_F(RecordEditsTest, ShowAndChangeTheRecordOfTheTable) {
    EXPECT_EQ(Shown(), "Player 11.5");
    Write("Ann");
    desktop.Key(VK_RETURN);
    EXPECT_EQ(Shown(), "Ann1.5");

    Name->SetFocus();
    Write("Bea");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Shown(), "Ann1.5");
    Write("Cay");
    desktop.Key(VK_TAB);
    EXPECT_EQ(Record(), "Cay1.5");
    Write("7");
    Click(1);
    EXPECT_EQ(Shown(), "Player 23");
    Click(0);
    EXPECT_EQ(Shown(), "Cay7");

    Name->SetFocus();
    Write("Dan");
    Table->Cancel();
    EXPECT_EQ(Shown(), "Cay7");
}

TEST_F(RecordEditsTest, TakeWhatTheirFieldsCanHold) {
    for (const bool reopened : {false, true}) {
        SCOPED_TRACE(reopened);
        if (reopened) { // which makes other fields
            Table->SetActive(false);
            EXPECT_EQ(Shown(), "");
            Name->SetFocus();
            Write("Ann");
            EXPECT_EQ(Shown(), "");
            Table->SetActive(true);
        }
        Name->SetFocus();
        Write("a name that is too long");
        EXPECT_EQ(Name->Text(), "a name tha");
        Comes->SetFocus();
        Write("");
        Name->SetFocus();
        EXPECT_TRUE(Table->FieldByName("comes")->IsNull());
        Table->Cancel();
    }
}

// Also when that is what the record had before, or the field refuses the text.
TEST_F(RecordEditsTest, ShowWhatTheirFieldsMakeOfAText) {
    Table->FieldByName("name")->OnSetText = [](TField* field, const QString& text) {
        if (!text.isEmpty())
            field->SetValue(text.trimmed());
    };
    for (const char* text : {"Player 1 ", ""}) {
        Name->SetFocus();
        Write(text);
        Money->SetFocus();
        EXPECT_EQ(Shown(), "Player 11.5") << text;
    }
}

// As the program does, who looks through the records unseen.
TEST_F(RecordEditsTest, LeaveWhatIsBeingTyped) {
    Name->SetFocus();
    for (const bool isNew : {false, true}) {
        SCOPED_TRACE(isNew);
        if (isNew)
            Table->Append();
        Write("An");
        Table->DisableControls();
        Table->EnableControls();
        Table->FieldByName("money")->SetValue(9);
        desktop.Type("n");
        EXPECT_EQ(Shown(), "Ann9");
        Table->Post();
        EXPECT_EQ(Record(), "Ann9");
    }
}

// The picture is in a format that its edit can't read.
TEST_F(RecordEditsTest, SaveWhatWasChangedInThemAndNothingElse) {
    Table->SetActive(false);
    Base->Execute("ALTER TABLE people ADD member BOOLEAN; ALTER TABLE people ADD photo BLOB;"
                  "UPDATE people SET member = 0, photo = x'01'");
    auto* member = Add<TcxCheckBox>({0, 240, 100, 261});
    Edits->Bind(member, "member");
    Edits->Bind(Add<TcxImage>({110, 240, 200, 290}), "photo");
    Table->SetActive(true);
    member->SetFocus();
    desktop.Key(VK_SPACE);
    Table->DisableControls();
    Table->EnableControls();
    Table->FieldByName("member")->SetValue(false); // as it was
    Table->Post();
    EXPECT_EQ(Table->FieldByName("member")->Value(), TVariant(true));
    EXPECT_EQ(Table->FieldByName("photo")->Value(), TVariant(QByteArray("\x01")));
}

// Whoever tries again has seen what he changes.
TEST_F(RecordEditsTest, ShowWhatOthersHavePutThere) {
    Name->SetFocus();
    Base->Execute("REPLACE INTO people VALUES (1, 'Zoe', 99, NULL)");
    desktop.Answer(IDOK);
    desktop.Type("a");
    EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
    EXPECT_EQ(Shown(), "Zoe99");
    desktop.Key(VK_END);
    desktop.Type("b");
    desktop.Key(VK_TAB);
    EXPECT_EQ(Record(), "Zoeb99");
    Table->Cancel();

    TEditListener listener(Source.get(), [this] {
        Edits.reset();
        Table->Cancel();
    });
    Name->SetFocus();
    desktop.Type("a");
    EXPECT_FALSE(Edits);
}

TEST_F(RecordEditsTest, GoBeforeOrAfterTheirEdits) {
    Free(Money);
    Name->SetFocus();
    Write("Ann");
    Edits.reset();
    desktop.Key(VK_TAB);
    EXPECT_EQ(Record(), "Player 11.5");

    const auto bindAgain = [this] {
        Edits = std::make_unique<TRecordEdits>();
        Edits->SetDataSource(Source.get());
        Edits->Bind(Name, "name");
        Edits->Bind(Comes, "comes");
    };
    bindAgain();
    Table->FieldByName("name")->OnSetText = [this](TField*, const QString&) { Edits.reset(); };
    Name->SetFocus();
    Write("Ann");
    desktop.Key(VK_TAB);
    EXPECT_FALSE(Edits);

    bindAgain();
    Name->Properties()->OnEditValueChanged = [this](QObject*) {
        Edits.reset();
        Form.reset();
    };
    Table->Next();
    EXPECT_FALSE(Form);
}

} // namespace
