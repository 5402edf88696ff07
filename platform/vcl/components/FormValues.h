#pragma once

#include "FormText.h"

#include <QMetaProperty>

// Between the values of a form's text and those of properties that hold no object.

QVariant FromFormValue(const TFormValue& value, QMetaType type); // EConvertError when they do not fit
