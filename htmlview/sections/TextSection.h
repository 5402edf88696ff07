#pragma once

#include "BuildContext.h"
#include "FloatingObjects.h"
#include "FontRuns.h"
#include "TextLines.h"

class TCell;
class TFormControlObj;
class TImageObj;
class TokenObj;

// Characters of a text that stand for something else.
inline constexpr char16_t ControlMark = 2;
inline constexpr char16_t ObjectMark = 4; // a picture or a panel
inline constexpr char16_t BreakMark = 8;  // the line ends after it

struct TLinkHit {
    TUrlTarget Link;                    // empty when there is none
    const TFontObj* Run = nullptr;      // the link's, when it is one of the text
    TFormControlObj* Control = nullptr; // of an INPUT that is a picture
    TImageObj* Image = nullptr;
    QString Title;
};

struct TObjectHit {
    TFloatingObj* Object = nullptr;
    TPoint Place; // of the point within it

    explicit operator bool() const { return Object != nullptr; }
};

struct TCaretHit {
    int Position = -1; // of a character in the document; -1: there is none
    int X = 0;
    int LineTop = 0;
    int LineHeight = 0;
    bool InText = false; // not before or after the line
};

// The text between two blocks or line breaks, with its pictures and controls. It is filled by the reader,
// finished once, and laid out as often as the width changes.
class TSection : public TSectionBase {
public:
    // The attributes are those of the element that begins the text, for CLEAR and ID; there may be none.
    TSection(TBuildContext& context, bool firstInBlock, const TUrlTarget& link,
             const TAttributeList* attributes = nullptr);
    ~TSection() override;

    // Filling it. `sourceIndex` is where the thing stands in the source.
    void AddChar(TBuildContext& context, char16_t character, int sourceIndex);
    void AddTokenText(TBuildContext& context, const TokenObj& token);
    void ChangeFont(const TProperties& style);                         // for what follows
    void ChangeLink(const TProperties& style, const TUrlTarget& link); // begins one, or ends it when empty
    TImageObj* AddImage(TBuildContext& context, const TAttributeList& attributes, int sourceIndex);
    void AddPanel(TBuildContext& context, const TAttributeList& attributes, int sourceIndex);
    TFormControlObj* AddFormControl(TBuildContext& context, THtmlSymbol element,
                                    const TAttributeList& attributes, int sourceIndex);
    bool HasAnchor = false; // a name leads here: it stays, though empty
    virtual void FinishText();
    bool IsWorthKeeping() override;
    bool IsBlank() const; // nothing but blanks so far

    const QString& Text() const { return Text_; }
    const std::vector<std::unique_ptr<TFontObj>>& Fonts() const { return Fonts_; }
    TFontObj& RunAt(int index) const;
    const std::vector<LineRec>& Lines() const { return Lines_; }

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    TWidthRange WidthRange() override;
    void Paint(const TPaintSpace& space) override;
    bool VisitAt(TPoint point, TPointQuery& query) override;
    void VisitTexts(const std::function<void(TSection&)>& visit) override { visit(*this); }
    void CopySelection(QString& buffer) const override;

    // Points are in the section's cell. Positions count through the document; -1: none.
    TLinkHit HitLink(TPoint point) const;
    TObjectHit HitObject(TPoint point) const;
    TCaretHit CaretAt(TPoint point) const;
    TPoint CaretPoint(int position) const;
    int SearchForward(int from, const QString& text, bool matchCase) const;
    int SearchBackward(int from, const QString& text, bool matchCase) const;
    int SourceIndexOf(int position) const;
    int PositionOfSource(int sourceIndex, bool atOrBefore) const;

protected:
    virtual bool KeepsBlanks() const { return false; } // and never breaks a line

    QString Text_;
    std::vector<std::unique_ptr<TFontObj>> Fonts_; // the first one starts at 0

private:
    friend class TLineBreaker;
    friend class TLinePainter;

    struct TSourceRun { // from here on, source and text run together
        int Index;
        int SourceIndex;
    };

    TFontObj& NewRun(const TProperties& style);
    void AddMark(TBuildContext& context, char16_t mark, int sourceIndex);
    void DeleteChar(int index);
    void CollapseBlanks();

    TFloatingObj* ObjectAt(int index) const;
    TFormControlObj* ControlAt(int index) const;
    void MeasureText();
    int TextWidth(int start, int count) const;

    const LineRec* LineAt(int y) const;
    int CharX(const LineRec& line, int index) const; // in the cell

    std::vector<bool> MayBreak_;     // at each character
    std::vector<int> SourceIndexes_; // of each character, until the text is finished
    std::vector<TSourceRun> SourceRuns_;
    std::vector<std::unique_ptr<TFloatingObj>> Objects_;
    std::vector<TFormControlObj*> Controls_; // those of forms, which own them
    std::vector<int> Advance_;               // width of the text before each character
    std::vector<LineRec> Lines_;
    TWidthRange Range_;
    bool RangeKnown_ = false;

    QString Justify_;
    TClearSide Clear_ = csNone;
    int LineHeight_ = -1; // asked for; negative: as the fonts are
    int TextIndent_ = 0;
    bool IndentIsPercent_ = false;
};
