#include "Application.h"
#include "Edits.h"
#include "GridDBFixture.h"
#include "Guards.h"
#include "SpeedButtons.h"
#include "cxBlobEditProperties.h"
#include "cxGridSite.h"

namespace {

// Somebody types while a timer, a handler or another window works with the same records. What he types
// belongs to the record that he sees it in.
class ProgramActsTest : public GridDBTableTest {
protected:
    enum TLoading { ByPlaces, ByKeys, Smart, InGridMode, LoadingCount };
    using TActs = std::vector<std::pair<const char*, std::function<void()>>>;

    ProgramActsTest() {
        while (!View->Items().empty())
            Free(View->Items().back());
        for (const char* field : {"name", "city", "id"})
            View->CreateColumn()->DataBinding()->SetFieldName(field);
        Table->TableName = "t";
    }
    void Show(int loading, const char* type = "TEXT") {
        Table->SetActive(false);
        Table->SetFiltered(false);
        View->DataController()->Filter()->SetActive(false);
        View->DataController()->Filter()->ClearItems();
        Base->Execute(QString("DROP TABLE IF EXISTS t;"
                              "CREATE TABLE t (id INTEGER PRIMARY KEY, name %1, city TEXT)")
                          .arg(type));
        if (type == QString("TEXT"))
            Base->Execute("INSERT INTO t (name) VALUES ('Ann'), ('Bob'), ('Cay'), ('Dan')");
        else
            Base->Execute("INSERT INTO t (name) VALUES (NULL), (NULL)");
        Table->IndexFieldNames = loading == InGridMode ? "name" : "";
        TcxDBDataController& data = *View->DataController();
        data.DataModeController()->SetGridMode(loading == InGridMode);
        data.DataModeController()->SetSmartRefresh(loading == Smart);
        data.SetKeyFieldNames(loading == ByKeys || loading == Smart ? "id" : "");
        Open();
        Column(0)->SetSortOrder(loading == InGridMode ? soNone : soAscending);
        desktop.Process();
    }
    void Click(int row) {
        desktop.Click(View->Site()->Handle(), Middle(row, 0));
        desktop.Process();
    }
    void InsertBefore(int row) {
        Click(row);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_INSERT);
    }
    void Write(const char* text) { // over what is in the cell
        desktop.Key('A', ssCtrl);
        desktop.Type(text);
    }
    void GoOn(const char* rest) {
        desktop.Process();
        desktop.Type(rest);
        desktop.Key(VK_RETURN);
    }
    QString File() {
        Table->CheckBrowseMode();
        const auto query = NewOwned<TDbQuery>(nullptr);
        query->SetDatabase(Base.get());
        query->SQL = "SELECT group_concat(x, ' ') FROM (SELECT ifnull(name, '-') AS x FROM t ORDER BY id)";
        query->SetActive(true);
        return query->Fields()[0]->DisplayText();
    }
    void Silently(const std::function<void()>& act) {
        Table->DisableControls();
        act();
        Table->EnableControls();
    }
    void VisitAll() { // and come back
        const QString place = Table->Bookmark();
        for (Table->First(); !Table->Eof(); Table->Next()) {
        }
        if (!place.isEmpty())
            Table->SetBookmark(place);
    }
    void AddAnother() {
        const QString place = Table->Bookmark();
        Table->Append();
        Table->FieldByName("name")->SetValue("New");
        Table->Post();
        if (!place.isEmpty())
            Table->SetBookmark(place);
    }
    TcxGridDBTableView* AddSecondGrid() {
        auto* grid = Add<TcxGrid>({300, 0, 400, 300});
        auto* level = New<TcxGridLevel>(Form.get());
        level->SetParentComponent(grid);
        auto* view = New<TcxGridDBTableView>(Form.get());
        view->SetParentComponent(grid);
        level->SetGridView(view);
        view->CreateColumn()->DataBinding()->SetFieldName("name");
        view->DataController()->SetDataSource(Source.get());
        return view;
    }
};

// "12." is 12 so far, and 5/1 the first of May.
TEST_F(ProgramActsTest, HalfANumberOrDateIsSavedWithoutBeingRewritten) {
    const struct {
        const char *Type, *Editor, *Begun, *Rest, *Whole;
    } words[] = {
        {"FLOAT", "TcxSpinEditProperties", "12.", "5", "- 12.5"},
        {"FLOAT", "TcxSpinEditProperties", "-0.0", "5", "- -0.05"},
        {"FLOAT", "TcxSpinEditProperties", "1.", "50", "- 1.5"},
        {"INTEGER", "TcxSpinEditProperties", "-", "7", "- -7"},
        {"INTEGER", "TcxTextEditProperties", "-", "7", "- -7"},
        {"CURRENCY", "TcxCurrencyEditProperties", "-", "0.05", "- -0.05"},
        {"DATE", "TcxDateEditProperties", "5/1", "7/2024", "- 2024-05-17"},
        {"DATE", "TcxDateEditProperties", "5/17/20", "24", "- 2024-05-17"},
        {"DATE", "TcxDateEditProperties", "5/17/2", "024", "- 2024-05-17"},
        {"TIME", "TcxTimeEditProperties", "1:05:30 ", "PM", "- 13:05:30"},
    };
    const TcxHeldValue<TExceptionEvent> told(&Application(), Application().OnException,
                                             [](QObject*, const Exception&) {});
    for (const bool refreshes : {false, true})
        for (const auto& word : words) {
            SCOPED_TRACE(testing::Message() << refreshes << ' ' << word.Type << ' ' << word.Begun);
            Column(0)->SetPropertiesClassName(word.Editor);
            Show(ByPlaces, word.Type);
            Click(1);
            Write(word.Begun);
            try {
                refreshes ? Table->Refresh() : Table->Post();
            } catch (const Exception&) { // half a word may be refused, but not forgotten
            }
            GoOn(word.Rest);
            QString file = "refused";
            try {
                file = File();
            } catch (const Exception&) {
                Table->Cancel();
            }
            EXPECT_EQ(file, word.Whole) << word.Whole;
        }
}

// The cursor stands at another record meanwhile, which isn't seen to be edited.
TEST_F(ProgramActsTest, TheRowForNewRecordsIsNeverAnotherRecord) {
    const TActs acts = {
        {"edit", [&] { Table->Edit(); }},
        {"other value",
         [&] {
             Table->Edit();
             Table->FieldByName("city")->SetValue("x");
         }},
        {"other value, saved",
         [&] {
             Table->Edit();
             Table->FieldByName("city")->SetValue("x");
             Table->Post();
         }},
    };
    View->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& [name, act] : acts) {
            SCOPED_TRACE(testing::Message() << name << ' ' << loading);
            Show(loading);
            Click(TcxCustomGridRecord::NewItemRow);
            act();
            GoOn("Eva");
            EXPECT_EQ(File(), "Ann Bob Cay Dan Eva");
        }
}

// Nothing is typed there yet.
TEST_F(ProgramActsTest, TheRowForNewRecordsStaysFocusedWhenNobodyIsLedAway) {
    TcxDBDataController& data = *View->DataController();
    const TActs acts = {
        {"nothing, silently", [&] { Silently([] {}); }},
        {"same place", [&] { Table->SetBookmark(Table->Bookmark()); }},
        {"visits all", [&] { Silently([&] { VisitAll(); }); }},
        {"adds one and deletes it, silently",
         [&] {
             Silently([&] {
                 const QString place = Table->Bookmark();
                 Table->Append();
                 Table->FieldByName("name")->SetValue("New");
                 Table->Post();
                 Table->Delete();
                 Table->SetBookmark(place);
             });
         }},
        {"refresh in a bracket",
         [&] {
             TcxDataUpdate update(data);
             Table->Refresh();
             update.Close();
         }},
        {"filter",
         [&] {
             data.Filter()->CreateItemIn(nullptr, Column(2), focGreater, 0, "0");
             data.Filter()->SetActive(true);
         }},
        {"smart refresh",
         [&] { data.DataModeController()->SetSmartRefresh(!data.DataModeController()->SmartRefresh()); }},
        {"size",
         [&] {
             Grid->SetBoundsRect({0, 0, 300, 100});
         }},
        {"column", [&] { View->CreateColumn()->DataBinding()->SetFieldName("city"); }},
    };
    View->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& [name, act] : acts) {
            SCOPED_TRACE(testing::Message() << name << ' ' << loading);
            Grid->SetBoundsRect({0, 0, 400, 300});
            Show(loading);
            Click(TcxCustomGridRecord::NewItemRow);
            act();
            GoOn("Eva");
            EXPECT_EQ(File(), "Ann Bob Cay Dan Eva");
        }
}

// Where nothing is typed any more, or the record at the cursor goes, nobody is led to another one.
TEST_F(ProgramActsTest, TheRowForNewRecordsStaysFocusedWhenARecordGoes) {
    View->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(TcxCustomGridRecord::NewItemRow);
        desktop.Type("Tom");
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
        Table->Delete();
        GoOn("Eva");
        EXPECT_EQ(File(), "Bob Cay Dan Eva");
    }
}

TEST_F(ProgramActsTest, TheRowForNewRecordsStaysFocusedWhenItsRecordIsRefused) {
    View->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Base->Execute("CREATE TRIGGER refuse BEFORE INSERT ON t WHEN new.name = 'Tom'"
                      " BEGIN SELECT RAISE(ABORT, 'no'); END");
        Click(TcxCustomGridRecord::NewItemRow);
        desktop.Type("Tom");
        EXPECT_THROW(Table->Post(), EDatabaseError);
        desktop.Key(VK_ESCAPE);
        desktop.Key(VK_ESCAPE);
        GoOn("Eva");
        EXPECT_EQ(File(), "Ann Bob Cay Dan Eva");
    }
}

// Also before it is saved.
TEST_F(ProgramActsTest, WhatIsWrittenUnseenIsShownAfterwards) {
    const TActs acts = {
        {"edits", [&] { Table->Edit(); }},
        {"adds one", [&] { Table->Insert(); }},
        {"does nothing", [] {}},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const bool isSeen : {false, true})
            for (const auto& [name, act] : acts) {
                SCOPED_TRACE(testing::Message() << name << ' ' << loading << ' ' << isSeen);
                Show(loading);
                Click(1);
                desktop.Type("Z");
                if (isSeen)
                    act();
                Silently([&] {
                    if (!isSeen)
                        act();
                    Table->FieldByName("city")->SetValue("Rome");
                });
                desktop.Process();
                EXPECT_EQ(VarToStr(View->Controller().FocusedRecord().ValueFor(1)), "Rome");
                Table->Cancel();
            }
}

// He comes to it from the row for new records, where he has heard nothing of it.
TEST_F(ProgramActsTest, ARecordThatIsEditedInAnotherGridIsShownAsItIs) {
    const TcxGridDBTableView* other = AddSecondGrid();
    View->OptionsView()->SetNewItemRow(true);
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(TcxCustomGridRecord::NewItemRow);
        const auto layout = other->Layout();
        const TRect ann = layout->CellBounds(layout->Rows[0], layout->Items[0]);
        desktop.Click(other->Site()->Handle(), ann.TopLeft() + TPoint{5, 5});
        desktop.Key('A', ssCtrl);
        desktop.Type("Al");
        View->Site()->SetFocus();
        desktop.Key(VK_DOWN);
        desktop.Process();
        EXPECT_EQ(VarToStr(View->Controller().FocusedRecord().ValueFor(0)), "Al");
    }
}

// The new one goes as he leaves it, and the others move up.
TEST_F(ProgramActsTest, AClickInAnotherGridIsForTheRecordThatWasSeen) {
    const TcxGridDBTableView* other = AddSecondGrid();
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        InsertBefore(0);
        desktop.Process();
        const auto layout = other->Layout();
        const TRect last = layout->CellBounds(*layout->PlaceOfRow(4), layout->Items[0]);
        desktop.Click(other->Site()->Handle(), last.TopLeft() + TPoint{5, 5});
        EXPECT_EQ(VarToStr(other->Controller().FocusedRecord().ValueFor(0)), "Dan");
    }
}

TEST_F(ProgramActsTest, TheRowForNewRecordsStaysFocusedBesideAnotherGrid) {
    View->OptionsView()->SetNewItemRow(true);
    AddSecondGrid();
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(TcxCustomGridRecord::NewItemRow);
        Table->Refresh();
        GoOn("Eva");
        EXPECT_EQ(File(), "Ann Bob Cay Dan Eva");
    }
}

// Where nothing was typed yet.
TEST_F(ProgramActsTest, AGridInItsRowForNewRecordsShowsWhatIsTypedInAnother) {
    View->OptionsView()->SetNewItemRow(true);
    const TcxGridDBTableView* second = AddSecondGrid();
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(TcxCustomGridRecord::NewItemRow);
        second->Site()->SetFocus();
        desktop.Type("Amy");
        desktop.Key(VK_DOWN);
        EXPECT_EQ(File(), "Amy Bob Cay Dan");
        EXPECT_EQ(View->DataController()->DisplayTextAt(0, 0), "Amy");
    }
}

// Somebody else's record has come before his.
TEST_F(ProgramActsTest, TypesOnBesideAnotherGrid) {
    AddSecondGrid();
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(1);
        Write("Ze");
        Base->Execute("INSERT INTO t (name) VALUES ('Ada')");
        Table->Refresh();
        GoOn("d");
        EXPECT_EQ(File(), "Ann Zed Cay Dan Ada");

        Show(loading);
        InsertBefore(1);
        desktop.Process(); // both show it
        Table->Refresh();
        GoOn("Eva");
        EXPECT_EQ(File(), "Ann Bob Cay Dan Eva");
    }
}

// He has pressed Insert and is about to type.
TEST_F(ProgramActsTest, ANewRecordThatIsStillEmptyIsntExchangedForItsNeighbour) {
    TcxDBDataController& data = *View->DataController();
    const TActs acts = {
        {"refresh", [&] { Table->Refresh(); }},
        {"dataset's filter options",
         [&] { Table->SetFilterOptions(Table->FilterOptions() ^ foCaseInsensitive); }},
        {"search in vain", [&] { Table->Locate("name", "Nobody"); }},
        {"filter",
         [&] {
             data.Filter()->CreateItemIn(nullptr, Column(2), focGreater, 0, "0");
             data.Filter()->SetActive(true);
         }},
        {"column", [&] { View->CreateColumn()->DataBinding()->SetFieldName("city"); }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const char* editor : {"", "open", "always open"})
            for (const auto& [name, act] : acts) {
                SCOPED_TRACE(testing::Message() << name << ' ' << loading << ' ' << editor);
                View->OptionsBehavior()->AlwaysShowEditor = editor == QString("always open");
                Show(loading);
                Click(1);
                if (!*editor)
                    desktop.Key(VK_ESCAPE);
                desktop.Key(VK_INSERT);
                act();
                GoOn("Eva");
                EXPECT_EQ(File(), "Ann Bob Cay Dan Eva");
            }
}

// Wherever he has gone in it.
TEST_F(ProgramActsTest, BeginsAnEmptyNewRecordAgain) {
    Form->SetBounds(100, 100, 600, 400);
    auto* button = Add<TSpeedButton>({400, 50, 500, 80});
    button->OnClick = [this](QObject*) { Table->Append(); };
    const TActs ways = {
        {"by keys",
         [] {
             for (const int key : {VK_INSERT, VK_RIGHT, VK_LEFT, VK_RETURN, VK_RETURN})
                 desktop.Key(key);
         }},
        {"by a click",
         [&] {
             desktop.Key(VK_INSERT);
             Click(View->DataController()->CurrentRowIndex());
         }},
        {"by a button of the form",
         [&] {
             desktop.Click(Form->Handle(), {450, 65});
         }},
        {"though he clicks where there is nothing",
         [&] {
             desktop.Key(VK_INSERT);
             desktop.Process();
             desktop.Click(Form->Handle(), {450, 200});
         }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& [name, way] : ways) {
            SCOPED_TRACE(testing::Message() << name << ' ' << loading);
            Show(loading);
            Click(1);
            desktop.Key(VK_ESCAPE);
            way();
            desktop.Process(); // he sees it
            Table->Refresh();
            GoOn("Eva");
            EXPECT_EQ(File(), "Ann Bob Cay Dan Eva");
        }
}

TEST_F(ProgramActsTest, TypesOnInANewRecordThatIsSaved) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        InsertBefore(1);
        Write("Ze");
        Table->Post();
        GoOn("d");
        EXPECT_EQ(File(), "Ann Bob Cay Dan Zed");
    }
}

// As by two shortcuts of the form.
TEST_F(ProgramActsTest, TypesIntoANewRecordAfterHisOwnHasGone) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(1);
        Write("Ze");
        Table->Delete();
        Table->Append();
        GoOn("Eva");
        EXPECT_EQ(File(), "Ann Cay Dan Eva");
    }
}

TEST_F(ProgramActsTest, AnEditorThatIsAlwaysShownComesBackWhenTheUserGoesOn) {
    View->OptionsBehavior()->AlwaysShowEditor = true;
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(1);
        Write("Ze");
        Table->Delete();
        EXPECT_FALSE(View->Controller().Editing().Edit());
        desktop.Key(VK_DOWN);
        EXPECT_TRUE(View->Controller().Editing().Edit());

        Show(loading);
        Click(1);
        Table->Delete();
        GoOn("Eva");
        EXPECT_EQ(File(), "Ann Eva Dan");
    }
}

// Whatever ends an edit asks the editors first, also while they aren't to show anything.
TEST_F(ProgramActsTest, WhatIsTypedIsSavedWhileTheControlsAreDisabled) {
    const TActs acts = {
        {"save", [&] { Table->CheckBrowseMode(); }},
        {"refresh", [&] { Table->Refresh(); }},
        {"visits all", [&] { VisitAll(); }},
        {"adds another", [&] { AddAnother(); }},
        {"filter",
         [&] {
             Table->SetFilter("id > 0");
             Table->SetFiltered(true);
         }},
        {"reopens",
         [&] {
             Table->SetActive(false);
             Table->SetActive(true);
         }},
        {"begins another", [&] { Table->Append(); }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const bool isNew : {false, true})
            for (const auto& [name, act] : acts) {
                SCOPED_TRACE(testing::Message() << name << ' ' << loading << ' ' << isNew);
                Show(loading);
                isNew ? InsertBefore(1) : Click(1);
                Write("Zed");
                Silently(act);
                const QString file = File();
                EXPECT_TRUE(file.startsWith(isNew ? "Ann Bob Cay Dan Zed" : "Ann Zed Cay Dan"))
                    << qPrintable(file);
            }
}

// The saved one is sorted to the end, so that the next one has its row.
TEST_F(ProgramActsTest, TheEditorDoesntStayOverAnotherRecordInTheSameRow) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        InsertBefore(1);
        desktop.Type("Ze");
        View->DataController()->FocusNextRow();
        desktop.Process();
        const TcxCustomEdit* edit = View->Controller().Editing().Edit();
        EXPECT_TRUE(!edit || edit->DisplayText() == VarToStr(View->Controller().FocusedRecord().ValueFor(0)));
        desktop.Type("d");
        EXPECT_FALSE(File().startsWith("Ann Zed")) << qPrintable(File());
    }
}

// Both have no note yet. He writes one in the box that dropped down.
TEST_F(ProgramActsTest, AnOpenEditorBelongsToARecordNotToAValue) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Column(1)->SetPropertiesClassName("TcxBlobEditProperties");
        static_cast<TcxBlobEditProperties*>(Column(1)->Properties())->SetBlobEditKind(bekMemo);
        Show(loading);
        Base->Execute("UPDATE t SET city = 'Rome'");
        Table->Refresh();
        desktop.Process();
        desktop.Click(View->Site()->Handle(), Middle(1, 1));
        desktop.Key(VK_DOWN, ssAlt);
        desktop.Type("Ze");
        Table->Next();
        desktop.Process();
        desktop.Type("d");
        desktop.Key(VK_RETURN, ssCtrl);
        Table->CheckBrowseMode();
        EXPECT_FALSE(VarToStr(Table->Lookup("id", 3, "city")).contains("Ze"));
        EXPECT_TRUE(VarToStr(Table->Lookup("id", 2, "city")).contains("Ze"));
    }
}

TEST_F(ProgramActsTest, WhatIsTypedInADroppedDownBoxIsKept) {
    const TActs acts = {
        {"refresh", [&] { Table->Refresh(); }},
        {"save", [&] { Table->CheckBrowseMode(); }},
        {"next", [&] { Table->Next(); }},
        {"visits all", [&] { VisitAll(); }},
    };
    Column(1)->SetPropertiesClassName("TcxBlobEditProperties");
    static_cast<TcxBlobEditProperties*>(Column(1)->Properties())->SetBlobEditKind(bekMemo);
    for (const bool isNew : {false, true})
        for (const auto& [name, act] : acts) {
            SCOPED_TRACE(testing::Message() << name << ' ' << isNew);
            View->OptionsView()->SetNewItemRow(isNew);
            Show(ByPlaces);
            Base->Execute("UPDATE t SET city = name");
            Table->Refresh();
            desktop.Process();
            desktop.Click(View->Site()->Handle(),
                          Middle(isNew ? int(TcxCustomGridRecord::NewItemRow) : 1, 1));
            desktop.Key(VK_DOWN, ssAlt);
            desktop.Type("Ze");
            act();
            desktop.Process();
            desktop.Type("d");
            desktop.Key(VK_RETURN, ssCtrl);
            Table->CheckBrowseMode();
            EXPECT_TRUE(VarToStr(Table->Lookup("id", isNew ? 5 : 2, "city")).contains("Ze"));
        }
}

// As who adds up a column or writes a log does.
TEST_F(ProgramActsTest, TypesOnWhereTheProgramComesBack) {
    const TActs acts = {
        {"visits all", [&] { VisitAll(); }},
        {"visits all, silently", [&] { Silently([&] { VisitAll(); }); }},
        {"adds another", [&] { AddAnother(); }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& [name, act] : acts) {
            SCOPED_TRACE(testing::Message() << name << ' ' << loading);
            Show(loading);
            Click(1);
            Write("Ze");
            act();
            GoOn("d");
            EXPECT_TRUE(File().startsWith("Ann Zed Cay Dan")) << qPrintable(File());
        }
}

TEST_F(ProgramActsTest, TypesWhereTheProgramHasLedHim) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(1);
        Write("Zed");
        Table->First();
        GoOn("Eva");
        EXPECT_EQ(File(), "Eva Zed Cay Dan");
    }
}

// His record isn't shown any more.
TEST_F(ProgramActsTest, TheRestOfAWordDoesntReplaceAnotherName) {
    const TActs acts = {
        {"filter",
         [&] {
             Table->SetFilter("name < 'X'");
             Table->SetFiltered(true);
         }},
        {"reopens",
         [&] {
             Table->SetActive(false);
             Table->SetActive(true);
         }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& [name, act] : acts) {
            SCOPED_TRACE(testing::Message() << name << ' ' << loading);
            Show(loading);
            Click(1);
            Write("Ze");
            act();
            GoOn("d");
            EXPECT_TRUE(File().startsWith("Ann Ze")) << qPrintable(File());
        }
}

// The program prepares it for him.
TEST_F(ProgramActsTest, ARecordIsShownWhereItIsThoughItsEditingBeganUnseen) {
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const bool wasEditing : {false, true}) {
            SCOPED_TRACE(testing::Message() << loading << wasEditing);
            Show(loading);
            if (wasEditing)
                Table->Edit();
            Silently([&] {
                Table->Locate("id", 3);
                Table->Edit();
                Table->FieldByName("city")->SetValue("Oslo");
            });
            Table->FieldByName("city")->SetValue("Rome");
            desktop.Process();
            QStringList shown;
            for (int record = 0; record < View->DataController()->StoredRecordCount(); ++record)
                shown << View->DataController()->DisplayTextAt(record, 0);
            EXPECT_EQ(shown.join(' '), "Ann Bob Cay Dan");
        }
}

TEST_F(ProgramActsTest, WhatIsTypedIsSavedThoughItsEditingBeganUnseen) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(1);
        Silently([&] { Table->Edit(); });
        Write("Eva");
        Silently([&] { Table->Post(); });
        EXPECT_EQ(File(), "Ann Eva Cay Dan");
    }
}

TEST_F(ProgramActsTest, DeletingAnotherRecordLeavesTheFocus) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(1);
        Write("Ze");
        Table->DeleteRecords({"4"});
        GoOn("d");
        EXPECT_EQ(File(), "Ann Zed Cay");
    }
}

TEST_F(ProgramActsTest, WhatIsTypedOutlastsAChangeOfItsColumn) {
    TcxDBDataController& data = *View->DataController();
    const TActs acts = {
        {"sum", [&] { data.Summary()->FooterSummaryItems()->AddItem(Column(0), skCount); }},
        {"editor", [&] { Column(0)->SetPropertiesClassName("TcxMaskEditProperties"); }},
        {"editor's setting",
         [&] { static_cast<TcxCustomTextEditProperties*>(Column(0)->Properties())->SetMaxLength(9); }},
        {"editing not allowed", [&] { Column(0)->Options()->SetEditing(false); }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const bool isNew : {false, true})
            for (const auto& [name, act] : acts) {
                SCOPED_TRACE(testing::Message() << name << ' ' << loading << ' ' << isNew);
                data.Summary()->FooterSummaryItems()->Clear();
                Column(0)->SetPropertiesClassName("TcxTextEditProperties");
                Column(0)->Options()->SetEditing(true);
                Show(loading);
                isNew ? InsertBefore(1) : Click(1);
                Write("Ze");
                act();
                GoOn("d");
                const QString word = Column(0)->Options()->Editing() ? "Zed" : "Ze";
                EXPECT_EQ(File(), isNew ? "Ann Bob Cay Dan " + word : "Ann " + word + " Cay Dan");
            }
}

TEST_F(ProgramActsTest, WhatAFieldDoesntTakeAnyMoreStaysInItsCell) {
    Show(ByPlaces);
    Click(1);
    Write("Ze");
    Table->FieldByName("name")->ReadOnly = true;
    desktop.Answer(IDOK);
    GoOn("d");
    EXPECT_EQ(desktop.MessageBoxes.size(), 1U);
    ASSERT_TRUE(View->Controller().Editing().Edit());
    EXPECT_EQ(View->Controller().Editing().Edit()->DisplayText(), "Zed");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(File(), "Ann Bob Cay Dan");
}

// The handler has begun a new record, into which he types on.
TEST_F(ProgramActsTest, ClosingSavesANewRecordThatAHandlerBegan) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        Click(1);
        desktop.Key('A', ssCtrl);
        View->OnEditChanged = [&](TcxCustomGridTableView*, TcxCustomGridTableItem*) {
            View->OnEditChanged = {};
            Table->Append();
        };
        desktop.Type("Z");
        desktop.Type("Eva");
        desktop.CloseWindow(Form->Handle());
        EXPECT_EQ(File(), "Ann Z Cay Dan Eva");
    }
}

TEST_F(ProgramActsTest, WhatIsTypedStaysWhenItsColumnGoes) {
    Show(ByPlaces);
    Click(1);
    Write("Zed");
    Free(Column(0));
    EXPECT_EQ(File(), "Ann Zed Cay Dan");
}

// The dataset holds only those of one master, as in grid mode it has to.
TEST_F(ProgramActsTest, NewDetailsInGridModeBelongToTheirMaster) {
    Base->Execute("CREATE TABLE hands (id INTEGER PRIMARY KEY, who INTEGER, note TEXT);"
                  "INSERT INTO hands (who, note) VALUES (1, 'a'), (2, 'b')");
    const auto hands = NewOwned<TDbTable>(nullptr);
    const auto source = NewOwned<TDataSource>(nullptr);
    hands->SetDatabase(Base.get());
    hands->TableName = "hands";
    hands->SetFilter("who = 1");
    hands->SetFiltered(true);
    hands->SetActive(true);
    source->SetDataSet(hands.get());
    auto* level = New<TcxGridLevel>(Form.get());
    level->SetParentComponent(View->Level());
    auto* detail = New<TcxGridDBTableView>(Form.get());
    detail->SetParentComponent(Grid);
    level->SetGridView(detail);
    detail->CreateColumn()->DataBinding()->SetFieldName("note");
    detail->DataController()->SetKeyFieldNames("id");
    detail->DataController()->SetMasterKeyFieldNames("id");
    detail->DataController()->SetDetailKeyFieldNames("who");
    detail->DataController()->DataModeController()->SetGridMode(true);
    detail->DataController()->SetDataSource(source.get());
    Show(ByKeys);
    Click(0);
    for (const int key : {VK_ESCAPE, VK_ADD, VK_DOWN, VK_INSERT})
        desktop.Key(key);
    desktop.Type("won");
    desktop.CloseWindow(Form->Handle());
    hands->CheckBrowseMode();
    hands->SetFiltered(false);
    EXPECT_EQ(hands->Lookup("note", "won", "who"), TVariant(1));
    Form.reset();
}

// He has written into an empty cell, and the next record has none filled either.
TEST_F(ProgramActsTest, TheRestOfAWordIsntForANeighbourThatLooksAlike) {
    desktop.ClipboardContent.Text = "me";
    const TActs acts = {
        {"delete", [&] { Table->Delete(); }},
        {"delete by bookmark", [&] { Table->DeleteRecords({Table->Bookmark()}); }},
        {"delete after a click into the text",
         [&] {
             desktop.Click(View->Site()->Handle(), Middle(1, 1));
             Table->Delete();
         }},
        {"delete, and the mouse moves",
         [&] {
             Table->Delete();
             desktop.MoveTo(View->Site()->Handle(), Middle(0, 0));
         }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const auto& [name, act] : acts) {
            SCOPED_TRACE(testing::Message() << name << ' ' << loading);
            Show(loading);
            desktop.Click(View->Site()->Handle(), Middle(1, 1));
            desktop.Type("Ro");
            act();
            desktop.Key('V', ssCtrl);
            GoOn("9me");
            EXPECT_EQ(File(), "Ann Cay Dan");
            EXPECT_EQ(Table->Lookup("id", 3, "city"), TVariant::Null());
        }
}

// Whoever presses a button or the keys of a command, or comes back from elsewhere, has seen where he is.
TEST_F(ProgramActsTest, TypesWhereTheFocusIsAfterAnythingElse) {
    Form->SetBounds(100, 100, 600, 400);
    auto* edit = Add<TEdit>({400, 0, 500, 30});
    auto* button = Add<TSpeedButton>({400, 50, 500, 80});               // which leaves the focus where it is
    button->OnMouseDown = [&](auto...) { View->Site()->Invalidate(); }; // he sees all anew before the release
    const auto press = [&](const std::function<void()>& act) {
        button->OnClick = [&](QObject*) { act(); };
        desktop.Click(Form->Handle(), {450, 65});
        desktop.Process();
    };
    const auto pressKey = [&](int key, TShiftState shift, const std::function<void()>& act) {
        button->OnClick = [&](QObject*) { act(); };
        desktop.Key(key, shift);
        desktop.Process();
    };
    button->SetCaption("&Go");
    auto* menu = New<TMainMenu>(Form.get());
    auto* item = New<TMenuItem>(Form.get());
    item->SetShortCutText("Ctrl+D");
    item->OnClick = [&](QObject*) { button->Click(); };
    menu->Items()->Add(item);
    Form->SetMenu(menu);
    Form->KeyPreview = true;
    Form->OnKeyDown = [&](QObject*, int& key, TShiftState) {
        if (key != VK_F1 + 7)
            return;
        key = 0;
        button->Click();
    };
    const auto remove = [&] { Table->Delete(); };
    const auto cancel = [&] {
        if (Table->IsEditing())
            Table->Cancel();
    };
    const TActs ways = {
        {"to an edit and back",
         [&] {
             desktop.Click(edit->Handle(), {5, 5});
             desktop.Process();
             cancel();
             View->Site()->SetFocus();
         }},
        {"delete", [&] { press(remove); }},
        {"delete by the letter of a button", [&] { pressKey('G', ssAlt, remove); }},
        {"delete by a menu's keys", [&] { pressKey('D', ssCtrl, remove); }},
        {"delete by a key of the form", [&] { pressKey(VK_F1 + 7, {}, remove); }},
        {"cancel", [&] { press(cancel); }},
        {"deleted, then next",
         [&] {
             Table->Delete();
             press([&] { Table->Next(); });
         }},
    };
    for (int loading = 0; loading < LoadingCount; ++loading)
        for (const bool isNew : {false, true})
            for (const char* begun : {"", "Ze"})
                for (const auto& [name, way] : ways) {
                    SCOPED_TRACE(testing::Message() << name << ' ' << loading << ' ' << isNew << begun);
                    Show(loading);
                    isNew ? InsertBefore(1) : Click(1);
                    desktop.Type(begun);
                    way();
                    const TVariant id = View->Controller().FocusedRecord().ValueFor(2);
                    Write("Eva");
                    Table->CheckBrowseMode();
                    EXPECT_EQ(Table->Lookup("id", id, "name"), TVariant("Eva"));
                }
}

// As letters do, what an input method makes begins the record that others have taken back, or goes with it.
TEST_F(ProgramActsTest, ComposedTextsGoWhereLettersDo) {
    for (int loading = 0; loading < LoadingCount; ++loading) {
        SCOPED_TRACE(loading);
        Show(loading);
        InsertBefore(1);
        Table->Refresh();
        desktop.Process();
        desktop.Compose("한");
        desktop.Compose({.Typed = "한"});
        EXPECT_EQ(File(), "Ann Bob Cay Dan 한");

        Show(loading);
        Click(1);
        Write("Ze");
        Table->Delete();
        desktop.Process();
        desktop.Compose("한");
        desktop.Compose({.Typed = "한"});
        EXPECT_EQ(File(), "Ann Cay Dan");
    }
}

} // namespace
