#include "../core/ControlFixture.h"
#include "cxTextEdit.h"

// A text that must be one of its items, with keys that step through them.
class TFixedTextProperties : public TcxCustomTextEditProperties {
    Q_OBJECT

public:
    Q_INVOKABLE TFixedTextProperties() = default;
    TcxTextEditingMode TextEditingMode() const override { return Mode; }

    TcxTextEditingMode Mode = temItemText;
};

class TFixedTextEdit : public TcxCustomTextEdit {
    Q_OBJECT

public:
    ClassOf<TcxCustomEditProperties> EditPropertiesClass() const override {
        return ClassOf<TcxCustomEditProperties>::Of<TFixedTextProperties>();
    }
    TFixedTextProperties* Properties() const { return static_cast<TFixedTextProperties*>(OwnProperties()); }

    using TcxCustomTextEdit::LookupData;

protected:
    bool UsesArrowKeysForLookup(bool) const override { return true; }
};

namespace {

class TextCompletionTest : public ControlTest {
protected:
    template <class T>
    T* AddEdit(const QStringList& items) {
        T* edit = Add<T>({10, 10, 131, 40});
        edit->Properties()->LookupItems()->AddStrings(items);
        Form->Show();
        edit->SetFocus();
        return edit;
    }
};

TEST_F(TextCompletionTest, CompletesWhatIsTyped) {
    auto* edit = AddEdit<TcxTextEdit>({"Alpha", "Beta"});
    QStringList fresh;
    edit->Properties()->OnNewLookupDisplayText = [&](QObject*, const QString& text) { fresh << text; };
    desktop.Type("b");
    EXPECT_EQ(edit->Text(), "Beta");
    EXPECT_EQ(edit->SelText(), "eta");
    desktop.Type("e");
    EXPECT_EQ(edit->SelText(), "ta");
    desktop.Key(VK_BACK);
    EXPECT_EQ(edit->SelText(), "eta");
    desktop.Key(VK_BACK);
    EXPECT_EQ(edit->Text(), "");
    desktop.Type("x");
    EXPECT_EQ(edit->Text(), "x");
    EXPECT_TRUE(edit->TakeDisplayValue());
    EXPECT_EQ(fresh, QStringList("x"));
    EXPECT_EQ(edit->EditValue(), TVariant("x"));
    desktop.Key(VK_HOME);
    desktop.Type("a"); // not at the end: nothing is completed
    EXPECT_EQ(edit->Text(), "ax");
    edit->SetText("New York");
    edit->SetSelStart(0);
    edit->SetSelLength(3);
    desktop.Type("B");
    EXPECT_EQ(edit->Text(), "B York");
    edit->SetText("ax");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(edit->Text(), "ax");
    desktop.Key(VK_END);
    desktop.Type("yz");
    edit->SetModified(false); // it was saved
    desktop.Key(VK_BACK);
    EXPECT_EQ(edit->Text(), "axy");
    EXPECT_TRUE(edit->Modified());
}

TEST_F(TextCompletionTest, FindsItemsByEitherI) {
    auto* edit = AddEdit<TcxTextEdit>({"Isparta", "İzmir"});
    for (const char* typed : {"iz", "IZ", "ız", "İz"}) {
        edit->SetText("");
        desktop.Type(typed);
        EXPECT_EQ(edit->Text(), "İzmir") << typed;
        EXPECT_EQ(edit->SelText(), "mir") << typed;
    }
}

TEST_F(TextCompletionTest, TakesOnlyItemsWhereTheTextIsFixed) {
    auto* edit = AddEdit<TFixedTextEdit>({"Red", "Green", "Blue"});
    desktop.Type("gx");
    EXPECT_EQ(edit->Text(), "Green");
    EXPECT_EQ(edit->SelText(), "reen");
    desktop.Key(VK_DELETE);
    EXPECT_EQ(edit->Text(), "Green");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(edit->Text(), "Blue");
    desktop.Key(VK_DOWN);
    EXPECT_EQ(edit->EditValue(), TVariant("Blue"));
    desktop.Key(VK_PRIOR);
    EXPECT_EQ(edit->Text(), "Red");
    edit->SetText("Yellow");
    EXPECT_EQ(edit->Text(), "Red");
}

TEST_F(TextCompletionTest, SearchesWhereThereIsNoText) {
    auto* edit = AddEdit<TFixedTextEdit>({"Red", "Green", "Gray"});
    edit->Properties()->Mode = temItem;
    edit->Properties()->NotifyChanged();
    desktop.Type("gr");
    EXPECT_EQ(edit->Text(), "Green");
    desktop.Type("a");
    EXPECT_EQ(edit->Text(), "Gray");
    desktop.Type("x");
    desktop.Key(VK_DELETE);
    EXPECT_EQ(edit->Text(), "Gray");
    desktop.Key(VK_HOME);
    EXPECT_EQ(edit->Text(), "Red");
    desktop.Type("redg"); // after a whole item another one begins
    EXPECT_EQ(edit->Text(), "Green");
    desktop.Key('C', ssCtrl);
    EXPECT_EQ(desktop.ClipboardContent.Text, "Green");
    desktop.ClipboardContent.Text = "gray";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(edit->Text(), "gray");
    edit->Properties()->LookupItems()->Delete(2);
    EXPECT_EQ(edit->Text(), "");
}

TEST_F(TextCompletionTest, HighlightsInTheListUntilTheChoiceIsMade) {
    auto* edit = AddEdit<TFixedTextEdit>({"Red", "Green", "Blue"});
    edit->SetText("Green");
    edit->LookupData().OpenList(Form.get());
    auto* list = static_cast<TcxCustomEditListBox*>(edit->LookupData().ListBox());
    list->SetBounds(10, 50, 100, 100);
    EXPECT_EQ(list->ItemIndex(), 1);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(list->ItemIndex(), 2);
    EXPECT_EQ(edit->Text(), "Green");
    desktop.MoveTo(list->Handle(), {10, 5});
    EXPECT_EQ(list->ItemIndex(), 0);
    edit->LookupData().AcceptListSelection();
    EXPECT_EQ(edit->Text(), "Red");
    edit->Properties()->LookupItems()->Add("Gray");
    EXPECT_EQ(list->Count(), 4);
}

TEST_F(TextCompletionTest, EndsWhenNoMoreTextCanBeTyped) {
    auto* edit = AddEdit<TcxTextEdit>({"Alpha", "Beta"});
    edit->Properties()->OnChange = [&](QObject*) { edit->Properties()->SetHideCursor(true); };
    desktop.Type("b");
    EXPECT_EQ(edit->SelLength(), 0);
    EXPECT_EQ(edit->Text(), "Beta");
}

} // namespace

#include "TextCompletionTest.moc"
