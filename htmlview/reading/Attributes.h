#pragma once

#include "HtmlSymbols.h"

#include <QStringList>

#include <memory>
#include <vector>

class TProperties;

// One attribute of a tag. The value has been converted from the document's code page.
struct TAttribute {
    THtmlSymbol Symbol = SymUnknownAttr;
    QString Name; // in upper case
    QString Value;
    int Number = 0;         // of a value that is a number or a percentage
    bool HasNumber = false; // false for "auto" and "100px"

    bool IsPercent() const { return Value.contains(QLatin1Char('%')); }
};

// The attributes of one tag, in the order of the text. The scanner's list changes with the next tag; copy it
// to keep it.
class TAttributeList {
public:
    void Add(TAttribute attribute);
    void Clear();
    auto begin() const { return Items_.begin(); }
    auto end() const { return Items_.end(); }

    const TAttribute* Find(THtmlSymbol symbol) const; // the first one, or null
    QString ValueOf(THtmlSymbol symbol) const;        // empty when it is missing
    QStringList ToStringList() const;                 // "NAME=value"

    QString ClassValue() const; // in lower case, as the next
    QString IdValue() const;
    QString TitleValue() const;
    std::shared_ptr<const TProperties> StyleValue() const; // of the STYLE attribute; null without one

private:
    std::vector<TAttribute> Items_;
};

// Where a link leads. Each link of the program has a number of its own, which all its parts share.
class TUrlTarget {
public:
    void SetLink(const QString& url, const QString& target); // takes the next number
    void Reset();

    bool IsLink() const { return !Url.isEmpty(); }

    QString Url;
    QString Target;
    int LinkNumber = 0;
    int TabIndex = 0;
};
