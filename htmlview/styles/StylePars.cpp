#include "StylePars.h"

#include "FileNames.h"
#include "HtmlColors.h"
#include "StyleSheet.h"
#include "URLSubs.h"

#include <QHash>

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
    QString result = text.toLower();
    for (qsizetype at = result.indexOf(QLatin1String("url(")); at >= 0;) {
        qsizetype end = result.indexOf(QLatin1Char(')'), at);
        end = end < 0 ? result.size() : end;
        result.replace(at + 4, end - at - 4, text.mid(at + 4, end - at - 4));
        at = result.indexOf(QLatin1String("url("), end);
    }
    return result;
}

QString Unquoted(const QString& value) {
    const bool isQuoted =
        value.size() > 1 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0];
    return isQuoted ? value.mid(1, value.size() - 2) : value;
}

// The parts between blanks. Quoted ones stay together; "12px/14px" is two.
QStringList SplitValues(const QString& text) {
    QString rest = text.simplified();
    rest.replace(QLatin1String(", "), QLatin1String(","));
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

    void Add(const QString& name, const QString& value);

private:
    void AddBox(const QString& value, const QString& pattern);
    void AddBorder(const QString& name, QString value);
    void AddFont(const QString& value);
    void AddBackground(QString value);
    void AddListStyle(QString value);

    TSink Sink_;
    QString Base_;
};

void TDeclarations::Add(const QString& name, const QString& value) {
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
        Sink_(name, AbsoluteUrl(Unquoted(value), Base_));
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

class TStyleReader {
public:
    TStyleReader(const TStyleSource& source, QChar first) : Source_(source), Next_(first) { Advance(); }

    QChar Current() const { return Current_; }
    bool AtEnd() const { return Current_ == EndOfStyles || Current_.isNull(); }
    bool AtStop() const { return AtEnd() || Current_ == '<'; }

    void Advance();
    void SkipBlanks() {
        SkipWhile([](QChar c) { return c == ' '; });
    }
    template <class F>
    void SkipWhile(F&& belongs) {
        while (!AtEnd() && belongs(Current_))
            Advance();
    }
    template <class F>
    QString TakeWhile(F&& belongs) {
        QString text;
        while (!AtStop() && belongs(Current_)) {
            text += Current_;
            Advance();
        }
        return text;
    }

    void ReadRules(TStyleList& sheet, const QString& base);
    void ReadDeclarations(TDeclarations& declarations);

private:
    QChar Take();
    void SkipAtRule();
    void SkipBlock();
    QStringList ReadSelectors(TStyleList& sheet);

    const TStyleSource& Source_;
    std::optional<QChar> Next_; // pushed back
    QChar Current_;
};

QChar TStyleReader::Take() {
    QChar c = Next_ ? *std::exchange(Next_, std::nullopt) : QChar(Source_());
    return c == '\r' || c == '\n' || c == '\t' ? QChar(' ') : c;
}

void TStyleReader::Advance() {
    Current_ = Take();
    while (Current_ == '/') {
        const QChar next = Take();
        if (next != '*') {
            Next_ = next;
            return;
        }
        QChar before;
        for (QChar c = Take(); !(before == '*' && c == '/'); c = Take()) {
            if (c == EndOfStyles || c.isNull()) {
                Current_ = c;
                return;
            }
            if (c == '<')
                break;
            before = c;
        }
        Current_ = Take();
    }
}

void TStyleReader::SkipBlock() {
    int depth = 0;
    do {
        depth += Current_ == '{' ? 1 : Current_ == '}' ? -1 : 0;
        Advance();
    } while (depth > 0 && !AtStop());
}

void TStyleReader::SkipAtRule() {
    SkipWhile([](QChar c) { return c != ';' && c != '<' && c != '{'; });
    if (Current_ == '{')
        SkipBlock();
    else if (Current_ == ';')
        Advance();
}

QStringList TStyleReader::ReadSelectors(TStyleList& sheet) {
    QStringList keys;
    do {
        if (Current_ == ',')
            Advance();
        SkipBlanks();
        const QStringList parts = TakeWhile(IsSelectorChar).toLower().simplified().split(QLatin1Char(' '));
        keys << (parts.size() > 1 ? sheet.DescendantKey(parts) : parts[0]);
    } while (Current_ == ',');
    SkipWhile([](QChar c) { return c != '{' && c != '<'; });
    return keys;
}

void TStyleReader::ReadDeclarations(TDeclarations& declarations) {
    while (!AtStop() && Current_ != '}') {
        SkipBlanks();
        const QString name = TakeWhile(IsNameChar).toLower();
        SkipBlanks();
        if (Current_ == ':' || Current_ == '=') {
            Advance();
            const QString value = TakeWhile([](QChar c) { return c != ';' && c != '}'; });
            declarations.Add(name, LowerButUrls(value).trimmed());
        }
        SkipWhile([](QChar c) { return !IsNameChar(c) && c != '<' && c != '}'; });
    }
}

void TStyleReader::ReadRules(TStyleList& sheet, const QString& base) {
    SkipWhile([](QChar c) { return c == ' ' || c == '!' || c == '-' || c == '<' || c == '>'; });
    while (!AtStop()) {
        if (Current_ == '@') {
            SkipAtRule();
        } else {
            const QStringList keys = ReadSelectors(sheet);
            if (Current_ == '{')
                Advance();
            TDeclarations declarations(
                [&](const QString& name, const QString& value) {
                    for (const QString& key : keys)
                        sheet.SetRuleProperty(key, name, value);
                },
                base);
            ReadDeclarations(declarations);
            if (Current_ == '}')
                Advance();
        }
        SkipWhile([](QChar c) { return c == ' ' || c == '-' || c == '>'; });
    }
}

} // namespace

char16_t ReadStyleSheet(TStyleList& sheet, char16_t first, const TStyleSource& source, const QString& base) {
    TStyleReader reader(source, first);
    reader.ReadRules(sheet, base);
    return reader.Current().toUpper().unicode();
}

void ReadStyleAttribute(const QString& text, TProperties& properties) {
    qsizetype at = 0;
    const TStyleSource source = [&] { return at < text.size() ? text[at++].unicode() : EndOfStyles; };
    TStyleReader reader(source, ' ');
    TDeclarations declarations(
        [&](const QString& name, const QString& value) { properties.SetPropertyByName(name, value); }, {});
    reader.ReadDeclarations(declarations);
}
