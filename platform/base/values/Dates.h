#pragma once

#include <QString>

#include <compare>

// Days since 30 December 1899; the fraction is the time of day, also below 0: -1.25 is 29 December 1899,
// 06:00.
using TDateTime = double;

TDateTime EncodeDate(int year, int month, int day); // raises EConvertError
TDateTime EncodeTime(int hour, int minute, int second, int millisecond);
void DecodeDate(TDateTime date, int& year, int& month, int& day);
void DecodeTime(TDateTime time, int& hour, int& minute, int& second, int& millisecond);
int DayOfWeek(TDateTime date); // 1 is Sunday

// Texts by the regional settings.
TDateTime StrToDate(const QString& text);
TDateTime StrToTime(const QString& text);
TDateTime StrToDateTime(const QString& text);
bool TryStrToDate(const QString& text, TDateTime& value);
bool TryStrToTime(const QString& text, TDateTime& value);
bool TryStrToDateTime(const QString& text, TDateTime& value);
QString FormatDateTime(const QString& format, TDateTime value);
QString DateToStr(TDateTime date);
QString TimeToStr(TDateTime time);
QString DateTimeToStr(TDateTime value); // the time is left out at midnight

// A moment by its parts, compared in this order.
struct TTimeStamp {
    qint16 Year = 0;
    quint16 Month = 0, Day = 0, Hour = 0, Minute = 0, Second = 0;
    quint32 Fractions = 0; // milliseconds

    static TTimeStamp FromDateTime(TDateTime value);
    bool ToDateTime(TDateTime& value) const; // false when there is no such moment

    auto operator<=>(const TTimeStamp&) const = default;
};
