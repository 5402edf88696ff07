#include "ListContainer.h"

void TListContainer::Create(TComponent* owner) {
    TcxContainer::Create(owner);
    auto* list = New<TcxCustomInnerListBox>(this);
    list->SetContainer(this);
    list->LookAndFeel()->AttachMaster(Style()->LookAndFeel());
    list->SetParent(this);
    SetInnerControl(list);
}
