#include "cxEditors.h"

#include "cxEditKinds.h"
#include "cxFilterOperators.h"
#include "cxTextEdit.h"

namespace {

constexpr TcxResourceString TextEditText{u"TextEdit|Represents a single line text editor"};

} // namespace

void InitEditors() {
    FilterResourceStringHook = ResolveResourceString;
    RegisterClasses<TcxEditRepository, TcxEditStyleController>();
    AddKind<TcxTextEdit, TcxTextEditProperties>(TextEditText);
}

void DoneEditors() {
    RegisteredEditProperties() = {};
    FreeEditRepositoryInstance();
    FilterResourceStringHook = nullptr;
}
