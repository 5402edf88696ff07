#pragma once

#include "FieldTypes.h"
#include "Variant.h"

// A column as the database declares it.
struct TDbColumn {
    QString Name;
    TFieldType Type = ftUnknown; // each value keeps its own
    bool IsGuess = false;        // the declaration says little: the values tell whether it is so
    int Size = 0;                // most characters of a text; 0: any number
    bool HoldsNull = true;
    bool Required = false; // nothing else gives it a value
    bool Computed = false;
    bool IsKey = false; // one of those that tell a query's records apart
};

void SetDeclaredType(TDbColumn& column, const QString& declaration);

// What a column holds can be anything: a value that isn't of the column's type is its text.
TVariant FromStored(TVariant stored, TFieldType type);
bool IsOfType(const TVariant& value, TFieldType type);
TVariant IfOfType(TVariant value, TFieldType type); // else Null
// As the file keeps it: a date is an ISO text, in the form of the one before.
TVariant ToStored(const TVariant& value, TFieldType type, const TVariant& like = {});

TVariant ToFieldType(const TVariant& value, TFieldType type); // raises EVariantError

// The same for a value that takes the place of an old one. A column of dates may hold times, too, and one of
// times dates: only where the old value had both the new one keeps both.
TVariant ValueInPlaceOf(const TVariant& old, const TVariant& value, TFieldType type);

// What is typed into a column without a type: a number where it replaces one, or where the number is written
// just like the text; else the text.
TVariant FromTyped(const QString& text, const TVariant& old);

bool IsDateType(TFieldType type);
bool IsTextType(TFieldType type);
// A date, a time or both. With a zone it is in UTC, as in SQL.
bool ReadIsoDate(const QString& text, TDateTime& value);
bool IsIsoDate(const TVariant& value);
