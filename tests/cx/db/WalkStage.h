#pragma once

#include "AnyHandler.h"
#include "Database.h"
#include "DbTables.h"
#include "Dice.h"
#include "Handlers.h"
#include "cxGrid.h"
#include "cxGridTableView.h"

class TcxDBDataModeController;

enum class TWalkKind { Tables, Bands, Cards, Records, RecordsByQuery };

// A form with a grid of up to three levels: people, their hands, their bets. Everything here may have gone at
// any moment.
class TWalkStage {
public:
    // The handler is called in each event of the grid and its parts.
    TWalkStage(TWalkKind kind, TDice& any, const TDo& handler);
    ~TWalkStage();

    bool HasRecords() const { return Kind_ < TWalkKind::Records; } // its own: not those of a dataset
    // Null: there is none.
    TcxCustomGridTableView* TopView() const;
    TcxCustomGridTableView* FocusedView() const;
    TcxCustomGridTableView* AnyView() const;

    static void Fill(TcxCustomDataController& data, int records);

    QPointer<TForm> Form;
    QPointer<TEdit> Other;
    QPointer<TcxGrid> Grid;
    Owned<TDatabase> Base = NewOwned<TDatabase>(nullptr);
    QPointer<TDataSet> DataSets[3]; // of each level
    QPointer<TDataSource> Sources[3];

private:
    void OpenDataSets();
    TcxGridLevel* AddLevel(TComponent* parent, int depth);
    TcxCustomGridTableView* NewView(int depth);
    void BindToFields(TcxCustomGridTableView& view, int depth);
    void AddItems(TcxCustomGridTableView& view);
    void ChooseOptions(TcxGridTableView& view, int depth);

    void HearView(TcxCustomGridTableView& view); // all its clones tell the same handler
    void AnswerQueries(TcxDBDataModeController& mode);

    const TWalkKind Kind_;
    TDice& Any_;
    const TDo Handler_;
    TAnyHandler AnyHandler_{Handler_};
};
