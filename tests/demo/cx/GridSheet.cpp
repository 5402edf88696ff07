#include "GridSheet.h"

#include "cxCheckBoxProperties.h"

namespace {

constexpr TSize SheetSize{1000, 640};
constexpr int Margin = 10;
enum TGuestColumn { gName, gTown, gSince, gEvenings, gBalance, gMember, gChips, gNotes };

const struct {
    const char* Name;
    const char* Town;
    const char* Notes;
} Guests[] = {
    {"Anna Berg", "Bremen", "Never sits with her back to the door."},
    {"Ben Okafor", "Kiel", "Brings his own chips, which are counted before and after."},
    {"Carla Ruiz", "Bremen", "Plays every hand when it rains, and none before her second cup of tea."},
    {"David Lindqvist", "Lübeck", "Asks whose turn it is."},
    {"Emine Yılmaz", "Kiel", "Keeps the list of who owes whom a cake."},
    {"Felix Novák", "Lübeck", "Folds aces."},
    {"Greta Holm", "Bremen", "Has won the big table twice."},
    {"Hugo Marchetti", "Kiel", "Sings."},
};
const struct {
    const char* Name;
    TColor Color;
} ChipColors[] = {{"Red", clRed}, {"Green", clGreen}, {"Blue", clBlue}, {"Yellow", clYellow}};

int Scattered(int number, int range) {
    return int((quint32(number + 1) * 2654435761u >> 8) % quint32(range));
}

// A patch of the colour before its name
void DrawChips(TcxCustomGridTableView*, TcxCanvas& canvas, const TcxCustomGridCellViewInfo& cell,
               bool& done) {
    canvas.FillColor(cell.Bounds, cell.Params.Color);
    TRect patch = cell.Bounds.Inflated(-4, -3);
    patch.Right = patch.Left + patch.Height();
    for (const auto& [name, color] : ChipColors)
        if (cell.Text == name)
            canvas.FillColor(patch, color);
    TRect text = cell.Bounds;
    text.Left = patch.Right + 4;
    canvas.WrappedBrush().SetStyle(bsClear);
    canvas.PaintText(cell.Text, text, tfVCenter | tfSingleLine);
    done = true;
}

void FillEvenings(TcxCustomDataController& data, int guest) {
    TcxDataUpdate update(data);
    const int count = data.StoredRecordCount() > 0 ? 0 : Scattered(guest, 5) + 1;
    for (int i = 0; i < count; ++i) {
        const int record = data.AddNewRecord();
        data.ChangeValueAt(record, 0, TVariant::Date(EncodeDate(2024, 1, 5) + 7 * i));
        data.ChangeValueAt(record, 1, i % 2 ? "Harbour" : "Old Mill");
        data.ChangeValueAt(record, 2, Scattered(guest * 10 + i, 9000) / 100.0 - 40);
    }
    update.Close();
}

} // namespace

void TGridSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    SetBounds(0, 0, SheetSize.Width, SheetSize.Height);
    const int width = (SheetSize.Width - 3 * Margin) / 2;
    const int height = (SheetSize.Height - 3 * Margin) / 2;
    const TRect place = TRect::Bounds(Margin, Margin, width, height);
    AddGuests(place, 1000)->OptionsView()->SetGroupByBox(false);
    AddGrouped(place.Moved(width + Margin, 0));
    AddWithNotes(place.Moved(0, height + Margin));
    AddWithEvenings(place.Moved(width + Margin, height + Margin));
}

void TGridSheet::Dress(TcxLookAndFeelKind kind, bool native) {
    for (TcxGrid* grid : Grids_) {
        grid->LookAndFeel()->SetKind(kind);
        grid->LookAndFeel()->SetNativeStyle(native);
    }
}

TcxGridTableView* TGridSheet::NewTable(TcxCustomGrid* grid, TcxGridLevel* level,
                                       const std::vector<TColumn>& columns) {
    auto* table = New<TcxGridTableView>(this);
    table->SetParentComponent(grid);
    level->SetGridView(table);
    for (const auto& [caption, type, width] : columns) {
        TcxGridColumn* column = table->CreateColumn();
        column->SetCaption(caption);
        column->SetWidth(width);
        column->DataBinding()->ApplyValueTypeClass(type);
    }
    return table;
}

TcxGridTableView* TGridSheet::AddGuests(const TRect& bounds, int count) {
    auto* grid = New<TcxGrid>(this);
    grid->SetBoundsRect(bounds);
    grid->SetParent(this);
    Grids_.push_back(grid);
    auto* level = New<TcxGridLevel>(this);
    level->SetParentComponent(grid);
    TcxGridTableView* table = NewTable(grid, level,
                                       {{"Name", ValueType<TcxStringValueType>(), 110},
                                        {"Town", ValueType<TcxStringValueType>(), 70},
                                        {"Since", ValueType<TcxDateTimeValueType>(), 75},
                                        {"Evenings", ValueType<TcxIntegerValueType>(), 75},
                                        {"Balance", ValueType<TcxFloatValueType>(), 65},
                                        {"Member", ValueType<TcxBooleanValueType>(), 70},
                                        {"Chips", ValueType<TcxStringValueType>(), 65},
                                        {"Notes", ValueType<TcxStringValueType>(), 150}});
    table->Items()[gMember]->SetPropertiesClass(ClassOf<TcxCheckBoxProperties>::Of());
    table->Items()[gChips]->OnCustomDrawCell = DrawChips;
    TcxGridDataController& data = *table->DataController();
    TcxDataUpdate update(data);
    data.ChangeStoredRecordCount(count);
    for (int i = 0; i < count; ++i) {
        const auto& [name, town, notes] = Guests[i % std::size(Guests)];
        const QString number = i < int(std::size(Guests)) ? QString() : QString(" %1").arg(i);
        const TVariant values[] = {name + number,
                                   town,
                                   TVariant::Date(EncodeDate(2019, 3, 1) + Scattered(i, 2000)),
                                   Scattered(i, 90) + 1,
                                   Scattered(i, 40000) / 100.0 - 150,
                                   Scattered(i, 3) > 0,
                                   ChipColors[Scattered(i, 4)].Name,
                                   notes};
        for (int column = 0; column < int(std::size(values)); ++column)
            data.ChangeValueAt(i, column, values[column]);
    }
    update.Close();
    return table;
}

void TGridSheet::AddSummary(TcxGridTableView& table, TcxDataSummaryItems& items, int column,
                            TcxSummaryKind kind) {
    auto* item = static_cast<TcxDataSummaryItem*>(items.Add());
    item->AttachToItem(table.Items()[column]);
    item->SetKind(kind);
}

void TGridSheet::AddGrouped(const TRect& bounds) {
    TcxGridTableView* table = AddGuests(bounds, 40);
    table->OptionsView()->SetFooter(true);
    table->OptionsView()->SetGroupFooters(gfVisibleWhenExpanded);
    TcxDataSummary& summary = *table->DataController()->Summary();
    for (const auto& [column, kind] :
         {std::pair(gName, skCount), {gEvenings, skSum}, {gBalance, skAverage}}) {
        AddSummary(*table, *summary.FooterSummaryItems(), column, kind);
        AddSummary(*table, *summary.DefaultGroupSummaryItems(), column, kind);
    }
    table->Items()[gTown]->SetGroupIndex(0);
    table->DataController()->Groups().ExpandRow(0, true, false);
}

void TGridSheet::AddWithNotes(const TRect& bounds) {
    TcxGridTableView* table = AddGuests(bounds, 40);
    table->OptionsView()->SetGroupByBox(false);
    table->OptionsView()->SetIndicator(true);
    table->OptionsView()->SetNewItemRow(true);
    table->Preview()->SetColumn(static_cast<TcxGridColumn*>(table->Items()[gNotes]));
    table->Preview()->SetVisible(true);
}

// Each guest's evenings are made when they are looked at.
void TGridSheet::AddWithEvenings(const TRect& bounds) {
    TcxGridTableView* guests = AddGuests(bounds, 40);
    guests->OptionsView()->SetGroupByBox(false);
    auto* level = New<TcxGridLevel>(this);
    level->SetCaption("Evenings");
    level->SetParentComponent(guests->Level());
    NewTable(guests->Grid(), level,
             {{"Date", ValueType<TcxDateTimeValueType>(), 80},
              {"Place", ValueType<TcxStringValueType>(), 120},
              {"Won", ValueType<TcxFloatValueType>(), 70}})
        ->OptionsView()
        ->SetGroupByBox(false);
    guests->DataController()->OnDetailExpanded = [guests](QObject*, int record) {
        FillEvenings(*guests->DataController()->Details().DetailController(record, 0), record);
    };
    guests->DataController()->Details().ExpandDetails(1, true);
}
