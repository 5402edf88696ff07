#include "BandSheet.h"

void TBandSheet::Create(TComponent* owner) {
    TGuestSheet::Create(owner);
    ShowInBands(0, {{"Guest", {{gName, gTown}}},
                    {"Club", {{gSince, gEvenings, gMember}}},
                    {"Table", {{gBalance, gChips}}}});
    ShowInBands(1, {{"Club", {{gSince, gEvenings, gMember}}},
                    {"Table", {{gBalance}, {gChips}}, fkRight},
                    {"Notes", {{gNotes}}},
                    {"Guest", {{gName}, {gTown}}, fkLeft}});
    TcxGridBandedTableView* rows = ShowInBands(
        2, {{"Guest", {{gName}, {gTown, gSince}}}, {"Notes", {{gNotes}}}, {"Sums", {{gEvenings, gBalance}}}});
    rows->ColumnAt(gNotes)->Position()->SetLineCount(2);
    rows->ColumnAt(gNotes)->SetPropertiesClassName("TcxMemoProperties");
    rows->OptionsView()->SetIndicator(true);
    rows->OptionsView()->SetNewItemRow(true);
    rows->DataController()->Summary()->FooterSummaryItems()->AddItem(rows->ColumnAt(gBalance), skSum);
    rows->OptionsView()->SetFooter(true);
    AddColored(3);
}

TcxGridBandedTableView* TBandSheet::ShowInBands(int quarter, const std::vector<TBand>& bands) {
    auto* table = New<TcxGridBandedTableView>(this);
    table->OptionsView()->SetGroupByBox(false);
    ShowGuests(table, quarter, 40);
    for (const auto& [caption, rows, kind] : bands) {
        TcxGridBand* band = table->Bands()->Add();
        band->SetCaption(caption);
        band->SetFixedKind(kind);
        for (size_t row = 0; row < rows.size(); ++row)
            for (const TGuestColumn column : rows[row])
                band->MoveColumn(table->ColumnAt(column), {int(row), int(gNotes)});
    }
    return table;
}

void TBandSheet::AddColored(int quarter) {
    TcxGridBandedTableView* table = ShowInBands(
        quarter, {{"Guest", {{gName, gTown}}}, {"Evenings", {{gEvenings, gBalance}}}, {"", {{gMember}}}});
    table->OptionsView()->SetColumnAutoWidth(true);
    table->OptionsView()->SetBandHeaderLineCount(2);
    auto* style = New<TcxStyle>(this);
    style->SetColor(clInfoBk);
    table->Bands()->BandAt(1)->Styles()->SetContent(style);
    table->Bands()->BandAt(1)->Styles()->SetHeader(style);
    table->Bands()->BandAt(0)->SetHeaderAlignmentHorz(taLeftJustify);
    table->ColumnAt(gTown)->SetGroupIndex(0);
    table->ColumnAt(gTown)->SetVisible(false);
    table->DataController()->Groups().ExpandRow(0, true, false);
}
