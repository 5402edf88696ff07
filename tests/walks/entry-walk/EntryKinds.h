#pragma once

#include <QStringList>
#include <QVariant>

#include <map>

// A kind of editors, as somebody knows it who fills in forms.
struct TEntryKind {
    const char* Name;
    const char* Editor; // a part of the names of its classes
    const char* Field;  // the type of its column in the file
    QStringList Stored; // what the records have there at first; "" is nothing
    QStringList Typed;  // what people type there; empty: they don't
    std::map<QByteArray, QVariant> Settings = {};
    bool TakesClicks = false; // each one may choose something

    QString PropertiesClass() const { return QString("Tcx%1Properties").arg(Editor); }
    // What a reader makes of a text: 1200 and $1,200.00 are the same amount.
    QString Meaning(const QString& text) const;
    // What is left of a typed text when he goes on: half a date is none.
    QString AcceptedAs(const QString& typed) const;
};

const std::vector<TEntryKind>& EntryKinds();
