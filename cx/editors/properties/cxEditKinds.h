#pragma once

#include "ResourceStrings.h"
#include "cxEditRepository.h"

// Makes a kind of editors known, to hosts and to forms. The text is "name|description".
template <class TEdit, class TProperties>
void AddKind(const TcxResourceString& text) {
    RegisterClasses<TEdit>();
    RegisteredEditProperties().AddClass(ClassOf<TcxCustomEditProperties>::Of<TProperties>(),
                                        ResolveResourceString(text));
}

template <class TProperties>
void DropKind() {
    RegisteredEditProperties().DropClass(ClassOf<TcxCustomEditProperties>::Of<TProperties>());
}
