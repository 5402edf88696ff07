#include "FilterSheet.h"

void TFilterSheet::Create(TComponent* owner) {
    TGuestSheet::Create(owner);
    auto* guests = New<TcxGridTableView>(this);
    ShowGuests(guests, 1, 40);
    guests->OptionsView()->SetGroupByBox(false);

    TcxDataFilterCriteria& filter = *guests->DataController()->Filter();
    const auto add = [&](TcxFilterCriteriaItemList& list, TGuestColumn column, TcxFilterOperatorCode op,
                         const TVariant& value, const QString& text) {
        list.AddCriterion(guests->Items()[column], op, value, text);
    };
    add(filter.Root(), gTown, focInList, TVariant::Array({"Kiel", "Bremen"}), "Kiel;Bremen");
    TcxFilterCriteriaItemList& either = *filter.Root().AddSubList(fjkOr);
    add(either, gEvenings, focBetween, TVariant::Array({10, 30}), "10;30");
    add(either, gMember, focEqual, true, "True");
    add(either, gName, focLike, "A%", "A%");
    filter.SetActive(true);

    Builder_ = New<TcxFilterControl>(this);
    Builder_->SetBounds(10, 10, 485, 300);
    Builder_->SetParent(this);
    Builder_->SetLinkComponent(guests);
}

void TFilterSheet::Dress(TcxLookAndFeelKind kind, bool native) {
    TGuestSheet::Dress(kind, native);
    Builder_->LookAndFeel()->SetKind(kind);
    Builder_->LookAndFeel()->SetNativeStyle(native);
}
