#pragma once

#include "BuildContext.h"
#include "FloatingObjects.h"
#include "FontRuns.h"
#include "PlacedLine.h"
#include "TextLines.h"

#include <optional>

class TFormControlObj;
class TImageObj;
class TokenObj;

// Characters of a text that stand for something else.
inline constexpr QChar ControlMark(2);
inline constexpr QChar ObjectMark(4); // a picture or a panel
inline constexpr QChar BreakMark(8);  // the text ends with it

inline bool IsMark(QChar c) { // of something that is seen
    return c == ControlMark || c == ObjectMark;
}

struct TLinkHit {
    TUrlTarget Link = {};               // empty when there is none
    TFormControlObj* Control = nullptr; // of an INPUT that is a picture
    TImageObj* Image = nullptr;
    TPoint Place = {}; // of the point within the picture
    QString Title = {};

    explicit operator bool() const { return Link.IsLink() || Control || Image || !Title.isEmpty(); }
};

struct TObjectHit {
    TImageObj* Object = nullptr;
    TPoint Place; // of the point within it

    explicit operator bool() const { return Object != nullptr; }
};

// The top and the bottom of something in the document.
struct TReach {
    int Top = 0;
    int Bottom = 0;
};

struct TCaretHit {
    int Position = -1;  // of a character in the document; -1: there is none
    int Character = -1; // the one under the point; -1: that is before or after the line

    explicit operator bool() const { return Position >= 0; }
};

// The text between two blocks or line breaks, with its pictures and controls. It is filled by the reader,
// finished once, and laid out as often as the width changes.
class TSection : public TSectionBase {
public:
    // Looks like the innermost open element. The attributes are those of the tag that begins the text, for
    // CLEAR and ID.
    TSection(TBuildContext& context, bool firstInBlock, const TUrlTarget& link,
             const TAttributeList& attributes = {});
    ~TSection() override;

    // Filling it. `sourceIndex` is where the thing stands in the source.
    void AddChar(TBuildContext& context, QChar character, int sourceIndex);
    void AddTokenText(TBuildContext& context, const TokenObj& token);
    void ChangeFont(const TProperties& style);                         // of what follows
    void ChangeLink(const TProperties& style, const TUrlTarget& link); // no link: the following text has none
    void MeasureAnew();                                                // when a link has got other letters
    TImageObj& AddImage(TBuildContext& context, const TAttributeList& attributes, int sourceIndex);
    void AddPanel(TBuildContext& context, const TAttributeList& attributes, int sourceIndex);
    TFormControlObj& AddFormControl(TBuildContext& context, THtmlSymbol element,
                                    const TAttributeList& attributes, int sourceIndex);
    bool HasAnchor = false; // a name leads here: kept even when it is empty
    bool IsBlank() const;   // nothing but blanks so far
    bool Finish() override;

    const QString& Text() const { return Text_; }
    const std::vector<std::unique_ptr<TFontObj>>& Fonts() const { return Fonts_; }
    const std::vector<std::unique_ptr<TFloatingObj>>& Objects() const { return Objects_; }
    const std::vector<LineRec>& Lines() const { return Lines_; }
    TPlacedLine PlacesOf(const LineRec& line) const;   // in the cell, as it is drawn
    bool IsLaidOut() const { return !Lines_.empty(); } // else it is empty, or something around isn't shown

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    TWidthRange WidthRange() override;
    bool HasPercentHeight() const override;
    void Paint(const TPaintSpace& space) override;
    bool VisitAt(TPoint point, TPointQuery& query) override { return query.Ask(*this, point); }
    void VisitTexts(const std::function<void(TSection&)>& visit) override { visit(*this); }
    void CopySelection(QString& buffer) const override;

    // Points are in the section's cell. Positions count through the document; -1: none.
    TLinkHit HitLink(TPoint point) const;
    TObjectHit HitObject(TPoint point) const;
    TCaretHit CaretAt(TPoint point) const;
    TPoint CaretPoint(int position) const;
    TReach ReachAt(int position) const;
    int SearchForward(int from, const QString& text, bool matchCase) const;
    int SearchBackward(int from, const QString& text, bool matchCase) const;
    int SourceIndexOf(int position) const;
    int FirstSource() const { return SourceRuns_.front().SourceIndex; } // of a text with characters
    int PositionOfSource(int sourceIndex) const; // of the next character; the index is behind the first

protected:
    virtual bool IsPreformatted() const { return false; } // its blanks stay and its lines never wrap

private:
    friend class TLineBreaker;
    friend class TLinePainter;

    struct TSourceRun { // from here on, text and source run side by side
        int Index;
        int SourceIndex;
    };

    int Length() const { return int(Text_.size()); }
    TFontObj& RunHere(const TProperties& style); // for what is added next
    void AddMark(QChar mark, int sourceIndex, bool mayBreak);
    void Append(const QString& text, bool mayBreak);
    void AppendSmallCaps(TBuildContext& context, const QString& text, bool mayBreak);
    std::vector<int> KeptCharacters() const;
    void Keep(const std::vector<int>& characters);
    void NoteSourceRuns();
    void MarkLineEnds();

    int RunIndexAt(int index) const;
    TFontObj& RunAt(int index) const { return *Fonts_[size_t(RunIndexAt(index))]; }
    std::vector<std::unique_ptr<TFloatingObj>>::const_iterator ObjectFrom(int index) const;
    TFloatingObj* ObjectAt(int index) const; // null when none stands there
    TFormControlObj* ControlAt(int index) const;
    bool FloatsAt(int index) const;

    enum class TPercents { AsLaidOut, Open }; // Open: widths in percent aren't known yet
    void Measure(TPercents percents);
    int TextWidth(int start, int count) const; // with the overhang of slanted characters
    int TrimmedEnd(int start, int end) const;  // before blanks and breaks at the end
    int TextWidthTrimmed(int start, int count) const;
    std::optional<int> WidthOfMark(int index, TPercents percents) const; // empty for other characters
    int PercentWidth(int start, int end) const; // of objects whose width is in percent
    void PlaceObjects(const LineRec& line);
    void NoteOverreach(); // of letters and pictures, above or below their lines

    TReach ReachOf(const LineRec& line, int index) const;
    const LineRec* LineOf(int index) const; // the last one for the end of the text; null without lines

    QString Text_;
    // Whether a line may end after each character. Until Finish: whether its element allows that.
    std::vector<bool> MayBreak_;
    std::vector<int> SourceIndexes_;               // of each character, until the text is finished
    std::vector<TSourceRun> SourceRuns_;           // afterwards
    std::vector<std::unique_ptr<TFontObj>> Fonts_; // the first one begins at 0
    std::vector<std::unique_ptr<TFloatingObj>> Objects_;
    std::vector<TFormControlObj*> Controls_; // the forms own them
    std::vector<int> Advance_;               // how far right each character begins when all stand in one line
    std::vector<LineRec> Lines_;
    TWidthRange Range_;
    bool RangeKnown_ = false;

    TAlignCode Justify_ = acLeft; // or acMiddle, acRight, acJustify
    TClearSide Clear_ = csNone;
    int LineHeight_ = -1; // asked for; negative: as the fonts are
    int TextIndent_ = 0;
    bool IndentIsPercent_ = false;
    int Left_ = 0;   // of the room it got
    int Number_ = 0; // among the texts of the document
};
