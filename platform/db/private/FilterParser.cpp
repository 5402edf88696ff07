#include "FilterParser.h"

#include "Database.h"
#include "SqlFunctions.h"
#include "Text.h"

namespace {

enum class TTokenKind { End, Word, Name, Text, Number, Symbol };

struct TToken {
    TTokenKind Kind = TTokenKind::End;
    QString Text;

    bool IsWord(const char* word) const { return Kind == TTokenKind::Word && SameName(Text, QString(word)); }
    bool IsSymbol(const char* symbol) const {
        return Kind == TTokenKind::Symbol && Text == QLatin1String(symbol);
    }
};

[[noreturn]] void Refuse(const QString& what) {
    throw EDatabaseError(QString("The filter cannot be read at '%1'").arg(what.left(40)));
}

class TFilterTokens {
public:
    explicit TFilterTokens(const QString& text) : Text_(text) {}

    TToken Read() {
        while (At_ < Text_.size() && Text_[At_].isSpace())
            ++At_;
        if (At_ == Text_.size())
            return {};
        const QChar first = Text_[At_];
        if (first == '\'')
            return {TTokenKind::Text, Quoted()};
        if (first == '[')
            return {TTokenKind::Name, Bracketed()};
        if (first.isLetter() || first == '_')
            return {TTokenKind::Word,
                    While([](QChar c) { return c.isLetterOrNumber() || c == '_' || c == '.'; })};
        if (first.isDigit() || first == '-' || first == '.')
            return {TTokenKind::Number, Number()};
        return {TTokenKind::Symbol, Symbol()};
    }

private:
    template <class TTest>
    QString While(TTest belongs) {
        const qsizetype start = At_;
        while (At_ < Text_.size() && belongs(Text_[At_]))
            ++At_;
        return Text_.mid(start, At_ - start);
    }
    QString Quoted() {
        QString text;
        for (++At_; At_ < Text_.size(); text += Text_[At_++])
            if (Text_[At_] == '\'' && (++At_ == Text_.size() || Text_[At_] != '\''))
                return text;
        Refuse("'" + text);
    }
    QString Bracketed() {
        QString name;
        for (++At_; At_ < Text_.size(); name += Text_[At_++])
            if (Text_[At_] == ']' && (++At_ == Text_.size() || Text_[At_] != ']'))
                return name;
        Refuse("[" + name);
    }
    QString Number() {
        QString text = Text_[At_++];
        text += While([&](QChar c) {
            const bool exponentSign = (c == '-' || c == '+') && Text_[At_ - 1].toUpper() == 'E';
            return c.isDigit() || c == '.' || c.toUpper() == 'E' || exponentSign;
        });
        bool valid = false;
        text.toDouble(&valid);
        if (!valid)
            Refuse(text);
        return text;
    }
    QString Symbol() {
        for (const char* symbol : {"<>", "<=", ">=", "<", ">", "=", "(", ")", ","})
            if (QStringView(Text_).mid(At_).startsWith(QLatin1String(symbol))) {
                At_ += qsizetype(qstrlen(symbol));
                return symbol;
            }
        Refuse(Text_.mid(At_));
    }

    const QString Text_;
    qsizetype At_ = 0;
};

struct TComparison {
    const char* Symbol;
    const char* Mirrored; // with its sides exchanged
    bool NullPasses;      // whether Null passes when it is compared with a value
    const char* WithNull; // the test when a column is compared with Null
};
constexpr TComparison Comparisons[] = {
    {"=", "=", false, "%1 IS NULL"},  {"<>", "<>", true, "%1 IS NOT NULL"}, {"<", ">", true, "0"},
    {"<=", ">=", true, "%1 IS NULL"}, {">", "<", false, "%1 IS NOT NULL"},  {">=", "<=", false, "1"},
};

class TFilterParser {
public:
    TFilterParser(const QString& text, const TFindColumn& findColumn, bool ignoreCase)
        : Tokens_(text), FindColumn_(findColumn), IgnoreCase_(ignoreCase) {
        Advance();
    }

    TSqlCondition Parse() {
        const QString text = Token_.Kind == TTokenKind::End ? "1" : Alternatives();
        if (Token_.Kind != TTokenKind::End)
            Refuse(Token_.Text);
        return {text, std::move(Values_)};
    }

private:
    TToken Advance() { return std::exchange(Token_, Tokens_.Read()); }
    bool TakeWord(const char* word) { return Token_.IsWord(word) && (Advance(), true); }
    bool TakeSymbol(const char* symbol) { return Token_.IsSymbol(symbol) && (Advance(), true); }
    void Expect(bool taken) {
        if (!taken)
            Refuse(Token_.Text);
    }

    // As a balanced tree, since SQLite limits the depth of expressions.
    static QString Joined(const QStringList& parts, const QString& word) {
        if (parts.size() == 1)
            return parts[0];
        const qsizetype half = parts.size() / 2;
        return '(' + Joined(parts.mid(0, half), word) + word + Joined(parts.mid(half), word) + ')';
    }
    QString Alternatives() {
        QStringList parts{Conditions()};
        while (TakeWord("OR"))
            parts << Conditions();
        return Joined(parts, " OR ");
    }
    QString Conditions() {
        QStringList parts{Condition()};
        while (TakeWord("AND"))
            parts << Condition();
        return Joined(parts, " AND ");
    }
    QString Condition() {
        constexpr int most = 100;
        const TDepth depth(Depth_);
        if (Depth_ > most)
            throw EDatabaseError("The filter is nested too deeply");
        if (TakeWord("NOT")) {
            if (!Token_.IsSymbol("("))
                return "NOT " + Condition();
            const QString inner = Group();
            return inner.isEmpty() ? "1" : "NOT " + inner;
        }
        if (!Token_.IsSymbol("("))
            return Test();
        const QString inner = Group();
        return inner.isEmpty() ? "1" : inner;
    }
    QString Group() { // empty for "()"
        Advance();
        if (TakeSymbol(")"))
            return {};
        const QString inner = Alternatives();
        Expect(TakeSymbol(")"));
        return '(' + inner + ')';
    }

    QString Test() {
        if (const TDbColumn* column = ColumnAt(Token_)) {
            Advance();
            return ColumnTest(*column);
        }
        const TToken value = Advance();
        const TComparison& comparison = TakeComparison();
        const TDbColumn* column = ColumnAt(Token_);
        Expect(column);
        Advance();
        return Compared(*column, comparison.Mirrored, value);
    }
    QString ColumnTest(const TDbColumn& column) {
        if (TakeWord("IS")) {
            const bool denies = TakeWord("NOT");
            Expect(TakeWord("NULL"));
            return Compared(column, denies ? "<>" : "=", {TTokenKind::Word, "NULL"});
        }
        const QString denial = TakeWord("NOT") ? "NOT " : "";
        if (TakeWord("LIKE"))
            return denial + Like(column, Advance());
        if (TakeWord("BETWEEN"))
            return denial + Between(column);
        if (TakeWord("IN"))
            return denial + InList(column);
        Expect(denial.isEmpty());
        const TComparison& comparison = TakeComparison();
        return Compared(column, comparison.Symbol, Advance());
    }
    QString Like(const TDbColumn& column, const TToken& pattern) {
        if (pattern.Kind != TTokenKind::Text && pattern.Kind != TTokenKind::Number)
            Refuse(pattern.Text);
        const QString escape = TakeWord("ESCAPE") ? Advance().Text : QString();
        Values_.push_back(Pattern(pattern.Text, escape));
        return QString("field_like(%1, %2, ?, %3)")
            .arg(QuotedSqlName(column.Name), QString::number(column.Type), QString::number(IgnoreCase_));
    }
    static QString Pattern(const QString& text, const QString& escape) {
        QString pattern;
        for (qsizetype i = 0; i < text.size(); ++i)
            if (text[i] == escape && i + 1 < text.size())
                pattern += text[++i];
            else
                pattern += text[i] == '%' ? ManyWildcard : text[i] == '_' ? OneWildcard : text[i];
        return pattern;
    }
    QString Between(const TDbColumn& column) {
        const QString low = Compared(column, ">=", Advance());
        Expect(TakeWord("AND"));
        return '(' + low + " AND " + Compared(column, "<=", Advance()) + ')';
    }
    QString InList(const TDbColumn& column) {
        Expect(TakeSymbol("("));
        QStringList marks;
        bool withNull = false;
        while (!TakeSymbol(")")) {
            if (Token_.IsWord("NULL")) {
                withNull = true;
            } else {
                Values_.push_back(Value(column, Token_));
                marks << "?";
            }
            Advance();
            Expect(Token_.IsSymbol(")") || TakeSymbol(","));
        }
        return QString("IFNULL(%1 IN (%2), %3)")
            .arg(ColumnValue(column, IgnoreCase_), marks.join(','), QString::number(withNull));
    }

    const TComparison& TakeComparison() {
        for (const TComparison& comparison : Comparisons)
            if (TakeSymbol(comparison.Symbol))
                return comparison;
        Refuse(Token_.Text);
    }
    QString Compared(const TDbColumn& column, const char* symbol, const TToken& value) {
        const TComparison& comparison =
            *std::find_if(std::begin(Comparisons), std::end(Comparisons),
                          [&](const TComparison& each) { return qstrcmp(each.Symbol, symbol) == 0; });
        const QString read = ColumnValue(column, IgnoreCase_);
        if (value.IsWord("NULL"))
            return QString(comparison.WithNull).replace("%1", read);
        Values_.push_back(Value(column, value));
        return QString("IFNULL(%1 %2 ?, %3)").arg(read, symbol, QString::number(comparison.NullPasses));
    }

    const TDbColumn* ColumnAt(const TToken& token) const {
        if (token.Kind != TTokenKind::Name && token.Kind != TTokenKind::Word)
            return nullptr;
        const TDbColumn* column = FindColumn_(token.Text);
        if (!column && !token.IsWord("NULL") && !token.IsWord("TRUE") && !token.IsWord("FALSE"))
            throw EDatabaseError(QString("Field '%1' not found").arg(token.Text));
        return column;
    }
    TVariant Value(const TDbColumn& column, const TToken& token) const {
        const bool isTruth = token.IsWord("TRUE") || token.IsWord("FALSE");
        if (token.Kind != TTokenKind::Text && token.Kind != TTokenKind::Number && !isTruth)
            Refuse(token.Text);
        if (IsTextType(column.Type) || (column.Type == ftUnknown && token.Kind == TTokenKind::Text))
            return IgnoreCase_ ? WithoutCase(token.Text) : token.Text;
        TDateTime date;
        if (IsDateType(column.Type) && ReadIsoDate(token.Text, date))
            return TVariant::Date(date);
        try {
            if (token.Kind == TTokenKind::Number) { // integer columns can be compared with 2.5, too
                bool isWhole = false;
                const qint64 whole = token.Text.toLongLong(&isWhole);
                return isWhole ? TVariant(whole) : TVariant(token.Text.toDouble());
            }
            if (isTruth)
                return token.IsWord("TRUE");
            return ToFieldType(token.Text, column.Type);
        } catch (const Exception&) {
            Refuse(token.Text);
        }
    }

    struct TDepth {
        explicit TDepth(int& depth) : Depth(++depth) {}
        ~TDepth() { --Depth; }
        int& Depth;
    };

    TFilterTokens Tokens_;
    TToken Token_;
    const TFindColumn& FindColumn_;
    const bool IgnoreCase_;
    std::vector<TVariant> Values_;
    int Depth_ = 0;
};

} // namespace

QString ColumnValue(const TDbColumn& column, bool ignoreCase) {
    return QString("field_value(%1, %2, %3)")
        .arg(QuotedSqlName(column.Name), QString::number(column.Type), QString::number(ignoreCase));
}

TSqlCondition ParseFilter(const QString& text, const TFindColumn& findColumn, bool ignoreCase) {
    return TFilterParser(text, findColumn, ignoreCase).Parse();
}
