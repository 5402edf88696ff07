#pragma once

#include "cxGraphics.h"
#include "cxLookAndFeels.h"

class TBitmap;

namespace cxLookAndFeelPainters {
Q_NAMESPACE

enum TcxButtonState { cxbsDefault, cxbsNormal, cxbsHot, cxbsPressed, cxbsDisabled };
Q_ENUM_NS(TcxButtonState)
} // namespace cxLookAndFeelPainters
using namespace cxLookAndFeelPainters;

enum TcxArrowDir { arUp, arDown, arLeft, arRight };
enum TcxIndicatorGlyph { igNone, igArrow, igEdit, igInsert, igMultiDot, igMultiArrow };
enum TcxScrollPart { spNone, spLineUp, spLineDown, spThumb, spPageUp, spPageDown };
enum class TcxPainterStyle { Flat, Standard, UltraFlat, Native };
enum class TcxPopupFrame { None, Line, Raised, RaisedTwice };
enum class TcxSide { Left, Top, Right, Bottom };

// The sides on which a header touches another one.
enum TcxNeighbor { nLeft = 1, nTop = 2, nRight = 4, nBottom = 8 };
Q_DECLARE_FLAGS(TcxNeighbors, TcxNeighbor)
Q_DECLARE_OPERATORS_FOR_FLAGS(TcxNeighbors)

// What a style draws with.
struct TcxViewParams {
    const TBitmap* Bitmap = nullptr;
    TColor Color = clDefault;
    const TFont* Font = nullptr;
    TColor TextColor = clDefault;
};

// Draws a background; false leaves it to the painter.
using TcxDrawBackground = std::function<bool(TcxCanvas& canvas, const TRect& rect)>;

// A text on its background, as headers, footers and cells show it.
struct TcxContentParams {
    TRect TextRect;
    TAlignment AlignHorz = taLeftJustify;
    TcxAlignmentVert AlignVert = vaCenter;
    bool MultiLine = false;
    bool ShowEndEllipsis = false;
    QString Text;
    const TFont* Font = nullptr; // may be null without a text
    TColor TextColor = clBtnText;
    TColor BkColor = clBtnFace;
    TcxDrawBackground OnDrawBackground;
};

struct TcxHeaderParams {
    TRect Bounds;
    TcxNeighbors Neighbors;
    TcxBorders Borders = AllBorders;
    TcxButtonState State = cxbsNormal;
    TcxContentParams Content;
};

struct TcxTabParams {
    TRect Bounds;
    TcxBorders Borders = AllBorders;
    QString Text;
    TcxButtonState State = cxbsNormal;
    bool Vertical = false;
    const TFont* Font = nullptr;
    TColor TextColor = clBtnText;
    TColor BkColor = clBtnFace;
};

// Decides how one kind of look draws the parts of controls, and how much room they take. Painters have no
// state; there is one instance of each. This base draws what all looks share. Where a colour is asked for,
// clDefault is the painter's own.
class TcxCustomLookAndFeelPainter {
public:
    virtual ~TcxCustomLookAndFeelPainter() = default;

    virtual TcxPainterStyle PainterStyle() const = 0;

    // Colours of grids and cards
    TColor StdContentColor() const { return clWindow; }
    TColor StdContentTextColor() const { return clWindowText; }
    TColor StdFilterBoxColor() const { return clBtnShadow; }
    TColor StdFilterBoxTextColor() const { return clBtnHighlight; }
    TColor StdSeparatorColor() const { return clBtnText; }
    TColor StdFooterColor() const { return clBtnFace; }
    TColor StdFooterTextColor() const { return clBtnText; }
    TColor StdGridLineColor() const { return clBtnShadow; }
    TColor StdGroupColor() const { return clBtnFace; }
    TColor StdGroupTextColor() const { return clBtnText; }
    TColor StdGroupByBoxColor() const { return clBtnShadow; }
    TColor StdGroupByBoxTextColor() const { return clBtnFace; }
    TColor StdHeaderColor() const { return clBtnFace; }
    TColor StdHeaderTextColor() const { return clBtnText; }
    TColor StdBandBackgroundColor() const { return clBtnShadow; }
    TColor StdBandBackgroundTextColor() const { return clBtnFace; }
    TColor StdInactiveColor() const { return clBtnFace; }
    TColor StdInactiveTextColor() const { return clBtnText; }
    TColor StdBlueColor() const { return TColor(0xFF0000); }
    TColor StdRowSeparatorColor() const { return StdGridLineColor(); }
    TColor StdSelectionColor() const { return clHighlight; }
    TColor StdSelectionTextColor() const { return clHighlightText; }
    TColor StdCardSeparatorColor() const { return clBtnFace; }
    TColor StdTabColor() const { return clBtnFace; }
    TColor StdTabTextColor() const { return clBtnText; }
    TColor StdTabsBackgroundColor() const { return clBtnFace; }

    // Arrows
    void PaintArrow(TcxCanvas& canvas, const TRect& rect, TcxArrowDir direction, TColor color) const;
    virtual void PaintArrowButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                  TcxArrowDir direction, bool drawButton = true) const;
    void PaintStateArrow(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                         TcxArrowDir direction) const;

    // The frame of a control
    virtual int FrameSize() const { return 0; }
    virtual void PaintFrame(TcxCanvas&, const TRect&) const {}
    TcxPopupFrame PopupFrameStyle() const { return TcxPopupFrame::Line; }

    // Buttons
    virtual void PaintButtonBody(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual int ButtonFrameSize(TcxButtonState) const { return 0; }
    virtual TColor ButtonFaceColor(TcxButtonState) const { return clBtnFace; }
    virtual TRect ButtonFocusArea(TcxCanvas& canvas, const TRect& rect) const;
    virtual TInsets ButtonGroupBorders(int buttonCount, int buttonIndex) const;
    virtual int ButtonCaptionIndent() const { return 0; }
    virtual int PressedCaptionShift() const { return 0; }
    virtual TColor ButtonGlyphColor(TcxButtonState state) const;
    virtual TcxButtonState ButtonGlyphState(TcxButtonState state) const { return state; }
    virtual bool ButtonsTrackHot() const { return false; }
    virtual void PaintButton(TcxCanvas& canvas, const TRect& rect, const QString& caption,
                             TcxButtonState state, bool drawFrame = true, TColor faceColor = clDefault,
                             TColor textColor = clDefault) const;
    // One of a row of buttons, as editors have them.
    virtual void PaintPlainButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, int buttonCount,
                                  int buttonIndex, TColor borderColor) const;
    virtual void PaintButtonFrame(TcxCanvas&, const TRect&, TcxButtonState) const {}
    virtual void PaintSlimButtonFrame(TcxCanvas&, const TRect&, bool /*down*/, bool /*hot*/) const {}

    // Boxes that expand rows and groups. PaintExpandBox leaves the box cut out of the clip region.
    virtual void PaintExpandBox(TcxCanvas&, const TRect&, bool /*expanded*/, TColor) const {}
    virtual int ExpandBoxSize() const { return 0; }
    virtual void PaintGroupExpandButton(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                        TcxButtonState state) const;
    virtual int GroupExpandButtonSize() const { return 15; }
    virtual bool GroupExpandButtonHit(const TRect& rect, TPoint point) const;
    virtual void PaintSmallExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor frameColor,
                                     TColor faceColor) const;
    virtual int SmallExpandBoxSize() const { return 9; }

    // Check boxes and radio buttons
    virtual int CheckBorderSize() const { return 2; }
    TColor CheckInteriorColor(TcxButtonState state) const;
    virtual void PaintCheck(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool checked,
                            TColor color) const;
    virtual void PaintCheckFrame(TcxCanvas&, const TRect&, TcxButtonState) const {}
    void PaintCheckBox(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool checked) const;
    virtual void PaintRadioGlyph(TcxCanvas& canvas, int x, int y, TcxButtonState state, bool checked,
                                 bool focused = false, TColor background = clDefault,
                                 bool emphasized = false) const;
    virtual TSize RadioGlyphSize() const;

    // Headers
    virtual void PaintHeader(TcxCanvas& canvas, const TcxHeaderParams& header) const;
    virtual void PaintHeaderVariant(TcxCanvas& canvas, const TcxHeaderParams& header) const;
    virtual void PaintHeaderFrame(TcxCanvas&, const TRect&, TcxNeighbors, TcxBorders) const {}
    virtual void HighlightHeaderArea(TcxCanvas& canvas, const TRect& rect) const;
    virtual TcxBorders HeaderSides(TcxNeighbors) const { return AllBorders; }
    virtual int HeaderFrameWidth() const { return 0; }
    TRect HeaderOverlapRect(const TRect& rect, TcxNeighbors neighbors, TcxBorders borders) const;
    TRect HeaderInnerRect(const TRect& rect, TcxBorders borders) const;
    virtual bool HeaderAreaOption() const { return true; } // headers cover what lies behind them
    int HeaderHeightFor(int fontHeight) const { return fontHeight + 2 * HeaderFrameWidth() + 4; }
    int HeaderWidthFor(TcxCanvas& canvas, TcxBorders borders, const QString& text, const TFont& font) const;
    virtual void PaintSortArrow(TcxCanvas&, const TRect&, bool /*ascending*/) const {}
    virtual bool SortMarkOption() const { return false; } // headers light up under the mouse
    virtual TSize SortMarkSize() const { return {0, 0}; }
    TSize SortMarkArea() const { return {16, SortMarkSize().Height}; }
    enum class TArrows { None, Left, Right, Both };
    virtual void PaintArrowHeader(TcxCanvas& canvas, const TRect& rect, const QString& text,
                                  TcxNeighbors neighbors, const TcxViewParams& params, TArrows arrows,
                                  int arrowSize, const TcxDrawBackground& onDrawBackground = {}) const;

    // Footers
    virtual void PaintFooterCell(TcxCanvas& canvas, const TRect& rect, const TcxContentParams& content) const;
    TRect FooterInnerRect(const TRect& rect) const;
    TRect FooterTextRect(const TRect& rect) const;
    virtual TcxBorders FooterSides() const { return AllBorders; }
    virtual int FooterFrameWidth() const { return 0; }
    virtual int FooterCellInset() const { return 0; }
    virtual int FooterCellFrameWidth() const { return 0; }
    virtual bool FooterAreaOption() const { return true; } // its cells cover what lies behind them
    TColor FooterSeparatorColor() const { return clBtnShadow; }
    int FooterSeparatorWidth() const { return 1; }
    virtual void PaintFooterFrame(TcxCanvas&, const TRect&) const {}
    virtual void PaintFooterCellFrame(TcxCanvas&, const TRect&) const {}
    void PaintFooterSeparator(TcxCanvas& canvas, const TRect& rect) const;

    // The filter's parts
    void PaintFilterCheck(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool checked) const {
        PaintCheckBox(canvas, rect, state, checked);
    }
    virtual TSize FilterCheckSize() const { return {13, 13}; }
    virtual void PaintCloseButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual TSize CloseButtonSize() const { return {16, 14}; }
    virtual void PaintFilterDropButton(TcxCanvas&, const TRect&, TcxButtonState, bool /*active*/) const {}
    TSize FilterDropButtonExtent() const { return {15, 0}; } // 0: the caller's height
    void PaintFilterDropGlyph(TcxCanvas& canvas, const TRect& rect, TColor color) const;

    // Small buttons of docked windows
    virtual TSize SquareButtonSize() const { return {13, 13}; }
    virtual TSize PinButtonSize() const { return {16, 14}; }
    virtual TColor CrossGlyphColor() const { return clWindowText; }
    virtual void PaintCrossButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual void PaintCrossGlyph(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual void PaintPinButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool off,
                                TColor background) const;

    // Tabs between the levels of a grid
    virtual void PaintTab(TcxCanvas&, const TcxTabParams&) const {}
    virtual void PaintTabEdge(TcxCanvas&, const TRect&, TcxSide, TcxBorders, bool /*vertical*/) const {}
    virtual void PaintTabStrip(TcxCanvas&, const TRect&, TcxBorders, bool /*vertical*/) const {}
    virtual bool NativeTabInset(bool /*vertical*/) const { return false; } // PaintTab draws them
    virtual bool NativeTabSideInset(TcxSide) const { return false; }       // they light up under the mouse
    virtual int TabEdgeWidth(bool) const { return 0; }

    // The cell before a record
    virtual void PaintIndicatorItem(TcxCanvas& canvas, const TRect& rect, TcxIndicatorGlyph kind,
                                    TColor color, const TcxDrawBackground& onDrawBackground = {}) const;

    virtual void PaintScrollBarPart(TcxCanvas&, bool /*horizontal*/, const TRect&, TcxScrollPart,
                                    TcxButtonState) const {}

    // A background with a text on it.
    void PaintContent(TcxCanvas& canvas, const TRect& rect, const TcxContentParams& content) const;

protected:
    // Shared by the looks.
    void PaintHeaderArrows(TcxCanvas& canvas, const TRect& rect, TArrows arrows, int size) const;
    void PaintExpandSign(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const;
    void PaintSortTriangle(TcxCanvas& canvas, const TRect& rect, bool ascending, TColor light,
                           TColor dark) const;
    static TcxHeaderParams CenteredHeader(const TRect& rect, const QString& text, TcxNeighbors neighbors,
                                          const TcxViewParams& params,
                                          const TcxDrawBackground& onDrawBackground);
    static TcxArrowDir ScrollBarArrow(bool horizontal, TcxScrollPart part);
    void PaintScrollBarPage(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    void PaintPlainScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect, TcxScrollPart part,
                                 TcxButtonState state, int arrowInset) const;
    TRect PaintFramedFace(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const; // its inside
};

// What the two looks with raised and sunken edges have in common.
class TcxBeveledLookAndFeelPainter : public TcxCustomLookAndFeelPainter {
public:
    int ButtonCaptionIndent() const override { return 1; }
    int PressedCaptionShift() const override { return 1; }
    void PaintHeaderFrame(TcxCanvas& canvas, const TRect& rect, TcxNeighbors neighbors,
                          TcxBorders borders) const override;
    int HeaderFrameWidth() const override { return 1; }
    void PaintSortArrow(TcxCanvas& canvas, const TRect& rect, bool ascending) const override;
    TSize SortMarkSize() const override { return {8, 7}; }
    int FooterFrameWidth() const override { return 1; }
    int FooterCellInset() const override { return 1; }
    int FooterCellFrameWidth() const override { return 1; }
    void PaintFooterFrame(TcxCanvas& canvas, const TRect& rect) const override;
    void PaintFooterCellFrame(TcxCanvas& canvas, const TRect& rect) const override;
    void PaintFilterDropButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                               bool active) const override;
    void PaintCrossGlyph(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintTabEdge(TcxCanvas& canvas, const TRect& rect, TcxSide side, TcxBorders borders,
                      bool vertical) const override;
    void PaintTabStrip(TcxCanvas& canvas, const TRect& rect, TcxBorders borders,
                       bool vertical) const override;
    int TabEdgeWidth(bool) const override { return 1; }
};

// The classic look: raised and sunken by two pixels.
class TcxStandardLookAndFeelPainter : public TcxBeveledLookAndFeelPainter {
public:
    static const TcxStandardLookAndFeelPainter& Instance();

    TcxPainterStyle PainterStyle() const override { return TcxPainterStyle::Standard; }
    int FrameSize() const override { return 2; }
    void PaintFrame(TcxCanvas& canvas, const TRect& rect) const override;
    int ButtonFrameSize(TcxButtonState state) const override;
    void PaintButtonFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const override;
    int ExpandBoxSize() const override { return 12; }
    void PaintGroupExpandButton(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                TcxButtonState state) const override;
    void PaintCheckFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintArrowHeader(TcxCanvas& canvas, const TRect& rect, const QString& text, TcxNeighbors neighbors,
                          const TcxViewParams& params, TArrows arrows, int arrowSize,
                          const TcxDrawBackground& onDrawBackground) const override;
    void PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect, TcxScrollPart part,
                            TcxButtonState state) const override;
};

// The same with edges of one pixel.
class TcxFlatLookAndFeelPainter : public TcxBeveledLookAndFeelPainter {
public:
    static const TcxFlatLookAndFeelPainter& Instance();

    TcxPainterStyle PainterStyle() const override { return TcxPainterStyle::Flat; }
    int FrameSize() const override { return 1; }
    void PaintFrame(TcxCanvas& canvas, const TRect& rect) const override;
    int ButtonFrameSize(TcxButtonState state) const override;
    void PaintButtonFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const override;
    int ExpandBoxSize() const override { return 11; }
    void PaintCheckFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect, TcxScrollPart part,
                            TcxButtonState state) const override;
};

// The look of controls that choose none: thin frames of one colour, and faces tinted like the selection under
// the mouse and when pressed.
class TcxUltraFlatLookAndFeelPainter : public TcxCustomLookAndFeelPainter {
public:
    static const TcxUltraFlatLookAndFeelPainter& Instance();

    TcxPainterStyle PainterStyle() const override { return TcxPainterStyle::UltraFlat; }
    TColor CrossGlyphColor() const override { return clNavy; }
    int FrameSize() const override { return 1; }
    void PaintFrame(TcxCanvas& canvas, const TRect& rect) const override;
    int ButtonFrameSize(TcxButtonState state) const override;
    TColor ButtonFaceColor(TcxButtonState state) const override;
    TRect ButtonFocusArea(TcxCanvas& canvas, const TRect& rect) const override;
    TInsets ButtonGroupBorders(int buttonCount, int buttonIndex) const override;
    int ButtonCaptionIndent() const override { return 2; }
    TColor ButtonGlyphColor(TcxButtonState state) const override;
    TcxButtonState ButtonGlyphState(TcxButtonState) const override { return cxbsNormal; }
    bool ButtonsTrackHot() const override { return true; }
    void PaintPlainButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, int buttonCount,
                          int buttonIndex, TColor borderColor) const override;
    void PaintButtonFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintSlimButtonFrame(TcxCanvas& canvas, const TRect& rect, bool down, bool hot) const override;
    void PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const override;
    int ExpandBoxSize() const override { return 11; }
    void PaintCheckFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintHeaderVariant(TcxCanvas& canvas, const TcxHeaderParams& header) const override;
    void PaintHeaderFrame(TcxCanvas& canvas, const TRect& rect, TcxNeighbors neighbors,
                          TcxBorders borders) const override;
    TcxBorders HeaderSides(TcxNeighbors neighbors) const override;
    int HeaderFrameWidth() const override { return 1; }
    void PaintSortArrow(TcxCanvas& canvas, const TRect& rect, bool ascending) const override;
    TSize SortMarkSize() const override { return {7, 8}; }
    TcxBorders FooterSides() const override { return bRight | bBottom; }
    int FooterFrameWidth() const override { return 1; }
    int FooterCellInset() const override { return 1; }
    int FooterCellFrameWidth() const override { return 2; }
    void PaintFooterFrame(TcxCanvas& canvas, const TRect& rect) const override;
    void PaintFooterCellFrame(TcxCanvas& canvas, const TRect& rect) const override;
    TSize CloseButtonSize() const override { return {16, 15}; }
    void PaintFilterDropButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                               bool active) const override;
    TSize SquareButtonSize() const override { return {12, 12}; }
    void PaintTabEdge(TcxCanvas& canvas, const TRect& rect, TcxSide side, TcxBorders borders,
                      bool vertical) const override;
    void PaintTabStrip(TcxCanvas& canvas, const TRect& rect, TcxBorders borders,
                       bool vertical) const override;
    int TabEdgeWidth(bool) const override { return 1; }
    void PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect, TcxScrollPart part,
                            TcxButtonState state) const override;

    TColor DropButtonFrameColor(TcxButtonState state) const;
    TColor TabFrameColor() const { return clBtnShadow; }
    TColor TabFarEdgeColor() const { return clBtnText; }
    TColor HotFrameColor() const { return clHighlight; }
};

// Draws with the desktop's visual styles, and in the standard look what they do not know.
class TcxWinXPLookAndFeelPainter : public TcxStandardLookAndFeelPainter {
public:
    static const TcxWinXPLookAndFeelPainter& Instance();

    TcxPainterStyle PainterStyle() const override { return TcxPainterStyle::Native; }
    TColor CrossGlyphColor() const override { return clNavy; }
    void PaintArrowButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, TcxArrowDir direction,
                          bool drawButton) const override;
    int FrameSize() const override;
    void PaintFrame(TcxCanvas& canvas, const TRect& rect) const override;
    void PaintButtonBody(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    int ButtonFrameSize(TcxButtonState state) const override;
    TColor ButtonFaceColor(TcxButtonState state) const override;
    TRect ButtonFocusArea(TcxCanvas& canvas, const TRect& rect) const override;
    TInsets ButtonGroupBorders(int buttonCount, int buttonIndex) const override;
    int ButtonCaptionIndent() const override { return 2; }
    int PressedCaptionShift() const override { return 0; }
    TColor ButtonGlyphColor(TcxButtonState state) const override;
    bool ButtonsTrackHot() const override { return true; }
    void PaintButton(TcxCanvas& canvas, const TRect& rect, const QString& caption, TcxButtonState state,
                     bool drawFrame, TColor faceColor, TColor textColor) const override;
    void PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const override;
    int ExpandBoxSize() const override;
    void PaintGroupExpandButton(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                TcxButtonState state) const override;
    int GroupExpandButtonSize() const override;
    bool GroupExpandButtonHit(const TRect& rect, TPoint point) const override;
    void PaintSmallExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor frameColor,
                             TColor faceColor) const override;
    int SmallExpandBoxSize() const override;
    int CheckBorderSize() const override;
    void PaintCheck(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool checked,
                    TColor color) const override;
    void PaintCheckFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintRadioGlyph(TcxCanvas& canvas, int x, int y, TcxButtonState state, bool checked, bool focused,
                         TColor background, bool emphasized) const override;
    TSize RadioGlyphSize() const override;
    void PaintHeader(TcxCanvas& canvas, const TcxHeaderParams& header) const override;
    void HighlightHeaderArea(TcxCanvas&, const TRect&) const override {}
    int HeaderFrameWidth() const override;
    bool HeaderAreaOption() const override { return false; }
    void PaintSortArrow(TcxCanvas& canvas, const TRect& rect, bool ascending) const override;
    bool SortMarkOption() const override { return true; }
    TSize SortMarkSize() const override;
    void PaintFooterCell(TcxCanvas& canvas, const TRect& rect,
                         const TcxContentParams& content) const override;
    int FooterCellInset() const override;
    bool FooterAreaOption() const override { return false; }
    void PaintFooterFrame(TcxCanvas& canvas, const TRect& rect) const override;
    TSize FilterCheckSize() const override;
    void PaintCloseButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    TSize CloseButtonSize() const override;
    void PaintFilterDropButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                               bool active) const override;
    TSize SquareButtonSize() const override { return {15, 15}; }
    TSize PinButtonSize() const override;
    void PaintCrossButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintPinButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool off,
                        TColor background) const override;
    void PaintTab(TcxCanvas& canvas, const TcxTabParams& tab) const override;
    void PaintTabEdge(TcxCanvas& canvas, const TRect& rect, TcxSide side, TcxBorders borders,
                      bool vertical) const override;
    void PaintTabStrip(TcxCanvas& canvas, const TRect& rect, TcxBorders borders,
                       bool vertical) const override;
    bool NativeTabInset(bool vertical) const override;
    bool NativeTabSideInset(TcxSide side) const override;
    void PaintIndicatorItem(TcxCanvas& canvas, const TRect& rect, TcxIndicatorGlyph kind, TColor color,
                            const TcxDrawBackground& onDrawBackground) const override;
    void PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect, TcxScrollPart part,
                            TcxButtonState state) const override;

    void PaintThemeText(TcxCanvas& canvas, const TdxThemePart& part, const TcxContentParams& content) const;
};

// The state of a themed push button.
int ThemeStateOfButtonState(TcxButtonState state);
