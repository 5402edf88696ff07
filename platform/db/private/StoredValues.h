#pragma once

#include "FieldTypes.h"
#include "Variant.h"

// A column as the database declares it.
struct TDbColumn {
    QString Name;
    TFieldType Type = ftUnknown; // ftUnknown: each value keeps its own type
    bool IsGuess = false;        // from a vague declaration: TypeByValues checks it
    int Size = 0;                // maximum length of a text; 0: unlimited
    bool HoldsNull = true;
    bool Required = false; // may not be Null, and the database gives it no value
    bool Computed = false;
    bool IsKey = false; // part of a primary key
};

void SetDeclaredType(TDbColumn& column, const QString& declaration);

// In SQLite a column can hold values of any type. One that isn't of the column's type is read as a text.
TVariant FromStored(TVariant stored, TFieldType type);
bool IsOfType(const TVariant& value, TFieldType type);
TVariant IfOfType(TVariant value, TFieldType type); // else Null
// As the file keeps it: a date becomes an ISO text, in the format of like.
TVariant ToStored(const TVariant& value, TFieldType type, const TVariant& like = {});

TVariant ToFieldType(const TVariant& value, TFieldType type); // raises EVariantError

// The same for a value that replaces old. A date column may hold times as well, and a time column dates: the
// new value keeps both only if the old one had both.
TVariant ValueInPlaceOf(const TVariant& old, const TVariant& value, TFieldType type);

// The value for a text that was typed into a column without a type: a number if it replaces a number, or if
// the number is written just like the text ("7", but not "007"); else the text.
TVariant FromTyped(const QString& text, const TVariant& old);

bool IsDateType(TFieldType type);
bool IsTextType(TFieldType type);
// Reads a date, a time or both. One with a time zone is converted to UTC, as in SQL.
bool ReadIsoDate(const QString& text, TDateTime& value);
bool IsIsoDate(const TVariant& value);
