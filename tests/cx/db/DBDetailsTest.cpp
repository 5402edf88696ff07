#include "Handlers.h"
#include "Teams.h"

#include <gtest/gtest.h>

namespace {

TEST(DBDetails, EachMasterShowsItsOwn) {
    for (const auto& [byQuery, gridMode] : {std::pair(false, false), {true, false}, {true, true}}) {
        SCOPED_TRACE(testing::Message() << byQuery << gridMode);
        TTeams teams(byQuery);
        teams.Pattern->DataModeController()->SetGridMode(gridMode);
        for (int record = 0; record < 3; ++record)
            teams.Master->Details().ExpandDetails(record, true);
        EXPECT_EQ(teams.Master->Detail(0)->Shown().remove('*'), "1:Ann 3:Cid");
        EXPECT_EQ(teams.Master->Detail(1)->Shown().remove('*'), "2:Bob 4:Dot");
        EXPECT_EQ(teams.Master->Detail(2)->Shown(), "");
        EXPECT_EQ(teams.Master->Shown().remove('*'), "7:Reds 8:Blues 9:Greys");
    }
}

// The query has been opened for another master since, and its rows have the same numbers.
TEST(DBDetails, TextsThatAreNoValuesAreThoseOfTheirOwnMaster) {
    TTeams teams(true);
    teams.Query->SetActive(false);
    teams.Base->Execute("ALTER TABLE players ADD born DATE; UPDATE players SET born = 'soon' WHERE id = 2");
    teams.Query->SQL = "SELECT id, team, born AS name FROM players WHERE team = :team";
    teams.Query->SetActive(true);
    for (int record = 0; record < 2; ++record)
        teams.Master->Details().ExpandDetails(record, true);
    TBoundTable &reds = *teams.Master->Detail(0), &blues = *teams.Master->Detail(1);
    EXPECT_EQ(blues.DisplayTextAt(0, 1), "soon");
    EXPECT_EQ(reds.DisplayTextAt(0, 1), "");
    teams.Base->Execute("INSERT INTO players VALUES (-1, 7, 'Zoe', 'now')");
    ASSERT_TRUE(reds.MoveToRow(1));
    EXPECT_EQ(reds.DisplayTextAt(0, 1), "");
}

TEST(DBDetails, OfAQueryGoWhenItHasNoneAnyMore) {
    TTeams teams(true);
    teams.Master->Details().ExpandDetails(0, true);
    EXPECT_EQ(teams.Master->Detail(0)->StoredRecordCount(), 2);
    teams.Base->Execute("DELETE FROM players WHERE team = 7");
    teams.Query->Refresh();
    EXPECT_EQ(teams.Master->Detail(0)->StoredRecordCount(), 0);
}

TEST(DBDetails, ARecordIsEditedWhereItIsShown) {
    TTeams teams(false);
    teams.Master->Details().ExpandDetails(0, true);
    teams.Master->Details().ExpandDetails(1, true);
    TBoundTable &reds = *teams.Master->Detail(0), &blues = *teams.Master->Detail(1);
    ASSERT_TRUE(reds.MoveToRow(1));
    EXPECT_EQ(reds.Shown(), "1:Ann *3:Cid");
    EXPECT_EQ(blues.Shown(), "2:Bob 4:Dot");
    EXPECT_TRUE(reds.Editing().PutEditValue(1, "Cleo", TcxEditedForm::Value));
    reds.Editing().PostEditing();
    EXPECT_EQ(reds.Shown(), "1:Ann *3:Cleo");

    ASSERT_TRUE(blues.MoveToRow(0));
    EXPECT_EQ(reds.Shown(), "1:Ann 3:Cleo");
    EXPECT_EQ(teams.Master->CurrentRowIndex(), 1); // it goes along
    blues.Editing().AppendNew();
    EXPECT_TRUE(blues.Editing().PutEditValue(1, "Eve", TcxEditedForm::Value));
    EXPECT_EQ(reds.StoredRecordCount(), 2);
    blues.Editing().PostEditing();
    EXPECT_EQ(blues.Shown(), "2:Bob 4:Dot *5:Eve");
    EXPECT_EQ(reds.Shown(), "1:Ann 3:Cleo");
    blues.Editing().DeleteFocusedRow();
    EXPECT_EQ(blues.Shown().remove('*'), "2:Bob 4:Dot");
}

TEST(DBDetails, ADetailQueryIsOpenedOnceForEachMaster) {
    TTeams teams(true);
    struct TLink : TDataLink {
        int Openings = 0;
        void ActiveChanged() override { Openings += Active(); }
    } link;
    link.SetDataSource(teams.PlayersSource.get());
    link.Openings = 0;
    teams.Master->Details().ExpandDetails(0, true);
    TBoundTable& reds = *teams.Master->Detail(0);
    EXPECT_EQ(link.Openings, 1);
    ASSERT_TRUE(reds.MoveToRow(1));
    EXPECT_EQ(link.Openings, 1);
    teams.Master->Details().ExpandDetails(1, true);
    TBoundTable& blues = *teams.Master->Detail(1);
    EXPECT_EQ(link.Openings, 2);
    ASSERT_TRUE(blues.MoveToRow(1));
    EXPECT_EQ(blues.Shown(), "2:Bob *4:Dot");
    EXPECT_EQ(reds.Shown(), "1:Ann 3:Cid");
    EXPECT_EQ(link.Openings, 2);
    ASSERT_TRUE(reds.MoveToRow(0));
    EXPECT_EQ(reds.Shown(), "*1:Ann 3:Cid");
    EXPECT_EQ(blues.Shown(), "2:Bob 4:Dot");
    EXPECT_EQ(link.Openings, 3);
}

// Which numbers the rows anew when it is opened for another master meanwhile.
TEST(DBDetails, OfAQueryAreThoseThatWereSeenThoughOthersWrite) {
    TTeams teams(true);
    for (const int record : {1, 0})
        teams.Master->Details().ExpandDetails(record, true);
    TBoundTable &reds = *teams.Master->Detail(0), &blues = *teams.Master->Detail(1);
    ASSERT_TRUE(reds.MoveToRow(0));
    teams.Base->Execute("INSERT INTO players VALUES (-1, 7, 'Zoe')");
    for (const bool comesBack : {false, true}) {
        SCOPED_TRACE(comesBack);
        if (comesBack) {
            ASSERT_TRUE(blues.MoveToRow(0));
        }
        ASSERT_TRUE(reds.MoveToRow(0));
        EXPECT_EQ(reds.Shown(), "*1:Ann 3:Cid");
        ASSERT_TRUE(reds.MoveToRow(1));
        EXPECT_EQ(reds.Shown(), "1:Ann *3:Cid");
        EXPECT_EQ(teams.Query->FieldByName("name")->Value(), TVariant("Cid"));
    }
}

// Whatever makes a controller refresh its focus meanwhile.
TEST(DBDetails, LeaveTheirMasterWhileTheProgramLooksThroughThemUnseen) {
    TTeams teams(false);
    ASSERT_TRUE(teams.Master->MoveToRow(2));
    teams.Players->DisableControls();
    teams.Players->Last();
    teams.Pattern->DataModeController()->SetSmartRefresh(true);
    teams.Players->First();
    teams.Players->EnableControls();
    EXPECT_EQ(teams.Master->Shown(), "7:Reds 8:Blues *9:Greys");
}

TEST(DBDetails, AskingForDetailsLeavesTheirEditAlone) {
    TTeams teams(false);
    teams.Players->Edit();
    teams.Players->FieldByName("name")->SetValue("Anna");
    EXPECT_TRUE(teams.Master->Details().DetailRecordsExist(0, 0));
    EXPECT_FALSE(teams.Master->Details().DetailRecordsExist(2, 0));
    EXPECT_EQ(teams.Players->State(), dsEdit);
    EXPECT_EQ(teams.Players->FieldByName("name")->Value(), TVariant("Anna"));

    QString asked;
    teams.Master->OnDetailHasChildren = [&](TcxDBDataController*, int record, int relation,
                                            const QString& names, const TVariant& values, bool& hasChildren) {
        asked = QString("%1 %2 %3 %4").arg(record).arg(relation).arg(names, VarToStr(values));
        hasChildren = true;
    };
    teams.Master->Details().ResetDetailHasChildren();
    EXPECT_TRUE(teams.Master->Details().DetailRecordsExist(2, 0));
    EXPECT_EQ(asked, "2 0 team 9");
}

TEST(DBDetails, MayGoWithTheirMasterWhileAHandlerTellsWhetherThereAreAny) {
    for (const bool frees : {false, true}) {
        TTeams teams(false);
        teams.Master->OnDetailHasChildren = [&](TcxDBDataController*, int, int, const QString&,
                                                const TVariant&, bool&) {
            frees ? teams.Master.reset() : teams.Table->SetActive(false);
        };
        EXPECT_TRUE(teams.Master->Details().DetailRecordsExist(1, 0));
    }
}

// Who moves the dataset of the details sees their master, as who gives one of them another master does.
TEST(DBDetails, TheMasterFollowsItsDetails) {
    TTeams teams(false);
    EXPECT_TRUE(teams.Players->Locate("name", "Dot"));
    EXPECT_EQ(teams.Master->Shown(), "7:Reds *8:Blues 9:Greys");
    EXPECT_TRUE(teams.Master->Details().IsDetailExpanded(1));
    EXPECT_EQ(teams.Master->Detail(1)->Shown(), "2:Bob *4:Dot");
    teams.Players->Edit();
    teams.Players->FieldByName("team")->SetValue(7);
    teams.Players->Post();
    EXPECT_EQ(teams.Master->Shown(), "*7:Reds 8:Blues 9:Greys");
}

// As keys that cascade do. A new team may get the number of a deleted one, but not its players.
TEST(DBDetails, FollowWhatTheDatabaseMakesOfThem) {
    for (const bool byQuery : {false, true}) {
        SCOPED_TRACE(byQuery);
        TTeams teams(byQuery);
        teams.Base->Execute("CREATE TRIGGER u AFTER UPDATE OF id ON teams BEGIN"
                            " UPDATE players SET team = new.id WHERE team = old.id; END;"
                            "CREATE TRIGGER d AFTER DELETE ON teams BEGIN"
                            " DELETE FROM players WHERE team = old.id; END");
        TBoundTable& master = *teams.Master;
        const auto players = [&] {
            master.Details().ExpandDetails(master.CurrentRecordIndex(), true);
            return master.Detail(master.CurrentRecordIndex())->Shown().remove('*');
        };
        ASSERT_TRUE(master.MoveToRow(0));
        EXPECT_EQ(players(), "1:Ann 3:Cid");
        EXPECT_TRUE(master.Editing().PutEditValue(0, 10, TcxEditedForm::Value));
        master.Editing().PostEditing();
        EXPECT_EQ(players(), "1:Ann 3:Cid");
        ASSERT_TRUE(master.Detail(master.CurrentRecordIndex())->MoveToRow(0));
        master.Editing().DeleteFocusedRow();
        master.Editing().AppendNew();
        EXPECT_TRUE(master.Editing().PutEditValue(1, "Pinks", TcxEditedForm::Value));
        master.Editing().PostEditing();
        EXPECT_EQ(master.Shown(), "8:Blues 9:Greys *10:Pinks");
        EXPECT_EQ(players(), "");
    }
}

TEST(DBDetails, NobodyIsLedToAMasterThatIsHidden) {
    TTeams teams(false);
    TcxDBDataFilterCriteria& filter = *teams.Master->Filter();
    filter.CreateItemIn(nullptr, teams.Master->ItemObject(0), focEqual, 7, "7");
    filter.SetActive(true);
    EXPECT_TRUE(teams.Players->Locate("name", "Dot"));
    EXPECT_EQ(teams.Players->FieldByName("name")->Value(), TVariant("Dot"));
    EXPECT_EQ(teams.Master->Shown().remove('*'), "7:Reds");
}

// It can't, as one dataset stands at one record.
TEST(DBDetails, AMasterOnTheSameDatasetStays) {
    TTeams teams(false);
    teams.Base->Execute("UPDATE players SET team = 3 - id WHERE id < 3"); // each is the other's
    teams.Players->Refresh();
    teams.Master->SetDataSource(teams.PlayersSource.get());
    teams.Master->Details().ExpandDetails(0, true);
    EXPECT_TRUE(teams.Players->Locate("name", "Bob"));
    EXPECT_EQ(teams.Players->FieldByName("name")->Value(), TVariant("Bob"));
}

// Beside teams with their players there are players with the teams that they lead.
TEST(DBDetails, WhoFollowsADatasetDoesNotMoveItOn) {
    TTeams teams(false);
    teams.Base->Execute("ALTER TABLE teams ADD captain INTEGER; UPDATE teams SET captain = 9 - id");
    teams.Table->IndexFieldNames = "captain";
    teams.Table->SetActive(false);
    teams.Table->SetActive(true);
    QObject level;
    const auto players = NewOwned<TBoundTable>(nullptr), led = teams.Show({"id", "name"}, "id");
    players->AddColumns({"id", "name"});
    players->SetKeyFieldNames("id");
    players->SetDataSource(teams.PlayersSource.get());
    led->AssignRelation(players->Details().RelationList().AddRelation(&level), true);
    led->SetDetailKeyFieldNames("captain");
    led->SetMasterKeyFieldNames("id");
    for (const char* name : {"Bob", "Ann"}) { // each leads the other's team
        EXPECT_TRUE(teams.Players->Locate("name", name));
        EXPECT_EQ(teams.Players->FieldByName("name")->Value(), TVariant(name));
    }
}

// Below the players are their goals, or beside them those of their teams.
struct TGoals : TTeams {
    Owned<TDbTable> Goals = NewOwned<TDbTable>(nullptr);
    Owned<TDataSource> GoalsSource = NewOwned<TDataSource>(nullptr);
    QObject GoalsLevel;
    Owned<TBoundTable> GoalsPattern = NewOwned<TBoundTable>(nullptr);

    explicit TGoals(bool ofTeams = false) : TTeams(false) {
        Base->Execute("CREATE TABLE goals (id INTEGER PRIMARY KEY, player INTEGER, minute INTEGER);"
                      "INSERT INTO goals VALUES (1, 4, 12), (2, 1, 30), (3, 4, 88)");
        Goals->SetDatabase(Base.get());
        Goals->TableName = "goals";
        Goals->IndexFieldNames = "player";
        GoalsSource->SetDataSet(Goals.get());
        GoalsPattern->AddColumns({"id", "minute"});
        GoalsPattern->SetKeyFieldNames("id");
        GoalsPattern->SetDataSource(GoalsSource.get());
        TBoundTable& master = ofTeams ? *Master : *Pattern;
        GoalsPattern->AssignRelation(master.Details().RelationList().AddRelation(&GoalsLevel), true);
        GoalsPattern->SetDetailKeyFieldNames("player");
        GoalsPattern->SetMasterKeyFieldNames("id");
        Table->Last();
        Goals->SetActive(true);
    }
    QString Cursors() const {
        QStringList ids;
        for (const TDbTable* each : {Table.get(), Players.get(), Goals.get()})
            ids += each->FieldByName("id")->DisplayText();
        return ids.join(' ');
    }
};

TEST(DBDetails, DetailsHaveDetails) {
    TGoals teams;
    EXPECT_EQ(teams.Cursors(), "9 1 2");       // who opens them leads nobody there
    EXPECT_TRUE(teams.Goals->Locate("id", 3)); // all above it go along
    EXPECT_EQ(teams.Master->Shown(), "7:Reds *8:Blues 9:Greys");
    ASSERT_TRUE(teams.Master->Details().IsDetailExpanded(1));
    TBoundTable& players = *teams.Master->Detail(1);
    EXPECT_EQ(players.Shown(), "2:Bob *4:Dot");
    ASSERT_TRUE(players.Details().IsDetailExpanded(1));
    EXPECT_EQ(players.Detail(1)->Shown(), "1:12 *3:88");
    EXPECT_TRUE(players.Details().DetailRecordsExist(1, 0));
    EXPECT_FALSE(players.Details().DetailRecordsExist(0, 0));

    teams.Table->Edit();
    teams.Field("name").SetValue("Azures");
    EXPECT_TRUE(players.Detail(1)->MoveToRow(0)); // all above it are saved
    EXPECT_EQ(teams.Table->State(), dsBrowse);
}

TEST(DBDetails, AreShownOfTheKindThatWasMoved) {
    TGoals teams(/*ofTeams*/ true);
    teams.Base->Execute("UPDATE goals SET player = 8");
    teams.Goals->Refresh();
    teams.Players->Locate("id", 4);
    EXPECT_EQ(teams.Master->Details().ShownDetailRelation(1), 0);
    teams.Goals->Locate("id", 3);
    EXPECT_EQ(teams.Master->Details().ShownDetailRelation(1), 1);

    teams.GoalsPattern->SetMasterKeyFieldNames(""); // now they are nobody's
    teams.Players->Locate("id", 2);
    teams.Goals->Locate("id", 2);
    EXPECT_EQ(teams.Master->Details().ShownDetailRelation(1), 0);
}

// Masters go along with whoever moves their details, unless somebody is at work there, and never go back to
// what was left.
TEST(DBDetails, LeadTheirMastersToWhatIsLookedAt) {
    static const auto give = [](TDbTable& table, const char* field, int master) {
        table.Edit();
        table.FieldByName(field)->SetValue(master);
    };
    static const auto giveGoal = [](TGoals& all) { give(*all.Goals, "player", 4); };
    static const auto givePlayer = [](TGoals& all) { give(*all.Players, "team", 8); };
    static const auto findGoal = [](TGoals& all) { all.Goals->Locate("id", 3); };
    using TDo = void (*)(TGoals & all);
    const struct {
        const char* Name;
        TDo Before, Do;
        const char *Cursors, *Staying; // of teams, players and goals; where masters can't follow
    } cases[] = {
        {"goal", [](TGoals&) {}, findGoal, "8 4 3", "7 1 3"},
        {"player", [](TGoals&) {}, [](TGoals& all) { all.Players->Locate("id", 2); }, "8 2 2", "7 2 2"},
        {"team", [](TGoals&) {}, [](TGoals& all) { all.Table->Locate("id", 8); }, "8 1 2", "8 1 2"},
        {"goal below an edited team", [](TGoals& all) { all.Table->Edit(); }, findGoal, "7 1 3", "7 1 3"},
        {"goal below an edited player", [](TGoals& all) { all.Players->Edit(); }, findGoal, "7 1 3", "7 1 3"},
        {"goal behind an edited one", [](TGoals& all) { all.Goals->Edit(); }, findGoal, "8 4 3", "7 1 3"},
        {"given goal", giveGoal, [](TGoals& all) { all.Goals->Post(); }, "8 4 2", "7 1 2"},
        {"given player", givePlayer, [](TGoals& all) { all.Players->Post(); }, "8 1 2", "7 1 2"},
        {"goal that others gave", [](TGoals&) {},
         [](TGoals& all) {
             all.Base->Execute("UPDATE goals SET player = 4 WHERE id = 2");
             all.Goals->Refresh();
         },
         "8 4 2", "7 1 2"},
        {"team after a goal was given", giveGoal, [](TGoals& all) { all.Table->Last(); }, "9 1 2", "9 1 2"},
        {"player after the last one was deleted", [](TGoals& all) { all.Players->Locate("id", 3); },
         [](TGoals& all) { all.Players->Delete(); }, "7 2 2", "7 2 2"},
        {"player who is edited below another team", [](TGoals& all) { all.Table->Last(); },
         [](TGoals& all) { all.Players->Edit(); }, "9 1 2", "9 1 2"},
        {"goal of a hidden team",
         [](TGoals& all) {
             all.Master->Filter()->CreateItemIn(nullptr, all.Master->ItemObject(0), focEqual, 7, "");
             all.Master->Filter()->SetActive(true);
         },
         findGoal, "8 4 3", "7 1 3"},
        {"goal that is given to nobody", [](TGoals& all) { all.Table->Last(); },
         [](TGoals& all) {
             give(*all.Goals, "player", 99);
             all.Goals->Post();
         },
         "9 1 2", "9 1 2"},
        {"goal of nobody's player",
         [](TGoals& all) {
             all.Base->Execute("UPDATE players SET team = 99 WHERE id = 4");
             all.Players->Refresh();
         },
         findGoal, "7 4 3", "7 1 3"},
        {"player who is given while a goal of hers is", [](TGoals& all) { give(*all.Goals, "player", 3); },
         [](TGoals& all) {
             givePlayer(all);
             all.Players->Post();
         },
         "8 1 2", "7 1 2"},
    };
    enum { ByKeys, Smart, Grid, Apart, ModeCount };
    for (const auto& [name, before, act, cursors, staying] : cases)
        for (int mode = 0; mode < ModeCount; ++mode) {
            SCOPED_TRACE(testing::Message() << name << ' ' << mode);
            TGoals all;
            all.Table->First();
            for (TBoundTable* each : {all.Master.get(), all.Pattern.get(), all.GoalsPattern.get()}) {
                each->DataModeController()->SetSmartRefresh(mode == Smart);
                each->DataModeController()->SetSyncMode(mode != Apart || each != all.Master.get());
            }
            all.Master->DataModeController()->SetGridMode(mode == Grid);
            all.Master->Details().ExpandDetails(0, true);
            all.Master->Detail(0)->Details().ExpandDetails(0, true);
            ASSERT_EQ(all.Cursors(), "7 1 2");
            before(all);
            act(all);
            EXPECT_EQ(all.Cursors(), mode < Grid ? cursors : staying);
        }
}

TEST(DBDetails, LeadNobodyOnceAHandlerHasClosedTheirMasters) {
    for (const bool closesPlayers : {true, false})
        for (const bool frees : {false, true}) {
            SCOPED_TRACE(testing::Message() << closesPlayers << frees);
            TGoals all;
            Owned<TDbTable>& table = closesPlayers ? all.Players : all.Table;
            int calls = 0;
            ActIn(all.Master->OnDetailExpanded, [&] {
                ++calls;
                frees ? table.reset() : table->SetActive(false);
            });
            all.Goals->Locate("id", 3);
            EXPECT_EQ(calls, 1);
            EXPECT_EQ(all.Goals->FieldByName("id")->Value(), TVariant(3));
        }
}

// Ann changes her team before the focus gets there.
TEST(DBDetails, TheFocusGoesToWhoWasMeant) {
    TTeams teams(false);
    teams.Base->Execute("INSERT INTO players VALUES (5, 7, 'Eve')");
    teams.Players->Refresh();
    teams.Master->Details().ExpandDetails(0, true);
    TBoundTable& reds = *teams.Master->Detail(0);
    reds.MoveToRow(0);
    teams.Players->Edit();
    teams.Players->FieldByName("team")->SetValue(8);
    reds.MoveToRow(1);
    EXPECT_EQ(reds.Shown(), "*3:Cid 5:Eve");
    EXPECT_EQ(teams.Players->FieldByName("name")->DisplayText(), "Cid");
}

// The application may bring the details' dataset to a master in its own way.
TEST(DBDetails, HandlersFindTheDetails) {
    TTeams teams(true);
    QString asked;
    teams.Pattern->DataModeController()->OnDetailFirst = [&](TcxDBDataModeController*, TDataSet* dataSet,
                                                             const QString& names, const TVariant& values,
                                                             bool& reopened) {
        asked += names + VarToStr(values) + " ";
        dataSet->SetActive(false);
        teams.Query->Params()->SetParamValues("team", values);
        dataSet->SetActive(true);
        reopened = true;
    };
    teams.Pattern->DataModeController()->OnDetailIsCurrentQuery = [&](TcxDBDataModeController*, TDataSet*,
                                                                      const QString&, const TVariant&,
                                                                      bool& isCurrent) { isCurrent = true; };
    teams.Master->Details().ExpandDetails(1, true);
    TBoundTable& blues = *teams.Master->Detail(1);
    EXPECT_TRUE(blues.MoveToRow(1));
    EXPECT_EQ(blues.Shown(), "2:Bob *4:Dot");
    EXPECT_EQ(asked, "team8 ");
}

// The question comes while the focus moves, which then has nowhere to go.
TEST(DBDetails, AQuestionMayEndThem) {
    QPointer<TBoundTable> blues;
    TTeams* teams = nullptr;
    const TDeeds deeds = {
        {"folds them", [&] { teams->Master->Details().CollapseEveryDetail(); }},
        {"refreshes the master", [&] { teams->Table->Refresh(); }},
        {"closes the master", [&] { teams->Table->SetActive(false); }},
        {"closes the query", [&] { teams->Query->SetActive(false); }},
        {"frees the query", [&] { teams->Query.reset(); }},
    };
    for (const TDeed& deed : deeds) {
        SCOPED_TRACE(deed.Name);
        TTeams all(true);
        teams = &all;
        bool asked = false;
        ActIn(all.Pattern->DataModeController()->OnDetailIsCurrentQuery, [&] {
            if (!std::exchange(asked, true))
                deed.Do();
        });
        all.Master->Details().ExpandDetails(1, true);
        blues = all.Master->Detail(1);
        blues->MoveToRow(1);
        EXPECT_TRUE(asked);
        EXPECT_TRUE(!blues || blues->CurrentRowIndex() < blues->RowTotal());
    }
}

// With its own database and that of its details, which are of one connection.
TEST(DBDetails, StayOpenWhenTheirMasterMoves) {
    TTeams teams(false);
    teams.Base->Execute("CREATE TRIGGER cheer AFTER UPDATE OF name ON teams BEGIN"
                        " UPDATE teams SET name = name || '!' WHERE id = 8; END");
    teams.Table->IndexFieldNames = "name";
    teams.Table->Refresh();
    teams.Master->Details().ExpandDetails(2, true);
    const DestroyGuard gone(teams.Master->Detail(2));
    for (const char* name : {"Azure", "White", "Cyan"}) {
        teams.Master->Detail(teams.Master->FindRecordByKeys(7))
            ->Editing()
            .PutEditValue(1, name, TcxEditedForm::Value);
        teams.Master->Editing().PutEditValue(1, name, TcxEditedForm::Value);
        teams.Master->Editing().PostEditing();
        ASSERT_FALSE(gone.Fired());
    }
    EXPECT_EQ(teams.Master->Shown(), "8:Blues!!! *7:Cyan 9:Greys");
    EXPECT_EQ(teams.Master->Detail(1)->OwningMasterRecord(), 1);
}

// What is added to them then would belong to nobody else.
TEST(DBDetails, AreThoseOfTheKeyThatTheirMasterHasNow) {
    for (const bool gridMode : {false, true}) {
        SCOPED_TRACE(gridMode);
        TTeams teams(false);
        teams.Master->DataModeController()->SetGridMode(gridMode);
        teams.Master->Details().ExpandDetails(0, true);
        for (const int id : {6, 7}) {
            teams.Table->Edit();
            teams.Field("id").SetValue(id);
            teams.Table->Post();
            EXPECT_EQ(teams.Master->Detail(0)->RowTotal(), id == 7 ? 2 : 0);
        }
    }
}

// In grid mode they are all records of their dataset. What is typed in a row without one would go to another.
TEST(DBDetails, KeepNoRowOfADeletedOne) {
    TTeams teams(false);
    teams.Pattern->DataModeController()->SetGridMode(true);
    TBoundTable& reds = *teams.Master->Detail(0);
    teams.Players->Last();
    for (const int left : {3, 2, 1, 0}) {
        reds.Editing().DeleteFocusedRow();
        EXPECT_EQ(reds.RowTotal(), left);
    }
}

// In grid mode those of another master show the new one, too.
TEST(DBDetails, BelongToTheMasterBelowWhomTheyAreAdded) {
    TTeams teams(false);
    teams.Pattern->DataModeController()->SetGridMode(true);
    TBoundTable &reds = *teams.Master->Detail(0), &blues = *teams.Master->Detail(1);
    reds.Editing().InsertNew();
    reds.Editing().PutEditValue(1, "Eve", TcxEditedForm::Value);
    EXPECT_EQ(blues.Shown(), reds.Shown());
    reds.Editing().PostEditing();
    EXPECT_EQ(teams.Players->Lookup("name", "Eve", "team"), TVariant(7));
}

// A handler shows only those of one master in their table, instead of opening a query.
static void ShowOneTeam(TTeams& teams) {
    teams.Pattern->DataModeController()->SetDetailInSQLMode(true);
    teams.Pattern->DataModeController()->OnDetailFirst = [](auto*, TDataSet* players, const QString&,
                                                            const TVariant& team, bool&) {
        players->SetFilter("team = " + VarToStr(team));
        players->SetFiltered(true);
    };
}

TEST(DBDetails, BelongToTheOnlyMasterAlsoWhenAnotherControlAddsThem) {
    TTeams teams(false);
    ShowOneTeam(teams);
    const auto other = teams.Show({"id", "name"});
    other->SetDataSource(teams.PlayersSource.get());
    teams.Master->Detail(0); // opens them
    other->Editing().AppendNew();
    EXPECT_EQ(teams.Players->FieldByName("team")->Value(), TVariant(7));
}

// In grid mode the dataset has to hold only those of one master.
TEST(DBDetails, InGridModeBelongToTheOnlyMasterAlsoWhenAnotherControlAddsThem) {
    TTeams teams(false);
    teams.Players->SetFilter("team = 7");
    teams.Players->SetFiltered(true);
    teams.Pattern->DataModeController()->SetGridMode(true);
    teams.Master->Detail(0); // opens them
    const auto other = teams.Show({"id", "name"});
    other->SetDataSource(teams.PlayersSource.get());
    other->Editing().AppendNew();
    EXPECT_EQ(teams.Players->FieldByName("team")->Value(), TVariant(7));
}

TEST(DBDetails, StayWhenTheWayToLoadThemChanges) {
    for (const bool byQuery : {false, true}) {
        SCOPED_TRACE(byQuery);
        TTeams teams(byQuery);
        teams.Pattern->DataModeController()->SetGridMode(true);
        TBoundTable& reds = *teams.Master->Detail(0);
        reds.DataModeController()->SetDetailInSQLMode(!byQuery);
        EXPECT_EQ(reds.Shown().remove('*'), "1:Ann 3:Cid");
    }
}

// A form may have both settings for a table that isn't a detail.
TEST(DBDetails, AloneAreLoadedByTheirOwnQuery) {
    TTeams teams(false);
    teams.Master->DataModeController()->SetGridMode(true);
    teams.Master->DataModeController()->SetDetailInSQLMode(true);
    EXPECT_TRUE(teams.Master->InGridMode());
}

// Whoever shows the sums beside them hears also when the next record is another master's.
TEST(DBDetails, TellTheirSums) {
    TTeams teams(false);
    teams.Pattern->DataModeController()->SetGridMode(true);
    TBoundTable& reds = *teams.Master->Detail(0);
    int told = 0;
    reds.Summary()->OnAfterSummary = [&](TcxDataSummary*) { told = reds.RowTotal(); };
    teams.Players->Locate("name", "Cid"); // before Bob
    teams.Players->Delete();
    EXPECT_EQ(told, 3);
}

// The program leads from the edited one to another master's.
TEST(DBDetails, AreSavedBeforeThoseOfAnotherMasterAreShown) {
    TTeams teams(false);
    ShowOneTeam(teams);
    TBoundTable &blues = *teams.Master->Detail(1), &reds = *teams.Master->Detail(0);
    reds.MoveToRow(0);
    reds.Editing().PutEditValue(1, "Amy", TcxEditedForm::Value);
    blues.MoveToRow(0);
    teams.Query->SQL = "SELECT name FROM players WHERE id = 1";
    teams.Query->SetActive(true);
    EXPECT_EQ(teams.Query->Fields()[0]->Value(), TVariant("Amy"));
}

} // namespace
