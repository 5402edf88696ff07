#include "DocumentForms.h"
#include "HtmlColors.h"
#include "HtmlReader.h"
#include "ImageObjects.h"

namespace {

const TSymbols StyleElements =
    TSymbols{SymB,    SymI,   SymEm,   SymStrong, SymU,     SymCite, SymVar, SymS,   SymStrike, SymTt,
             SymCode, SymKbd, SymSamp, SymSpan,   SymLabel, SymSub,  SymSup, SymBig, SymSmall}
        .WithEnds();
const TSymbols HighAndSmall = TSymbols{SymSub, SymSup, SymBig, SymSmall}.WithEnds();

// The points of FONT SIZE 1 to 7, in ordinary and in preformatted text, for a default size of 12.
constexpr int FontSizes[] = {8, 10, 12, 14, 18, 24, 36};
constexpr int PreFontSizes[] = {7, 8, 10, 12, 15, 20, 30};

} // namespace

// Where things go

TSection& THtmlReader::Section() {
    if (!Section_)
        BeginSection(true);
    return *Section_;
}

// Only CLEAR: the scanner has already registered the place of the tag under its ID, which works even when the
// text stays empty.
TAttributeList THtmlReader::OnlyClear(const TAttributeList& attributes) {
    TAttributeList result;
    if (const TAttribute* clear = attributes.Find(SymClear))
        result.Add(*clear);
    return result;
}

void THtmlReader::BeginSection(bool firstInBlock, const TAttributeList& attributes) {
    Section_ = std::make_unique<TSection>(Context_, firstInBlock, Link_, attributes);
}

void THtmlReader::FinishSection() {
    if (Section_)
        Cell_->AddSection(std::move(Section_));
}

TBlockCell& THtmlReader::Enter(std::unique_ptr<TBlock> block) {
    TBlockCell& content = block->Content();
    block->OwnerCell().AddSection(std::move(block));
    Cell_ = &content;
    ++Depth_;
    return content;
}

void THtmlReader::Leave(TBlock& block) {
    FinishSection();
    Cell_ = &block.OwnerCell();
    --Depth_;
}

void THtmlReader::LeaveWithMargin(TBlock& block) {
    FinishSection();
    if (block.Content().DropLastBottomMargin())
        block.TakeBottomMargin();
    Leave(block);
}

void THtmlReader::Take(THtmlSymbol symbol) {
    if (Symbol() == symbol)
        Next();
}

void THtmlReader::Skip() {
    if (Symbol() == SymStyle)
        ReadStyle();
    Next();
}

// Elements

TProperties& THtmlReader::Open(const QString& tag, const QString& pseudoClass) {
    return Open(tag, Scan_.Attributes(), pseudoClass);
}

TProperties& THtmlReader::Open(const QString& tag, const TAttributeList& attributes,
                               const QString& pseudoClass) {
    return Styles_.Open({tag, attributes.ClassValue(), attributes.IdValue(), pseudoClass,
                         attributes.TitleValue(), attributes.StyleValue()});
}

void THtmlReader::Close(const QString& tag) {
    const int index = Styles_.Find(tag);
    if (index < 0)
        return;
    EndBorder(Styles_[index]);
    Styles_.Close(index);
}

void THtmlReader::CloseSince(int mark) {
    for (int i = Styles_.Last(); i > 0 && Styles_[i].Serial() > mark; --i)
        EndBorder(Styles_[i]);
    Styles_.CloseSince(mark);
}

void THtmlReader::EndBorder(const TProperties& style) {
    if (style.BorderStyleCode() != blNone)
        Document_.InlineBoxes.End(Scan_.TagPosition(), style);
}

void THtmlReader::ApplyAlign(const TAttributeList& attributes) {
    const QString align = attributes.ValueOf(SymAlign).toLower();
    if (align == QLatin1String("middle"))
        Styles_.Top().AssignIfUnset(spTextAlign, QStringLiteral("center"));
    else if (align == QLatin1String("left") || align == QLatin1String("center") ||
             align == QLatin1String("right") || align == QLatin1String("justify"))
        Styles_.Top().AssignIfUnset(spTextAlign, align);
}

void THtmlReader::BeginInline() {
    TProperties& style = Styles_.Top();
    style.TakeBackgroundForText();
    if (style.BorderStyleCode() != blNone)
        Document_.InlineBoxes.Begin(Scan_.TagPosition(), style);
}

void THtmlReader::NewFont() {
    if (Section_)
        Section_->ChangeFont(Styles_.Top());
}

// The body

void THtmlReader::ReadBody(const TSymbols& stops) {
    while (Symbol() != SymEof && !stops.Has(Symbol())) {
        switch (Symbol()) {
        case SymTitle:
            ReadTitle();
            break;
        case SymBody:
            ReadBodyTag();
            break;
        case SymP:
            ReadParagraph(stops);
            break;
        case SymBase:
            ReadBase();
            break;
        case SymLink:
            ReadLink();
            break;
        case SymBgSound:
            ReadSound();
            break;
        case SymMeta:
            ReadMeta();
            break;
        case SymStyle:
            ReadStyle();
            Next();
            break;
        case SymEndForm:
            Context_.CurrentForm = nullptr;
            Next();
            break;
        case SymOl:
        case SymUl:
        case SymDir:
        case SymMenu:
        case SymDl:
            ReadList(stops);
            break;
        case SymLi:
            ReadListItem({}, stops);
            break;
        case SymDd:
        case SymDt:
            ReadListItem({.Kind = TListKind::Definitions}, stops);
            break;
        case SymAddress:
        case SymBlockQuote:
        case SymCenter:
        case SymForm:
        case SymDiv:
            ReadContainer(stops);
            break;
        default:
            ReadInline();
        }
    }
}

// Only the first BODY tag counts, and only while the document shows nothing yet.
void THtmlReader::ReadBodyTag() {
    const bool isEmpty = TableDepth_ == 0 && Cell_ == &Body_->Content() && Cell_->Empty() &&
                         (!Section_ || Section_->IsBlank());
    if (std::exchange(BodySeen_, true) || !isEmpty)
        return Next();
    Section_.reset();
    const TAttributeList attributes = Scan_.Attributes();
    ApplyBodyAttributes(Open(QStringLiteral("body")), attributes);

    Leave(*Body_);
    Document_.Clear();
    auto body = std::make_unique<TBodyBlock>(Context_, Document_, attributes);
    Body_ = body.get();
    Enter(std::move(body));
    Link_.Reset();
    BeginSection(true);
    Next();
}

void THtmlReader::ApplyBodyAttributes(TProperties& style, const TAttributeList& attributes) {
    int besides = Document_.Defaults().MarginWidth;
    int above = Document_.Defaults().MarginHeight;
    for (const TAttribute& attribute : attributes) {
        const auto color = ColorFromString(attribute.Value, false);
        const int number = std::clamp(attribute.Number, 0, 200);
        switch (attribute.Symbol) {
        case SymText:
            if (color)
                style.AssignIfUnset(spColor, int(WithPaletteFlag(*color)));
            break;
        case SymBgColor:
            if (color)
                style.AssignIfUnset(spBackgroundColor, int(WithPaletteFlag(*color)));
            break;
        case SymLink:
            if (color)
                Document_.Styles.SetPseudoColor(QStringLiteral("link"), *color);
            break;
        case SymVLink:
            if (color)
                Document_.Styles.SetPseudoColor(QStringLiteral("visited"), *color);
            break;
        case SymOLink:
            if (color) {
                Document_.Styles.SetPseudoColor(QStringLiteral("hover"), *color);
                Document_.SetLinksActive(true);
            }
            break;
        case SymBackground:
            style.AssignIfUnset(spBackgroundImage,
                                QLatin1String("url(") + attribute.Value + QLatin1Char(')'));
            break;
        case SymMarginWidth:
        case SymLeftMargin:
            besides = number;
            break;
        case SymMarginHeight:
        case SymTopMargin:
            above = number;
            break;
        case SymBgProperties:
            if (attribute.Value.compare(QLatin1String("fixed"), Qt::CaseInsensitive) == 0)
                style.AssignIfUnset(spBackgroundAttachment, QStringLiteral("fixed"));
            break;
        default:
            break;
        }
    }
    for (const TStyleProperty margin : {spMarginLeft, spMarginRight})
        style.AssignIfUnset(margin, besides);
    for (const TStyleProperty margin : {spMarginTop, spMarginBottom})
        style.AssignIfUnset(margin, above);
}

void THtmlReader::ReadInline() {
    const THtmlSymbol symbol = Symbol();
    if (StyleElements.Has(symbol))
        return ReadStyleElement();
    switch (symbol) {
    case SymText:
        if (Section_ || Scan_.Text().Text() != QLatin1String(" "))
            Section().AddTokenText(Context_, Scan_.Text());
        return Next();
    case SymFont:
    case SymBaseFont:
        ReadFont(false);
        NewFont();
        return Next();
    case SymEndFont:
        Close(QStringLiteral("font"));
        NewFont();
        return Next();
    case SymBr:
        return ReadBreak();
    case SymH:
        return ReadHeading();
    case SymHr:
        return ReadRule();
    case SymPre:
        return ReadPre();
    case SymImg:
    case SymPanel:
        ReadPicture();
        return Next();
    case SymA:
        ReadAnchor();
        return Next();
    case SymEndA:
        EndLink();
        return Next();
    case SymTable:
        return ReadTable();
    case SymInput:
    case SymTextArea:
        ReadControl();
        return Next();
    case SymSelect:
        ReadControl();
        return Take(SymEndSelect); // another tag may have ended the SELECT
    case SymMap:
        ReadMap();
        return Take(SymEndMap);
    case SymScript:
        ReadScript();
        return Next();
    case SymPage:
        FinishSection();
        Cell_->AddSection(std::make_unique<TPage>(Document_));
        return Next();
    case SymNoBr:
    case SymEndNoBr:
        Context_.NoBreak = symbol == SymNoBr;
        return Next();
    case SymWbr:
        if (Section_ && Context_.NoBreak) {
            Context_.NoBreak = false;
            Section_->AddChar(Context_, ' ', Scan_.TagPosition());
            Context_.NoBreak = true;
        }
        return Next();
    default:
        return Skip();
    }
}

void THtmlReader::ReadStyleElement() {
    if (HighAndSmall.Has(Symbol()))
        Section();
    ChangeStyle();
    Next();
}

void THtmlReader::ChangeStyle() {
    if (const QString tag = StartSymbolToName(Symbol()); !tag.isEmpty()) {
        Open(tag);
        BeginInline();
    } else {
        Close(EndSymbolToName(Symbol()));
    }
    NewFont();
}

void THtmlReader::ReadBreak() {
    const TAttributeList attributes = Scan_.Attributes();
    if (!attributes.Find(SymClear))
        Section().AddChar(Context_, BreakMark, Scan_.TagPosition());
    FinishSection();
    BeginSection(false, OnlyClear(attributes));
    Next();
}

void THtmlReader::ReadFont(bool preformatted) {
    const TAttributeList attributes = Scan_.Attributes();
    int size = 0;
    if (const TAttribute* attribute = attributes.Find(SymSize)) {
        const bool isRelative =
            attribute->Value.size() > 1 && (attribute->Value[0] == '+' || attribute->Value[0] == '-');
        size = int(std::clamp<qint64>(qint64(attribute->Number) + (isRelative ? BaseFontSize_ : 0), 1, 7));
        if (Symbol() == SymBaseFont)
            BaseFontSize_ = size;
    }
    TProperties& style = Open(QStringLiteral("font"));
    BeginInline();
    if (const auto color = ColorFromString(attributes.ValueOf(SymColor), false))
        style.AssignIfUnset(spColor, int(WithPaletteFlag(*color)));
    if (size > 0)
        style.AssignIfUnset(spFontSize, Document_.Defaults().FontSize *
                                            (preformatted ? PreFontSizes : FontSizes)[size - 1] / 12);
    if (const QString face = attributes.ValueOf(SymFace); !face.isEmpty() && Symbol() == SymFont)
        style.AssignIfUnset(spFontFamily, FirstInstalledFont(face));
    if (const auto charset = ReadCharset(attributes.ValueOf(SymCharset)))
        style.AssignCharset(*charset);
}

void THtmlReader::ReadAnchor() {
    const TAttributeList attributes = Scan_.Attributes();
    const TAttribute* href = attributes.Find(SymHref);
    if (href) {
        EndOpenLink();
        Link_.SetLink(href->Value, attributes.ValueOf(SymTarget));
        if (const TAttribute* tabIndex = attributes.Find(SymTabIndex))
            Link_.TabIndex = tabIndex->Number;
        constexpr int mostLinksWithTabStops = 400;
        if (++LinkCount_ > mostLinksWithTabStops)
            Document_.NoTabStops = true;
    }
    Open(QStringLiteral("a"), href ? QStringLiteral("link") : QString());
    BeginInline();
    NewFont();
    Section();
    if (QString name = attributes.ValueOf(SymName); !name.isEmpty()) {
        if (name.startsWith(QLatin1Char('#')))
            name.remove(0, 1);
        Document_.IDNames.AddChPos(name, Scan_.TagPosition());
        Section_->HasAnchor = true;
    }
    if (href)
        Section_->ChangeLink(Styles_.Top(), Link_);
}

void THtmlReader::EndLink() {
    Link_.Reset();
    Close(QStringLiteral("a"));
    if (Section_)
        Section_->ChangeLink(Styles_.Top(), Link_);
}

void THtmlReader::EndOpenLink() {
    if (Link_.LinkNumber != 0) // also one whose address is empty
        EndLink();
}

void THtmlReader::ReadPicture() {
    const QString tag = StartSymbolToName(Symbol());
    Section();
    TProperties& style = Open(tag);
    if (style.BorderStyleCode() != blNone)
        Document_.InlineBoxes.Begin(Scan_.TagPosition(), style);
    if (Symbol() == SymImg)
        Section_->AddImage(Context_, Scan_.Attributes(), Scan_.TagPosition()).ApplyStyle(style);
    else
        Section_->AddPanel(Context_, Scan_.Attributes(), Scan_.TagPosition());
    Close(tag);
}

void THtmlReader::ReadControl() {
    const THtmlSymbol symbol = Symbol();
    const QString tag = StartSymbolToName(symbol);
    Section();
    Open(tag);
    TFormControlObj& control =
        Section_->AddFormControl(Context_, symbol, Scan_.Attributes(), Scan_.TagPosition());
    if (symbol == SymSelect)
        ReadSelect(control);
    else if (symbol == SymTextArea)
        ReadTextArea(control);
    control.ApplyStyle(Styles_.Top());
    Close(tag);
}
