#include "cxDBEditors.h"

#include "cxDBEditRepository.h"
#include "cxEditDBRegisteredRepositoryItems.h"
#include "cxEditKinds.h"

void InitDBEditors() {
    static constexpr TcxResourceString text{u"LookupComboBox|Represents a lookup combo box control"};
    AddKind<TcxLookupComboBox, TcxLookupComboBoxProperties>(text);
    RegisterClasses<TcxLookupDBGrid, TcxEditRepositoryLookupComboBoxItem>();
    RegisterFieldTypeDefaults();
}

void DoneDBEditors() {
    UnregisterFieldTypeDefaults();
    DropKind<TcxLookupComboBoxProperties>();
}
