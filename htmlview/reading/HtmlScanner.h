#pragma once

#include "Attributes.h"
#include "TokenBuffers.h"

class TPropStack;
class TSectionList;

// Cuts the bytes of a document into tags and texts.
class THtmlScanner {
public:
    // The code page is that of the innermost element, unless the source is known to be Unicode.
    THtmlScanner(TSectionList& document, const TPropStack& styles, QByteArray source, bool isUnicode);

    // Tokens
    void NextToken();
    THtmlSymbol Symbol() const { return Symbol_; }
    int HeadingLevel() const { return HeadingLevel_; }               // of an H
    const TokenObj& Text() const { return Text_; }                   // blanks are collapsed
    const TAttributeList& Attributes() const { return Attributes_; } // until the next tag
    int TagPosition() const { return TagPosition_; }                 // of its "<" in the source

    // Characters, for what is read without tokens. Line ends are CR, a TAB is a blank; 0 is the end.
    char Current() const { return Current_; }
    int Position() const { return Position_; }
    void FetchChar();
    char PeekRawChar();
    void SkipBlanks();
    void SetRaw(bool raw) { Skipped_ = raw ? TSkipped::Nothing : TSkipped::Comments; } // all is text then

    // At a "&": adds the character that the reference stands for, or else the text as it is. In the value of
    // an attribute, a name without ";" counts only for characters up to 255: addresses are full of "&name=".
    void AddReference(TokenObj& text, bool inValue = false);

    int CodePageOf(const QByteArray& text) const;
    QString Decode(const QByteArray& bytes) const;
    bool IsUnicode() const { return IsUnicode_; }
    void ReplaceRest(QByteArray (*convert)(const QByteArray& text)); // of the document from here on

private:
    struct TInput {
        QByteArray Bytes;
        qsizetype Next = 0;
    };
    enum class TLineEnd { None, Cr, Lf };
    enum class TSkipped { Nothing, Directives, Comments }; // each with those before it

    int CodePage() const; // 0: none is named
    char FetchRawChar();
    void FetchFoldedChar();
    bool IsAtSkipped();
    void End();
    void SkipComment();
    void SkipDeclaration();
    void ReadIncludeDirective();

    void ReadTag();
    void ReadTextRun();
    bool ReadAttribute();
    QString ReadQuotedValue();
    template <class F>
    QString ReadValue(F&& isEnd, const char* lineEnd = "");

    TSectionList& Document_;
    const TPropStack& Styles_;
    bool IsUnicode_;
    std::vector<TInput> Inputs_; // the document, and what handlers put into it
    int Position_ = -1;
    char Current_ = 0;
    TLineEnd LineEnd_ = TLineEnd::None;
    TSkipped Skipped_ = TSkipped::Comments;

    THtmlSymbol Symbol_ = SymEof;
    int HeadingLevel_ = 0;
    int TagPosition_ = 0;
    TokenObj Text_;
    TAttributeList Attributes_;
};
