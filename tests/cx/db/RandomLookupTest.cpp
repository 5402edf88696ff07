#include "../core/ControlFixture.h"
#include "Database.h"
#include "DbTables.h"
#include "Dice.h"
#include "Handlers.h"
#include "cxDBEditors.h"
#include "cxDBLookupComboBox.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"

namespace {

// A user types, steps, clicks and changes the list at random. Whenever the focus has left, text and value
// belong together.
class RandomLookupTest : public ControlTest {
protected:
    RandomLookupTest() {
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        Base->Open(":memory:");
        Base->Execute("CREATE TABLE t (id INTEGER PRIMARY KEY, name VARCHAR(10), land VARCHAR(5))");
        Table->SetDatabase(Base.get());
        Table->TableName = "t";
        Table->SetActive(true);
        Source->SetDataSet(Table.get());
        Combo = Add<TcxLookupComboBox>({10, 10, 210, 35});
        Combo->Properties()->SetKeyFieldNames("id");
        Combo->Properties()->SetListFieldNames("name;land");
        Combo->Properties()->SetListSource(Source.get());
        Other = Add<TcxTextEdit>({10, 250, 130, 275});
        Form->Show();
    }
    ~RandomLookupTest() override {
        Form.reset();
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
    }

    QString AnyName() {
        QString name;
        for (int i = Any(3) + 1; i > 0; --i)
            name += QChar("abc"[Any(3)]);
        return name;
    }
    void ChangeList() {
        if (Any(3) == 0 && Table->RecordCount() > 2) {
            Table->SetRecNo(Any(Table->RecordCount()) + 1);
            Table->Delete();
            return;
        }
        Any(2) || Table->IsEmpty() ? Table->Append() : Table->Edit();
        Table->FieldByName("name")->SetValue(AnyName());
        Table->Post();
    }
    void UseCombo(int act) {
        constexpr std::array keys{VK_UP,   VK_DOWN, VK_PRIOR,  VK_NEXT, VK_BACK,  VK_DELETE,
                                  VK_HOME, VK_END,  VK_RETURN, VK_F4,   VK_ESCAPE};
        TcxLookupDBGrid& list = *Combo->Properties()->ListGrid();
        if (act < 5)
            desktop.Type(QChar("abcx "[Any(5)]));
        else if (act < 10)
            desktop.Key(keys[Any(int(keys.size()))], Any(4) ? TShiftState() : ssCtrl);
        else if (act < 12)
            desktop.Click(Combo->Handle(), {Any(200), 10});
        else if (Combo->PopupShown())
            desktop.Click(list.Handle(), {Any(list.Width()), Any(list.Height())});
    }
    void Check() {
        const TVariant value = Combo->EditValue();
        const QString name = VarToStr(Table->Lookup("id", value, "name"));
        EXPECT_EQ(Combo->Text(), name) << VarToStr(value).toStdString();
        EXPECT_FALSE(Combo->Properties()->ListDataController().HasLookupLock());
        EXPECT_FALSE(Combo->Properties()->ListDataController().Search().HasTextFilter());
    }

    TDice Any{3};
    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    Owned<TDbTable> Table = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> Source = NewOwned<TDataSource>(nullptr);
    TcxLookupComboBox* Combo = nullptr;
    TcxTextEdit* Other = nullptr;
};

TEST_F(RandomLookupTest, TextAndValueBelongTogether) {
    const TSilentErrors silent;
    for (int i = 0; i < 8; ++i)
        ChangeList();
    for (int step = 0; step < 6000 && !HasFailure(); ++step) {
        const int act = Any(19);
        SCOPED_TRACE(QString("step %1: %2, text \"%3\"").arg(step).arg(act).arg(Combo->Text()).toStdString());
        if (act < 14) {
            if (!Combo->Focused())
                Combo->SetFocus();
            const int place = Table->RecNo();
            UseCombo(act);
            EXPECT_TRUE(Combo->Properties()->GridMode() || Table->RecNo() == place);
            continue;
        }
        if (act == 18) { // somebody else does, while the user is at it
            ChangeList();
            continue;
        }
        Other->SetFocus();
        if (act == 14)
            ChangeList();
        else if (act == 15)
            Combo->SetEditValue(Any(4) ? TVariant(Any(20) + 1) : TVariant::Null());
        else if (act == 16)
            Combo->Properties()->SetDropDownListStyle(TcxEditDropDownListStyle(Any(3)));
        else if (Any(10) == 0)
            Combo->Properties()->SetGridMode(!Combo->Properties()->GridMode());
        Check();
    }
}

} // namespace
