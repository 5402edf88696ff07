#include "StylePars.h"

#include "FileNames.h"
#include "StyleSheet.h"
#include "URLSubs.h"

#include <algorithm>
#include <functional>

namespace {

bool IsNameChar(QChar c) {
    return c == '-' || (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool IsSelectorChar(QChar c) {
    return IsNameChar(c) || c == ' ' || c == '#' || c == '.' || c == ':' || c == '_';
}

bool IsQuote(QChar c) {
    return c == '"' || c == '\'';
}

// Behind the quote that closes the one at this place, or behind this one when none does.
qsizetype EndOfQuoted(QStringView text, qsizetype at) {
    return std::max(at, text.indexOf(text[at], at + 1)) + 1;
}

// Behind the bracket that closes the one at this place, or at the end when none does. An address in quotes
// may hold any character; in others, an apostrophe is one.
qsizetype EndOfBrackets(QStringView text, qsizetype at) {
    int depth = 0;
    while (at < text.size()) {
        const QChar c = text[at++];
        if (c == ')' && --depth == 0)
            return at;
        if (c != '(')
            continue;
        ++depth;
        while (at < text.size() && text[at] == ' ')
            ++at;
        if (at < text.size() && IsQuote(text[at]))
            at = EndOfQuoted(text, at);
    }
    return at;
}

// Behind what stays together in a value: a text in quotes or brackets, or else a single character.
qsizetype EndOfPart(QStringView text, qsizetype at) {
    if (text[at] == '(')
        return EndOfBrackets(text, at);
    const qsizetype end = IsQuote(text[at]) ? EndOfQuoted(text, at) : at + 1;
    return text.sliced(at, end - at).contains(QLatin1Char(';')) ? at + 1 : end; // a quote was forgotten
}

// Everything in lower case except addresses, where case matters.
QString LowerButUrls(const QString& text) {
    QString result;
    qsizetype from = 0;
    for (qsizetype at = 0; (at = text.indexOf(QLatin1String("url("), from, Qt::CaseInsensitive)) >= 0;) {
        const qsizetype open = at + 3;
        const qsizetype end = EndOfBrackets(text, open);
        result += text.mid(from, open - from).toLower() + text.mid(open, end - open);
        from = end;
    }
    return result + text.mid(from).toLower();
}

QString Unquoted(const QString& value) {
    const bool isQuoted = value.size() > 1 && IsQuote(value[0]) && value.back() == value[0];
    return isQuoted ? value.mid(1, value.size() - 2) : value;
}

// The parts between blanks. What is quoted or in brackets stays together, and so does a list with commas;
// "12px/14px" is two.
QStringList SplitValues(const QString& value) {
    QStringList items;
    QString item;
    const auto finish = [&] {
        if (!item.isEmpty())
            items << item;
        item.clear();
    };
    for (qsizetype at = 0; at < value.size();) {
        const qsizetype end = EndOfPart(value, at);
        if (value[at] != ' ') {
            if (value[at] == '/')
                finish();
            item += QStringView(value).sliced(at, end - at);
        } else if (end < value.size() && value[end] != ' ' && value[end] != ',' &&
                   !item.endsWith(QLatin1Char(',')) && item != QLatin1String("/")) {
            finish();
        }
        at = end;
    }
    finish();
    return items;
}

bool IsFontSize(const QString& item) {
    const bool isWeight = item.toInt() >= 100; // without a unit, no size is so large
    return !isWeight && (item[0].isDigit() || item[0] == '.' || IsKnownValue(spFontSize, item));
}

bool IsUrl(const QString& item) {
    return item.startsWith(QLatin1String("url("));
}

QString AbsoluteUrl(const QString& value, const QString& base) {
    QString url = UrlFromCss(value);
    if (url.isEmpty() || base.isEmpty() || IsFullUrl(url))
        return value;
    if (base.contains(QLatin1String("://"))) {
        url = CombineUrl(base, url);
    } else {
        url = UrlToFileName(url);
        const bool isWhole = (url.size() > 1 && url[1] == ':') || url.startsWith(QLatin1Char('\\'));
        if (!isWhole && base.startsWith(QLatin1Char('/')))
            url = QLatin1String("file://") + base + url; // else it would count from the server's root
        else if (!isWhole)
            url = base + url;
    }
    return QLatin1String("url(") + url + QLatin1Char(')');
}

using TSink = std::function<void(const QString& name, const QString& value)>;

// Splits declarations such as "border: 1px red" into single properties. A declaration with an unknown part is
// ignored as a whole.
class TDeclarations {
public:
    TDeclarations(TSink sink, const QString& base) : Sink_(std::move(sink)), Base_(base) {}

    void Add(const QString& name, const QString& text);

private:
    void TakeApart(const QString& name, const QString& text);
    void TakeBox(const QString& value, const QString& pattern);
    void TakeBorder(const QString& name, const QString& value);
    void TakeFont(const QString& value);
    void TakeBackground(const QString& value);
    void TakeListStyle(const QString& value);
    void Take(const QString& name, const QString& value) { Taken_.push_back({name, value}); }

    struct TTaken {
        QString Name;
        QString Value;
        bool IsKnown() const {
            const auto property = PropertyIndexOf(Name);
            return !property || IsKnownValue(*property, Value);
        }
    };

    TSink Sink_;
    QString Base_;
    std::vector<TTaken> Taken_;
};

void TDeclarations::Add(const QString& name, const QString& text) {
    Taken_.clear();
    TakeApart(name, text);
    if (std::ranges::all_of(Taken_, &TTaken::IsKnown))
        for (const TTaken& taken : Taken_)
            Sink_(taken.Name, taken.Value);
}

void TDeclarations::TakeApart(const QString& name, const QString& text) {
    const QString value = name == QLatin1String("font") ? text : Unquoted(text); // a family keeps its quotes
    if (name == QLatin1String("margin") || name == QLatin1String("padding"))
        TakeBox(value, name + QLatin1String("-%1"));
    else if (name == QLatin1String("border-width"))
        TakeBox(value, QStringLiteral("border-%1-width"));
    else if (name == QLatin1String("border-color"))
        TakeBox(value, QStringLiteral("border-%1-color"));
    else if (name == QLatin1String("border-style"))
        TakeBox(value, QStringLiteral("border-%1-style"));
    else if (name == QLatin1String("border") || name == QLatin1String("border-top") ||
             name == QLatin1String("border-right") || name == QLatin1String("border-bottom") ||
             name == QLatin1String("border-left"))
        TakeBorder(name, value);
    else if (name == QLatin1String("font"))
        TakeFont(value);
    else if (name == QLatin1String("background"))
        TakeBackground(value);
    else if (name == QLatin1String("list-style"))
        TakeListStyle(value);
    else
        Take(name, AbsoluteUrl(value, Base_));
}

// One value counts for all sides, two for top and bottom and for the sides, four go clockwise from the top.
void TDeclarations::TakeBox(const QString& value, const QString& pattern) {
    const QStringList items = SplitValues(value);
    if (items.isEmpty())
        return;
    const QString top = items[0];
    const QString right = items.value(1, top);
    const QString bottom = items.value(2, top);
    const QString left = items.value(3, right);
    Take(pattern.arg(QLatin1String("top")), top);
    Take(pattern.arg(QLatin1String("right")), right);
    Take(pattern.arg(QLatin1String("bottom")), bottom);
    Take(pattern.arg(QLatin1String("left")), left);
}

void TDeclarations::TakeBorder(const QString& name, const QString& value) {
    for (const QString& item : SplitValues(value)) {
        if (IsKnownValue(spBorderColor, item))
            Take(name + QLatin1String("-color"), item);
        else if (IsKnownValue(spBorderStyle, item))
            Take(name + QLatin1String("-style"), item);
        else if (name == QLatin1String("border"))
            TakeBox(item, QStringLiteral("border-%1-width"));
        else
            Take(name + QLatin1String("-width"), item);
    }
}

// Style, variant and weight in any order, then the size with its line height, then the family.
void TDeclarations::TakeFont(const QString& value) {
    const QStringList items = SplitValues(value);
    const auto size = std::ranges::find_if(items, IsFontSize);
    QStringList before(items.begin(), size);
    QStringList family(size == items.end() ? size : size + 1, items.end());

    const QString normal = QStringLiteral("normal");
    const bool isLineHeightSet = !family.isEmpty() && family[0].startsWith(QLatin1Char('/'));
    Take(QStringLiteral("line-height"), isLineHeightSet ? family.takeFirst().mid(1) : normal);
    if (size != items.end())
        Take(QStringLiteral("font-size"), *size);

    static const QStringList names{QStringLiteral("font-weight"), QStringLiteral("font-style"),
                                   QStringLiteral("font-variant")};
    if (before.removeAll(normal) > 0) // for the properties that the other words don't set
        for (const QString& name : names)
            Take(name, normal);
    for (const QString& item : before) {
        const auto name = std::ranges::find_if(
            names, [&](const QString& n) { return IsKnownValue(*PropertyIndexOf(n), item); });
        if (name != names.end())
            Take(*name, item);
        else
            family << item;
    }
    if (!family.isEmpty())
        Take(QStringLiteral("font-family"), family.join(QLatin1Char(' ')));
}

void TDeclarations::TakeBackground(const QString& value) {
    QStringList places;
    bool inSize = false; // the size in "/ 50% auto", which is ignored
    for (const QString& item : SplitValues(value)) {
        if (item.startsWith(QLatin1Char('/')))
            inSize = true;
        else if (std::exchange(inSize, false) && IsKnownValue(spWidth, item))
            continue;
        else if (IsUrl(item) || item == QLatin1String("none"))
            Take(QStringLiteral("background-image"), AbsoluteUrl(item, Base_));
        else if (IsKnownValue(spBackgroundColor, item))
            Take(QStringLiteral("background-color"), item);
        else if (IsKnownValue(spBackgroundRepeat, item))
            Take(QStringLiteral("background-repeat"), item);
        else if (IsKnownValue(spBackgroundAttachment, item))
            Take(QStringLiteral("background-attachment"), item);
        else
            places << item;
    }
    if (!places.isEmpty())
        Take(QStringLiteral("background-position"), places.join(QLatin1Char(' ')));
}

// "none" stands for a picture, too, unless there is one beside it.
void TDeclarations::TakeListStyle(const QString& value) {
    const QStringList items = SplitValues(value);
    if (items.contains(QLatin1String("none")) && std::ranges::none_of(items, IsUrl))
        Take(QStringLiteral("list-style-image"), QStringLiteral("none"));
    for (const QString& item : items)
        if (IsUrl(item))
            Take(QStringLiteral("list-style-image"), AbsoluteUrl(item, Base_));
        else if (item != QLatin1String("inside") && item != QLatin1String("outside"))
            Take(QStringLiteral("list-style-type"), item);
}

// Without comments, and with blanks for line ends and tabs.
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
    QString TakeValue(qsizetype blockEnd);
    QStringList ReadSelectors(TStyleList& sheet);

    const QString Text_;
    qsizetype At_ = 0;
};

// "@import ...;" or "@media ... { ... }"
void TStyleReader::SkipAtRule() {
    SkipTo(";{");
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

// A selector with an unknown part is ignored: the rest of it would fit other elements.
QStringList TStyleReader::ReadSelectors(TStyleList& sheet) {
    QStringList keys;
    do {
        const QString selector = TakeSelector().toLower().simplified();
        if (!std::all_of(selector.begin(), selector.end(), IsSelectorChar))
            continue;
        if (selector.contains(QLatin1Char(' ')))
            keys << sheet.AddDescendantRule(selector.split(QLatin1Char(' ')));
        else if (!selector.isEmpty())
            keys << selector;
    } while (Take(','));
    return keys;
}

// Up to a "!" or the end of the declaration: not to the ";" in "url(data:image/png;...)".
QString TStyleReader::TakeValue(qsizetype blockEnd) {
    const QStringView block = QStringView(Text_).first(blockEnd);
    const qsizetype start = At_;
    while (At_ < blockEnd && !QLatin1String(";!<").contains(Text_[At_]))
        At_ = EndOfPart(block, At_);
    return Text_.mid(start, At_ - start);
}

void TStyleReader::ReadDeclarations(TDeclarations& declarations) {
    const qsizetype close = Text_.indexOf(QLatin1Char('}'), At_);
    const qsizetype blockEnd = close < 0 ? Text_.size() : close;
    while (At_ < blockEnd && Text_[At_] != '<') {
        Skip(" ");
        const QString name = TakeWhile(IsNameChar).toLower();
        Skip(" ");
        if (Take(':') || Take('=')) {
            declarations.Add(name, LowerButUrls(TakeValue(blockEnd)).trimmed());
            SkipTo(";}<"); // over "!important"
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
