#include "EntryKinds.h"

#include <QDate>

const std::vector<TEntryKind>& EntryKinds() {
    const QStringList words = {"ab", "cd", "", "ef gh"}, typedWords = {"x", "xy", "Abc", "0"};
    const QStringList numbers = {"5", "12", "", "0"}, typedNumbers = {"7", "31", "0", "-4"};
    const QStringList choices = {"0", "1", "", "2"}, typedChoices = {"1", "2", "x"};
    const QStringList towns = {"1", "2", "", "3"};
    static const std::vector<TEntryKind> kinds = {
        {"text", "TcxTextEditProperties", "VARCHAR(30)", words, typedWords},
        {"mask",
         "TcxMaskEditProperties",
         "VARCHAR(30)",
         {"123", "456", "", "789"},
         {"321", "1", "987"},
         {{"EditMask", "000;1;_"}}},
        {"optional mask",
         "TcxMaskEditProperties",
         "VARCHAR(30)",
         {"12-3", "4-", "-", "78-9"},
         {"321", "1", "98"},
         {{"EditMask", "!99-9;1;_"}}},
        {"expression",
         "TcxMaskEditProperties",
         "VARCHAR(30)",
         {"12", "4", "", "789"},
         {"321", "1", "98"},
         {{"MaskKind", "emkRegExpr"}, {"EditMask", "\\d{1,3}"}}},
        {"button", "TcxButtonEditProperties", "VARCHAR(30)", words, typedWords},
        {"link", "TcxHyperLinkEditProperties", "VARCHAR(30)", words, typedWords},
        {"popup", "TcxPopupEditProperties", "VARCHAR(30)", words, typedWords},
        {"recent", "TcxMRUEditProperties", "VARCHAR(30)", words, typedWords},
        {"memo", "TcxMemoProperties", "MEMO", words, typedWords},
        {"combo",
         "TcxComboBoxProperties",
         "VARCHAR(30)",
         {"0", "1", "", "other"},
         typedChoices,
         {{"DropDownListStyle", "lsEditList"}}},
        {"fixed combo",
         "TcxComboBoxProperties",
         "VARCHAR(30)",
         choices,
         typedChoices,
         {{"DropDownListStyle", "lsFixedList"}}},
        {"edit-fixed combo",
         "TcxComboBoxProperties",
         "VARCHAR(30)",
         choices,
         typedChoices,
         {{"DropDownListStyle", "lsEditFixedList"}}},
        {"image combo", "TcxImageComboBoxProperties", "VARCHAR(30)", choices, typedChoices},
        {"colour combo", "TcxColorComboBoxProperties", "INTEGER", choices, typedChoices},
        {"lookup", "TcxLookupComboBoxProperties", "INTEGER", towns, {"Bonn", "Oslo", "Ri", "x"}},
        {"fixed lookup",
         "TcxLookupComboBoxProperties",
         "INTEGER",
         towns,
         {"Bonn", "Ri"},
         {{"DropDownListStyle", "lsFixedList"}}},
        {"spin", "TcxSpinEditProperties", "INTEGER", numbers, typedNumbers},
        {"calculator", "TcxCalcEditProperties", "FLOAT", numbers, {"7", "31", "0", "-4", "8/0=", "+2="}},
        {"currency", "TcxCurrencyEditProperties", "CURRENCY", numbers, typedNumbers},
        {"date",
         "TcxDateEditProperties",
         "DATE",
         {"2024-03-04", "2024-05-05", "", "2024-12-31"},
         {"3/4/2024", "12/24/2023", "7/8/2024"},
         {{"DateOnError", "deNull"}}},
        {"time",
         "TcxTimeEditProperties",
         "TIME",
         {"08:00:00", "13:00:00", "", "00:00:00"},
         {"091500", "000000", "1"}},
        {"blob", "TcxBlobEditProperties", "MEMO", words, typedWords, {{"BlobEditKind", "bekMemo"}}},
        {"picture blob", "TcxBlobEditProperties", "GRAPHIC", {""}, {}, {{"BlobEditKind", "bekPict"}}},
        {"image", "TcxImageProperties", "GRAPHIC", {""}, {}},
        {"check box", "TcxCheckBoxProperties", "BOOLEAN", {"1", "0", ""}, {" "}, {}, /*TakesClicks*/ true},
        {"radio group", "TcxRadioGroupProperties", "VARCHAR(30)", choices, {" "}, {}, /*TakesClicks*/ true},
        {"track bar", "TcxTrackBarProperties", "INTEGER", numbers, {}, {{"Max", 20}}, /*TakesClicks*/ true},
        {"progress bar", "TcxProgressBarProperties", "INTEGER", numbers, {}},
        {"label", "TcxLabelProperties", "VARCHAR(30)", words, {}},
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
    return Properties == QByteArray("TcxSpinEditProperties") && typed.isEmpty() ? "0" : typed;
}
