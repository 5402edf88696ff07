#include "EntryKinds.h"

#include <QDate>

const std::vector<TEntryKind>& EntryKinds() {
    constexpr const char *text = "VARCHAR(30)", *whole = "INTEGER";
    const QStringList words = {"ab", "cd", "", "ef gh"}, typedWords = {"x", "xy", "Abc", "0"};
    const QStringList numbers = {"5", "12", "", "0"}, typedNumbers = {"7", "31", "0", "-4"};
    const QStringList choices = {"0", "1", "", "2"}, typedChoices = {"1", "2", "x"};
    const std::map<QByteArray, QVariant> fixed = {{"DropDownListStyle", "lsFixedList"}},
                                         editFixed = {{"DropDownListStyle", "lsEditFixedList"}},
                                         anyText = {{"DropDownListStyle", "lsEditList"}};
    const QStringList towns = {"1", "2", "", "3"};
    static const std::vector<TEntryKind> kinds = {
        {"text", "TextEdit", text, words, typedWords},
        {"mask", "MaskEdit", text, {"123", "456", "", "789"}, {"321", "1", "987"}, {{"EditMask", "000;1;_"}}},
        {"optional mask",
         "MaskEdit",
         text,
         {"12-3", "4-", "-", "78-9"},
         {"321", "1", "98"},
         {{"EditMask", "!99-9;1;_"}}},
        {"expression",
         "MaskEdit",
         text,
         {"12", "4", "", "789"},
         {"321", "1", "98"},
         {{"MaskKind", "emkRegExpr"}, {"EditMask", "\\d{1,3}"}}},
        {"button", "ButtonEdit", text, words, typedWords},
        {"link", "HyperLinkEdit", text, words, typedWords},
        {"popup", "PopupEdit", text, words, typedWords},
        {"recent", "MRUEdit", text, words, typedWords},
        {"memo", "Memo", "MEMO", words, typedWords},
        {"combo", "ComboBox", text, {"0", "1", "", "other"}, typedChoices, anyText},
        {"fixed combo", "ComboBox", text, choices, typedChoices, fixed},
        {"edit-fixed combo", "ComboBox", text, choices, typedChoices, editFixed},
        {"image combo", "ImageComboBox", text, choices, typedChoices},
        {"colour combo", "ColorComboBox", whole, choices, typedChoices},
        {"lookup", "LookupComboBox", whole, towns, {"Bonn", "Oslo", "Ri", "x"}},
        {"fixed lookup", "LookupComboBox", whole, towns, {"Bonn", "Ri"}, fixed},
        {"spin", "SpinEdit", whole, numbers, typedNumbers},
        {"calculator", "CalcEdit", "FLOAT", numbers, {"7", "31", "0", "-4", "8/0=", "+2="}},
        {"currency", "CurrencyEdit", "CURRENCY", numbers, typedNumbers},
        {"date",
         "DateEdit",
         "DATE",
         {"2024-03-04", "2024-05-05", "", "2024-12-31"},
         {"3/4/2024", "12/24/2023", "7/8/2024"},
         {{"DateOnError", "deNull"}}},
        {"time", "TimeEdit", "TIME", {"08:00:00", "13:00:00", "", "00:00:00"}, {"091500", "000000", "1"}},
        {"blob", "BlobEdit", "MEMO", words, typedWords, {{"BlobEditKind", "bekMemo"}}},
        {"picture blob", "BlobEdit", "GRAPHIC", {""}, {}, {{"BlobEditKind", "bekPict"}}},
        {"image", "Image", "GRAPHIC", {""}, {}},
        {"check box", "CheckBox", "BOOLEAN", {"1", "0", ""}, {" "}, {}, /*TakesClicks*/ true},
        {"radio group", "RadioGroup", text, choices, {" "}, {}, /*TakesClicks*/ true},
        {"track bar", "TrackBar", whole, numbers, {}, {{"Max", 20}}, /*TakesClicks*/ true},
        {"progress bar", "ProgressBar", whole, numbers, {}},
        {"label", "Label", text, words, {}},
    };
    return kinds;
}

static QString AsNumber(QString text) {
    const bool isNegative = text.startsWith('(');
    bool isNumber = false;
    const double number = text.remove('$').remove(',').remove('(').remove(')').toDouble(&isNumber);
    return isNumber ? QString::number(isNegative ? -number : number) : text;
}

QString TEntryKind::Meaning(const QString& text) const {
    if (QStringList{"INTEGER", "FLOAT", "CURRENCY"}.contains(Field))
        return AsNumber(text);
    if (Field == QByteArray("TIME")) // an empty one looks like midnight while it is edited
        return text == "00:00:00" ? QString() : text;
    if (Settings.contains("EditMask"))
        return QString(text).remove('_').remove('-').remove(' ');
    return text;
}

QString TEntryKind::AcceptedAs(const QString& typed) const {
    if (Field == QByteArray("DATE")) { // a short year is one of this century
        const QDate date = QDate::fromString(typed, "M/d/yyyy"),
                    shortDate = QDate::fromString(typed, "M/d/yy");
        return date.isValid() ? typed : shortDate.addYears(100).toString("M/d/yyyy");
    }
    return Editor == QByteArray("SpinEdit") && typed.isEmpty() ? "0" : typed;
}
