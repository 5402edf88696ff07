#include "cxDBEditors.h"

#include "cxDBEditRepository.h"
#include "cxEditDBRegisteredRepositoryItems.h"
#include "cxEditKinds.h"
#include "cxFilterLookupEdits.h"

void InitDBEditors() {
    static constexpr TcxResourceString text{u"LookupComboBox|Represents a lookup combo box control"};
    AddKind<TcxLookupComboBox, TcxLookupComboBoxProperties>(text);
    RegisterClasses<TcxLookupDBGrid, TcxEditRepositoryLookupComboBoxItem>();
    RegisterFieldTypeDefaults();
    GlobalFilterEditHelpers().Register<TcxLookupComboBoxProperties, TcxFilterLookupComboBoxHelper>();
}

void DoneDBEditors() {
    GlobalFilterEditHelpers().Unregister<TcxLookupComboBoxProperties, TcxFilterLookupComboBoxHelper>();
    UnregisterFieldTypeDefaults();
}
