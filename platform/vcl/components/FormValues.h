#pragma once

#include "FormText.h"

#include <QMetaProperty>

// Conversion between the properties of objects and the values in a form's text.

// The kinds of properties that are no plain values.
bool IsEvent(QMetaType type);
const QMetaObject* ObjectClass(QMetaType type); // null when the values are no objects

// Plain values. EConvertError when the two do not go together.
QVariant FromFormValue(const TFormValue& value, QMetaType type);
TFormValue ToFormValue(const QVariant& value);

// In a form's text, a picture is the name of a built-in one, or its bytes.
QByteArray PictureBytes(const TFormValue& value);
std::optional<QByteArray> FinePictureBytes(const TFormValue& value); // in more pixels, for fine screens
TFormValue PictureValue(const QByteArray& bytes);
