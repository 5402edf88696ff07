#include "HandSheet.h"

namespace {

constexpr const char* Tables = R"(
CREATE TABLE hands (id INTEGER PRIMARY KEY, player VARCHAR(14) NOT NULL, day DATE, pot CURRENCY, won BOOLEAN);
WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 20000)
  INSERT INTO hands SELECT i,
    CASE i * 7 % 5 WHEN 0 THEN 'Anna Berg' WHEN 1 THEN 'Ben Okafor' WHEN 2 THEN 'Carla Ruiz'
      WHEN 3 THEN 'Greta Holm' ELSE 'Hugo Marchetti' END,
    date('2024-01-05', (i / 60) || ' days'), i * 7919 % 40000 / 100.0, i * 31 % 4 = 0 FROM n;
)";

} // namespace

void THandSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    SetBounds(0, 0, 720, 400);
    OpenHands();

    TcxGridDBTableView* all = ShowHands(TRect::Bounds(10, 10, 700, 185));
    all->DataController()->DataModeController()->SetGridMode(true);
    all->OptionsView()->SetGroupByBox(false);
    all->OptionsView()->SetNavigator(true);
    all->OptionsCustomize()->ItemSorting = false; // the dataset has its order, and all of its records
    all->OptionsCustomize()->SetColumnFiltering(false);

    TcxGridDBTableView* grouped = ShowHands(TRect::Bounds(10, 205, 700, 185));
    grouped->DataController()->SetKeyFieldNames("id");
    grouped->DataController()->DataModeController()->SetSmartRefresh(true);
    grouped->Items()[1]->SetGroupIndex(0);
    for (TcxGridDBTableView* view : {all, grouped})
        view->DataController()->SetDataSource(Source_.get());
    grouped->DataController()->Groups().ExpandRow(0, true, false);
}

void THandSheet::OpenHands() {
    Base_ = NewOwned<TDatabase>(nullptr);
    Base_->Open(Folder_.filePath("hands.db"));
    Base_->Execute(Tables);
    Hands_ = NewOwned<TDbTable>(nullptr);
    Hands_->SetDatabase(Base_.get());
    Hands_->TableName = "hands";
    Hands_->SetActive(true);
    for (const auto& [field, label] :
         {std::pair("id", "Hand"), {"player", "Player"}, {"day", "Day"}, {"pot", "Pot"}, {"won", "Won"}})
        Hands_->FieldByName(field)->DisplayLabel = label;
    Source_ = NewOwned<TDataSource>(nullptr);
    Source_->SetDataSet(Hands_.get());
}

TcxGridDBTableView* THandSheet::ShowHands(const TRect& bounds) {
    auto* grid = New<TcxGrid>(this);
    grid->SetBoundsRect(bounds);
    grid->SetParent(this);
    Grids_.push_back(grid);
    auto* level = New<TcxGridLevel>(this);
    level->SetParentComponent(grid);
    auto* view = New<TcxGridDBTableView>(this);
    view->SetParentComponent(grid);
    level->SetGridView(view);
    view->DataController()->SetOptions(view->DataController()->Options() | dcoAnsiSort);
    for (const char* field : {"id", "player", "day", "pot", "won"})
        view->CreateColumn()->DataBinding()->SetFieldName(field);
    return view;
}

void THandSheet::Dress(TcxLookAndFeelKind kind, bool native) {
    for (TcxGrid* grid : Grids_) {
        grid->LookAndFeel()->SetKind(kind);
        grid->LookAndFeel()->SetNativeStyle(native);
    }
}
