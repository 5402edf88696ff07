#pragma once

#include "Components.h"

#include <QStringList>

#include <functional>
#include <vector>

// A form as text: objects with properties, as the files in resources/forms have it.

// The value of a property as it stands in the text.
struct TFormValue {
    enum class TKind { Number, Text, Name, Set, Strings, Collection, Bytes } Kind = TKind::Name;
    double Number = 0;
    QString Text;      // of Text and Name
    QStringList Items; // of Set and Strings
    QByteArray Bytes;
    std::vector<std::vector<std::pair<QString, TFormValue>>> Collection; // each item's properties
};

// Given to DefineProperties: a component reads and writes under names that are no properties of its class.
class TFormFiler {
public:
    virtual ~TFormFiler() = default;
    virtual void DefineProperty(const QString& name, const std::function<void(const TFormValue&)>& read,
                                const std::function<TFormValue()>& write, bool hasData) = 0;
};

// Reads the text into a fresh component of the class that the text names first, whose owner and parent are
// set. Raises EReadError "Error reading %s.%s: %s"; then nothing of the form remains.
void ReadFormText(const QString& text, TComponent* root);
QString WriteFormText(TComponent* root);

// The built-in text of a form class and its ancestors; false when there is none.
bool InitInheritedComponent(TComponent* root);
