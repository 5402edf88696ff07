#pragma once

#include "Components.h"

#include <QStringList>

#include <functional>
#include <vector>

// A form as text: objects with properties, as the files in resources/forms have it.

struct TFormProperty;

// The value of a property as it stands in the text.
struct TFormValue {
    enum class TKind { Number, Text, Name, Set, Strings, Collection, Bytes } Kind = TKind::Name;
    double Number = 0;
    QString Text{};      // of Text and Name
    QStringList Items{}; // of Set and Strings
    QByteArray Bytes{};
    std::vector<std::vector<TFormProperty>> Collection{}; // each item's properties
};

struct TFormProperty {
    QString Name; // with dots into the objects within: Font.Style
    TFormValue Value;
};

// Given to DefineProperties: an object reads and writes under names that are no properties of its class.
class TFormFiler {
public:
    virtual ~TFormFiler() = default;
    virtual void DefineProperty(const QString& name, const std::function<void(const TFormValue&)>& read,
                                const std::function<TFormValue()>& write, bool hasData) = 0;
    void SkipProperties(const QStringList& names); // that forms may have and that mean nothing here
};

// Reads the text into a fresh component whose owner is set and whose class, or one it comes from, is the one
// that the text names first. Raises EReadError "Error reading %s.%s: %s"; the caller then frees the root, as
// New does, and with it all that had been read.
void ReadFormText(const QString& text, TComponent* root);
QString WriteFormText(TComponent* root);

// Reads the built-in text of the root's class, after those of its ancestors; false when there is none.
bool InitInheritedComponent(TComponent* root);
