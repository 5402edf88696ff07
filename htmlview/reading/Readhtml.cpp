#include "Readhtml.h"

#include "Charsets.h"
#include "Exceptions.h"
#include "HtmlReader.h"

TSymbols TSymbols::WithEnds() const {
    TSymbols result = *this;
    for (int symbol = 0; symbol < 256; ++symbol)
        if (Bits_.test(size_t(symbol)))
            result.Bits_.set(EndSymbolOf(THtmlSymbol(symbol)));
    return result;
}

THtmlReader::THtmlReader(const TDocumentSource& source, TSectionList& document)
    : Document_(document), Host_(document.Host), Styles_(document.Styles), Context_{document, Styles_},
      Scan_(document, Styles_, source.Bytes, source.IsUnicode) {
    auto body = std::make_unique<TBodyBlock>(Context_, Document_, TAttributeList());
    Body_ = body.get();
    Enter(std::move(body));
    BeginSection(true);
}

THtmlReader::~THtmlReader() = default;

TDocumentInfo THtmlReader::ReadHtml() {
    try {
        Scan_.FetchChar();
        Next();
        ReadBody({});
        FinishSection();
    } catch (const Exception&) { // a handler has failed: show what has been read
        Section_.reset();
    }
    return Info_;
}

void THtmlReader::ShowImage(const QString& fileName) {
    TAttributeList attributes;
    attributes.Add({SymSrc, QStringLiteral("SRC"), fileName, 0});
    Section_->AddImage(Context_, attributes, 0);
    FinishSection();
}

void THtmlReader::AssignShiftJis() {
    constexpr int charset = 128;
    Styles_.Top().AssignCharset(charset);
    IsShiftJis_ = true;
}

TDocumentInfo ReadHtmlDocument(const TDocumentSource& source, TSectionList& document) {
    if (source.IsUnicode || !IsIso2022(source.Bytes))
        return THtmlReader(source, document).ReadHtml();
    THtmlReader reader({ShiftJisFromIso2022(source.Bytes), false}, document);
    reader.AssignShiftJis();
    return reader.ReadHtml();
}

void ReadTextDocument(const TDocumentSource& source, TSectionList& document) {
    THtmlReader(source, document).ReadText();
}

void ReadImageDocument(const QString& fileName, TSectionList& document) {
    THtmlReader({}, document).ShowImage(fileName);
}
