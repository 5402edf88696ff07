#include "ResourceStrings.h"

#include <QHash>

static QHash<QString, QString>& Replacements() {
    static QHash<QString, QString> replacements;
    return replacements;
}

QString ResolveResourceString(const QString& text) {
    return Replacements().value(text, text);
}

QString ResolveResourceString(const TcxResourceString& text) {
    return ResolveResourceString(QString::fromUtf16(text.Text));
}

void ReplaceResourceString(const QString& text, const QString& replacement) {
    Replacements()[text] = replacement;
}
