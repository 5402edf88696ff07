#include "cxEditors.h"

#include "cxFilterOperators.h"
#include "cxTextEdit.h"

namespace {

constexpr TcxResourceString TextEditText{u"TextEdit|Represents a single line text editor"};

template <class TEdit, class TProperties>
void AddKind(const TcxResourceString& text) {
    RegisterClasses<TEdit>();
    RegisteredEditProperties().AddClass(ClassOf<TcxCustomEditProperties>::Of<TProperties>(),
                                        ResolveResourceString(text));
}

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
