#pragma once

#include "DocumentHost.h"
#include "InlineBoxes.h"
#include "Sections.h"
#include "StyleSheet.h"
#include "TextSection.h"

#include <QPointer>

class TDocumentForms;
class TDocumentImages;
class TPanelObj;

// What a section asks of the pass that lays it out.
struct TLayoutPass {
    int Number = 0;
    int TableDepth = 0;           // how many tables are being laid out inside of each other
    bool Final = false;           // cells get their places now; before that they are only measured
    int* FirstBaseline = nullptr; // where a list item gets the baseline of its first line
    int Overreach = 0;            // how far letters and pictures reach above or below their lines at most
};

// One document: its sections and all that they share. The viewer has one for its whole life, clears it and
// has it filled anew. It outlives the panel that is the parent of the document's controls only when it is
// empty.
class TSectionList final : public TCell {
public:
    explicit TSectionList(IDocumentHost& host);
    ~TSectionList() override;

    IDocumentHost& Host;

    // Reading
    void ClearDocument();
    void ClosePanels(); // which the application may have filled
    void ApplyDefaults(const TDocumentDefaults& defaults);
    const TDocumentDefaults& Defaults() const { return Defaults_; }
    void SetBackgroundColor(TColor color);
    TColor DocumentColor() const { return DocumentColor_; }
    bool NoTabStops = false; // there are too many links for the Tab key
    int ProgressShare = 0;   // percent of the work that reading is
    int TextCount = 0;       // that have characters

    TStyleList Styles;
    TIDNameList IDNames;
    TLinkList Links;
    TInlineList InlineBoxes;
    std::vector<TPanelObj*> Panels;
    TDocumentImages& Images() const { return *Images_; }
    TDocumentForms& Forms() const { return *Forms_; }

    // Links change their colour under the mouse when the viewer or a rule says so.
    bool LinksActive() const { return LinksActive_ || Styles.HasHoverRules(); }
    void SetLinksActive(bool active) { LinksActive_ = active; }

    // Answers how high and how wide the document has become.
    TExtent LayoutDocument(int width, int availHeight);
    TLayoutPass Pass;
    void TextLaidOut(int number);

    // The document's point `scroll` comes to the canvas's (0, 0).
    void PaintDocument(TCanvas& canvas, const TRect& clip, TPoint scroll);
    void DrawLater(TFloatingObj& object, const TFontObj& run, const TPaintSpace& space); // above all texts

    // Moves the controls and panels in the document to where they are now, and those out of the view away. To
    // be called after each layout and scroll.
    void PlaceControls(const TRect& view, TPoint scroll);

    void DetachControls(); // from the panel, which goes

    // Where the Tab key stops: at links and controls in the order of TABINDEX, then of the text. The key goes
    // into panels on its way. The stops are made when it is first pressed.
    struct TTabStop {
        QPointer<TWinControl> Control;
        int TabIndex;
        int Position; // of its first character
    };
    const std::vector<TTabStop>& TabStops();

    // Points are in the document.
    TLinkHit HitLink(TPoint point) const;
    TObjectHit HitObject(TPoint point) const;
    TCaretHit CaretAt(TPoint point) const;

    // Links and pictures that look different under the mouse
    void ShowHover(const TLinkHit& hit, bool pressed);
    void CancelHover() { ShowHover({}, false); }
    void PressActiveImage(bool pressed);
    bool HasActiveImage() const { return ActiveImage_ != nullptr; }

    // Characters, counted through the whole document
    int CharacterCount() const { return CharacterCount_; }
    TSection* TextAt(int position) const;   // null outside
    QChar CharAt(int position) const;       // 0 outside
    TPoint CursorPoint(int position) const; // the top of its line; x counts in its cell
    TReach ReachAt(int position) const;     // of the character, not of its whole line
    int SearchForward(int from, const QString& text, bool matchCase) const; // -1: not found
    int SearchBackward(int from, const QString& text, bool matchCase) const;
    int SourceIndexOf(int position) const;
    int SourceToDocPos(int sourceIndex) const; // of the next character that came into the document

    int SelStart = 0; // equal to SelEnd: nothing is selected
    int SelEnd = 0;
    bool ShowDummyCaret = false;
    QString SelectedText() const;

    // A place in the text. Unlike a height, it survives a new layout.
    struct TPlace {
        int Position = -1; // of a line's first character; -1: above all text
        int Offset = 0;    // from the top of the line
    };
    TPlace PlaceAt(int y) const;
    std::optional<int> TopOf(const TPlace& place) const; // empty when there is no such character

private:
    struct TLateDrawing {
        TFloatingObj& Object;
        const TFontObj& Run;
        TPaintSpace Space;
    };

    void ListSections();

    TDocumentDefaults Defaults_;
    TColor DocumentColor_ = clBtnFace;
    bool LinksActive_ = false;
    std::unique_ptr<TDocumentForms> Forms_;
    std::unique_ptr<TDocumentImages> Images_;
    std::vector<TSection*> Texts_;         // in the order of their characters, without empty ones
    std::vector<TSection*> TextsBySource_; // in the order of the source: a caption may stand below its table
    int CharacterCount_ = 0;
    int ProgressTold_ = 0; // the last text for which Host.Progress was called
    std::vector<TLateDrawing> LateDrawings_;
    std::optional<std::vector<TTabStop>> TabStops_;
    int HoverLink_ = 0; // its number; 0: none
    TImageObj* ActiveImage_ = nullptr;
};
