#include "cxRegExprLexer.h"

#include "cxRegExprTexts.h"

#include "Text.h"

namespace {

bool IsBlank(QChar character) {
    return QStringView(u" \t\n\f\r").contains(character);
}

class TLexer {
public:
    TLexer(const QString& source, TcxRegExprErrors& errors) : Source_(source), Errors_(errors) {}

    TcxLexems Read() {
        QChar character;
        while (TakeSignificant(character))
            ReadLexem(character);
        if (Depth_ > 0)
            Errors_.push_back(MakeRegExprError(scxRegExprMissing, ")", 0, 0));
        else if (Depth_ < 0)
            Errors_.push_back(MakeRegExprError(scxRegExprUnnecessary, ")", 0, 0));
        return std::move(Lexems_);
    }

private:
    bool AtEnd() const { return Next_ == Source_.size(); }

    QChar Take() {
        const QChar character = Source_[Next_++];
        if (character == '\r')
            ++Line_;
        Column_ = character == '\n' ? 0 : Column_ + 1;
        return character;
    }

    bool TakeSignificant(QChar& character) {
        while (!AtEnd())
            if (character = Take(); !IsBlank(character))
                return true;
        return false;
    }

    QChar NextSignificant() const {
        for (qsizetype i = Next_; i < Source_.size(); ++i)
            if (!IsBlank(Source_[i]))
                return Source_[i];
        return {};
    }

    void Add(TcxLexem::TKind kind, const QString& text, const TcxRegExprItem& test = {}) {
        Lexems_.push_back({kind, text, Line_, Column_, test});
    }
    void AddOperator(QChar character) { Add(TcxLexem::Operator, character); }
    void AddSymbol(QChar character) {
        Add(TcxLexem::Item, character, {TcxRegExprItem::Symbol, character, {}, false, {}});
    }
    void AddTest(QChar character, TcxRegExprItem::TKind kind, bool inverse = false) {
        Add(TcxLexem::Item, character, {kind, {}, {}, inverse, {}});
    }

    void Error(const TcxResourceString& text, const QString& found = {}) {
        Errors_.push_back(MakeRegExprError(text, found, Line_, Column_));
    }
    void ErrorAtEnd(const TcxResourceString& text, const QString& found = {}) {
        Errors_.push_back(MakeRegExprError(text, found, Line_, Column_ + 1));
    }

    void ReadLexem(QChar character) {
        switch (character.unicode()) {
        case '(':
            if (++Depth_ == MaxRegExprDepth + 1)
                Error(scxRegExprIllegal, character);
            AddOperator(character);
            break;
        case ')':
            --Depth_;
            AddOperator(character);
            break;
        case '*':
        case '+':
        case '?':
        case '|':
            AddOperator(character);
            break;
        case '.':
            AddTest(character, TcxRegExprItem::All);
            break;
        case '[':
            AddOperator(character);
            ReadBrackets();
            break;
        case '{':
            AddOperator(character);
            ReadBraces();
            break;
        default:
            ReadMember(character);
        }
    }

    // What means the same inside and outside of brackets.
    void ReadMember(QChar character) {
        switch (character.unicode()) {
        case '\'':
            ReadQuoted();
            break;
        case '\\':
            ReadEscape();
            break;
        case '/':
            AddTest(character, TcxRegExprItem::DateSeparator);
            break;
        case ':':
            AddTest(character, TcxRegExprItem::TimeSeparator);
            break;
        default:
            AddSymbol(character);
        }
    }

    void ReadQuoted() {
        while (!AtEnd()) {
            const QChar character = Take();
            if (character == '\'') {
                if (AtEnd() || Source_[Next_] != '\'')
                    return;
                Take();
            }
            AddSymbol(character);
        }
        ErrorAtEnd(scxRegExprMissing, "'");
    }

    void ReadEscape() {
        if (AtEnd())
            return;
        const QChar character = Take();
        if (IsBlank(character))
            return Error(scxRegExprSpaceEscape);
        if (IsAsciiDigit(character) && character != '0')
            return Add(TcxLexem::BlockReference, character);
        const bool inverse = character.isUpper();
        switch (character.unicode()) {
        case 'd':
        case 'D':
            return AddTest(character, TcxRegExprItem::Digit, inverse);
        case 'w':
        case 'W':
            return AddTest(character, TcxRegExprItem::IdLetter, inverse);
        case 's':
        case 'S':
            return AddTest(character, TcxRegExprItem::Space, inverse);
        case 'x':
            return ReadHexadecimal();
        }
        static constexpr QStringView Letters = u"tnrfae";
        static constexpr QStringView Controls = u"\t\n\r\f\a\x1B";
        const qsizetype control = Letters.indexOf(character);
        AddSymbol(control < 0 ? character : Controls[control]);
    }

    void ReadHexadecimal() {
        int code = 0;
        for (int i = 0; i < 2; ++i) {
            if (AtEnd())
                return ErrorAtEnd(scxRegExprHexExpected);
            const QChar character = Take();
            const qsizetype digit =
                QStringView(u"0123456789abcdef").indexOf(character, 0, Qt::CaseInsensitive);
            if (digit < 0)
                return Error(scxRegExprHexExpectedButFound, character);
            code = code * 16 + int(digit);
        }
        AddSymbol(QChar(code));
    }

    void ReadBrackets() {
        bool isFirst = true;
        QChar character;
        while (TakeSignificant(character)) {
            if (character == ']')
                return AddOperator(character);
            const bool isNegation = isFirst && character == '^';
            const bool isRange = !isFirst && character == '-' && NextSignificant() != ']';
            if (isNegation || isRange)
                AddOperator(character);
            else
                ReadMember(character);
            isFirst = false;
        }
        ErrorAtEnd(scxRegExprMissing, "]");
    }

    void ReadBraces() {
        QChar character;
        while (TakeSignificant(character)) {
            if (IsAsciiDigit(character)) {
                QString digits = character;
                while (!AtEnd() && IsAsciiDigit(Source_[Next_]))
                    digits += Take();
                Add(TcxLexem::Integer, digits);
            } else if (character == ',') {
                AddOperator(character);
            } else if (character == '}') {
                return AddOperator(character);
            } else {
                Error(scxRegExprIllegal, character);
            }
        }
        ErrorAtEnd(scxRegExprMissing, "}");
    }

    const QString& Source_;
    TcxRegExprErrors& Errors_;
    TcxLexems Lexems_;
    qsizetype Next_ = 0;
    int Line_ = 1;
    int Column_ = 0;
    int Depth_ = 0;
};

} // namespace

TcxLexems ReadRegExprLexems(const QString& source, TcxRegExprErrors& errors) {
    return TLexer(source, errors).Read();
}

TcxRegExprError MakeRegExprError(const TcxResourceString& text, const QString& found, int line, int column) {
    return {line, column, ResolveResourceString(text).replace(QStringLiteral("%s"), found)};
}
