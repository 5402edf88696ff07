#include "GridFixture.h"
#include "Screen.h"
#include "cxFilterControlDialog.h"

#include <QFile>
#include <QTemporaryDir>

namespace {

class FilterBuilderDialogTest : public GridTest {
protected:
    FilterBuilderDialogTest() {
        Fill(6); // numbers 0, 5, 4, 3, 2, 1
        Data().Filter()->CreateItemIn(nullptr, Number.data(), focGreater, 2, "2");
        Show();
    }

    static TfmFilterControlDialog* Dialog() {
        return qobject_cast<TfmFilterControlDialog*>(Screen().ActiveForm());
    }
    // Each step is taken when the dialog waits for the next.
    void Customize(std::vector<std::function<void()>> steps) {
        for (const auto& step : steps)
            desktop.Then(step);
        const TRect button = Table->Layout()->FilterCustomizeButton;
        desktop.Click(Site(), {(button.Left + button.Right) / 2, (button.Top + button.Bottom) / 2});
        EXPECT_FALSE(Dialog());
    }
    static void Click(const char* name) {
        desktop.Click(static_cast<TWinControl*>(Dialog()->FindComponent(name))->Handle(), {5, 5});
    }
    QString Caption() const { return Data().Filter()->BuildCaption(); }
    static void TypeValue(const QString& text) { // of the first condition
        desktop.Key(VK_DOWN);
        desktop.Key(VK_RIGHT);
        desktop.Key(VK_RIGHT);
        desktop.Type(text);
    }
};

} // namespace

TEST_F(FilterBuilderDialogTest, AppliesWhatIsBuiltByKeys) {
    Customize({[] { TypeValue("3"); }, [] { desktop.Key(VK_RETURN); }, [] { desktop.Key('A', ssAlt); },
               [this] {
                   EXPECT_EQ(Caption(), "(Number > 3)");
                   EXPECT_EQ(Data().RowTotal(), 2);
                   desktop.Key(VK_INSERT);
               },
               [] { desktop.Key(VK_ESCAPE); }});
    EXPECT_EQ(Caption(), "(Number > 3)");
}

TEST_F(FilterBuilderDialogTest, TellsWhenItIsShown) {
    QList<QObject*> shown;
    Table->OnFilterControlDialogShow = [&](QObject* sender) { shown << sender; };
    Customize({[&] {
        EXPECT_EQ(shown, QList<QObject*>{Dialog()});
        desktop.Key(VK_ESCAPE);
    }});
    EXPECT_EQ(shown.size(), 1);
}

TEST_F(FilterBuilderDialogTest, StaysOpenUntilItsFilterIsApplied) {
    desktop.Answer(1);
    Customize({[] { TypeValue("abc"); }, [] { Click("btOk"); },
               [this] {
                   ASSERT_TRUE(Dialog());
                   EXPECT_EQ(desktop.MessageBoxes.back().Text, "Invalid value");
                   EXPECT_EQ(Caption(), "(Number > 2)");
                   desktop.Key(VK_ESCAPE); // the editor
               },
               [] {
                   ASSERT_TRUE(Dialog());
                   Click("btOk");
               }});
    EXPECT_EQ(desktop.MessageBoxes.size(), 1u);
    EXPECT_TRUE(Data().Filter()->Active());
    EXPECT_EQ(Data().RowTotal(), 3);
}

// What is built there couldn't be applied, and the record not be mended.
TEST_F(FilterBuilderDialogTest, OpensOnlyOnceTheEditedRecordIsSaved) {
    Data().OnBeforePost = [](QObject*) { throw Exception("not saved"); };
    const std::function<void()> ways[] = {[&] { Table->Filtering()->CustomizeFilter(); },
                                          [&] { Table->Filtering()->CustomizeFilter(*Number); }};
    Table->Site()->SetFocus();
    Table->Controller().MoveFocusToRow(0);
    Table->Controller().PutFocusedItem(Name);
    desktop.Type("New");
    for (const auto& open : ways) {
        EXPECT_THROW(open(), Exception);
        EXPECT_EQ(Data().DisplayTextAt(0, 0), "New");
        EXPECT_TRUE(Data().Editing().InEditState());
    }
    Data().OnBeforePost = nullptr;
    for (const auto& open : ways) {
        desktop.Then([] { desktop.Key(VK_ESCAPE); });
        open();
        EXPECT_FALSE(Data().Editing().InEditState());
    }
}

TEST_F(FilterBuilderDialogTest, KeepsFiltersInFiles) {
    const QTemporaryDir folder;
    const QString good = folder.filePath("good.flt"), broken = folder.filePath("broken.flt");
    const auto filter = [] { return Dialog()->Control()->GetFilterCaption(); };
    desktop.AnswerFile({good});
    desktop.AnswerFile({broken});
    desktop.AnswerFile({good});
    desktop.Answer(1);
    Customize({[&] {
                   EXPECT_EQ(Dialog()->Text(), "Filter builder - [untitled.flt]");
                   Click("btSave");
               },
               [&] {
                   EXPECT_EQ(Dialog()->Text(), "Filter builder - [" + good + "]");
                   QFile file(good);
                   ASSERT_TRUE(file.open(QFile::ReadOnly));
                   const QByteArray bytes = file.readAll();
                   QFile part(broken);
                   ASSERT_TRUE(part.open(QFile::WriteOnly));
                   part.write(bytes.chopped(3));
                   part.close();
                   Click("btOpen");
               },
               [&] {
                   EXPECT_EQ(desktop.MessageBoxes.size(), 1u);
                   EXPECT_EQ(filter(), "(Number > 2)");
                   EXPECT_EQ(Dialog()->Text(), "Filter builder - [" + good + "]");
                   Dialog()->Control()->Clear();
                   EXPECT_EQ(filter(), "");
                   Click("btOpen");
               },
               [&] {
                   EXPECT_EQ(filter(), "(Number > 2)");
                   Click("btCancel");
               }});
    EXPECT_EQ(desktop.FileDialogs.size(), 3u);
    EXPECT_FALSE(Data().Filter()->Active());
}

TEST_F(FilterBuilderDialogTest, ComesBackWhereItWas) {
    TRect bounds;
    const auto closeAt = [&](const TRect& place) {
        Customize({[&, place] {
            bounds = Dialog()->BoundsRect();
            Dialog()->SetBoundsRect(place);
            desktop.Key(VK_ESCAPE);
        }});
        return bounds;
    };
    const TRect there = TRect::Bounds(30, 40, 600, 300);
    closeAt(there);
    EXPECT_EQ(closeAt(TRect::Bounds(5000, -3000, 600, 300)), there);
    const TRect pulled = closeAt(there);
    EXPECT_EQ(pulled.Intersected(Screen().WorkAreaRect()), pulled);
    EXPECT_EQ(pulled.Width(), 600);
}

TEST_F(FilterBuilderDialogTest, OutlivesItsTable) {
    const std::function<void()> deeds[] = {[this] { Free(Number.data()); }, [this] { Free(Table.data()); },
                                           [this] { Free(Grid.data()); }};
    for (const auto& deed : deeds) {
        if (&deed == deeds)
            desktop.Answer(1); // its condition can't be told any more
        Customize({[] { TypeValue("4"); }, deed, [] { Click("btApply"); }, [] { Click("btCancel"); }});
        MakeForm();
        MakeGrid();
        Fill(6);
        Data().Filter()->CreateItemIn(nullptr, Number.data(), focGreater, 2, "2");
        Show();
    }
}
