#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "FormText.h"
#include "cxControlScrollBar.h"
#include "cxEditors.h"
#include "cxMemo.h"

namespace {

class MemoTest : public ControlTest {
protected:
    MemoTest() {
        InitEditors();
        Form->Font()->SetName("Test");
        Memo = Add<TcxMemo>({10, 10, 210, 116}); // 194 x 100 inside: 5 rows of 19 characters
        Next = Add<TcxMemo>({10, 150, 210, 250});
        Form->Show();
        Memo->SetFocus();
    }
    ~MemoTest() override { DoneEditors(); }

    TcxMemo* Memo = nullptr;
    TcxMemo* Next = nullptr;
};

TEST_F(MemoTest, TakesManyLines) {
    desktop.Type("one");
    desktop.Key(VK_RETURN);
    desktop.Type("two");
    EXPECT_EQ(Memo->Text(), "one\r\ntwo");
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Next->Focused());
    EXPECT_EQ(Memo->EditValue(), TVariant("one\r\ntwo"));

    Next->Properties()->SetWantTabs(true);
    Next->Properties()->SetWantReturns(false);
    desktop.Type("a");
    desktop.Key(VK_TAB);
    desktop.Key(VK_RETURN);
    desktop.Key(VK_RETURN, ssCtrl);
    EXPECT_EQ(Next->Text(), "a\t\r\n");
}

TEST_F(MemoTest, BreaksNoLineThatMayNotBeChanged) {
    Memo->Properties()->SetWantTabs(true);
    Memo->SetEditValue("text");
    int asked = 0;
    Memo->OnEditing = [&](QObject*, bool& allowed) {
        allowed = false;
        ++asked;
    };
    for (const int key : {VK_RETURN, VK_TAB, VK_BACK})
        desktop.Key(key);
    EXPECT_EQ(Memo->Text(), "text");
    EXPECT_EQ(asked, 3);
}

TEST_F(MemoTest, PastesLinesAsFarAsTheyFit) {
    for (const char* text : {"a\r\n\r\nb", "a\n\nb", "a\r\rb", "a\n\r\n\rb"}) {
        Memo->SetEditValue("");
        desktop.ClipboardContent.Text = text;
        desktop.Key('V', ssCtrl);
        EXPECT_EQ(Memo->Text(), "a\r\n\r\nb");
        EXPECT_EQ(Memo->Lines()->Count(), 3);
    }
    Memo->Properties()->SetMaxLength(5);
    desktop.ClipboardContent.Text = "0123456789";
    Memo->SetEditValue("abc");
    Memo->SetSelStart(3);
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Memo->Text(), "abc01");
    Memo->SetSelStart(0);
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Memo->Text(), "abc01");
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(Memo->Text(), "abc");
    Memo->Properties()->SetReadOnly(true);
    desktop.Key('A', ssCtrl);
    static_cast<TMemo*>(Memo->InnerControl())->CutToClipboard();
    EXPECT_EQ(desktop.ClipboardContent.Text, "abc");
    EXPECT_EQ(Memo->Text(), "abc");
}

// The value follows what code does to the lines, so that nothing is lost when the user comes.
TEST_F(MemoTest, ItsLinesAreItsValue) {
    int values = 0;
    Next->Properties()->OnEditValueChanged = [&](QObject*) { ++values; };
    Next->Lines()->Add("one");
    Next->Lines()->Add("two");
    EXPECT_EQ(values, 2);
    EXPECT_EQ(Next->EditValue(), TVariant(Next->Text()));
    Next->SetFocus();
    EXPECT_EQ(Next->Lines()->Get(1), "two");
    EXPECT_FALSE(Next->Modified());
    Next->SelectAllText();
    Next->InsertTextAtSelection("new");
    EXPECT_EQ(Next->EditValue(), TVariant("new"));
    desktop.Type("x");
    EXPECT_EQ(Next->EditValue(), TVariant("new"));
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Next->Text(), "new");
}

TEST_F(MemoTest, ComesBackFromAFormWithItsText) {
    Memo->SetName("Memo");
    Memo->SetEditValue("a line that is so long that it is wrapped\r\n\r\nend");
    const Owned<TForm> copy = NewOwned<TForm>(nullptr);
    ReadFormText(WriteFormText(Form.get()), copy.get());
    const auto* read = qobject_cast<TcxMemo*>(copy->FindComponent("Memo"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->EditValue(), Memo->EditValue());
}

TEST_F(MemoTest, DrawnScrollBarsMoveIt) {
    Memo->Properties()->SetScrollBars(ssBoth);
    for (int i = 0; i < 20; ++i)
        Memo->Lines()->Add(QString("Line %1, which is a long one").arg(i));
    ASSERT_TRUE(Memo->VScrollBar()->Visible());
    ASSERT_TRUE(Memo->HScrollBar()->Visible());
    TWinControl* inner = Memo->InnerControl();
    EXPECT_EQ(Memo->VScrollBar()->BoundsRect().Right, inner->BoundsRect().Right);
    EXPECT_EQ(Memo->HScrollBar()->BoundsRect().Bottom, inner->BoundsRect().Bottom);
    EXPECT_EQ(Memo->HScrollBar()->Top(), Memo->VScrollBar()->BoundsRect().Bottom);
    const int top = Memo->VScrollBar()->Position();
    desktop.Click(Memo->VScrollBar()->Handle(), {5, 5});
    EXPECT_EQ(Memo->VScrollBar()->Position(), top - 1);
    desktop.Wheel(inner->Handle(), {5, 5}, 120);
    EXPECT_EQ(Memo->VScrollBar()->Position(), top - 4);
    Memo->Properties()->SetScrollBars(ssNone);
    EXPECT_FALSE(Memo->VScrollBar()->Visible());
}

TEST_F(MemoTest, ShowsTheFirstLineInOtherPlaces) {
    const TcxMemoProperties& properties = *Memo->Properties();
    EXPECT_EQ(properties.DisplayTextOf(QString(300, 'x'), false).size(), 250);
    EXPECT_EQ(properties.DisplayTextOf("one\r\ntwo", false), "one");
    EXPECT_EQ(properties.DisplayTextOf("one\r\ntwo"), "one\r\ntwo");
}

TEST_F(MemoTest, ACellIsAsHighAsItsRows) {
    TPaper paper;
    const auto height = [&](const char* text) {
        const auto data = Memo->Properties()->NewViewData(*Memo->Style(), /*isInplace*/ true);
        return data->MeasureEdit(paper.Canvas, text, {0, 60}).Height;
    };
    EXPECT_GT(height("a long line"), height("a"));
    Memo->Properties()->SetWordWrap(false);
    EXPECT_EQ(height("a long line"), height("a"));
}

TEST_F(MemoTest, ACellMarksThatItsTextGoesOn) {
    const auto picture = [&](bool hasEllipsis) {
        const auto data = Memo->Properties()->NewViewData(*Memo->Style(), /*isInplace*/ true);
        const auto info = Memo->Properties()->NewViewInfo();
        static_cast<TcxCustomTextEditViewData&>(*data).EndEllipsis = hasEllipsis;
        static_cast<TcxCustomTextEditViewData&>(*data).MaxLineCount = 1;
        TPaper paper;
        data->ComputeViewInfo(paper.Canvas, {0, 0, 100, 60}, *info);
        data->ComputeDisplayContent(paper.Canvas, "one\r\ntwo", *info);
        info->RenderTo(paper.Canvas);
        return paper.Bitmap->Image();
    };
    EXPECT_NE(picture(true), picture(false));
}

TEST_F(MemoTest, KeepsTheEntersOfACell) {
    for (const bool wantsReturns : {true, false}) {
        const Owned<TcxMemo> edit(New<TcxMemo>(nullptr, /*isInplace*/ true));
        edit->Properties()->SetWantReturns(wantsReturns);
        edit->SetBounds(220, 10, 100, 60);
        edit->SetParent(Form.get());
        QString host;
        edit->OnKeyDown = [&](QObject*, int& key, TShiftState) { host += key == VK_RETURN ? "down " : ""; };
        edit->OnHostKeyDown = [&](QObject*, int& key, TShiftState) {
            host += key == VK_RETURN ? "host " : "";
        };
        edit->SetEditValue("text");
        std::shared_ptr<TcxCustomEditData> data;
        edit->ActivateInplace(data); // at the start of the text, as the cell showed it
        desktop.Key(VK_RETURN);
        EXPECT_EQ(host, wantsReturns ? "" : "down host ");
        host.clear();
        desktop.Key(VK_RETURN, ssCtrl);
        EXPECT_EQ(edit->Text(), wantsReturns ? "\r\n\r\ntext" : "\r\ntext");
    }
}

TEST_F(MemoTest, MayBeFreedInEachEvent) {
    FreeInEachEvent<TcxMemo>([](TcxMemo& memo) {
        memo.Properties()->SetScrollBars(ssBoth);
        memo.Lines()->Add("line");
    });
}

} // namespace
