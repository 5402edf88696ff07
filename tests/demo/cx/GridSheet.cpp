#include "GridSheet.h"

void TGridSheet::Create(TComponent* owner) {
    TGuestSheet::Create(owner);
    auto* plain = New<TcxGridTableView>(this);
    ShowGuests(plain, 0, 1000);
    plain->OptionsView()->SetGroupByBox(false);
    AddGrouped(1);
    AddWithNotes(2);
    AddWithEvenings(3);
}

void TGridSheet::FillEvenings(TcxCustomDataController& data, int guest) {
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

void TGridSheet::AddSummary(TcxGridTableView& table, TcxDataSummaryItems& items, int column,
                            TcxSummaryKind kind, TcxSummaryPosition position) {
    auto* item = static_cast<TcxDataSummaryItem*>(items.Add());
    item->AttachToItem(table.Items()[column]);
    item->SetKind(kind);
    item->SetPosition(position);
}

void TGridSheet::AddGrouped(int quarter) {
    auto* table = New<TcxGridTableView>(this);
    ShowGuests(table, quarter, 40);
    table->OptionsView()->SetFooter(true);
    table->OptionsView()->SetGroupFooters(gfVisibleWhenExpanded);
    TcxDataSummary& summary = *table->DataController()->Summary();
    for (const auto& [column, kind] : {std::pair(gName, skCount), {gEvenings, skSum}, {gBalance, skSum}}) {
        AddSummary(*table, *summary.FooterSummaryItems(), column, kind, spFooter);
        AddSummary(*table, *summary.DefaultGroupSummaryItems(), column, kind, spFooter);
    }
    AddSummary(*table, *summary.DefaultGroupSummaryItems(), gBalance, skAverage, spGroup);
    table->Items()[gTown]->SetGroupIndex(0);
    table->DataController()->Groups().ExpandRow(0, true, false);
}

void TGridSheet::AddWithNotes(int quarter) {
    auto* table = New<TcxGridTableView>(this);
    ShowGuests(table, quarter, 40);
    table->OptionsView()->SetGroupByBox(false);
    table->OptionsView()->SetIndicator(true);
    table->OptionsView()->SetNewItemRow(true);
    table->Preview()->SetColumn(static_cast<TcxGridColumn*>(table->Items()[gNotes]));
    table->Preview()->SetVisible(true);
}

// Each guest's evenings are made when they are looked at.
void TGridSheet::AddWithEvenings(int quarter) {
    auto* guests = New<TcxGridTableView>(this);
    ShowGuests(guests, quarter, 40);
    guests->OptionsView()->SetGroupByBox(false);
    auto* level = New<TcxGridLevel>(this);
    level->SetCaption("Evenings");
    level->SetParentComponent(guests->Level());
    auto* evenings = New<TcxGridTableView>(this);
    ShowTable(evenings, level,
              {{"Date", ValueType<TcxDateTimeValueType>(), 80},
               {"Place", ValueType<TcxStringValueType>(), 120},
               {"Won", ValueType<TcxCurrencyValueType>(), 70}});
    evenings->OptionsView()->SetGroupByBox(false);
    guests->DataController()->OnDetailExpanded = [guests](QObject*, int record) {
        FillEvenings(*guests->DataController()->Details().DetailController(record, 0), record);
    };
    guests->DataController()->Details().ExpandDetails(1, true);
}
