#pragma once

#include "BlockKinds.h"
#include "BuildContext.h"
#include "DocumentRoot.h"
#include "HtmlScanner.h"
#include "Readhtml.h"
#include "SmallSections.h"

#include <bitset>

// A set of symbols, for example those at which a handler stops, so that its caller handles them.
class TSymbols {
public:
    TSymbols() = default;
    TSymbols(std::initializer_list<THtmlSymbol> symbols) {
        for (const THtmlSymbol symbol : symbols)
            Bits_.set(symbol);
    }
    bool Has(THtmlSymbol symbol) const { return Bits_.test(symbol); }
    TSymbols operator|(const TSymbols& other) const {
        TSymbols result = *this;
        result.Bits_ |= other.Bits_;
        return result;
    }
    TSymbols Without(const TSymbols& other) const {
        TSymbols result = *this;
        result.Bits_ &= ~other.Bits_;
        return result;
    }
    TSymbols WithEnds() const; // adds the end tags of its elements

private:
    std::bitset<256> Bits_;
};

// Reads one document. Each handler begins at its own tag and leaves at the first token that isn't its own.
class THtmlReader {
public:
    THtmlReader(const TDocumentSource& source, TSectionList& document);
    ~THtmlReader();

    void AssignShiftJis(); // the source has been converted to it
    TDocumentInfo ReadHtml();
    void ReadText();
    void ShowImage(const QString& fileName);

private:
    // Where things go
    TSection& Section(); // the one that is being filled; a new one if need be
    void BeginSection(bool firstInBlock, const TAttributeList& attributes = {});
    static TAttributeList OnlyClear(const TAttributeList& attributes);
    void FinishSection();
    TBlockCell& Enter(std::unique_ptr<TBlock> block);
    void Leave(TBlock& block);
    void LeaveWithMargin(TBlock& block); // the margin of its last block moves to the block itself
    THtmlSymbol Symbol() const { return Scan_.Symbol(); }
    void Next() { Scan_.NextToken(); }
    void Take(THtmlSymbol symbol); // reads on if this is the current symbol
    void Skip();                   // the tag, with the content of a STYLE
    bool TooDeep() const { return Depth_ > 300; }

    // Elements
    TProperties& Open(const QString& tag, const QString& pseudoClass = {});
    TProperties& Open(const QString& tag, const TAttributeList& attributes, const QString& pseudoClass = {});
    void Close(const QString& tag);
    void CloseSince(int mark); // of the styles
    void EndBorder(const TProperties& style);
    void ApplyAlign(const TAttributeList& attributes);
    void BeginInline(); // the text's background and the border of the innermost element
    void NewFont();     // for the text that goes on

    // The body
    void ReadBody(const TSymbols& stops);
    void ReadBodyTag();
    void ApplyBodyAttributes(TProperties& style, const TAttributeList& attributes);
    void ReadInline();
    void ReadStyleElement();
    void ChangeStyle(); // as the tag says
    void ReadBreak();
    void ReadFont(bool preformatted);
    void ReadAnchor();
    void EndLink();
    void EndOpenLink();
    void ReadPicture();
    void ReadControl();

    // Blocks
    void ReadParagraph(const TSymbols& stops);
    void ReadContainer(const TSymbols& stops);
    void ReadForm(const TSymbols& stops);
    void ReadList(const TSymbols& stops);
    void ReadListContent(TListItem item, const TSymbols& stops);
    void ReadListItem(TListItem item, const TSymbols& stops);
    void ReadHeading();
    void ReadRule();

    // Tables
    class TTableReader;
    void ReadTable();

    // Elements that read their content in ways of their own
    class TPreReader;
    void ReadPre();
    void ReadSelect(TFormControlObj& control);
    void ReadTextArea(TFormControlObj& control);
    void ReadScript();
    void ReadStyle();
    QByteArray ReadWord();

    // The head
    static bool IsForScreen(const TAttributeList& attributes);
    void ReadTitle();
    void ReadBase();
    void ReadMeta();
    std::optional<int> ReadCharset(const QString& text);
    QString DecodeFile(const QByteArray& bytes) const;
    void ReadLink();
    void ReadSound();
    void ReadMap();

    TSectionList& Document_;
    IDocumentHost& Host_;
    TPropStack Styles_;
    TBuildContext Context_;
    THtmlScanner Scan_;
    TDocumentInfo Info_;

    TBodyBlock* Body_ = nullptr;
    TCellBasic* Cell_ = nullptr;
    std::unique_ptr<TSection> Section_;
    TUrlTarget Link_;
    int LinkCount_ = 0;
    int Depth_ = 0; // of blocks
    int TableDepth_ = 0;
    int ListLevel_ = 0;
    int BaseFontSize_ = 3;
    bool BodySeen_ = false;
    bool IsShiftJis_ = false; // the source was converted
};
