#pragma once

#include "cxContainer.h"
#include "cxEditTypes.h"
#include "cxLookAndFeelPainters.h"

#include <optional>

// How a window looks that an editor drops down: a frame, what it holds, and perhaps a panel along its outer
// edge with a size grip and a close button. Theme and shadow are set as for every container.
class TcxCustomEditPopupWindowViewInfo : public TcxContainerViewInfo {
public:
    // The corner that lies away from the edit. Its two edges can be dragged.
    struct TCorner {
        bool AtRight = true;
        bool AtBottom = true;

        bool operator==(const TCorner&) const = default;
    };

    // Settings
    TcxEditPopupBorderStyle PopupBorderStyle = epbsSingle;
    bool ClientEdge = false; // a sunken one around what it holds
    bool Sizeable = false;
    bool SysPanelStyle = false;
    bool CloseButton = true;   // on the panel
    int MinSysPanelHeight = 0; // for more than the grip and the button
    TCorner GripCorner;
    TcxButtonState CloseButtonState = cxbsNormal;
    TcxPainter CloseButtonPainter = nullptr;

    // Where its parts are. InnerRect is for what it holds.
    TRect SizingRegion; // what the frame surrounds
    TRect GripRect;
    TRect GripSizingRect; // up to the frame
    TRect CloseButtonRect;

    void Calculate(const TRect& bounds);
    TInsets BorderExtents() const; // all that surrounds what it holds
    TSize FrameSize() const;       // the least size of the window
    int SysPanelHeight() const;    // 0 without a panel
    int FrameWidth(bool withClientEdge) const;

    // Which edges a drag from there moves: -1 for left and top, 1 for right and bottom. None: it moves
    // nothing.
    std::optional<TPoint> SizingDirectionAt(TPoint point) const;

    void RenderFrameAndBackground(TcxCanvas& canvas) override;

protected:
    virtual TRect PaintBorder(TcxCanvas& canvas, const TRect& rect); // answers what it surrounds

private:
    bool IsThemed(TdxThemeObject object) const { return ThemeObjectUsable(ThemeUsed, object); }
    bool HasPanelLine() const { return SysPanelStyle && (ThemeUsed || PopupBorderStyle == epbsSingle); }
    int ClientEdgeWidth() const;
    TSize GripSize() const;
    TSize CloseButtonSize() const;
    void PlaceGrip();
    void PlaceCloseButton();
    void PaintClientEdge(TcxCanvas& canvas, const TRect& rect);
    void PaintGrip(TcxCanvas& canvas);
    void PaintCloseButton(TcxCanvas& canvas);
};

// Paints the window that holds a control of the form.
class TcxPopupEditPopupWindowViewInfo : public TcxCustomEditPopupWindowViewInfo {
protected:
    TRect PaintBorder(TcxCanvas& canvas, const TRect& rect) override;
};
