#pragma once

#include "DocumentHost.h"
#include "FontRuns.h"
#include "Sections.h"
#include "StyleSheet.h"
#include "TextSection.h"

class TDocumentForms;
class TDocumentImages;
class TPanelObj;

// The boxes of inline elements with a border: where each begins and ends in the text.
class TInlineList {
public:
    struct InlineRec {
        int Start; // in the source; from the first layout on, positions of characters
        int End;
        int Serial; // of the element's style
        TBoxPixels Box;
        TColor BackgroundColor;
    };

    void Begin(int sourceIndex, const TProperties& style);
    void End(int sourceIndex, const TProperties& style);
    void Clear();
    bool Empty() const { return Records_.empty(); }

    // Those that take part in these characters, the outermost first.
    std::vector<const InlineRec*> Within(int firstPos, int count, const TSectionList& document);

private:
    std::vector<InlineRec> Records_;
    bool InSource_ = true;
};

// What a section asks of the pass that lays it out.
struct TLayoutPass {
    int Number = 0;               // grows with each pass
    int TableDepth = 0;           // how many tables are being laid out inside of each other
    bool Final = false;           // cells get their places now; before that they are only measured
    int* FirstBaseline = nullptr; // a list item waits for that of its first line
};

// One document: its sections and all that they share. The viewer has one for its whole life, clears it and
// has it filled anew.
class TSectionList final : public TCell {
public:
    explicit TSectionList(IDocumentHost& host);
    ~TSectionList() override;

    IDocumentHost& Host;

    // Reading
    void ClearDocument();
    void ApplyDefaults(const TDocumentDefaults& defaults);
    const TDocumentDefaults& Defaults() const { return Defaults_; }
    void DropPanelsAndControls(); // gathered before BODY
    void SetBackgroundColor(TColor color);
    TColor DocumentColor() const { return DocumentColor_; }
    bool NoTabStops = false; // too many links for the Tab key
    int ProgressShare = 0;   // percent of the work that reading is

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

    // Layout at a width, from top 0. Answers how high and how wide the document is.
    TExtent LayoutDocument(int width, int availHeight);
    TLayoutPass Pass;

    // The Tab key is about to look for its next stop: links and controls come in the order of TABINDEX, then
    // of the text.
    void PrepareTabStops();

    // Painting: the document's point `scroll` comes to the canvas's (0, 0).
    void PaintDocument(TCanvas& canvas, const TRect& clip, TPoint scroll);
    TPoint Scroll() const { return Scroll_; }
    void SetScroll(TPoint scroll); // the next painting moves the controls

    // Points are in the document. HitLink also shows links and pictures as they look under the mouse.
    TLinkHit HitLink(TPoint point);
    TObjectHit HitObject(TPoint point) const;
    TCaretHit CaretAt(TPoint point) const;
    void CancelHover();
    void PressActiveImage(bool pressed);

    // Characters, counted through the whole document
    int CharacterCount() const { return CharacterCount_; }
    QChar CharAt(int position, const TSection** section = nullptr) const;   // 0 outside
    TPoint CursorPoint(int position) const;                                 // x, and the top of its line
    int SearchForward(int from, const QString& text, bool matchCase) const; // -1: not found
    int SearchBackward(int from, const QString& text, bool matchCase) const;
    int SourceIndexOf(int position) const;
    int SourceToDocPos(int sourceIndex) const; // the end when nothing was made of it
    TSection* TextAt(int position) const;

    int SelStart = 0; // equal: nothing is selected
    int SelEnd = 0;
    bool ShowDummyCaret = false;
    QString SelectedText() const;

    // The reading position that survives a new layout.
    struct TPlace {
        int Section = -1; // among the leaves; -1: above the first one
        int Offset = 0;
    };
    TPlace PlaceAt(int y) const;
    std::optional<int> TopOf(const TPlace& place) const; // empty when there is no such section

private:
    void ListSections();

    TDocumentDefaults Defaults_;
    TColor DocumentColor_ = clBtnFace;
    bool LinksActive_ = false;
    TPoint Scroll_;
    std::unique_ptr<TDocumentForms> Forms_;
    std::unique_ptr<TDocumentImages> Images_;
    std::vector<TSectionBase*> Leaves_;
    std::vector<TSection*> Texts_; // in the order of their characters
    int CharacterCount_ = 0;
    int HoverLink_ = 0; // its number; 0: none
    class TImageObj* ActiveImage_ = nullptr;
};
