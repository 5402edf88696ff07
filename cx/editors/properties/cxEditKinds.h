#pragma once

#include "ResourceStrings.h"
#include "cxEditRepository.h"

// Makes a kind of editors known, to hosts and to forms. DoneEditors forgets all kinds. The text is
// "name|description".
template <class TEdit, class TProperties>
void AddKind(const TcxResourceString& text) {
    RegisterClasses<TEdit>();
    RegisteredEditProperties().AddClass(ClassOf<TcxCustomEditProperties>::Of<TProperties>(),
                                        ResolveResourceString(text));
}
