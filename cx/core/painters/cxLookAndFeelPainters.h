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

    virtual int PainterStyle() const { return 1; } // 0 flat, 1 standard, 2 ultra-flat, 3 native

    // Colours of grids and cards
    TColor StdCreamColor() const { return TColor(0xF0FBFF); }
    TColor StdCreamTextColor() const { return clWindowText; }
    TColor StdCreamAltColor() const { return TColor(0xF0FBFF); }
    TColor StdCreamAltTextColor() const { return clWindowText; }
    TColor StdShadowLineColor() const { return clBtnShadow; }
    TColor StdWindowColor() const { return clWindow; }
    TColor StdWindowTextColor() const { return clWindowText; }
    TColor StdWindowTextAltColor() const { return clWindowText; }
    TColor StdLimeColor() const { return TColor(0x00FF00); }
    TColor StdLimeAltColor() const { return TColor(0x00FF00); }
    TColor StdLimeTextColor() const { return clWindowText; }
    TColor StdContentColor() const { return clWindow; }
    TColor StdContentTextColor() const { return clWindowText; }
    TColor StdFaceColor() const { return clBtnFace; }
    TColor StdFaceAltColor() const { return clBtnFace; }
    TColor StdHighlightColor() const { return clHighlight; }
    TColor StdHighlightTextColor() const { return clHighlightText; }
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
    TColor StdPanelColor() const { return clBtnFace; }
    TColor StdRedColor() const { return TColor(0x0000FF); }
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
    virtual void PaintFrame(TcxCanvas& canvas, const TRect& rect) const;
    void PaintControlBorder(TcxCanvas& canvas, const TRect& rect) const { PaintFrame(canvas, rect); }
    int PopupFrameStyle() const { return 1; } // see TcxPopupWindow

    // Buttons
    virtual void PaintButtonBody(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual int ButtonFrameSize(TcxButtonState state) const;
    virtual TColor ButtonFaceColor(TcxButtonState state) const;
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
    virtual void PaintButtonFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual void PaintSlimButtonFrame(TcxCanvas& canvas, const TRect& rect, bool down, bool hot) const;

    // Boxes that expand rows and groups. PaintExpandBox leaves the box cut out of the clip region.
    virtual void PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const;
    virtual bool ExpandBoxOption() const { return true; }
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
    virtual void PaintCheckFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    void PaintCheckBox(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool checked) const;
    virtual void PaintRadioGlyph(TcxCanvas& canvas, int x, int y, TcxButtonState state, bool checked,
                                 bool focused = false, TColor background = clDefault,
                                 bool emphasized = false) const;
    TSize RadioGlyphSize() const;

    // Headers
    virtual void PaintHeader(TcxCanvas& canvas, const TcxHeaderParams& header) const;
    virtual void PaintHeaderVariant(TcxCanvas& canvas, const TcxHeaderParams& header) const;
    virtual void PaintHeaderFrame(TcxCanvas& canvas, const TRect& rect, TcxNeighbors neighbors,
                                  TcxBorders borders) const;
    virtual void HighlightHeaderArea(TcxCanvas& canvas, const TRect& rect) const;
    virtual TcxBorders HeaderSides(TcxNeighbors neighbors) const;
    virtual int HeaderFrameWidth() const { return 0; }
    TRect HeaderOverlapRect(const TRect& rect, TcxNeighbors neighbors, TcxBorders borders) const;
    TRect HeaderInnerRect(const TRect& rect, TcxBorders borders) const;
    virtual bool HeaderAreaOption() const { return true; }
    int HeaderHeightFor(int fontHeight) const { return fontHeight + 2 * HeaderFrameWidth() + 4; }
    int HeaderWidthFor(TcxCanvas& canvas, TcxBorders borders, const QString& text, const TFont& font) const;
    virtual void PaintSortArrow(TcxCanvas& canvas, const TRect& rect, bool ascending) const;
    virtual bool SortMarkOption() const { return false; }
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
    virtual bool FooterAreaOption() const { return true; }
    TColor FooterSeparatorColor() const { return clBtnShadow; }
    int FooterSeparatorWidth() const { return 1; }
    virtual void PaintFooterFrame(TcxCanvas& canvas, const TRect& rect) const;
    virtual void PaintFooterCellFrame(TcxCanvas& canvas, const TRect& rect) const;
    void PaintFooterSeparator(TcxCanvas& canvas, const TRect& rect) const;

    // The filter's parts
    void PaintFilterCheck(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool checked) const {
        PaintCheckBox(canvas, rect, state, checked);
    }
    virtual TSize FilterCheckSize() const { return {13, 13}; }
    virtual void PaintCloseButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual TSize CloseButtonSize() const { return {16, 14}; }
    virtual void PaintFilterDropButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state,
                                       bool active) const;
    TSize FilterDropButtonExtent() const { return {15, 0}; } // 0: the caller's height
    void PaintFilterDropGlyph(TcxCanvas& canvas, const TRect& rect, TColor color) const;

    // Small buttons of docked windows
    TSize CompactButtonSize() const { return {16, 14}; }
    TSize CompactButtonSizeAlt() const { return {16, 14}; }
    TSize CompactButtonSizeSpare() const { return {16, 14}; }
    virtual TSize SquareButtonSize() const { return {13, 13}; }
    virtual TSize PinButtonSize() const { return {16, 14}; }
    virtual TColor CrossGlyphColor() const { return clWindowText; }
    virtual void PaintCrossButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual void PaintCrossGlyph(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
    virtual void PaintPinButton(TcxCanvas& canvas, const TRect& rect, TcxButtonState state, bool off,
                                TColor background) const;

    // Tabs between the levels of a grid
    virtual void PaintTab(TcxCanvas& canvas, const TcxTabParams& tab) const;
    virtual void PaintTabEdge(TcxCanvas& canvas, const TRect& rect, TcxSide side, TcxBorders borders,
                              bool vertical) const;
    virtual void PaintTabStrip(TcxCanvas& canvas, const TRect& rect, TcxBorders borders, bool vertical) const;
    virtual bool NativeTabInset(bool vertical) const;    // draws tabs itself
    virtual bool NativeTabSideInset(TcxSide side) const; // and tells the one under the mouse
    virtual int TabEdgeWidth(bool vertical) const;

    // The cell before a record
    virtual void PaintIndicatorItem(TcxCanvas& canvas, const TRect& rect, TcxIndicatorGlyph kind,
                                    TColor color, const TcxDrawBackground& onDrawBackground = {}) const;
    void PaintIndicatorItemVariant(TcxCanvas& canvas, const TRect& rect, TcxIndicatorGlyph kind, TColor color,
                                   const TcxDrawBackground& onDrawBackground = {}) const;
    bool IndicatorAreaOption() const { return true; }

    virtual void PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect, TcxScrollPart part,
                                    TcxButtonState state) const;

    // A background with a text on it.
    void PaintContent(TcxCanvas& canvas, const TRect& rect, const TcxContentParams& content) const;

protected:
    // Shared by the looks.
    void PaintExpandSign(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const;
    void PaintSortTriangle(TcxCanvas& canvas, const TRect& rect, bool ascending, TColor light,
                           TColor dark) const;
    void PaintScrollBarPage(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const;
};

// The classic look: raised and sunken by two pixels.
class TcxStandardLookAndFeelPainter : public TcxCustomLookAndFeelPainter {
public:
    static const TcxStandardLookAndFeelPainter& Instance();

    int PainterStyle() const override { return 1; }
    int FrameSize() const override { return 2; }
    void PaintFrame(TcxCanvas& canvas, const TRect& rect) const override;
    int ButtonFrameSize(TcxButtonState state) const override;
    int ButtonCaptionIndent() const override { return 1; }
    int PressedCaptionShift() const override { return 1; }
    void PaintButtonFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintExpandBox(TcxCanvas& canvas, const TRect& rect, bool expanded, TColor color) const override;
    int ExpandBoxSize() const override { return 12; }
    void PaintGroupExpandButton(TcxCanvas& canvas, const TRect& rect, bool expanded,
                                TcxButtonState state) const override;
    void PaintCheckFrame(TcxCanvas& canvas, const TRect& rect, TcxButtonState state) const override;
    void PaintHeaderFrame(TcxCanvas& canvas, const TRect& rect, TcxNeighbors neighbors,
                          TcxBorders borders) const override;
    int HeaderFrameWidth() const override { return 1; }
    void PaintSortArrow(TcxCanvas& canvas, const TRect& rect, bool ascending) const override;
    TSize SortMarkSize() const override { return {8, 7}; }
    void PaintArrowHeader(TcxCanvas& canvas, const TRect& rect, const QString& text, TcxNeighbors neighbors,
                          const TcxViewParams& params, TArrows arrows, int arrowSize,
                          const TcxDrawBackground& onDrawBackground) const override;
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
    int TabEdgeWidth(bool vertical) const override;
    void PaintScrollBarPart(TcxCanvas& canvas, bool horizontal, const TRect& rect, TcxScrollPart part,
                            TcxButtonState state) const override;
};
