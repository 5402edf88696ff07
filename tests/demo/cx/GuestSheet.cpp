#include "GuestSheet.h"

#include "cxCheckBoxProperties.h"
#include "cxCurrencyEdit.h"

namespace {

constexpr int Margin = 10;

const struct {
    const char* Name;
    TColor Color;
} ChipColors[] = {{"Red", clRed}, {"Green", clGreen}, {"Blue", clBlue}, {"Yellow", clYellow}};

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

void ShowMoney(TcxGridColumn& column) {
    column.SetPropertiesClass(ClassOf<TcxCurrencyEditProperties>::Of());
    auto* properties = static_cast<TcxCurrencyEditProperties*>(column.Properties());
    properties->SetDisplayFormat(QStringLiteral(",0.00"));
    properties->Alignment()->SetHorz(taRightJustify);
}

// Of the sheet, less the margins
TRect Quarter(int number) {
    const int width = (TGuestSheet::SheetSize.Width - 3 * Margin) / 2;
    const int height = (TGuestSheet::SheetSize.Height - 3 * Margin) / 2;
    return TRect::Bounds(Margin + number % 2 * (width + Margin), Margin + number / 2 * (height + Margin),
                         width, height);
}

} // namespace

void TGuestSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    SetBounds(0, 0, SheetSize.Width, SheetSize.Height);
}

const std::vector<TGuestSheet::TGuest>& TGuestSheet::Guests() {
    static const std::vector<TGuest> guests = {
        {"Anna Berg", "Bremen", "Never sits with her back to the door."},
        {"Ben Okafor", "Kiel", "Brings his own chips, which are counted before and after."},
        {"Carla Ruiz", "Bremen", "Plays every hand when it rains, and none before her second cup of tea."},
        {"David Lindqvist", "Lübeck", "Asks whose turn it is."},
        {"Emine Yılmaz", "Kiel", "Keeps the list of who owes whom a cake."},
        {"Felix Novák", "Lübeck", "Folds aces."},
        {"Greta Holm", "Bremen", "Has won the big table twice."},
        {"Hugo Marchetti", "Kiel", "Sings."},
    };
    return guests;
}

int TGuestSheet::Scattered(int number, int range) {
    return int((quint32(number + 1) * 2654435761u >> 8) % quint32(range));
}

void TGuestSheet::Dress(TcxLookAndFeelKind kind, bool native) {
    for (TcxGrid* grid : Grids_) {
        grid->LookAndFeel()->SetKind(kind);
        grid->LookAndFeel()->SetNativeStyle(native);
    }
}

void TGuestSheet::ShowTable(TcxGridTableView* table, TcxGridLevel* level,
                            const std::vector<TColumn>& columns) {
    table->SetParentComponent(level->Grid());
    level->SetGridView(table);
    table->DataController()->SetOptions(table->DataController()->Options() | dcoAnsiSort);
    for (const auto& [caption, type, width] : columns) {
        TcxGridColumn* column = table->CreateColumn();
        column->SetCaption(caption);
        column->SetWidth(width);
        column->DataBinding()->ApplyValueTypeClass(type);
        if (type == ValueType<TcxCurrencyValueType>())
            ShowMoney(*column);
    }
}

TcxGridLevel* TGuestSheet::AddGrid(int quarter) {
    auto* grid = New<TcxGrid>(this);
    grid->SetBoundsRect(Quarter(quarter));
    grid->SetParent(this);
    Grids_.push_back(grid);
    auto* level = New<TcxGridLevel>(this);
    level->SetParentComponent(grid);
    return level;
}

void TGuestSheet::ShowGuests(TcxGridTableView* table, int quarter, int count) {
    ShowTable(table, AddGrid(quarter),
              {{"Name", ValueType<TcxStringValueType>(), 110},
               {"Town", ValueType<TcxStringValueType>(), 70},
               {"Since", ValueType<TcxDateTimeValueType>(), 75},
               {"Evenings", ValueType<TcxIntegerValueType>(), 75},
               {"Balance", ValueType<TcxCurrencyValueType>(), 80},
               {"Member", ValueType<TcxBooleanValueType>(), 70},
               {"Chips", ValueType<TcxStringValueType>(), 65},
               {"Notes", ValueType<TcxStringValueType>(), 150}});
    table->Items()[gMember]->SetPropertiesClass(ClassOf<TcxCheckBoxProperties>::Of());
    table->Items()[gChips]->OnCustomDrawCell = DrawChips;
    TcxCustomDataController& data = *table->DataController();
    TcxDataUpdate update(data);
    data.ChangeStoredRecordCount(count);
    for (int i = 0; i < count; ++i) {
        const auto& [name, town, notes] = Guests()[i % Guests().size()];
        const QString number = i < int(Guests().size()) ? QString() : QString(" %1").arg(i);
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
}
