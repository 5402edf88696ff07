#include "ResourceStrings.h"

#include <QHash>

static QHash<const TcxResourceString*, QString>& Replacements() {
    static QHash<const TcxResourceString*, QString> replacements;
    return replacements;
}

QString ResolveResourceString(const TcxResourceString& text) {
    const auto replacement = Replacements().constFind(&text);
    return replacement == Replacements().constEnd() ? QString::fromUtf16(text.Text) : *replacement;
}

void ReplaceResourceString(const TcxResourceString& text, const QString& replacement) {
    Replacements()[&text] = replacement;
}
