#include "URLSubs.h"

#include <QRegularExpression>

#include <cctype>

namespace {

QString WithoutQuery(const QString& url) {
    const qsizetype query = url.indexOf(QLatin1Char('?'));
    return (query < 0 ? url : url.left(query)).trimmed();
}

// The index of the "/" behind the host; -1 when there is none.
qsizetype RootOf(const QString& url) {
    const QLatin1String file("file:///");
    if (url.startsWith(file))
        return url.indexOf(QLatin1Char('/'), file.size());
    const qsizetype host = url.indexOf(QLatin1String("://"));
    return url.indexOf(QLatin1Char('/'), host < 0 ? 0 : host + 3);
}

} // namespace

QString GetUrlBase(const QString& url) {
    const QString address = WithoutQuery(url);
    const qsizetype slashes = address.indexOf(QLatin1String("//"));
    const qsizetype last = address.lastIndexOf(QLatin1Char('/'));
    return last >= (slashes < 0 ? 1 : slashes + 2) ? address.left(last + 1) : address + QLatin1Char('/');
}

bool IsFullUrl(const QString& url) {
    const QString address = WithoutQuery(url);
    const qsizetype scheme = address.indexOf(QLatin1String("://"));
    return (scheme >= 0 && address.indexOf(QLatin1Char('/')) == scheme + 1) ||
           address.contains(QLatin1String("mailto:"), Qt::CaseInsensitive);
}

QString UrlProtocol(const QString& url) {
    const QString address = WithoutQuery(url).toLower();
    if (const qsizetype scheme = address.indexOf(QLatin1String("://")); scheme >= 0)
        return address.left(scheme);
    if (address.startsWith(QLatin1Char('/')) || address.startsWith(QLatin1String("http:")))
        return QStringLiteral("http");
    return address.startsWith(QLatin1String("mailto:")) ? QStringLiteral("mailto") : QString();
}

QString CombineUrl(const QString& base, const QString& reference) {
    QString from = base.trimmed();
    const QString to = reference.trimmed();
    qsizetype root = RootOf(from);
    if (!from.endsWith(QLatin1Char('/')) || root < 0)
        from += QLatin1Char('/');
    if (root < 0)
        root = from.size() - 1;

    QString url;
    if (!to.startsWith(QLatin1Char('/')))
        url = from + to;
    else if (to.startsWith(QLatin1String("//")))
        url = UrlProtocol(from) == QLatin1String("file") ? QLatin1String("file:///") + to
                                                         : UrlProtocol(from) + QLatin1Char(':') + to;
    else
        url = from.left(root + 1) + to.mid(1);

    // "a/../" is nothing, and there is no way up from the host.
    for (qsizetype at = url.indexOf(QLatin1String("/../")); at >= 0;
         at = url.indexOf(QLatin1String("/../"))) {
        if (at <= root) {
            url.remove(at + 1, 3);
            continue;
        }
        const qsizetype before = url.lastIndexOf(QLatin1Char('/'), at - 1);
        url.remove(before, at + 3 - before);
    }
    while (url.contains(QLatin1String("/./")))
        url.replace(QLatin1String("/./"), QLatin1String("/"));
    return url;
}

TReference TReference::From(const QString& text) {
    return {text.section(QLatin1Char('#'), 0, 0), text.section(QLatin1Char('#'), 1)};
}

QString WithoutEscapes(const QString& url) {
    const QByteArray text = url.toUtf8();
    const auto isDigit = [&](qsizetype i) { return i < text.size() && std::isxdigit(uchar(text[i])); };
    QByteArray result;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] == '%' && isDigit(i + 1) && isDigit(i + 2)) {
            result += QByteArray::fromHex(text.mid(i + 1, 2));
            i += 2;
        } else {
            result += text[i];
        }
    }
    return QString::fromUtf8(result);
}

QString UrlToFileName(const QString& url) {
    QString result = WithoutEscapes(url);
    if (!result.contains(QLatin1Char('/')))
        return result;
    // "file:///c|/a" begins with a drive, "file:///home" with the root.
    static const QRegularExpression scheme(QStringLiteral("file://(/(?=.[:|]))?"),
                                           QRegularExpression::CaseInsensitiveOption);
    if (const QRegularExpressionMatch match = scheme.match(result); match.hasMatch())
        result.remove(match.capturedStart(), match.capturedLength());
    return result.replace(QLatin1Char('|'), QLatin1Char(':')).replace(QLatin1Char('/'), QLatin1Char('\\'));
}

QString ServerFileName(const QString& url, const QString& serverRoot) {
    const QString name = UrlToFileName(url).trimmed();
    const bool isWhole = url.contains(QLatin1String("file://"), Qt::CaseInsensitive) ||
                         name.startsWith(QLatin1String("\\\\")) || (name.size() > 1 && name[1] == ':');
    return name.startsWith(QLatin1Char('\\')) && !isWhole ? serverRoot + name : name;
}
