#include "HtmlScanner.h"

#include "CodePages.h"
#include "DocumentRoot.h"
#include "Entities.h"
#include "Numbers.h"

#include <cmath>

namespace {

constexpr int Utf8 = 65001;
constexpr size_t MaxIncludes = 20; // within each other
constexpr int BytesForProgress = 4096;

bool IsLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

bool IsHexDigit(char c) {
    return IsDigit(c) || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F');
}

bool IsBlank(char c) {
    return c == ' ' || c == '\r' || c == '\t';
}

bool IsControl(char c) { // that no text has
    return c > 0 && c <= 8;
}

char Upper(char c) {
    return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
}

} // namespace

int NumberFromValue(const QString& text) {
    QString number = text.trimmed();
    if (number.indexOf(QLatin1Char('%')) == number.size() - 1)
        number.chop(1);
    if (number.isEmpty() ||
        !(number[0] == '+' || number[0] == '-' || number[0] == '.' || number[0].isDigit()))
        return 0;
    bool ok = false;
    const double value = number.toDouble(&ok);
    return ok && std::isfinite(value) ? int(Round(std::clamp(value, -double(INT_MAX), double(INT_MAX)))) : 0;
}

THtmlScanner::THtmlScanner(TSectionList& document, const TPropStack& styles, QByteArray source,
                           bool isUnicode)
    : Document_(document), Styles_(styles), IsUnicode_(isUnicode), Inputs_{{std::move(source)}} {}

int THtmlScanner::CodePage() const {
    return IsUnicode_ ? Utf8 : Styles_.Top().CodePage();
}

QString THtmlScanner::Decode(const QByteArray& bytes) const {
    return TextFromBytes(CodePage(), bytes);
}

void THtmlScanner::ReplaceRest(const std::function<QByteArray(const QByteArray&)>& convert) {
    TInput& source = Inputs_.front();
    source.Bytes.replace(source.Next, source.Bytes.size() - source.Next,
                         convert(source.Bytes.mid(source.Next)));
}

// Characters

char THtmlScanner::FetchRawChar() {
    while (Inputs_.size() > 1 && Inputs_.back().Next >= Inputs_.back().Bytes.size())
        Inputs_.pop_back();
    TInput& input = Inputs_.back();
    if (input.Next >= input.Bytes.size())
        return 0;
    if (Inputs_.size() == 1 && ++Position_ % BytesForProgress == BytesForProgress - 1)
        Document_.Host.Progress(int(qint64(Document_.ProgressShare) * Position_ / input.Bytes.size()));
    return input.Bytes[input.Next++];
}

char THtmlScanner::PeekRawChar() {
    while (Inputs_.size() > 1 && Inputs_.back().Next >= Inputs_.back().Bytes.size())
        Inputs_.pop_back();
    const TInput& input = Inputs_.back();
    return input.Next < input.Bytes.size() ? input.Bytes[input.Next] : 0;
}

// CR LF, LF CR, CR and LF are one line end each.
void THtmlScanner::FetchFoldedChar() {
    Current_ = FetchRawChar();
    if ((Current_ == '\n' && LineEnd_ == TLineEnd::Cr) || (Current_ == '\r' && LineEnd_ == TLineEnd::Lf)) {
        LineEnd_ = TLineEnd::None;
        Current_ = FetchRawChar();
    }
    LineEnd_ = Current_ == '\r' ? TLineEnd::Cr : Current_ == '\n' ? TLineEnd::Lf : TLineEnd::None;
    if (Current_ == '\n')
        Current_ = '\r';
    else if (Current_ == '\t')
        Current_ = ' ';
}

void THtmlScanner::FetchChar() {
    FetchFoldedChar();
    while (Current_ == '<' && PeekRawChar() == '!') {
        FetchFoldedChar();
        FetchFoldedChar();
        if (Current_ == '-' && PeekRawChar() == '-') {
            FetchFoldedChar();
            FetchFoldedChar();
            if (Current_ == '#' && Document_.Host.HandlesIncludes())
                ReadIncludeDirective();
            else
                SkipComment();
        } else {
            SkipDeclaration();
        }
        FetchFoldedChar();
    }
}

void THtmlScanner::SkipDeclaration() {
    while (Current_ != '>' && Current_ != 0)
        FetchFoldedChar();
}

// To the ">" that ends it. "-->", "-- >", "--->" and "--!>" all do.
void THtmlScanner::SkipComment() {
    while (Current_ != 0) {
        while (Current_ != '-' && Current_ != 0)
            FetchFoldedChar();
        FetchFoldedChar();
        if (Current_ != '-')
            continue;
        while (Current_ == '-')
            FetchFoldedChar();
        while (IsBlank(Current_))
            FetchFoldedChar();
        if (Current_ == '!')
            FetchFoldedChar();
        if (Current_ == '>')
            return;
    }
}

void THtmlScanner::SkipBlanks() {
    while (IsBlank(Current_))
        FetchChar();
}

// "<!--#command name=value -->": the handler's text is read in its place.
void THtmlScanner::ReadIncludeDirective() {
    const auto skipBlanks = [&] {
        while (IsBlank(Current_))
            FetchFoldedChar();
    };
    const auto readName = [&] {
        QByteArray name;
        for (; IsLetter(Current_) || IsDigit(Current_) || Current_ == '_'; FetchFoldedChar())
            name += Current_;
        return QString::fromLatin1(name);
    };
    FetchFoldedChar();
    const QString command = readName();
    QStringList parameters;
    for (skipBlanks(); IsLetter(Current_); skipBlanks()) {
        QString parameter = readName() + QLatin1Char('=');
        skipBlanks();
        if (Current_ == '=') {
            FetchFoldedChar();
            skipBlanks();
            const char quote = Current_ == '"' || Current_ == '\'' ? Current_ : 0;
            QByteArray value;
            if (quote)
                FetchFoldedChar();
            while (Current_ != 0 &&
                   (quote ? Current_ != quote : !IsBlank(Current_) && Current_ != '-' && Current_ != '>')) {
                value += Current_ == '\r' ? ' ' : Current_;
                FetchFoldedChar();
            }
            if (quote)
                FetchFoldedChar();
            parameter += Decode(value);
        }
        parameters << parameter;
    }
    SkipComment();
    const QString text = Document_.Host.Include(command, parameters);
    if (!text.isEmpty() && Inputs_.size() <= MaxIncludes)
        Inputs_.push_back({BytesFromText(CodePage(), text)});
}

// References: "&amp;", "&#65;", "&#x41;"

void THtmlScanner::AddReference(TokenObj& text) {
    const int position = Position_;
    QByteArray taken("&");
    const auto take = [&] {
        taken += Current_;
        FetchChar();
    };
    FetchChar();

    if (Current_ != '#') {
        for (int i = 0; i < MaxEntityLength && (IsLetter(Current_) || IsDigit(Current_)); ++i)
            take();
        if (const char16_t character = FindEntity(taken.mid(1))) {
            text.AddUnicodeChar(character, position);
            if (Current_ == ';')
                FetchChar();
            return;
        }
    } else {
        take();
        const bool isHex = Current_ == 'x' || Current_ == 'X';
        if (isHex)
            take();
        const qsizetype digitsAt = taken.size();
        while (isHex ? IsHexDigit(Current_) : IsDigit(Current_))
            take();
        if (taken.size() > digitsAt) {
            bool fits = false;
            const uint number = taken.mid(digitsAt).toUInt(&fits, isHex ? 16 : 10);
            if (Current_ == ';')
                FetchChar();
            const int page = CodePage();
            QString decoded;
            if (number == 9)
                decoded = QLatin1Char(' ');
            else if (!fits || number < 32 || number > 0x10FFFF || QChar::isSurrogate(number))
                decoded = QLatin1Char('?');
            else if (number >= 256 || ((page == Utf8 || page == 0) && (number < 128 || number > 159)))
                decoded = QString::fromUcs4(reinterpret_cast<const char32_t*>(&number), 1);
            else
                decoded = TextFromBytes(page == Utf8 || page == 0 ? 1252 : page, QByteArray(1, char(number)));
            for (const QChar c : decoded)
                text.AddUnicodeChar(c.unicode(), position);
            return;
        }
    }
    for (int i = 0; i < taken.size(); ++i)
        text.AddUnicodeChar(uchar(taken[i]), position + i);
}

// Tokens

void THtmlScanner::NextToken() {
    Text_.Clear();
    if (IsControl(Current_)) { // no HTML: what has been read is all that is shown
        Inputs_ = {{}};
        Current_ = 0;
    }
    if (Current_ == 0)
        Symbol_ = SymEof;
    else if (Current_ == '<')
        ReadTag();
    else
        ReadTextRun();
}

void THtmlScanner::ReadTag() {
    TagPosition_ = Position_;
    FetchChar();
    const bool isEnd = Current_ == '/';
    if (isEnd) {
        FetchChar();
    } else if (!IsLetter(Current_)) {
        Text_.AddUnicodeChar('<', TagPosition_);
        Symbol_ = SymText;
        return;
    }

    QByteArray name;
    for (; IsLetter(Current_) || IsDigit(Current_); FetchChar()) {
        if (name == "H" && Current_ >= '1' && Current_ <= '6')
            break;
        if (name.size() < 255)
            name += Upper(Current_);
    }
    Symbol_ = isEnd ? FindEndTag(name) : FindStartTag(name);
    SkipBlanks();
    HeadingLevel_ = 0;
    if ((Symbol_ == SymH || Symbol_ == SymEndH) && Current_ >= '1' && Current_ <= '6') {
        HeadingLevel_ = Current_ - '0';
        FetchChar();
    }
    Attributes_.Clear();
    while (ReadAttribute()) {
    }
    while (Current_ != '>' && Current_ != 0)
        FetchChar();
    if (Symbol_ != SymScript && Symbol_ != SymStyle) // these go on reading by themselves
        FetchChar();
}

void THtmlScanner::ReadTextRun() {
    Symbol_ = SymText;
    TCharCollection bytes;
    while (Current_ != 0 && Current_ != '<' && !IsControl(Current_)) {
        if (Current_ == '&') {
            Text_.AddString(bytes, CodePage());
            bytes.Clear();
            AddReference(Text_);
        } else if (IsBlank(Current_)) {
            bytes.Add(' ', Position_);
            SkipBlanks();
        } else {
            bytes.Add(Current_, Position_);
            FetchChar();
        }
    }
    Text_.AddString(bytes, CodePage());
}

// Attributes

bool THtmlScanner::ReadAttribute() {
    SkipBlanks();
    if (!IsLetter(Current_))
        return false;
    QByteArray name;
    for (; IsLetter(Current_) || IsDigit(Current_) || Current_ == '-'; FetchChar())
        name += Upper(Current_);

    TAttribute attribute;
    attribute.Symbol = FindAttribute(name);
    attribute.Name = QString::fromLatin1(name);
    attribute.Number = attribute.Symbol == SymBorder; // a bare BORDER is one of 1
    SkipBlanks();
    if (Current_ == '=') {
        FetchChar();
        SkipBlanks();
        const bool isQuoted = Current_ == '"' || Current_ == '\'';
        attribute.Value = isQuoted ? ReadQuotedValue() : ReadBareValue();
        if (isQuoted ||
            (!attribute.Value.isEmpty() &&
             (attribute.Value[0] == '+' || attribute.Value[0] == '-' || attribute.Value[0].isDigit())))
            attribute.Number = NumberFromValue(attribute.Value);
    }
    if (attribute.Symbol == SymId && !attribute.Value.isEmpty())
        Document_.IDNames.AddChPos(attribute.Value, Position_);
    Attributes_.Add(std::move(attribute));
    return true;
}

// References in values need their ";" unless they are of the first 255 characters.
void THtmlScanner::AddValueChar(QString& value, QByteArray& bytes) {
    if (Current_ != '&') {
        bytes += Current_;
        FetchFoldedChar();
        return;
    }
    value += Decode(bytes);
    bytes.clear();

    QByteArray name;
    const TInput& input = Inputs_.back();
    for (qsizetype i = input.Next; i < input.Bytes.size() && name.size() < MaxEntityLength; ++i) {
        if (!IsLetter(input.Bytes[i]) && !IsDigit(input.Bytes[i]))
            break;
        name += input.Bytes[i];
    }
    const qsizetype end = input.Next + name.size();
    const bool isEnded = end < input.Bytes.size() && input.Bytes[end] == ';';
    if (FindEntity(name) > 255 && !isEnded) {
        bytes += Current_;
        FetchFoldedChar();
        return;
    }
    TokenObj decoded;
    AddReference(decoded);
    value += decoded.Text();
}

QString THtmlScanner::ReadQuotedValue() {
    const char quote = Current_;
    QString value;
    QByteArray bytes;
    FetchFoldedChar();
    while (Current_ != quote && Current_ != 0) {
        if (Current_ == '\r')
            FetchFoldedChar();
        else
            AddValueChar(value, bytes);
    }
    if (Current_ == quote)
        FetchChar();
    return value + Decode(bytes);
}

QString THtmlScanner::ReadBareValue() {
    QString value;
    QByteArray bytes;
    while (Current_ != 0 && Current_ != '>' && !IsBlank(Current_))
        AddValueChar(value, bytes);
    return value + Decode(bytes);
}
