#pragma once

#include <QObject>

// Declares a form's pointer to a control that its text names: PUBLISHED(TEdit*, editName). The form reader
// sets the pointer, or raises if the text lacks the control.
#define PUBLISHED(type, name)                                                                                \
    Q_PROPERTY(type name MEMBER name STORED false)                                                           \
public:                                                                                                      \
    type name = nullptr
