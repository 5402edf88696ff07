#include "cxGridBandedCustomizationForm.h"

#include "cxGridBandedTableView.h"
#include "cxGridTexts.h"

void TcxGridBandedTableBandsListBox::FillItems() {
    for (TcxGridBand* band : static_cast<TcxGridBandedTableView&>(View()).Bands()->All())
        if (!band->Visible() && !band->Hidden())
            Items()->Add(band->Caption(), band);
}

TcxGridHitTest TcxGridBandedTableBandsListBox::MakeHitTest(int item) const {
    TcxGridHitTest hit;
    hit.HitCode = ghtBandHeader;
    hit.Band = qobject_cast<TCollectionItem*>(Items()->GetObject(item));
    hit.Container = TcxGridContainer::CustomizationForm;
    return hit;
}

void TcxGridBandedTableCustomizationForm::CreatePages() {
    TcxGridTableCustomizationForm::CreatePages();
    auto& view = static_cast<TcxGridBandedTableView&>(View());
    Bands_ = New<TcxGridBandedTableBandsListBox>(Pages(), &view);
    BandsPage_ =
        AddPage(ResolveResourceString(cxGridTexts::Bands), view.OptionsCustomize()->BandMoving, Bands_);
    BandsPage_->SetPageIndex(0);
    ShowBands();
}

void TcxGridBandedTableCustomizationForm::RefreshLists() {
    TcxGridTableCustomizationForm::RefreshLists();
    Bands_->RefreshItems();
}

TRect TcxGridBandedTableCustomizationForm::PressedItemBounds(TcxGridHitCode kind) const {
    return kind == ghtBandHeader ? Bands_->PressedItemBounds()
                                 : TcxGridTableCustomizationForm::PressedItemBounds(kind);
}
