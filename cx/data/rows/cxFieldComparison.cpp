#include "cxFieldComparison.h"

#include "cxCustomDataController.h"

#include "Text.h"

QString TcxFieldComparison::Fold(const QString& text) const {
    return IgnoreCase && !AnsiSort ? WithoutCase(text) : text;
}

int TcxFieldComparison::CompareTexts(const QString& a, const QString& b) const {
    if (a.isNull() || b.isNull())
        return int(b.isNull()) - int(a.isNull());
    if (!AnsiSort)
        return CompareStr(a, b);
    return IgnoreCase ? AnsiCompareText(a, b) : AnsiCompareStr(a, b);
}

// A null QString stands for Null; an empty text isn't null.
QString TcxFieldComparison::TextOf(const TcxCustomDataController& controller, const TcxCustomDataField& field,
                                   int record) const {
    const TVariant value = controller.ComparableValue(record, field);
    if (VarIsNull(value))
        return {};
    const QString text = VarToStr(value); // pictures among the texts are all the same
    return text.isNull() ? QStringLiteral("") : Fold(text);
}
