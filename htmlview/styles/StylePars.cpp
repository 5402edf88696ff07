#include "StylePars.h"

#include "FileNames.h"
#include "HtmlColors.h"
#include "StyleSheet.h"
#include "URLSubs.h"

#include <QHash>

#include <algorithm>
#include <functional>

namespace {

constexpr int MaxItems = 8;

bool IsNameChar(QChar c) {
    return c == '-' || (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool IsSelectorChar(QChar c) {
    return IsNameChar(c) || c == ' ' || c == '#' || c == '.' || c == ':' || c == '_';
}

// In lower case but for addresses, whose letters count.
QString LowerButUrls(const QString& text) {
    QString result;
    qsizetype from = 0;
    for (qsizetype at = 0; (at = text.indexOf(QLatin1String("url("), from, Qt::CaseInsensitive)) >= 0;) {
        const qsizetype close = text.indexOf(QLatin1Char(')'), at);
        const qsizetype end = close < 0 ? text.size() : close;
        result += text.mid(from, at + 4 - from).toLower() + text.mid(at + 4, end - at - 4);
        from = end;
    }
    return result + text.mid(from).toLower();
}

QString Unquoted(const QString& value) {
    const bool isQuoted =
        value.size() > 1 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0];
    return isQuoted ? value.mid(1, value.size() - 2) : value;
}

// The parts between blanks. Quoted ones stay together; "12px/14px" is two.
QStringList SplitValues(const QString& text) {
    QString rest = text.simplified();
    rest.replace(QLatin1String(", "), QLatin1String(",")).replace(QLatin1String(" /"), QLatin1String("/"));
    rest.replace(QLatin1String("/ "), QLatin1String("/"));
    QStringList items;
    QString item;
    QChar quote;
    const auto finish = [&] {
        if (!item.isEmpty() && items.size() < MaxItems)
            items << item;
        item.clear();
    };
    for (const QChar c : rest) {
        if (!quote.isNull()) {
            if (c == quote)
                quote = QChar();
        } else if (c == '"' || c == '\'') {
            quote = c;
        } else if (c == ' ') {
            finish();
            continue;
        } else if (c == '/' && !item.isEmpty()) {
            finish();
        }
        item += c;
    }
    finish();
    return items;
}

// Takes "url(...)" and "rgb(...)" out of the text.
QStringList TakeFunctions(QString& text) {
    QStringList items;
    while (items.size() < MaxItems) {
        qsizetype open = text.indexOf(QLatin1String("url("));
        if (open < 0)
            open = text.indexOf(QLatin1String("rgb("));
        const qsizetype close = text.indexOf(QLatin1Char(')'), std::max<qsizetype>(open, 0));
        if (open < 0 || close < 0)
            break;
        items << text.mid(open, close - open + 1);
        text.replace(open, close - open + 1, QLatin1String(" "));
    }
    return items;
}

QString AbsoluteUrl(const QString& value, const QString& base) {
    QString url = UrlFromCss(value);
    if (url.isEmpty() || base.isEmpty())
        return value;
    if (base.contains(QLatin1String("://"))) {
        if (!IsFullUrl(url))
            url = CombineUrl(base, url);
    } else {
        url = UrlToFileName(url);
        const bool isWhole = (url.size() > 1 && url[1] == ':') || url.startsWith(QLatin1String("\\\\"));
        if (!isWhole)
            url = base + url;
    }
    return QLatin1String("url(") + url + QLatin1Char(')');
}

bool IsColor(const QString& item) {
    return ColorFromString(item, true).has_value();
}

using TSink = std::function<void(const QString& name, const QString& value)>;

// Takes declarations apart into single properties.
class TDeclarations {
public:
    TDeclarations(TSink sink, const QString& base) : Sink_(std::move(sink)), Base_(base) {}

    void Add(const QString& name, const QString& text);

private:
    void AddBox(const QString& value, const QString& pattern);
    void AddBorder(const QString& name, QString value);
    void AddFont(const QString& value);
    void AddBackground(QString value);
    void AddListStyle(QString value);

    TSink Sink_;
    QString Base_;
};

void TDeclarations::Add(const QString& name, const QString& text) {
    const QString value = name == QLatin1String("font") ? text : Unquoted(text); // a family keeps its quotes
    if (name == QLatin1String("margin") || name == QLatin1String("padding"))
        AddBox(value, name + QLatin1String("-%1"));
    else if (name == QLatin1String("border-width"))
        AddBox(value, QStringLiteral("border-%1-width"));
    else if (name == QLatin1String("border-color"))
        AddBox(value, QStringLiteral("border-%1-color"));
    else if (name == QLatin1String("border-style"))
        AddBox(value, QStringLiteral("border-%1-style"));
    else if (name == QLatin1String("border") || name == QLatin1String("border-top") ||
             name == QLatin1String("border-right") || name == QLatin1String("border-bottom") ||
             name == QLatin1String("border-left"))
        AddBorder(name, value);
    else if (name == QLatin1String("font"))
        AddFont(value);
    else if (name == QLatin1String("background"))
        AddBackground(value);
    else if (name == QLatin1String("list-style"))
        AddListStyle(value);
    else
        Sink_(name, AbsoluteUrl(value, Base_));
}

// One value for all sides, or for top and bottom and the sides, or from the top round.
void TDeclarations::AddBox(const QString& value, const QString& pattern) {
    const QStringList items = SplitValues(value);
    if (items.isEmpty())
        return;
    const QString top = items[0];
    const QString right = items.value(1, top);
    const QString bottom = items.value(2, top);
    const QString left = items.value(3, right);
    Sink_(pattern.arg(QLatin1String("top")), top);
    Sink_(pattern.arg(QLatin1String("right")), right);
    Sink_(pattern.arg(QLatin1String("bottom")), bottom);
    Sink_(pattern.arg(QLatin1String("left")), left);
}

void TDeclarations::AddBorder(const QString& name, QString value) {
    static const QStringList styles{"none",   "solid", "dashed", "dotted", "double",
                                    "groove", "inset", "outset", "ridge"};
    for (const QString& item : TakeFunctions(value))
        if (IsColor(item))
            Sink_(name + QLatin1String("-color"), item);
    for (const QString& item : SplitValues(value)) {
        if (IsColor(item))
            Sink_(name + QLatin1String("-color"), item);
        else if (styles.contains(item))
            Sink_(name + QLatin1String("-style"), item);
        else if (name == QLatin1String("border"))
            AddBox(item, QStringLiteral("border-%1-width"));
        else
            Sink_(name + QLatin1String("-width"), item);
    }
}

void TDeclarations::AddFont(const QString& value) {
    static const QHash<QString, QString> keywords = [] {
        QHash<QString, QString> result;
        const std::pair<const char*, QStringList> groups[] = {
            {"font-style", {"italic", "oblique"}},
            {"font-weight", {"normal", "bolder", "lighter", "bold"}},
            {"font-variant", {"small-caps"}},
            {"font-size",
             {"larger", "smaller", "xx-small", "x-small", "small", "medium", "large", "x-large",
              "xx-large"}}};
        for (const auto& [name, words] : groups)
            for (const QString& word : words)
                result.insert(word, QString::fromLatin1(name));
        return result;
    }();
    Sink_(QStringLiteral("line-height"), QStringLiteral("normal")); // that of another size wouldn't fit
    for (const QString& item : SplitValues(value)) {
        if (item.startsWith(QLatin1Char('/')))
            Sink_(QStringLiteral("line-height"), item.mid(1));
        else if (const QString property = keywords.value(item); !property.isEmpty())
            Sink_(property, item);
        else
            Sink_(item[0].isDigit() ? QStringLiteral("font-size") : QStringLiteral("font-family"), item);
    }
}

void TDeclarations::AddBackground(QString value) {
    for (const QString& item : TakeFunctions(value)) {
        if (item.startsWith(QLatin1String("url(")))
            Sink_(QStringLiteral("background-image"), AbsoluteUrl(item, Base_));
        else
            Sink_(QStringLiteral("background-color"), item);
    }
    QStringList places;
    for (const QString& item : SplitValues(value)) {
        if (IsColor(item))
            Sink_(QStringLiteral("background-color"), item);
        else if (item == QLatin1String("none"))
            Sink_(QStringLiteral("background-image"), item);
        else if (item.contains(QLatin1String("repeat")))
            Sink_(QStringLiteral("background-repeat"), item);
        else if (item == QLatin1String("fixed") || item == QLatin1String("scroll"))
            Sink_(QStringLiteral("background-attachment"), item);
        else
            places << item;
    }
    if (!places.isEmpty())
        Sink_(QStringLiteral("background-position"),
              places.mid(std::max<qsizetype>(0, places.size() - 2)).join(QLatin1Char(' ')) +
                  QLatin1Char(' '));
}

void TDeclarations::AddListStyle(QString value) {
    for (const QString& item : TakeFunctions(value))
        Sink_(QStringLiteral("list-style-image"), AbsoluteUrl(item, Base_));
    for (const QString& item : SplitValues(value))
        Sink_(QStringLiteral("list-style-type"), item);
}

// With blanks for all that is one
QString WithoutComments(const QString& text) {
    QString result;
    qsizetype from = 0;
    for (qsizetype at = 0; (at = text.indexOf(QLatin1String("/*"), from)) >= 0;) {
        result += QStringView(text).mid(from, at - from);
        const qsizetype end = text.indexOf(QLatin1String("*/"), at + 2);
        from = end < 0 ? text.size() : end + 2;
    }
    result += QStringView(text).mid(from);
    for (QChar& c : result)
        if (c == '\r' || c == '\n' || c == '\t' || c == '\f')
            c = ' ';
    return result;
}

class TStyleReader {
public:
    explicit TStyleReader(const QString& text) : Text_(WithoutComments(text)) {}

    void ReadRules(TStyleList& sheet, const QString& base);
    void ReadDeclarations(TDeclarations& declarations); // up to a "}"

private:
    bool AtEnd() const { return At_ == Text_.size(); }
    bool Take(char c) {
        const bool isThere = !AtEnd() && Text_[At_] == c;
        At_ += isThere;
        return isThere;
    }
    template <class F>
    QString TakeWhile(F&& belongs) {
        const qsizetype start = At_;
        while (!AtEnd() && belongs(Text_[At_]))
            ++At_;
        return Text_.mid(start, At_ - start);
    }
    void SkipTo(const char* stops) {
        while (!AtEnd() && !QLatin1String(stops).contains(Text_[At_]))
            ++At_;
    }
    void Skip(const char* what) {
        while (!AtEnd() && QLatin1String(what).contains(Text_[At_]))
            ++At_;
    }
    void SkipAtRule();
    QString TakeSelector();
    QStringList ReadSelectors(TStyleList& sheet);

    const QString Text_;
    qsizetype At_ = 0;
};

// "@import ...;" or "@media ... { ... }"
void TStyleReader::SkipAtRule() {
    SkipTo(";<{");
    int depth = 0;
    do {
        if (Take('{'))
            ++depth;
        else if (Take('}'))
            --depth;
        if (depth > 0)
            SkipTo("{}");
    } while (depth > 0 && !AtEnd());
    Take(';');
}

// "[title='a, b']" and ":not(a, b)" hold commas of their own.
QString TStyleReader::TakeSelector() {
    int depth = 0;
    return TakeWhile([&](QChar c) {
        if (c == '[' || c == '(')
            ++depth;
        else if (c == ']' || c == ')')
            --depth;
        return c != '{' && c != '<' && (c != ',' || depth > 0);
    });
}

// One that isn't understood as a whole says nothing: a part of it would mean other elements.
QStringList TStyleReader::ReadSelectors(TStyleList& sheet) {
    QStringList keys;
    do {
        const QString selector = TakeSelector().toLower().simplified();
        if (!std::all_of(selector.begin(), selector.end(), IsSelectorChar))
            continue;
        if (selector.contains(QLatin1Char(' ')))
            keys << sheet.DescendantKey(selector.split(QLatin1Char(' ')));
        else if (!selector.isEmpty())
            keys << selector;
    } while (Take(','));
    return keys;
}

void TStyleReader::ReadDeclarations(TDeclarations& declarations) {
    while (!AtEnd() && Text_[At_] != '}' && Text_[At_] != '<') {
        Skip(" ");
        const QString name = TakeWhile(IsNameChar).toLower();
        Skip(" ");
        if (Take(':') || Take('=')) {
            const QString value = TakeWhile([](QChar c) { return c != ';' && c != '}' && c != '<'; });
            declarations.Add(name, LowerButUrls(value.section(QLatin1Char('!'), 0, 0)).trimmed());
        }
        while (!AtEnd() && !IsNameChar(Text_[At_]) && Text_[At_] != '<' && Text_[At_] != '}')
            ++At_;
    }
}

void TStyleReader::ReadRules(TStyleList& sheet, const QString& base) {
    for (Skip(" !-<>"); !AtEnd(); Skip(" !-<>")) { // "<!--" and "-->" may stand around rules
        if (Text_[At_] == '@') {
            SkipAtRule();
            continue;
        }
        const QStringList keys = ReadSelectors(sheet);
        if (!Take('{'))
            continue;
        TDeclarations declarations(
            [&](const QString& name, const QString& value) {
                for (const QString& key : keys)
                    sheet.SetRuleProperty(key, name, value);
            },
            base);
        ReadDeclarations(declarations);
        Take('}');
    }
}

} // namespace

void ReadStyleSheet(TStyleList& sheet, const QString& text, const QString& base) {
    TStyleReader(text).ReadRules(sheet, base);
}

void ReadStyleAttribute(const QString& text, TProperties& properties) {
    TDeclarations declarations(
        [&](const QString& name, const QString& value) { properties.SetPropertyByName(name, value); }, {});
    TStyleReader(text).ReadDeclarations(declarations);
}
