#include "TextSection.h"

#include "DocumentPanels.h"
#include "DocumentRoot.h"
#include "FormControls.h"
#include "ImageObjects.h"
#include "Text.h"
#include "TokenBuffers.h"
#include "UnspacedWords.h"

namespace {

TAlignCode JustifyOf(const QString& textAlign) {
    const TAlignCode code = AlignmentFromName(textAlign);
    return code == acRight || code == acMiddle || code == acJustify ? code : acLeft;
}

// What a style says of it concerns the block, which has done so.
TClearSide ClearOf(const TAttributeList& attributes) {
    const TAttribute* attribute = attributes.Find(SymClear);
    if (!attribute)
        return csNone;
    const QString side = attribute->Value.toLower();
    return side == QLatin1String("left") ? csLeft : side == QLatin1String("right") ? csRight : csBoth;
}

TFormControlKind KindOf(THtmlSymbol element, const TAttributeList& attributes) {
    if (element == SymTextArea)
        return TFormControlKind::TextArea;
    if (element == SymSelect) {
        const TAttribute* size = attributes.Find(SymSize);
        return attributes.Find(SymMultiple) || (size && size->Number > 1) ? TFormControlKind::ListBox
                                                                          : TFormControlKind::ComboBox;
    }
    static const QHash<QString, TFormControlKind> kinds{
        {"password", TFormControlKind::Password}, {"submit", TFormControlKind::Submit},
        {"reset", TFormControlKind::Reset},       {"button", TFormControlKind::Button},
        {"radio", TFormControlKind::Radio},       {"checkbox", TFormControlKind::CheckBox},
        {"hidden", TFormControlKind::Hidden}};
    return kinds.value(attributes.ValueOf(SymType).toLower(), TFormControlKind::Edit);
}

bool EndsWord(QChar c) {
    return c == '-' || c == '?';
}

} // namespace

TSection::TSection(TBuildContext& context, bool firstInBlock, const TUrlTarget& link,
                   const TAttributeList& attributes)
    : TSectionBase(context.Document) {
    const TProperties& style = context.Styles.Top();
    Fonts_.push_back(std::make_unique<TFontObj>(*this, 0, style));
    if (link.IsLink())
        Fonts_.back()->SetLink(link, style);

    LineHeight_ = style.GetLineHeight();
    if (firstInBlock)
        TextIndent_ = style.GetTextIndent(IndentIsPercent_);
    if (IndentIsPercent_)
        TextIndent_ = std::min(TextIndent_, 90);
    Clear_ = ClearOf(attributes);
    Justify_ = JustifyOf(style.TextAlign());
}

TSection::~TSection() = default;

void TSection::AddChar(TBuildContext& context, QChar character, int sourceIndex) {
    TokenObj token;
    token.AddUnicodeChar(character.unicode(), sourceIndex);
    AddTokenText(context, token);
}

void TSection::AddTokenText(TBuildContext& context, const TokenObj& token) {
    if (token.Text().isEmpty())
        return;
    const TProperties& style = context.Styles.Top();
    const bool mayBreak = !context.NoBreak && !IsPreformatted();
    SourceIndexes_.insert(SourceIndexes_.end(), token.Positions().begin(), token.Positions().end());

    const TTextTransform transform = style.GetTextTransform();
    const QString text = transform == ttUpper   ? UpperCase(token.Text())
                         : transform == ttLower ? LowerCase(token.Text())
                                                : token.Text();
    if (style.IsSmallCaps())
        AppendSmallCaps(context, text, mayBreak);
    else
        Append(text, mayBreak);
}

void TSection::Append(const QString& text, bool mayBreak) {
    Text_ += text;
    MayBreak_.resize(size_t(Length()), mayBreak);
}

// Lower-case letters become small capitals. Blanks and digits have the size of the character before them.
void TSection::AppendSmallCaps(TBuildContext& context, const QString& text, bool mayBreak) {
    bool isSmall = false;
    const auto turn = [&](bool small) {
        if (small == isSmall)
            return;
        isSmall = small;
        if (small) {
            TElement element;
            element.Tag = QStringLiteral("small");
            context.Styles.Open(element);
        } else
            context.Styles.Close(context.Styles.Last());
        ChangeFont(context.Styles.Top());
    };
    for (const QChar character : text) {
        const QChar upper = UpperCase(character);
        if (character != ' ' && !(character >= '0' && character <= '9'))
            turn(upper != character);
        Append(upper, mayBreak);
    }
    turn(false);
}

TFontObj& TSection::RunHere(const TProperties& style) {
    if (Fonts_.back()->StartPos == Length()) {
        Fonts_.back()->SetStyle(style);
        return *Fonts_.back();
    }
    const TUrlTarget link = Fonts_.back()->Target();
    Fonts_.push_back(std::make_unique<TFontObj>(*this, Length(), style));
    if (link.IsLink())
        Fonts_.back()->SetLink(link, style);
    return *Fonts_.back();
}

void TSection::ChangeFont(const TProperties& style) {
    RunHere(style);
}

void TSection::ChangeLink(const TProperties& style, const TUrlTarget& link) {
    TFontObj& run = RunHere(style);
    if (link.IsLink()) {
        run.SetLink(link, style);
    } else {
        run.EndLink();
        run.SetStyle(style);
    }
}

// What follows the link moves, but no line is broken anew: the page must not jump about under the mouse.
void TSection::MeasureAnew() {
    Advance_.clear();
    RangeKnown_ = false;
    if (!IsLaidOut())
        return;
    Measure(TPercents::AsLaidOut);
    for (const LineRec& line : Lines_)
        PlaceObjects(line);
    NoteOverreach();
}

void TSection::AddMark(QChar mark, int sourceIndex, bool mayBreak) {
    SourceIndexes_.push_back(sourceIndex);
    Append(mark, mayBreak);
}

TImageObj& TSection::AddImage(TBuildContext& context, const TAttributeList& attributes, int sourceIndex) {
    auto image = std::make_unique<TImageObj>(Document, Length(), attributes);
    TImageObj& result = *image;
    Objects_.push_back(std::move(image));
    AddMark(ObjectMark, sourceIndex, !context.NoBreak && !IsPreformatted());
    return result;
}

void TSection::AddPanel(TBuildContext& context, const TAttributeList& attributes, int sourceIndex) {
    Objects_.push_back(std::make_unique<TPanelObj>(Document, Length(), attributes));
    AddMark(ObjectMark, sourceIndex, !context.NoBreak && !IsPreformatted());
}

TFormControlObj& TSection::AddFormControl(TBuildContext& context, THtmlSymbol element,
                                          const TAttributeList& attributes, int sourceIndex) {
    const int position = Length();
    const QString type = element == SymInput ? attributes.ValueOf(SymType).toLower() : QString();
    const bool isHidden = type == QLatin1String("hidden");
    if (const TProperties& style = context.Styles.Top(); !isHidden && style.BorderStyleCode() != blNone)
        Document.InlineBoxes.Begin(sourceIndex, style);
    if (type == QLatin1String("image")) {
        TImageObj& image = AddImage(context, attributes, sourceIndex);
        TFormControlObj& control = NewImageControl(context, attributes, position, image);
        image.FormControl = &control;
        return control;
    }

    const bool isFile = type == QLatin1String("file");
    TFormControlObj& control = NewFormControl(context, KindOf(element, attributes), attributes, position);
    if (isHidden)
        return control;
    Controls_.push_back(&control);
    AddMark(ControlMark, sourceIndex, !isFile && !context.NoBreak && !IsPreformatted());
    if (isFile) { // its "Browse..." button stays beside it
        Controls_.push_back(&NewBrowseButton(context, attributes, Length(), control));
        AddMark(ControlMark, sourceIndex + 1, false); // so that a border goes around the field alone
    }
    return control;
}

bool TSection::IsBlank() const {
    return std::all_of(Text_.begin(), Text_.end(), [](QChar c) { return c == ' '; });
}

bool TSection::Finish() {
    if (!IsPreformatted())
        Keep(KeptCharacters());
    Text_.squeeze();
    CharCount = Length();
    MarkLineEnds();
    NoteSourceRuns();
    if (CharCount > 0)
        Number_ = ++Document.TextCount;
    return CharCount > 0 || IsPreformatted() || HasAnchor || Clear_ != csNone;
}

// The indexes of the characters that are shown. One blank stands for several, and there is none at the ends
// of the text or after floats. A line break at the end is left out, unless it is all of the text. Soft
// hyphens are left out, as words aren't divided.
std::vector<int> TSection::KeptCharacters() const {
    std::vector<int> kept;
    const auto endsWith = [&](QChar c) { return !kept.empty() && Text_[kept.back()] == c; };
    for (int i = 0; i < Length(); ++i) {
        if (Text_[i] == QChar::SoftHyphen)
            continue;
        if (Text_[i] == ' ') {
            if (kept.empty() || FloatsAt(kept.back()))
                continue;
            if (endsWith(' ')) {
                if (MayBreak_[size_t(kept.back())])
                    continue;
                kept.pop_back();
            }
        }
        kept.push_back(i);
    }
    if (kept.size() > 1 && endsWith(BreakMark))
        kept.pop_back();
    if (endsWith(' '))
        kept.pop_back();
    return kept;
}

void TSection::Keep(const std::vector<int>& characters) {
    if (int(characters.size()) == Length())
        return;
    const auto placeOf = [&](int index) {
        return int(std::lower_bound(characters.begin(), characters.end(), index) - characters.begin());
    };
    for (const auto& object : Objects_)
        object->Pos = placeOf(object->Pos);
    for (TFormControlObj* control : Controls_)
        control->Pos = placeOf(control->Pos);
    for (const auto& run : Fonts_)
        run->StartPos = placeOf(run->StartPos);
    const auto keptRuns = std::unique( // the last of those that begin at the same character
        Fonts_.rbegin(), Fonts_.rend(),
        [](const auto& a, const auto& b) { return a->StartPos == b->StartPos; });
    Fonts_.erase(Fonts_.begin(), keptRuns.base());

    for (size_t to = 0; to < characters.size(); ++to) {
        const size_t from = size_t(characters[to]);
        Text_[qsizetype(to)] = Text_[qsizetype(from)];
        MayBreak_[to] = MayBreak_[from];
        SourceIndexes_[to] = SourceIndexes_[from];
    }
    Text_.truncate(qsizetype(characters.size()));
    MayBreak_.resize(characters.size());
    SourceIndexes_.resize(characters.size());
}

// Finds out after which characters a line may end. Blanks stay with the character before them, floats
// with the one after them. Dashes that begin a word don't end it: "--help".
void TSection::MarkLineEnds() {
    TUnspacedWords words(Text_);
    bool allowedBefore = false;
    bool inWord = false;
    bool hasLetter = false; // in this word
    for (int i = 0; i < Length(); ++i) {
        const QChar c = Text_[i];
        const QChar next = i + 1 < Length() ? Text_[i + 1] : QChar();
        const bool allowed = MayBreak_[size_t(i)];
        const bool endsWord = EndsWord(c) && inWord && (hasLetter || EndsWord(next));
        const bool ends = c == ' ' || IsMark(c) || IsMark(next) || endsWord || words.IsBetween(i + 1);
        const bool goesOn = next == ' ' || FloatsAt(i);
        MayBreak_[size_t(i)] = ends && !goesOn && (allowed || (c == ' ' && allowedBefore));
        allowedBefore = allowed;
        inWord = c != ' ' && !IsMark(c);
        hasLetter = inWord && (hasLetter || c.isLetterOrNumber());
    }
}

void TSection::NoteSourceRuns() {
    for (int i = 0; i < Length(); ++i)
        if (i == 0 || SourceIndexes_[size_t(i)] != SourceIndexes_[size_t(i) - 1] + 1)
            SourceRuns_.push_back({i, SourceIndexes_[size_t(i)]});
    SourceIndexes_ = {};
}
