#pragma once

#include "cxContainer.h"
#include "cxEditTypes.h"
#include "cxLookAndFeelPainters.h"

// How one button of an editor looks at the moment.
struct TcxEditButtonViewInfo {
    int ButtonIndex = 0; // in the properties
    TcxEditButtonKind Kind = bkDown;
    const TBitmap* Glyph = nullptr;
    bool Default = false;
    bool LeftAlignment = false;
    int Width = 0; // that was asked for; 0: what its kind needs

    TRect Bounds;
    TRect VisibleBounds; // smaller when the editor is too narrow
    bool LeftmostInGroup = false;
    bool RightmostInGroup = false;

    TcxEditButtonStyle Style = bts3D;
    TcxButtonState State = cxbsNormal;
    bool Transparent = false;
    bool IsDropDown = false; // the only one, with an arrow: themes draw it as that of a combo box
    TdxThemePart Theme;

    bool IsThemed() const { return Theme.Theme != NoTheme; }
    bool IsPushed() const { return State == cxbsPressed; }
    bool IsLit() const { return State == cxbsPressed || State == cxbsHot; }
    bool LooksLike(const TcxEditButtonViewInfo& other) const {
        return State == other.State && Style == other.Style && Theme.State == other.Theme.State &&
               Bounds == other.Bounds && Transparent == other.Transparent;
    }
};

// All that is needed to paint an editor, whether it is a control or only a cell. View data computes it.
class TcxCustomEditViewInfo : public TcxContainerViewInfo {
public:
    std::vector<TcxEditButtonViewInfo> Buttons;
    int PressedButton = -1; // its ButtonIndex; -1: none
    int HotButton = -1;

    bool IsInplace = false;
    bool InDesignMode = false;
    bool Selected = false;
    bool Transparent = false; // the host has painted the background
    TInsets Margins;          // of a cell
    const TFont* Font = nullptr;
    TColor TextColor = clWindowText;
    TcxEditPopupBorderStyle PopupBorderStyle = epbsSingle;

    bool IsEnabled() const { return !StateFlags.testFlag(csfDisabled); }
    bool IsFocused() const { return StateFlags.testFlag(csfFocused); }
    int ButtonAt(TPoint point) const; // the same
    virtual TRect FrameRect() const;  // with the border; the hot area of the editor
    TRect VisibleBounds() const;      // next to which windows drop down

    // A copy with all that the kind adds, for ChangedArea.
    virtual std::unique_ptr<TcxCustomEditViewInfo> Clone() const {
        return std::make_unique<TcxCustomEditViewInfo>(*this);
    }
    void RenderFrameAndBackground(TcxCanvas& canvas) override;
    QRegion ChangedArea(const TcxContainerViewInfo& old) const override;
    void ShiftBy(int dx, int dy) override;

    // A text that is cut off, to be shown as a hint.
    struct THint {
        QString Text;
        TRect Rect;
        bool IsMultiLine = false;
    };
    virtual std::optional<THint> TextHintAt(TcxCanvas& canvas, TPoint point, const TRect& clip) const {
        Q_UNUSED(canvas)
        Q_UNUSED(point)
        Q_UNUSED(clip)
        return std::nullopt;
    }

protected:
    virtual TRect ThemedContentRect(TcxCanvas& canvas) const; // that the theme's frame leaves free
    virtual void PaintButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button);
    virtual void PaintButtonContent(TcxCanvas& canvas, const TcxEditButtonViewInfo& button, const TRect& rect,
                                    TColor backColor, TColor arrowColor);
    virtual TcxBorders OwnLines(const TcxEditButtonViewInfo& button) const; // of a hot-flat one
    virtual TcxBorders LitSides(const TcxEditButtonViewInfo& button) const; // of an ultra-flat one
    virtual TColor LitArrowColor() const { return clWindow; }               // on a hot-flat one

private:
    void PaintFrame(TcxCanvas& canvas);
    void PaintButtonFrame(TcxCanvas& canvas, const TcxEditButtonViewInfo& button, TcxEditButtonStyle style);
    void PaintHotFlatButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button);
    void PaintUltraFlatButton(TcxCanvas& canvas, const TcxEditButtonViewInfo& button);
    TRect ArrowRect(const TcxEditButtonViewInfo& button, const TRect& rect) const;
};

// The top left corner that centres `size` in `rect`. Pressed, it moves by a pixel where the free room is odd.
TPoint CenterSizeInRect(const TRect& rect, TSize size, bool pressed);
bool IsGlyphAssigned(const TBitmap* glyph);
