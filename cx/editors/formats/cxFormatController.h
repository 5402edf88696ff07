#pragma once

#include "cxClasses.h"

class IcxFormatControllerListener {
public:
    virtual void FormatChanged() = 0; // the formats are new already

protected:
    ~IcxFormatControllerListener() = default;
};

// The user's formats and masks for money and dates as editors need them, and who wants to hear when the user
// changes them. Listeners leave before they die.
class TcxFormatController {
public:
    TcxFormatController();
    ~TcxFormatController();
    TcxFormatController(const TcxFormatController&) = delete;
    TcxFormatController& operator=(const TcxFormatController&) = delete;

    void AddListener(IcxFormatControllerListener* listener) { Listeners_.Add(listener); }
    void RemoveListener(IcxFormatControllerListener* listener) { Listeners_.Remove(listener); }

    const QString& CurrencyDisplayFormat() const { return CurrencyDisplayFormat_; } // "$,0.00;($,0.00)"
    const QString& DateFormat() const { return DateFormat_; }                       // "MM/dd/yyyy"
    const QString& MaskDateFormat() const { return MaskDateFormat_; } // months have three letters at most
    const QString& RegExprDateEditMask() const { return RegExprDateEditMask_; }
    const QString& StandardDateEditMask() const { return StandardDateEditMask_; } // "!99/99/9999;1; "
    int FirstWeekDay() const { return FirstWeekDay_; }                            // 0 is Sunday

private:
    void BuildFormats();

    TcxListenerList<IcxFormatControllerListener> Listeners_;
    QString CurrencyDisplayFormat_, DateFormat_, MaskDateFormat_;
    QString RegExprDateEditMask_, StandardDateEditMask_;
    int FirstWeekDay_ = 0;
    int RegionalListener_;
};

TcxFormatController& FormatControllerInstance(); // made at its first use
