#include "cxEditors.h"

#include "cxEditKinds.h"
#include "cxFilterOperators.h"
#include "cxMaskEdit.h"
#include "cxTextEdit.h"

namespace {

constexpr TcxResourceString TextEditText{u"TextEdit|Represents a single line text editor"};
constexpr TcxResourceString MaskEditText{u"MaskEdit|Represents a generic masked edit control."};

} // namespace

void InitEditors() {
    FilterResourceStringHook = ResolveResourceString;
    RegisterClasses<TcxEditRepository, TcxEditStyleController>();
    AddKind<TcxTextEdit, TcxTextEditProperties>(TextEditText);
    AddKind<TcxMaskEdit, TcxMaskEditProperties>(MaskEditText);
}

void DoneEditors() {
    RegisteredEditProperties() = {};
    FreeEditRepositoryInstance();
    FilterResourceStringHook = nullptr;
}
