#pragma once

#include "Variant.h"

#include <optional>

// What people write for a number, typed or copied elsewhere: "1.5", "1,234.50", "(12)" or "12 €". Points and
// commas count as the user's region has them, or in the only way that gives a number. Nothing for what is
// none, or could mean several.
struct TcxWrittenNumber {
    TDecimal Value;
    int Decimals = 0;            // that were written, also zeros
    bool MayBeThousands = false; // what separates them could do so elsewhere, as in "1,000"

    bool IsTooLarge() const; // for a floating-point number
};
std::optional<TcxWrittenNumber> ReadWrittenNumber(const QString& text);
std::optional<TcxWrittenNumber> ReadFormattedNumber(const QString& text, const QString& format); // "5.00 kg"
std::optional<double> FloatOfWrittenNumber(const QString& text); // nothing for one that is too large
TVariant ValueOfWrittenNumber(const QString& text); // the same or Null; great whole numbers keep all digits

// How many decimals there are at least when what is typed so far is typed on to a number. None: it can't
// become one.
std::optional<int> DecimalsOfBegunNumber(const QString& text);
