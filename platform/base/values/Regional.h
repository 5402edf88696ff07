#pragma once

#include <QLocale>
#include <QString>

#include <array>
#include <functional>

// How the user writes dates, times, numbers and money. The values at the start are those of the United
// States.
struct TRegionalSettings {
    QString ShortDateFormat = "M/d/yyyy";
    QString LongDateFormat = "dddd, MMMM d, yyyy";
    QString ShortTimeFormat = "h:mm AMPM";
    QString LongTimeFormat = "h:mm:ss AMPM";
    QChar DateSeparator = '/';
    QChar TimeSeparator = ':';
    QString TimeAMString = "AM";
    QString TimePMString = "PM";
    QChar DecimalSeparator = '.';
    QChar ThousandSeparator = ',';
    int HigherGroups = 3; // how many digits go between the separators: two in India, "12,34,567"
    QString CurrencyString = "$";
    int CurrencyFormat = 0; // place of the currency text, 0 to 3
    int NegCurrFormat = 0;  // form of negative amounts, 0 to 15
    int CurrencyDecimals = 2;
    int FirstDayOfWeek = 6; // 0 is Monday
    std::array<QString, 12> ShortMonthNames, LongMonthNames;
    std::array<QString, 12> LoneMonthNames; // with no day beside them: "май 2024", but "7 мая"
    std::array<QString, 7> ShortestDayNames, ShortDayNames, LongDayNames; // from Sunday

    TRegionalSettings(); // with English names
    explicit TRegionalSettings(const QLocale& locale);

    // How an amount is written, by the two currency forms: s is the currency text, n the number, as in
    // "(sn)".
    QString MoneyForm(bool negative) const;
    bool IsBeforeSeparator(int place) const { return place >= 3 && (place - 3) % HigherGroups == 0; }
};

// These go with Arabic digits. Beside ours, which are always those of English, they would be misread.
constexpr QChar ArabicDecimalSeparator = u'٫', ArabicThousandSeparator = u'٬';

// A year that was written with two digits is one of the 100 that begin 50 years ago.
int YearOfTwoDigits(int digits);

const TRegionalSettings& Regional();
void SetRegional(const TRegionalSettings& settings); // tells the listeners

// `before` is called while the old settings still hold, for editors whose text was written by them.
int AddRegionalListener(std::function<void()> after, std::function<void()> before = {});
void RemoveRegionalListener(int id);
