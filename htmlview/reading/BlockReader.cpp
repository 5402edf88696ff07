#include "DocumentForms.h"
#include "HtmlReader.h"

namespace {

const TSymbols MarkedLists{SymOl, SymUl, SymDir, SymMenu};
const TSymbols Lists = MarkedLists | TSymbols{SymDl};
const TSymbols Items{SymLi, SymDd, SymDt};
const TSymbols Containers{SymAddress, SymBlockQuote, SymCenter, SymForm, SymDiv};

const TSymbols ParagraphContent =
    TSymbols{SymB,     SymI,   SymEm,     SymStrong, SymU,    SymCite,  SymVar,    SymTt,
             SymCode,  SymKbd, SymSamp,   SymA,      SymFont, SymSub,   SymSup,    SymBig,
             SymSmall, SymS,   SymStrike, SymNoBr,   SymSpan, SymLabel, SymScript, SymTextArea}
        .WithEnds() |
    TSymbols{SymBr,   SymImg,   SymInput, SymSelect,   SymBaseFont, SymMap,
             SymPage, SymPanel, SymWbr,   SymOtherTag, SymText};

const TSymbols ItemContent = ParagraphContent | TSymbols{SymH};
const TSymbols HeadingContent = ParagraphContent | TSymbols{SymHr};
const TSymbols ListContent = ParagraphContent | TSymbols{SymH, SymHr, SymPre, SymTable};

const TSymbols ListEnds{SymEndOl, SymEndUl, SymEndDir, SymEndMenu, SymEndDl};

} // namespace

void THtmlReader::ReadParagraph(const TSymbols& stops) {
    FinishSection();
    TAttributeList attributes = Scan_.Attributes(); // several tags in a row make one paragraph
    Scan_.SkipBlanks();
    for (Next(); Symbol() == SymP || Symbol() == SymEndP; Next()) {
        if (Symbol() == SymP)
            attributes = Scan_.Attributes();
        Scan_.SkipBlanks();
    }
    Open(QStringLiteral("p"), attributes);
    ApplyAlign(attributes);
    auto owned = std::make_unique<TBlock>(Context_, *Cell_, attributes);
    TBlock& block = *owned;
    Enter(std::move(owned));
    while (!stops.Has(Symbol()) && ParagraphContent.Has(Symbol()))
        ReadInline();
    FinishSection();
    Close(QStringLiteral("p"));
    Leave(block);
    Take(SymEndP);
}

void THtmlReader::ReadContainer(const TSymbols& stops) {
    if (TooDeep())
        return Next();
    const THtmlSymbol symbol = Symbol();
    const QString tag = StartSymbolToName(symbol);
    FinishSection();
    switch (symbol) {
    case SymAddress:
    case SymBlockQuote:
        ReadList(stops);
        break;
    case SymCenter:
        Styles_.Open({tag, {}, {}, {}, {}, {}});
        ++Depth_;
        Next();
        ReadBody(stops | TSymbols{SymEndCenter});
        --Depth_;
        FinishSection();
        Close(tag);
        Take(SymEndCenter);
        break;
    case SymDiv: {
        Open(tag);
        ApplyAlign(Scan_.Attributes());
        auto owned = std::make_unique<TBlock>(Context_, *Cell_, Scan_.Attributes());
        TBlock& block = *owned;
        Enter(std::move(owned));
        BeginSection(true);
        Next();
        ReadBody(stops | TSymbols{SymEndDiv});
        FinishSection();
        Close(tag);
        LeaveWithMargin(block);
        BeginSection(true);
        Take(SymEndDiv);
        break;
    }
    default:
        ReadForm(stops);
    }
}

// A FORM tag within a form ends that form and begins the next one.
void THtmlReader::ReadForm(const TSymbols& stops) {
    const QString tag = QStringLiteral("form");
    while (Symbol() == SymForm) {
        FinishSection();
        Open(tag);
        const TAttributeList attributes = Scan_.Attributes();
        auto owned = std::make_unique<TBlock>(Context_, *Cell_, attributes);
        TBlock& block = *owned;
        Enter(std::move(owned));
        Context_.CurrentForm = &Document_.Forms().AddForm(&attributes);
        Next();
        ReadBody(stops | TSymbols{SymForm, SymEndForm});
        FinishSection();
        Close(tag);
        LeaveWithMargin(block);
        if (Symbol() == SymEndForm) {
            Context_.CurrentForm = nullptr;
            Next();
        }
    }
}

static TListItem FirstItemOf(THtmlSymbol symbol, const TAttributeList& attributes) {
    TListItem item{.Kind = symbol == SymOl           ? TListKind::Ordered
                           : MarkedLists.Has(symbol) ? TListKind::Unordered
                           : symbol == SymDl         ? TListKind::Definitions
                                                     : TListKind::None};
    const QString type = attributes.ValueOf(SymType);
    if (symbol == SymOl) {
        if (const TAttribute* start = attributes.Find(SymStart); start && start->Number >= 0)
            item.Number = start->Number;
        if (!type.isEmpty())
            item.Numbering = type[0];
    } else if (symbol == SymUl) {
        item.Plain = attributes.Find(SymPlain) ||
                     type.compare(QLatin1String("none"), Qt::CaseInsensitive) == 0 ||
                     type.compare(QLatin1String("plain"), Qt::CaseInsensitive) == 0;
    }
    return item;
}

// Also for ADDRESS and BLOCKQUOTE, which are lists without markers.
void THtmlReader::ReadList(const TSymbols& stops) {
    if (TooDeep())
        return Next();
    const THtmlSymbol symbol = Symbol();
    const bool isQuote = symbol == SymAddress || symbol == SymBlockQuote;
    const TSymbols ends = isQuote ? TSymbols{SymEndAddress, SymEndBlockQuote} : TSymbols{EndSymbolOf(symbol)};
    const QString tag = StartSymbolToName(symbol);
    const TAttributeList attributes = Scan_.Attributes();
    const bool hasMarkers = MarkedLists.Has(symbol);
    TListItem item = FirstItemOf(symbol, attributes);

    FinishSection();
    Open(tag);
    auto owned = std::make_unique<TBlock>(Context_, *Cell_, attributes);
    TBlock& block = *owned;
    if (hasMarkers)
        block.KeepListIndent();
    Enter(std::move(owned));
    ListLevel_ += hasMarkers;
    item.Level = ListLevel_;
    Next();

    // Items and forms belong to this list, not to a list or form around it.
    const TSymbols within = stops.Without(Items | TSymbols{SymForm}) | ends;
    const bool isEmpty = (ListEnds | TSymbols{SymEndBlockQuote}).Has(Symbol()) && !within.Has(Symbol());
    if (!isEmpty)
        ReadListContent(item, within);

    ListLevel_ -= hasMarkers;
    FinishSection();
    Close(tag);
    LeaveWithMargin(block);
    if (isEmpty || ends.Has(Symbol()))
        Next();
}

void THtmlReader::ReadListContent(TListItem item, const TSymbols& stops) {
    while (Symbol() != SymEof && !stops.Has(Symbol())) {
        if (Symbol() == SymP) {
            ReadParagraph(stops);
        } else if (Lists.Has(Symbol())) {
            ReadList(stops);
        } else if (Items.Has(Symbol())) {
            const TAttribute* value = Scan_.Attributes().Find(SymValue);
            if (Symbol() == SymLi && value && value->Number != 0)
                item.Number = value->Number;
            ReadListItem(item, stops);
            item.Number = std::min(item.Number, INT_MAX - 1) + 1;
        } else if (Symbol() == SymAddress || Symbol() == SymBlockQuote) {
            ReadContainer(stops);
        } else if (Containers.Has(Symbol())) {
            ReadContainer(stops | ListEnds | Items);
        } else if (ListContent.Has(Symbol())) {
            ReadInline();
        } else {
            Skip();
        }
    }
}

void THtmlReader::ReadListItem(TListItem item, const TSymbols& stops) {
    if (TooDeep())
        return Next();
    const QString tag = StartSymbolToName(Symbol());
    FinishSection();
    Open(tag);
    auto owned = std::make_unique<TBlockLI>(Context_, *Cell_, item, Scan_.Attributes());
    TBlock& block = *owned;
    Enter(std::move(owned));
    BeginSection(true);
    Scan_.SkipBlanks();
    Next();
    while (Symbol() != SymEof && !stops.Has(Symbol())) {
        if (Symbol() == SymP && item.Kind != TListKind::None) {
            ReadParagraph(stops);
        } else if (ItemContent.Has(Symbol()) || Symbol() == SymTable) {
            ReadInline();
        } else if (Lists.Has(Symbol())) {
            ReadList(stops);
            block.Content().DropLastBottomMargin();
        } else if (Containers.Has(Symbol())) {
            ReadContainer(stops);
        } else {
            break;
        }
    }
    FinishSection();
    block.Content().DropLastBottomMargin();
    Close(tag);
    Leave(block);
}

void THtmlReader::ReadHeading() {
    if (Scan_.HeadingLevel() == 0 || TooDeep())
        return Next();
    const QString tag = QStringLiteral("h%1").arg(Scan_.HeadingLevel());
    const TAttributeList attributes = Scan_.Attributes();
    FinishSection();
    Open(tag);
    ApplyAlign(attributes);
    Scan_.SkipBlanks();
    Next();
    if (Symbol() == SymCenter) {
        Styles_.Top().AssignIfUnset(spTextAlign, QStringLiteral("center"));
        Next();
    }
    auto owned = std::make_unique<TBlock>(Context_, *Cell_, attributes);
    TBlock& block = *owned;
    Enter(std::move(owned));
    BeginSection(true, OnlyClear(attributes));
    while (true) {
        if (Symbol() == SymP)
            ReadParagraph({SymEndH});
        else if (HeadingContent.Has(Symbol()))
            ReadInline();
        else if (Symbol() == SymDiv)
            ReadContainer({SymEndH});
        else
            break;
    }
    FinishSection();
    Close(tag);
    Leave(block);
    Take(SymEndH);
}

void THtmlReader::ReadRule() {
    FinishSection();
    Open(QStringLiteral("hr"));
    auto line = std::make_unique<THorzLine>(Context_, Scan_.Attributes());
    Cell_->AddSection(std::make_unique<THRBlock>(Context_, *Cell_, std::move(line), Scan_.Attributes()));
    Close(QStringLiteral("hr"));
    Next();
}
