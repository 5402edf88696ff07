#include "DocumentForms.h"
#include "HtmlReader.h"
#include "ImageObjects.h"
#include "StylePars.h"

namespace {

const TSymbols PreElements =
    TSymbols{SymB,   SymI,   SymEm,    SymStrong, SymU,      SymCite, SymVar,  SymSub,
             SymSup, SymBig, SymSmall, SymS,      SymStrike, SymSpan, SymLabel}
        .WithEnds();

} // namespace

// Preformatted text: each line is a section of its own, and blanks stay.
class THtmlReader::TPreReader {
public:
    explicit TPreReader(THtmlReader& reader) : R_(reader) {}

    void Read();

private:
    char Current() const { return R_.Scan_.Current(); }
    void ReadText();
    void SkipLineEnd();
    bool HandleTag(); // false at the end
    void ReadInline();
    void BeginLine(bool firstInBlock);
    void FlushText();
    void EndLine();
    void EndOpenLine() {
        if (HasText() || R_.Section_)
            EndLine();
    }
    bool HasText() const {
        return !Text_.Text().isEmpty() || (R_.Section_ && !R_.Section_->Text().isEmpty());
    }
    TBlock& BeginBlock(const QString& tag);
    void BeginParagraph();
    void EndParagraph();
    void BeginForm();
    void EndForm();

    THtmlReader& R_;
    const int Outside_ = R_.Styles_.Mark();
    TokenObj Text_;
    TBlock* Paragraph_ = nullptr;
    TBlock* Form_ = nullptr;
    bool IsOtherTag_ = false; // another tag has ended the element just read and is still to be handled
};

void THtmlReader::ReadPre() {
    if (TooDeep())
        return Next();
    TPreReader(*this).Read();
}

void THtmlReader::TPreReader::BeginLine(bool firstInBlock) {
    R_.Section_ = std::make_unique<TPreFormated>(R_.Context_, firstInBlock, R_.Link_);
}

void THtmlReader::TPreReader::FlushText() {
    R_.Section_->AddTokenText(R_.Context_, Text_);
    Text_.Clear();
}

void THtmlReader::TPreReader::EndLine() {
    FlushText();
    R_.FinishSection();
}

TBlock& THtmlReader::TPreReader::BeginBlock(const QString& tag) {
    R_.Open(tag);
    auto owned = std::make_unique<TBlock>(R_.Context_, *R_.Cell_, R_.Scan_.Attributes());
    TBlock& block = *owned;
    R_.Enter(std::move(owned));
    return block;
}

void THtmlReader::TPreReader::Read() {
    R_.FinishSection();
    TBlock& block = BeginBlock(QStringLiteral("pre"));
    BeginLine(true);
    while (Current() != 0) {
        if (Current() == '\r') {
            EndLine();
            BeginLine(false);
            R_.Scan_.FetchChar();
        } else if (Current() == '<') {
            R_.Next();
            bool goesOn = HandleTag();
            while (std::exchange(IsOtherTag_, false))
                goesOn = HandleTag();
            if (!goesOn)
                break;
        } else {
            ReadText();
        }
    }
    EndOpenLine();
    EndParagraph();
    EndForm();
    R_.CloseSince(Outside_);
    R_.Leave(block);
    R_.Next();
}

void THtmlReader::TPreReader::ReadText() {
    TCharCollection bytes;
    for (; Current() != 0 && Current() != '\r' && Current() != '<' && Current() != '&'; R_.Scan_.FetchChar())
        bytes.Add(Current(), R_.Scan_.Position());
    Text_.AddString(bytes, R_.Scan_.CodePageOf(bytes.Bytes()));
    if (Current() == '&')
        R_.Scan_.AddReference(Text_);
}

void THtmlReader::TPreReader::SkipLineEnd() {
    if (Current() == '\r')
        R_.Scan_.FetchChar();
}

void THtmlReader::TPreReader::BeginParagraph() {
    EndParagraph();
    if (HasText())
        EndLine();
    R_.Section_.reset();
    SkipLineEnd();
    Paragraph_ = &BeginBlock(QStringLiteral("p"));
    BeginLine(true);
}

void THtmlReader::TPreReader::EndParagraph() {
    if (!Paragraph_)
        return;
    if (HasText())
        EndLine();
    R_.Section_.reset();
    R_.Close(QStringLiteral("p"));
    R_.Leave(*std::exchange(Paragraph_, nullptr));
}

void THtmlReader::TPreReader::BeginForm() {
    EndParagraph();
    if (Form_)
        EndForm();
    else
        EndOpenLine();
    const TAttributeList attributes = R_.Scan_.Attributes();
    Form_ = &BeginBlock(QStringLiteral("form"));
    R_.Context_.CurrentForm = &R_.Document_.Forms().AddForm(&attributes);
    BeginLine(true);
}

void THtmlReader::TPreReader::EndForm() {
    if (!Form_)
        return;
    EndOpenLine();
    R_.Close(QStringLiteral("form"));
    R_.Leave(*std::exchange(Form_, nullptr));
    R_.Context_.CurrentForm = nullptr;
}

bool THtmlReader::TPreReader::HandleTag() {
    const TokenObj& text = R_.Scan_.Text();
    switch (R_.Symbol()) {
    case SymEof:
    case SymEndPre:
    case SymEndTd:
    case SymEndTh:
        return false;
    case SymText: // a "<" alone
        for (int i = 0; i < text.Count(); ++i)
            Text_.AddUnicodeChar(text.Text()[i].unicode(), text.Positions()[size_t(i)]);
        break;
    case SymP:
        BeginParagraph();
        break;
    case SymEndP:
        if (Paragraph_) {
            EndParagraph();
            BeginLine(true);
        }
        break;
    case SymBr:
        EndLine();
        BeginLine(false);
        SkipLineEnd();
        break;
    case SymForm:
        BeginForm();
        break;
    case SymEndForm:
        EndParagraph();
        EndForm();
        if (!R_.Section_)
            BeginLine(true);
        break;
    case SymPage:
        EndLine();
        R_.Cell_->AddSection(std::make_unique<TPage>(R_.Document_));
        BeginLine(false);
        break;
    case SymMap:
        R_.ReadMap();
        IsOtherTag_ = R_.Symbol() != SymEndMap;
        break;
    case SymScript:
        R_.ReadScript();
        break;
    case SymStyle:
        R_.ReadStyle();
        break;
    default:
        ReadInline();
    }
    return true;
}

// Handles a tag within a line. The text before it is added first.
void THtmlReader::TPreReader::ReadInline() {
    if (PreElements.Has(R_.Symbol())) {
        FlushText();
        return R_.ChangeStyle();
    }
    switch (R_.Symbol()) {
    case SymImg:
    case SymPanel:
        FlushText();
        R_.ReadPicture();
        break;
    case SymA:
        FlushText();
        R_.ReadAnchor();
        break;
    case SymEndA:
        FlushText();
        R_.EndLink();
        break;
    case SymInput:
    case SymTextArea:
        FlushText();
        R_.ReadControl();
        break;
    case SymSelect:
        FlushText();
        R_.ReadControl();
        IsOtherTag_ = R_.Symbol() != SymEndSelect;
        break;
    case SymFont:
    case SymBaseFont:
        FlushText();
        R_.ReadFont(true);
        R_.NewFont();
        break;
    case SymEndFont:
        FlushText();
        if (const int font = R_.Styles_.Find(QStringLiteral("font"));
            font > 0 && R_.Styles_[font].Serial() > Outside_) // a FONT from before the PRE goes on
            R_.Close(QStringLiteral("font"));
        R_.NewFont();
        break;
    default:
        break;
    }
}

// A plain text, line by line.
void THtmlReader::ReadText() {
    Section_.reset();
    const int outside = Styles_.Mark();
    Styles_.Open({QStringLiteral("pre"), {}, {}, {}, {}, {}});
    const auto begin = [&] { Section_ = std::make_unique<TPreFormated>(Context_, false, Link_); };
    begin();
    TCharCollection bytes;
    TokenObj text;
    const auto end = [&] {
        text.AddString(bytes, Scan_.CodePageOf(bytes.Bytes()));
        Section_->AddTokenText(Context_, text);
        text.Clear();
        bytes.Clear();
        FinishSection();
    };
    Scan_.SetRaw(true);
    for (Scan_.FetchChar(); Scan_.Current() != 0; Scan_.FetchChar()) {
        if (Scan_.Current() == '\r') {
            end();
            begin();
        } else {
            bytes.Add(Scan_.Current(), Scan_.Position());
        }
    }
    end();
    Styles_.CloseSince(outside);
}

// All up to the end tag is text, whatever it looks like.
void THtmlReader::ReadTextArea(TFormControlObj& control) {
    QString text;
    QByteArray bytes;
    while (Scan_.Current() != 0) {
        if (Scan_.Current() == '&') {
            TokenObj reference;
            Scan_.AddReference(reference, true);
            text += Scan_.Decode(bytes) + reference.Text();
            bytes.clear();
        } else if (Scan_.Current() == '<') {
            const QByteArray word = ReadWord();
            if (word.toLower() == "</textarea")
                break;
            bytes += word;
        } else {
            bytes += Scan_.Current() == '\r' ? QByteArray("\r\n") : QByteArray(1, Scan_.Current());
            Scan_.FetchChar();
        }
    }
    while (Scan_.Current() != '>' && Scan_.Current() != 0)
        Scan_.FetchChar();
    Scan_.FetchChar();
    AddText(control, text + Scan_.Decode(bytes));
    FinishContent(control);
}

// "<" and the "/" and letters after it
QByteArray THtmlReader::ReadWord() {
    QByteArray word;
    do {
        word += Scan_.Current();
        Scan_.FetchChar();
    } while (Scan_.Current() == '/' || (Scan_.Current() >= 'a' && Scan_.Current() <= 'z') ||
             (Scan_.Current() >= 'A' && Scan_.Current() <= 'Z'));
    return word;
}

void THtmlReader::ReadSelect(TFormControlObj& control) {
    static const TSymbols ends{SymP,     SymEndTable,  SymTd,    SymEndTd,   SymTr,
                               SymEndTr, SymTh,        SymEndTh, SymCaption, SymEndCaption,
                               SymInput, SymEndSelect, SymCol,   SymColGroup};
    const bool noBreak = std::exchange(Context_.NoBreak, false);
    std::optional<TOptionObj> option;
    TAttributeList attributes;
    const auto finish = [&] {
        if (!option)
            return;
        while (option->Text.startsWith(QLatin1Char(' '))) // non-breaking blanks stay: they indent the option
            option->Text.remove(0, 1);
        while (option->Text.endsWith(QLatin1Char(' ')))
            option->Text.chop(1);
        option->Value = attributes.ValueOf(SymValue);
        AddOption(control, *std::exchange(option, std::nullopt));
    };
    for (Next(); Symbol() != SymEof && !ends.Has(Symbol()); Next()) {
        if (Symbol() == SymText && option) {
            option->Text += Scan_.Text().Text();
        } else if (Symbol() == SymOption || Symbol() == SymEndOption) {
            finish();
            if (Symbol() == SymOption) {
                attributes = Scan_.Attributes();
                option = TOptionObj{{}, {}, attributes.Find(SymSelected) != nullptr};
            }
        }
    }
    finish();
    FinishContent(control);
    Context_.NoBreak = noBreak;
}

void THtmlReader::ReadScript() {
    const TAttributeList attributes = Scan_.Attributes();
    QByteArray script;
    Scan_.SetRaw(true);
    Scan_.FetchChar();
    while (Scan_.Current() != 0) {
        if (Scan_.Current() == '<') {
            const QByteArray word = ReadWord();
            if (word.toLower() == "</script")
                break;
            script += word;
        } else {
            script += Scan_.Current() == '\r' ? QByteArray("\r\n") : QByteArray(1, Scan_.Current());
            Scan_.FetchChar();
        }
    }
    while (Scan_.Current() != '>' && Scan_.Current() != 0)
        Scan_.FetchChar();
    Scan_.SetRaw(false);
    Scan_.FetchChar();
    if (Host_.HandlesScripts())
        Host_.Script(attributes.ValueOf(SymName), attributes.ValueOf(SymLanguage), Scan_.Decode(script));
}

// The style sheet ends at a "<" other than "<!"; within a comment of its own, only at "</".
void THtmlReader::ReadStyle() {
    QByteArray styles;
    bool inComment = false;
    Scan_.SetRaw(true);
    for (Scan_.FetchChar(); Scan_.Current() != 0; Scan_.FetchChar()) {
        const char next = Scan_.PeekRawChar();
        if (Scan_.Current() == '<' && (inComment ? next == '/' : next != '!'))
            break;
        styles += Scan_.Current();
        if (styles.endsWith(inComment ? "*/" : "/*"))
            inComment = !inComment;
    }
    Scan_.SetRaw(false);
    if (IsForScreen(Scan_.Attributes()))
        ReadStyleSheet(Document_.Styles, Scan_.Decode(styles), {});
}
