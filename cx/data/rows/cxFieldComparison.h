#pragma once

#include <QString>

class TcxCustomDataController;
class TcxCustomDataField;

// How the values of one field compare, by the controller's options and what its items want.
struct TcxFieldComparison {
    enum TWay {
        Nothing, // all are equal
        Storage, // as their type says
        Texts,   // as texts, by the flags below
        Source,  // as their type says, with data of the external source
        Custom,  // the external source compares
        Values,  // one by one, as variants
        Event,   // the application compares
    };

    TWay Way = Nothing;
    bool DisplayTexts = false; // instead of the values
    bool AnsiSort = false;
    bool IgnoreCase = false;

    bool MayJoinValues() const { return Way == Custom || Way == Event; } // as if they were the same
    QString Fold(const QString& text) const;                             // as it is compared
    int CompareTexts(const QString& a, const QString& b) const;          // folded ones
    QString TextOf(const TcxCustomDataController& controller, const TcxCustomDataField& field,
                   int record) const;
};
