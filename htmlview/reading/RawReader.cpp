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
    bool ReadTag(); // false at the end
    void BeginLine(bool firstInBlock);
    void FlushText();
    void EndLine();
    bool HasText() const {
        return !Text_.Text().isEmpty() || (R_.Section_ && !R_.Section_->Text().isEmpty());
    }
    TBlock& BeginBlock(const QString& tag);
    void EndParagraph();
    void EndForm();

    THtmlReader& R_;
    TokenObj Text_;
    TBlock* Paragraph_ = nullptr;
    TBlock* Form_ = nullptr;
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
    if (!R_.Section_)
        BeginLine(false);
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
    const int level = R_.Styles_.Last();
    TBlock& block = BeginBlock(QStringLiteral("pre"));
    BeginLine(true);
    while (Current() != 0) {
        if (Current() == '\r') {
            EndLine();
            BeginLine(false);
            R_.Scan_.FetchChar();
        } else if (Current() == '<') {
            if (!ReadTag())
                break;
        } else {
            ReadText();
        }
    }
    EndParagraph();
    EndForm();
    if (HasText() || R_.Section_)
        EndLine();
    R_.CloseAbove(level);
    R_.Leave(block);
    R_.Next();
}

void THtmlReader::TPreReader::ReadText() {
    TCharCollection bytes;
    for (; Current() != 0 && Current() != '\r' && Current() != '<' && Current() != '&'; R_.Scan_.FetchChar())
        if (uchar(Current()) > 8)
            bytes.Add(Current(), R_.Scan_.Position());
    Text_.AddString(bytes, R_.Scan_.CodePage());
    if (Current() == '&')
        R_.Scan_.AddReference(Text_);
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

void THtmlReader::TPreReader::EndForm() {
    if (!Form_)
        return;
    EndLine();
    R_.Close(QStringLiteral("form"));
    R_.Leave(*std::exchange(Form_, nullptr));
    R_.Context_.CurrentForm = nullptr;
}

bool THtmlReader::TPreReader::ReadTag() {
    THtmlScanner& scan = R_.Scan_;
    R_.Next();
    const THtmlSymbol symbol = R_.Symbol();
    const auto skipLineEnd = [&] {
        if (Current() == '\r')
            scan.FetchChar();
    };
    if (PreElements.Has(symbol)) {
        FlushText();
        if (const QString tag = StartSymbolToName(symbol); !tag.isEmpty()) {
            R_.Open(tag);
            R_.BeginInline();
        } else {
            R_.Close(EndSymbolToName(symbol));
        }
        R_.NewFont();
        return true;
    }
    switch (symbol) {
    case SymEof:
    case SymEndPre:
    case SymEndTd:
    case SymEndTh:
        return false;
    case SymText: // a "<" alone
        for (int i = 0; i < scan.Text().Count(); ++i)
            Text_.AddUnicodeChar(scan.Text().Text()[i].unicode(), scan.Text().Positions()[size_t(i)]);
        break;
    case SymP:
        EndParagraph();
        if (HasText())
            EndLine();
        R_.Section_.reset();
        skipLineEnd();
        Paragraph_ = &BeginBlock(QStringLiteral("p"));
        BeginLine(true);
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
        skipLineEnd();
        break;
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
    case SymSelect:
    case SymTextArea:
        FlushText();
        R_.ReadControl();
        break;
    case SymForm: {
        EndParagraph();
        if (Form_)
            EndForm();
        else
            EndLine();
        const TAttributeList attributes = scan.Attributes();
        Form_ = &BeginBlock(QStringLiteral("form"));
        R_.Context_.CurrentForm = &R_.Document_.Forms().AddForm(&attributes);
        BeginLine(true);
        break;
    }
    case SymEndForm:
        EndParagraph();
        EndForm();
        if (!R_.Section_)
            BeginLine(true);
        break;
    case SymFont:
    case SymBaseFont:
        FlushText();
        R_.ReadFont(true);
        R_.NewFont();
        break;
    case SymEndFont:
        FlushText();
        R_.Close(QStringLiteral("font"));
        R_.NewFont();
        break;
    case SymMap:
        R_.ReadMap();
        break;
    case SymPage:
        EndLine();
        R_.Cell_->AddSection(std::make_unique<TPage>(R_.Document_));
        BeginLine(false);
        break;
    case SymScript:
        R_.ReadScript();
        break;
    default:
        break;
    }
    return true;
}

// A plain text, line by line.
void THtmlReader::ReadText() {
    Section_.reset();
    const int level = Styles_.Last();
    Styles_.Open({QStringLiteral("pre"), {}, {}, {}, {}, {}});
    const auto begin = [&] { Section_ = std::make_unique<TPreFormated>(Context_, false, Link_); };
    begin();
    TCharCollection bytes;
    TokenObj text;
    const auto end = [&] {
        if (Scan_.IsUnicode())
            text.AddString(bytes, Scan_.CodePage());
        else // each byte is the character of its number
            for (int i = 0; i < bytes.Count(); ++i)
                text.AddUnicodeChar(uchar(bytes.Bytes()[i]), bytes.Positions()[size_t(i)]);
        Section_->AddTokenText(Context_, text);
        text.Clear();
        bytes.Clear();
        FinishSection();
    };
    for (Scan_.FetchFoldedChar(); Scan_.Current() != 0; Scan_.FetchFoldedChar()) {
        if (Scan_.Current() == '\r') {
            end();
            begin();
        } else {
            bytes.Add(Scan_.Current(), Scan_.Position());
        }
    }
    end();
    CloseAbove(level);
}

// All up to the end tag is text, whatever it looks like.
void THtmlReader::ReadTextArea(TFormControlObj& control) {
    static const QByteArray endTag("</textarea");
    TokenObj text;
    TCharCollection bytes;
    const auto flush = [&] {
        text.AddString(bytes, Scan_.CodePage());
        bytes.Clear();
    };
    while (Scan_.Current() != 0) {
        if (Scan_.Current() == '&') {
            flush();
            Scan_.AddReference(text);
            continue;
        }
        if (Scan_.Current() == '\r') {
            bytes.Add('\r', 0);
            bytes.Add('\n', 0);
        } else {
            bytes.Add(Scan_.Current(), 0);
        }
        Scan_.FetchChar();
        const bool mayEnd = Scan_.Current() == '>' || Scan_.Current() == ' ' || Scan_.Current() == '\r';
        if (mayEnd && bytes.Bytes().right(endTag.size()).toLower() == endTag) {
            flush();
            break;
        }
    }
    flush();
    while (Scan_.Current() != '>' && Scan_.Current() != 0)
        Scan_.FetchChar();
    Scan_.FetchChar();
    QString content = text.Text();
    if (content.endsWith(QLatin1String(endTag), Qt::CaseInsensitive))
        content.chop(endTag.size());
    AddText(control, content);
    FinishContent(control);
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
        option->Text = option->Text.trimmed();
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
    static const QByteArray endTag("</script");
    const TAttributeList attributes = Scan_.Attributes();
    QByteArray script;
    for (Scan_.FetchFoldedChar(); Scan_.Current() != 0; Scan_.FetchFoldedChar()) {
        if (Scan_.Current() == '>' && script.right(endTag.size()).toLower() == endTag) {
            script.chop(endTag.size());
            break;
        }
        if (Scan_.Current() == '\r')
            script += "\r\n";
        else
            script += Scan_.Current();
    }
    Scan_.FetchChar();
    if (Host_.HandlesScripts())
        Host_.Script(attributes.ValueOf(SymName), attributes.ValueOf(SymLanguage), Scan_.Decode(script));
}

void THtmlReader::ReadStyle() {
    const TStyleSource source = [&]() -> char16_t {
        Scan_.FetchFoldedChar();
        return Scan_.Current() ? uchar(Scan_.Current()) : EndOfStyles;
    };
    const char16_t last = ReadStyleSheet(Document_.Styles, ' ', source, {});
    Scan_.SetCurrent(last == EndOfStyles ? 0 : char(last));
    Next();
}
