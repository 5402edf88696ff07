#include "cxFormatController.h"

#include "Regional.h"
#include "cxDataUtils.h"
#include "cxDateUtils.h"

#include <QRegularExpression>

// Where the run of one letter that begins at a place ends.
static qsizetype EndOfRun(const QString& text, qsizetype start) {
    qsizetype end = start;
    while (end < text.size() && text[end] == text[start])
        ++end;
    return end;
}

// A copy in which each run of equal letters is what the function makes of it.
template <class F>
static QString ReplaceRuns(const QString& text, F replace) {
    QString result;
    for (qsizetype start = 0, end; start < text.size(); start = end) {
        end = EndOfRun(text, start);
        result += replace(text[start], text.mid(start, end - start));
    }
    return result;
}

static QString StandardMaskOf(const QString& dateFormat) {
    if (dateFormat.contains('g'))
        return {};
    const QString places = ReplaceRuns(dateFormat, [](QChar letter, const QString& run) -> QString {
        if (!QStringView(u"Mdey").contains(letter))
            return run;
        if (run.size() <= 2 || letter == 'e')
            return "99";
        return letter == 'y' ? "9999" : "lll";
    });
    return '!' + places + ";1; ";
}

static QString DateFormatOf(const QString& shortDateFormat) {
    return ReplaceRuns(shortDateFormat, [](QChar letter, const QString& run) {
        return run.size() == 1 && (letter == 'd' || letter == 'M') ? run + run : run;
    });
}

static QString MaskDateFormatOf(QString dateFormat) {
    const qsizetype month = dateFormat.indexOf('M');
    if (month >= 0)
        dateFormat.remove(month + 3, std::max<qsizetype>(EndOfRun(dateFormat, month) - month - 3, 0));
    return dateFormat;
}

// Where the names of months don't fit into three places, fixed places take their numbers.
static QString FormatForPlaces(QString dateFormat) {
    static const QRegularExpression threeLetters("^[A-Za-z]{3}$"), month("M{3,}");
    const auto fits = [](const QString& name) { return name.contains(threeLetters); };
    return std::ranges::all_of(Regional().ShortMonthNames, fits) ? dateFormat
                                                                 : dateFormat.replace(month, "MM");
}

TcxFormatController::TcxFormatController() {
    BuildFormats();
    RegionalListener_ = AddRegionalListener([this] {
        BuildFormats();
        Listeners_.Tell([](IcxFormatControllerListener& listener) { listener.FormatChanged(); });
    });
}

TcxFormatController::~TcxFormatController() {
    RemoveRegionalListener(RegionalListener_);
}

void TcxFormatController::BuildFormats() {
    const QString& shortDateFormat = Regional().ShortDateFormat;
    CurrencyDisplayFormat_ = RegionalCurrencyFormat() + ';' + RegionalCurrencyFormat(true);
    FirstWeekDay_ = RegionalFirstWeekDay();
    const QString formatForPlaces = FormatForPlaces(shortDateFormat);
    StandardDateEditMask_ = StandardMaskOf(formatForPlaces);
    DateFormat_ = DateFormatOf(shortDateFormat);
    MaskDateFormat_ = MaskDateFormatOf(DateFormatOf(formatForPlaces));
    RegExprDateEditMask_ = DateFormatToRegExprMask(DateFormat_, true);
}

TcxFormatController& FormatControllerInstance() {
    static TcxFormatController controller;
    return controller;
}
