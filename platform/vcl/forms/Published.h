#pragma once

#include <QObject>

// A control that the text of a form names and the form's code uses. It is declared and published in one, so
// that the form's reader fills each of them, or tells which one the text lacks.
#define PUBLISHED(type, name)                                                                                \
    Q_PROPERTY(type name MEMBER name STORED false)                                                           \
public:                                                                                                      \
    type name = nullptr
