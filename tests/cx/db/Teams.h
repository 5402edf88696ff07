#pragma once

#include "BoundTable.h"

inline constexpr const char* Teams =
    "CREATE TABLE teams (id INTEGER PRIMARY KEY, name TEXT);"
    "INSERT INTO teams VALUES (7, 'Reds'), (8, 'Blues'), (9, 'Greys');"
    "CREATE TABLE players (id INTEGER PRIMARY KEY, team INTEGER, name TEXT);"
    "INSERT INTO players VALUES (1, 7, 'Ann'), (2, 8, 'Bob'), (3, 7, 'Cid'), (4, 8, 'Dot')";

// Teams whose players are found in one table of all players, or asked for by a query.
struct TTeams : TBoundTables {
    QObject Level;
    Owned<TDbTable> Players = NewOwned<TDbTable>(nullptr);
    Owned<TDbQuery> Query = NewOwned<TDbQuery>(nullptr);
    Owned<TDataSource> PlayersSource = NewOwned<TDataSource>(nullptr);
    Owned<TBoundTable> Master = Show({"id", "name"}, "id"), Pattern = NewOwned<TBoundTable>(nullptr);

    explicit TTeams(bool byQuery) : TBoundTables(Teams, "teams") {
        Players->SetDatabase(Base.get());
        Players->TableName = "players";
        Players->IndexFieldNames = "team";
        Query->SetDatabase(Base.get());
        Query->SQL = "SELECT id, team, name FROM players WHERE team = :team";
        PlayersSource->SetDataSet(byQuery ? static_cast<TDataSet*>(Query.get()) : Players.get());
        Pattern->AddColumns({"id", "name"});
        Pattern->SetKeyFieldNames("id");
        Pattern->DataModeController()->SetDetailInSQLMode(byQuery);
        Pattern->SetDataSource(PlayersSource.get());
        Pattern->AssignRelation(Master->Details().RelationList().AddRelation(&Level), true);
        Pattern->SetDetailKeyFieldNames("team");
        Pattern->SetMasterKeyFieldNames("id");
        Table->SetActive(true);
        PlayersSource->DataSet()->SetActive(true);
    }
};
