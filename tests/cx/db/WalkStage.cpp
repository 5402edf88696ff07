#include "WalkStage.h"

#include "ScriptDesktop.h"
#include "cxGridBandedTableView.h"
#include "cxGridCardView.h"
#include "cxGridDBTableView.h"

TWalkStage::TWalkStage(TWalkKind kind, TDice& any, const TDo& handler)
    : Kind_(kind), Any_(any), Handler_(handler) {
    Form = New<TForm>(nullptr);
    Form->SetPosition(poDesigned);
    Form->SetBorderStyle(bsNone);
    Form->SetBounds(100, 100, 400, 300);
    Other = New<TEdit>(Form);
    Other->SetBoundsRect({0, 280, 100, 300});
    Other->SetParent(Form);
    if (!HasRecords())
        OpenDataSets();
    Grid = New<TcxGrid>(Form);
    Grid->SetBounds(0, 0, 400, 280);
    Grid->SetParent(Form);
    TcxGridLevel* people = AddLevel(Grid, 0);
    if (kind != TWalkKind::Cards) {
        AddLevel(AddLevel(people, 1), 2);
        if (Any_(2))
            AddLevel(people, 1);
    }
    if (HasRecords())
        Fill(*TopView()->DataController(), 8);
    AnyHandler_.HearAllOf(*Grid);
    AnyHandler_.Hear(Form->OnActivate);
    Form->Show();
    desktop.Process();
}

TWalkStage::~TWalkStage() {
    if (Any_(2))
        Free(Grid);
    if (Any_(2))
        Free(Form);
    for (const auto& source : Sources)
        Free(source);
    for (const auto& dataSet : DataSets)
        Free(dataSet);
    Free(Form);
}

void TWalkStage::OpenDataSets() {
    Base->Open(":memory:");
    Base->Execute("CREATE TABLE people (id INTEGER PRIMARY KEY, name VARCHAR(10), money CURRENCY);"
                  "WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 30) "
                  "INSERT INTO people SELECT i, 'Player ' || i, i * 1.5 FROM n;"
                  "CREATE TABLE hands (id INTEGER PRIMARY KEY, owner INTEGER, name VARCHAR(10));"
                  "INSERT INTO hands (owner, name) SELECT 1 + id % 8, 'Hand ' || id FROM people;"
                  "CREATE TABLE bets (id INTEGER PRIMARY KEY, owner INTEGER, name VARCHAR(10));"
                  "INSERT INTO bets (owner, name) SELECT 1 + id % 8, 'Bet ' || id FROM people;");
    static constexpr const char* names[] = {"people", "hands", "bets"};
    for (int depth = 0; depth < 3; ++depth) {
        if (depth > 0 && Kind_ == TWalkKind::RecordsByQuery) {
            auto* query = New<TDbQuery>(nullptr);
            query->SQL = QString("SELECT * FROM %1 WHERE owner = :owner").arg(names[depth]);
            DataSets[depth] = query;
        } else {
            auto* table = New<TDbTable>(nullptr);
            table->TableName = names[depth];
            table->IndexFieldNames = depth > 0 ? "owner" : "";
            DataSets[depth] = table;
        }
        DataSets[depth]->SetDatabase(Base.get());
        DataSets[depth]->SetActive(true);
        Sources[depth] = New<TDataSource>(nullptr);
        Sources[depth]->SetDataSet(DataSets[depth]);
    }
}

// Levels and views

TcxGridLevel* TWalkStage::AddLevel(TComponent* parent, int depth) {
    auto* level = New<TcxGridLevel>(Form);
    level->SetCaption(QString("Level %1").arg(depth));
    level->SetParentComponent(parent);
    level->Options()->SetDetailTabsPosition(TcxGridDetailTabsPosition(Any_(3)));
    TcxCustomGridTableView* view = NewView(depth);
    view->SetParentComponent(Grid);
    level->SetGridView(view);
    HasRecords() ? AddItems(*view) : BindToFields(*view, depth);
    if (auto* table = qobject_cast<TcxGridTableView*>(view))
        ChooseOptions(*table, depth);
    HearView(*view);
    AnyHandler_.HearAllOf(*level);
    if (Kind_ == TWalkKind::RecordsByQuery && depth > 0 && Any_(2))
        AnswerQueries(*static_cast<TcxGridDBTableView*>(view)->DataController()->DataModeController());
    return level;
}

TcxCustomGridTableView* TWalkStage::NewView(int depth) {
    if (!HasRecords())
        return New<TcxGridDBTableView>(Form);
    if (Kind_ == TWalkKind::Cards || (depth > 0 && Any_(5) == 0))
        return New<TcxGridCardView>(Form);
    if (Kind_ == TWalkKind::Tables)
        return New<TcxGridTableView>(Form);
    auto* banded = New<TcxGridBandedTableView>(Form);
    for (const char* caption : {"One", "Two", "Hidden"})
        banded->Bands()->Add()->SetCaption(caption);
    banded->Bands()->BandAt(2)->SetVisible(false);
    return banded;
}

void TWalkStage::BindToFields(TcxCustomGridTableView& view, int depth) {
    auto& table = static_cast<TcxGridDBTableView&>(view);
    for (const char* field : {"id", "name", depth == 0 ? "money" : "owner"})
        table.CreateColumn()->DataBinding()->SetFieldName(field);
    TcxDBDataController& data = *table.DataController();
    TcxDBDataModeController& mode = *data.DataModeController();
    if (depth > 0 || Any_(3))
        data.SetKeyFieldNames("id");
    if (depth > 0) {
        data.SetMasterKeyFieldNames("id");
        data.SetDetailKeyFieldNames("owner");
        mode.SetDetailInSQLMode(Kind_ == TWalkKind::RecordsByQuery);
    } else {
        mode.SetGridMode(Any_(3) == 0);
    }
    mode.SetSmartRefresh(Any_(3) == 0);
    mode.SetSyncMode(Any_(4) != 0);
    data.Filter()->SetAutoDataSetFilter(Any_(3) == 0);
    data.SetDataSource(Sources[depth]);
}

void TWalkStage::AddItems(TcxCustomGridTableView& view) {
    static constexpr const char* editors[] = {
        "TcxSpinEditProperties", "TcxComboBoxProperties", "TcxMemoProperties",     "TcxDateEditProperties",
        "TcxCalcEditProperties", "TcxBlobEditProperties", "TcxCheckBoxProperties", "TcxMaskEditProperties"};
    for (const TcxValueType* type : {static_cast<const TcxValueType*>(ValueType<TcxStringValueType>()),
                                     static_cast<const TcxValueType*>(ValueType<TcxIntegerValueType>()),
                                     static_cast<const TcxValueType*>(ValueType<TcxStringValueType>())}) {
        TcxCustomGridTableItem* item = view.CreateItem();
        item->SetCaption(QString("Item %1").arg(item->Index()));
        view.DataController()->SetItemValueType(item->Index(), type);
    }
    view.Items().back()->SetPropertiesClassName(editors[Any_(int(std::size(editors)))]);
}

void TWalkStage::ChooseOptions(TcxGridTableView& view, int depth) {
    view.OptionsView()->SetNewItemRow(Any_(3) == 0);
    view.OptionsView()->SetNavigator(Any_(3) == 0);
    view.OptionsView()->SetFooter(Any_(3) == 0);
    view.OptionsView()->SetIndicator(Any_(3) == 0);
    view.OptionsView()->SetGroupByBox(depth == 0 && Any_(2));
    view.OptionsBehavior()->AlwaysShowEditor = Any_(5) == 0;
    view.OptionsSelection()->SetMultiSelect(Any_(2));
    if (Any_(3) == 0)
        view.Items().front()->SetVisible(false);
    TcxDataSummary& summary = *view.DataController()->Summary();
    summary.FooterSummaryItems()->AddItem(view.Items().back(), skCount);
    summary.DefaultGroupSummaryItems()->AddItem(view.Items().front(), skSum);
}

void TWalkStage::Fill(TcxCustomDataController& data, int records) {
    WhileAlive(&data, [&] { data.ChangeStoredRecordCount(records); });
    for (int record = 0; record < records; ++record)
        for (int item = 0; item < 3; ++item)
            if (!WhileAlive(&data, [&] {
                    if (record < data.StoredRecordCount() && item < data.CountItems())
                        data.ChangeValueAt(record, item, TVariant(record * 7 % 5));
                }))
                return;
}

// Events

void TWalkStage::HearView(TcxCustomGridTableView& view) {
    AnyHandler_.HearAllOf(view);
    for (TcxCustomGridTableItem* item : view.Items())
        AnyHandler_.HearAllOf(*item);
    if (auto* banded = qobject_cast<TcxGridBandedTableView*>(&view))
        AnyHandler_.HearAllOf(*banded->Bands());
    TcxCustomDataController& data = *view.DataController();
    for (TEventBase* event : std::initializer_list<TEventBase*>{
             &data.OnBeforePost, &data.OnAfterPost, &data.OnBeforeInsert, &data.OnAfterInsert,
             &data.OnBeforeCancel, &data.OnAfterCancel, &data.OnBeforeDelete, &data.OnAfterDelete,
             &data.OnNewRecord, &data.OnDetailExpanding, &data.OnDetailExpanded, &data.OnDetailCollapsing,
             &data.OnDetailCollapsed, &view.NavigatorButtons()->OnButtonClick})
        AnyHandler_.Hear(*event);
    if (Any_(4) == 0)
        return;
    // Whoever handles these takes it on himself to compare, move, filter and query.
    data.OnCompare = nullptr;
    for (int i = 0; i < NavigatorButtonCount; ++i)
        view.NavigatorButtons()->ButtonAt(i)->OnClick = nullptr;
    if (auto* bound = qobject_cast<TcxDBDataController*>(&data)) {
        bound->Filter()->OnBeforeChange = nullptr;
        bound->DataModeController()->OnDetailFirst = nullptr;
        bound->DataModeController()->OnDetailIsCurrentQuery = nullptr;
    }
}

void TWalkStage::AnswerQueries(TcxDBDataModeController& mode) {
    mode.OnDetailIsCurrentQuery = [this](TcxDBDataModeController*, TDataSet*, const QString&, const TVariant&,
                                         bool&) { Handler_(); }; // it never is
    mode.OnDetailFirst = [this](TcxDBDataModeController*, TDataSet* dataSet, const QString& names,
                                const TVariant& values, bool& reopened) {
        reopened = true;
        static_cast<TDbQuery*>(dataSet)->Params()->SetParamValues(names, values);
        WhileAlive(
            dataSet, [&] { dataSet->SetActive(false); }, [&] { dataSet->SetActive(true); },
            [&] { Handler_(); });
    };
}

// What is left

TcxCustomGridTableView* TWalkStage::TopView() const {
    return Grid ? qobject_cast<TcxCustomGridTableView*>(Grid->ActiveView()) : nullptr;
}

TcxCustomGridTableView* TWalkStage::FocusedView() const {
    return Grid ? qobject_cast<TcxCustomGridTableView*>(Grid->FocusedView()) : nullptr;
}

TcxCustomGridTableView* TWalkStage::AnyView() const {
    std::vector<TcxCustomGridTableView*> seen;
    if (Grid)
        for (TcxCustomGridView* view : Grid->Views())
            if (auto* table = qobject_cast<TcxCustomGridTableView*>(view); table && !view->ServesAsPattern())
                seen.push_back(table);
    return seen.empty() ? nullptr : seen[size_t(Any_(int(seen.size())))];
}
