#pragma once

#include "FormText.h"

// One object of a form's text with all that stands between "object" and "end".
struct TFormObject {
    QString Name{}; // may be empty
    QString Class{};
    std::vector<TFormProperty> Properties{};
    std::vector<TFormObject> Children{};
};

TFormObject ParseFormText(const QString& text); // EReadError names the line of a fault
QString PrintFormText(const TFormObject& object);
