#include "HtmlScanner.h"

#include "Charsets.h"
#include "CodePages.h"
#include "DocumentRoot.h"
#include "Entities.h"
#include "Numbers.h"

#include <cmath>
#include <optional>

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

bool IsBlank(char c) { // as FetchChar gives it
    return c == ' ' || c == '\r';
}

// Removes the characters 0 to 8, which may come with pasted text: TSection uses some of them as marks.
QByteArray WithoutControlCharacters(QByteArray bytes) {
    bytes.removeIf([](char c) { return c >= 0 && c <= 8; });
    return bytes;
}

// The text as a page holds it. Characters that the page's character set lacks are references, and so are all
// others in a page whose character set has to be guessed.
QByteArray BytesForPage(int codePage, const QString& text) {
    const QByteArray bytes = BytesFromText(codePage, text);
    if (codePage != 0 && TextFromBytes(codePage, bytes) == text)
        return bytes;
    QByteArray result;
    for (const uint character : text.toUcs4())
        result +=
            character < 128 ? QByteArray(1, char(character)) : "&#" + QByteArray::number(character) + ';';
    return result;
}

char Upper(char c) {
    return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c;
}

// The number that the text is, rounded: 50 for "50%".
std::optional<int> NumberFromValue(const QString& text) {
    QString number = text.trimmed();
    if (number.indexOf(QLatin1Char('%')) == number.size() - 1)
        number.chop(1);
    if (number.isEmpty() ||
        !(number[0] == '+' || number[0] == '-' || number[0] == '.' || number[0].isDigit()))
        return std::nullopt;
    bool ok = false;
    const double value = number.toDouble(&ok);
    if (!ok || !std::isfinite(value))
        return std::nullopt;
    return int(Round(std::clamp(value, -double(INT_MAX), double(INT_MAX))));
}

} // namespace

THtmlScanner::THtmlScanner(TSectionList& document, const TPropStack& styles, QByteArray source,
                           bool isUnicode)
    : Document_(document), Styles_(styles),
      IsUnicode_(isUnicode), Inputs_{{WithoutControlCharacters(std::move(source))}} {
    if (Inputs_.front().Bytes.startsWith(Utf8Mark)) {
        IsUnicode_ = true;
        Inputs_.front().Next = 3;
        Position_ = 2;
    }
}

int THtmlScanner::CodePage() const {
    return IsUnicode_ ? Utf8 : Styles_.Top().CodePage();
}

int THtmlScanner::CodePageOf(const QByteArray& text) const {
    const int page = CodePage();
    return page == 0 ? UnnamedCodePage(text) : page;
}

QString THtmlScanner::Decode(const QByteArray& bytes) const {
    return TextFromBytes(CodePageOf(bytes), bytes);
}

void THtmlScanner::ReplaceRest(QByteArray (*convert)(const QByteArray& text)) {
    TInput& source = Inputs_.front();
    const bool holdsCurrent = Inputs_.size() == 1 && Current_ != 0 && !IsBlank(Current_);
    const qsizetype from = source.Next - holdsCurrent; // Current_ may be half of a two-byte character
    source.Bytes = source.Bytes.left(from) + convert(source.Bytes.mid(from));
    if (holdsCurrent)
        Current_ = source.Bytes[from];
}

// Ends the document here, so that only what has been read is shown.
void THtmlScanner::End() {
    Inputs_.resize(1);
    Inputs_.front() = {};
    Current_ = 0;
}

// Characters

char THtmlScanner::FetchRawChar() {
    while (Inputs_.size() > 1 && Inputs_.back().Next >= Inputs_.back().Bytes.size())
        Inputs_.pop_back();
    TInput& input = Inputs_.back();
    if (input.Next >= input.Bytes.size())
        return 0;
    if (Inputs_.size() == 1 && ++Position_ % BytesForProgress == BytesForProgress - 1)
        Document_.Host.Progress(int(qint64(Document_.ProgressShare) * (Position_ + 1) / input.Bytes.size()));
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

// At the beginning of a comment, a declaration or, within the value of an attribute, an include directive.
bool THtmlScanner::IsAtSkipped() {
    if (Current_ != '<' || Skipped_ == TSkipped::Nothing || PeekRawChar() != '!')
        return false;
    const TInput& input = Inputs_.back();
    return Skipped_ == TSkipped::Comments ||
           (Document_.Host.HandlesIncludes() &&
            QByteArrayView(input.Bytes).sliced(input.Next).startsWith("!--#"));
}

void THtmlScanner::FetchChar() {
    FetchFoldedChar();
    while (IsAtSkipped()) {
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

// Skips to the ">" of a "-->", "-- >", "--->" or "--!>", all of which end a comment.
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
    const auto readName = [&] {
        QByteArray name;
        for (; IsLetter(Current_) || IsDigit(Current_) || Current_ == '_'; FetchChar())
            name += Current_;
        return QString::fromLatin1(name);
    };
    const TSkipped outside = std::exchange(Skipped_, TSkipped::Nothing);
    FetchChar();
    const QString command = readName();
    QStringList parameters;
    for (SkipBlanks(); IsLetter(Current_); SkipBlanks()) {
        QString parameter = readName() + QLatin1Char('=');
        SkipBlanks();
        if (Current_ == '=') {
            FetchChar();
            SkipBlanks();
            if (const char quote = Current_; quote == '"' || quote == '\'') {
                FetchChar();
                parameter += ReadValue([quote](char c) { return c == quote; }, " ");
                FetchChar();
            } else {
                QByteArray value; // as it is written
                for (; Current_ != 0 && !IsBlank(Current_) && Current_ != '-' && Current_ != '>'; FetchChar())
                    value += Current_;
                parameter += Decode(value);
            }
        }
        parameters << parameter;
    }
    Skipped_ = outside;
    SkipComment();
    if (Current_ == 0) // the page ends within the directive
        return;
    const QString text = Document_.Host.Include(command, parameters);
    if (!text.isEmpty() && Inputs_.size() <= MaxIncludes)
        Inputs_.push_back({WithoutControlCharacters(BytesForPage(CodePage(), text))});
}

// References: "&amp;", "&#65;", "&#x41;"

void THtmlScanner::AddReference(TokenObj& text, bool inValue) {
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
        const char16_t character = FindEntity(taken.mid(1));
        if (character && (!inValue || character <= 255 || Current_ == ';')) {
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
            QString decoded;
            if (number == 9)
                decoded = QLatin1Char(' ');
            else if (!fits || number < 32 || number > 0x10FFFF || QChar::isSurrogate(number))
                decoded = QLatin1Char('?');
            else if (number >= 128 && number <= 159) // as old pages mean them, whatever their character set
                decoded = TextFromBytes(1252, QByteArray(1, char(number)));
            else
                decoded = QString::fromUcs4(reinterpret_cast<const char32_t*>(&number), 1);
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
    if (Document_.Host.HasFailed()) // a handler has failed: read no more
        End();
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
    } else if (!IsLetter(Current_) && Current_ != '?') { // "<?xml ...?>" is a tag that nobody knows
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
    if (Symbol_ != SymScript && Symbol_ != SymStyle) // their handlers read on from the ">"
        FetchChar();
}

void THtmlScanner::ReadTextRun() {
    Symbol_ = SymText;
    TCharCollection bytes;
    while (Current_ != 0 && Current_ != '<') {
        if (Current_ == '&') {
            Text_.AddString(bytes, CodePageOf(bytes.Bytes()));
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
    Text_.AddString(bytes, CodePageOf(bytes.Bytes()));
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
    std::optional<int> number;
    if (attribute.Symbol == SymBorder)
        number = 1; // without a value
    SkipBlanks();
    if (Current_ == '=') {
        FetchChar();
        SkipBlanks();
        if (Current_ == '"' || Current_ == '\'') {
            attribute.Value = ReadQuotedValue();
            number = NumberFromValue(attribute.Value);
        } else {
            const bool isNumber = Current_ == '+' || Current_ == '-' || IsDigit(Current_);
            Skipped_ = TSkipped::Directives;
            attribute.Value = ReadValue([](char c) { return IsBlank(c) || c == '>'; });
            Skipped_ = TSkipped::Comments;
            if (isNumber) {
                SkipBlanks();
                if (Current_ == '%') { // "50 %"
                    attribute.Value += QLatin1Char('%');
                    FetchChar();
                }
                number = NumberFromValue(attribute.Value);
            }
        }
    }
    attribute.Number = number.value_or(0);
    attribute.HasNumber = number.has_value();
    if (attribute.Symbol == SymId && !attribute.Value.isEmpty())
        Document_.IDNames.AddChPos(attribute.Value, Position_);
    Attributes_.Add(std::move(attribute));
    return true;
}

QString THtmlScanner::ReadQuotedValue() {
    const char quote = Current_;
    Skipped_ = TSkipped::Directives;
    FetchChar();
    const QString value = ReadValue([quote](char c) { return c == quote; });
    Skipped_ = TSkipped::Comments;
    if (Current_ != 0)
        FetchChar();
    return value;
}

template <class F>
QString THtmlScanner::ReadValue(F&& isEnd, const char* lineEnd) {
    QString value;
    QByteArray bytes;
    while (Current_ != 0 && !isEnd(Current_)) {
        if (Current_ == '&') {
            value += Decode(bytes);
            bytes.clear();
            TokenObj reference;
            AddReference(reference, true);
            value += reference.Text();
            continue;
        }
        if (Current_ == '\r')
            bytes += lineEnd;
        else
            bytes += Current_;
        FetchChar();
    }
    return value + Decode(bytes);
}
