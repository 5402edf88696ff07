#include "cxRegExprParser.h"

#include "Numbers.h"
#include "cxRegExprLexer.h"
#include "cxRegExprTexts.h"

#include <algorithm>

namespace {

// Counts and references could make any number of states of a short text. Masks need far fewer than this.
constexpr int MaxSize = 20000;

TcxRegExprPart BlockOf(TcxRegExprAlts alternatives) {
    TcxRegExprPart block;
    for (const TcxRegExprAlt& alternative : alternatives) {
        bool canBeEmpty = true;
        for (const TcxRegExprPart& part : alternative) {
            canBeEmpty = canBeEmpty && part.CanBeEmpty();
            block.Depth = std::max(block.Depth, part.Depth + 1);
            block.Size += part.Size;
        }
        block.BlockCanBeEmpty = block.BlockCanBeEmpty || canBeEmpty;
    }
    block.Alternatives = std::make_shared<const TcxRegExprAlts>(std::move(alternatives));
    return block;
}

class TParser {
public:
    TParser(const TcxLexems& lexems, TcxRegExprErrors& errors) : Lexems_(lexems), Errors_(errors) {}

    // Up to the ")" of the block, or to the end.
    void ReadAlternatives(TcxRegExprAlts& alternatives, bool inBlock) {
        alternatives.emplace_back();
        for (bool isFirst = true; Next_ < Lexems_.size();) {
            const TcxLexem& lexem = Lexems_[Next_++];
            if (inBlock && lexem.IsOperator(')')) {
                if (isFirst)
                    Error(scxRegExprEmptyBlock, lexem);
                return;
            }
            const bool isNext = lexem.IsOperator('|');
            if (isNext && isFirst)
                Error(scxRegExprEmptyAlternative, lexem);
            if (isNext)
                alternatives.emplace_back();
            else
                ReadPart(lexem, alternatives.back());
            isFirst = isNext;
        }
        if (Lexems_.empty() || Lexems_.back().IsOperator('|'))
            Errors_.push_back(MakeRegExprError(scxRegExprEmptyAlternative, {}, 0, 0));
    }

private:
    struct TBlock {
        TcxRegExprPart Part;
        const TcxRegExprAlts* Open = nullptr; // while it is being read
    };

    void Error(const TcxResourceString& text, const TcxLexem& lexem) {
        Errors_.push_back(MakeRegExprError(text, lexem.Text, lexem.Line, lexem.Column));
    }

    void ReadPart(const TcxLexem& lexem, TcxRegExprAlt& alternative) {
        switch (lexem.Kind) {
        case TcxLexem::Item:
            return AddItem(lexem.Test, alternative);
        case TcxLexem::BlockReference:
            return AddReference(lexem, alternative);
        case TcxLexem::Integer:
            return Error(scxRegExprIllegalInteger, lexem);
        case TcxLexem::Operator:
            break;
        }
        switch (lexem.Text[0].unicode()) {
        case '(':
            return ReadBlock(alternative);
        case '[':
            return ReadBrackets(lexem, alternative);
        case '{':
            return ReadCounts(lexem, alternative);
        case '?':
        case '*':
        case '+':
            return Quantify(lexem, alternative);
        default:
            return Error(scxRegExprIllegal, lexem);
        }
    }

    void AddItem(TcxRegExprItem item, TcxRegExprAlt& alternative) {
        TcxRegExprPart part;
        part.Item = std::make_shared<const TcxRegExprItem>(std::move(item));
        alternative.push_back(std::move(part));
    }

    void ReadBlock(TcxRegExprAlt& alternative) {
        const size_t number = Blocks_.size();
        TcxRegExprAlts alternatives;
        Blocks_.push_back({{}, &alternatives});
        ReadAlternatives(alternatives, true);
        TcxRegExprPart block = BlockOf(std::move(alternatives));
        Blocks_[number] = {block, nullptr};
        block.Block = int(number);
        alternative.push_back(std::move(block));
    }

    // The pattern again, not the text that it took.
    void AddReference(const TcxLexem& lexem, TcxRegExprAlt& alternative) {
        const size_t number = size_t(lexem.Text[0].digitValue()) - 1;
        if (number >= Blocks_.size())
            return Error(scxRegExprTooBigReference, lexem);
        const TBlock& block = Blocks_[number];
        TcxRegExprPart part = block.Open ? BlockOf(*block.Open) : block.Part;
        if (!Grow(part.Size))
            return Error(scxRegExprTooBigReference, lexem);
        alternative.push_back(std::move(part));
    }

    bool Grow(qint64 size) {
        if (Grown_ + size > MaxSize)
            return false;
        Grown_ += int(size);
        return true;
    }

    void Quantify(const TcxLexem& lexem, TcxRegExprAlt& alternative) {
        if (alternative.empty())
            return Error(scxRegExprIllegalQuantifier, lexem);
        TcxRegExprPart& part = alternative.back();
        const bool repeats = !lexem.IsOperator('?');
        if (repeats && part.CanBeEmpty())
            return Error(lexem.IsOperator('*') ? scxRegExprStarRefused : scxRegExprPlusRefused, lexem);

        const bool isFirst = !part.HasQuantifier();
        if (repeats)
            part.Max = TcxRegExprPart::Unlimited;
        if (!lexem.IsOperator('+'))
            part.Min = 0;
        if (isFirst && part.Block >= 0) { // references repeat it too
            Blocks_[part.Block].Part.Min = part.Min;
            Blocks_[part.Block].Part.Max = part.Max;
        }
    }

    void ReadCounts(const TcxLexem& brace, TcxRegExprAlt& alternative) {
        int min = 0;
        int max = 0;
        if (!TakeCounts(min, max) || alternative.empty())
            return Error(scxRegExprIncorrectCount, brace);
        TcxRegExprPart part = alternative.back();
        if (part.Min == 0)
            return Error(scxRegExprCountRefused, brace);
        const qint64 size = qint64(part.Size) * std::max({min, max, 1});
        if (part.Depth >= MaxRegExprDepth || !Grow(size))
            return Error(scxRegExprIncorrectCount, brace);

        if (part.HasQuantifier())
            part = BlockOf(TcxRegExprAlts{TcxRegExprAlt{part}});
        part.Min = min;
        part.Max = max;
        part.Size = int(size);
        alternative.back() = BlockOf(TcxRegExprAlts{TcxRegExprAlt{part}});
    }

    // "n}", "n,}" or "n,m}". Each bracket has been closed.
    bool TakeCounts(int& min, int& max) {
        if (!TakeInteger(min))
            return false;
        max = min;
        if (TakeOperator('}'))
            return true;
        if (!TakeOperator(','))
            return false;
        max = TcxRegExprPart::Unlimited;
        return TakeOperator('}') || (TakeInteger(max) && max >= min && TakeOperator('}'));
    }

    bool TakeInteger(int& value) {
        if (Lexems_[Next_].Kind != TcxLexem::Integer)
            return false;
        bool fits = false;
        value = Lexems_[Next_++].Text.toInt(&fits);
        return fits;
    }

    bool TakeOperator(char16_t character) {
        if (!Lexems_[Next_].IsOperator(character))
            return false;
        ++Next_;
        return true;
    }

    void ReadBrackets(const TcxLexem& bracket, TcxRegExprAlt& alternative) {
        TcxRegExprItem enumeration;
        enumeration.Kind = TcxRegExprItem::UserEnumeration;
        enumeration.Inverse = TakeOperator('^');
        if (TakeOperator(']'))
            return Error(scxRegExprEmptyEnumeration, bracket);
        while (!TakeOperator(']')) {
            const TcxLexem& member = Lexems_[Next_++];
            if (member.Kind != TcxLexem::Item)
                Error(scxRegExprIllegal, member);
            else if (Lexems_[Next_].IsOperator('-'))
                ReadSubrange(member, enumeration);
            else
                enumeration.Members.push_back(member.Test);
        }
        AddItem(std::move(enumeration), alternative);
    }

    void ReadSubrange(const TcxLexem& start, TcxRegExprItem& enumeration) {
        const TcxLexem& range = Lexems_[Next_++];
        const TcxLexem& finish = Lexems_[Next_];
        if (!start.Test.OnlyCharacter() || finish.Kind != TcxLexem::Item || !finish.Test.OnlyCharacter())
            return Error(scxRegExprIllegal, range);
        ++Next_;
        const QChar first = CharacterOf(start);
        const QChar last = CharacterOf(finish);
        if (first >= last)
            return Error(scxRegExprSubrangeOrder, finish);
        enumeration.Members.push_back({TcxRegExprItem::Subrange, first, last, false, {}});
    }

    // A separator at the end of a range is the character that was written.
    static QChar CharacterOf(const TcxLexem& lexem) {
        return lexem.Test.Kind == TcxRegExprItem::Symbol ? lexem.Test.Start : lexem.Text[0];
    }

    const TcxLexems& Lexems_;
    TcxRegExprErrors& Errors_;
    size_t Next_ = 0;
    std::vector<TBlock> Blocks_; // by their opening brackets
    int Grown_ = 0;
};

} // namespace

TcxRegExprAlts ParseRegExpr(const QString& source) {
    TcxRegExprErrors errors;
    const auto raiseErrors = [&] {
        if (!errors.empty())
            throw EcxRegExprError(errors);
    };
    if (source.trimmed().isEmpty())
        errors.push_back(MakeRegExprError(scxRegExprEmptySource, {}, 0, 0));
    raiseErrors();
    const TcxLexems lexems = ReadRegExprLexems(source, errors);
    raiseErrors();
    TcxRegExprAlts alternatives;
    TParser(lexems, errors).ReadAlternatives(alternatives, false);
    raiseErrors();
    return alternatives;
}
