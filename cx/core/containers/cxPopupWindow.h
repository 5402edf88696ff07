#pragma once

#include "Forms.h"
#include "cxLookAndFeelPainters.h"

enum TcxPopupAlignment { palStart, palCenter, palEnd }; // left or top, centred, right or bottom
enum TcxPopupDirection { pdiSideways, pdiUpDown };

// Where a popup opens, from rectangles alone. Along its direction the alignment says on which side of the
// owner it lies, across it with which edge it is flush.
struct TcxPopupPlacement {
    TcxPopupDirection Direction = pdiUpDown;
    TcxPopupAlignment HorzAlign = palStart;
    TcxPopupAlignment VertAlign = palEnd;

    // The point whose monitor counts.
    TPoint ReferencePoint(const TRect& owner, TSize size) const;
    // On the side with more room when it doesn't fit, and kept in the work area across the direction.
    TPoint Place(const TRect& owner, TSize size, const TRect& workArea) const;
};

// A window without a title that shows beside a rectangle of its owner, and hides when it is left.
class TcxPopupWindow : public TForm {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;

    bool Adjustable = true; // its size is that of its controls
    TcxPopupPlacement Placement;
    TRect OwnerBounds; // in OwnerParent
    QPointer<TControl> OwnerParent;
    int ExtraBorder = 0;
    TColor FrameColor = clWindowText;
    TcxPopupFrame FrameStyle() const { return FrameStyle_; }
    void SetFrameStyle(TcxPopupFrame style);

    TRect OwnerScreenBounds() const;
    int SideInset(TcxSide side) const { return FrameWidth(side) + ExtraBorder; }
    int HorzFrameSize() const { return SideInset(TcxSide::Left) + SideInset(TcxSide::Right); }

    virtual void OpenPopup();
    virtual void HidePopup() { Hide(); }

protected:
    bool PlaceToOpen(); // false: it has gone meanwhile
    virtual TPoint FindPlacement() const;
    virtual void FitToContents();
    virtual int FrameWidth(TcxSide side) const;
    virtual void PreparePopup();
    virtual void PaintFrame();
    virtual void AfterVisibilityChange() {}

    TRect InsideRect() const;
    TcxCanvas& FrameCanvas() { return *FrameCanvas_; }

    void AdjustClientRect(TRect& rect) override;
    void Paint() override;
    void Deactivate() override;
    void CMVisibleChanged(TMessage& message) override;
    void WMActivate(TMessage& message) override;
    void WMActivateApp(TMessage& message) override;

private:
    // A control that the last FitToContents moved off the frame. The next one moves it from its place before
    // that, unless it has been moved since.
    struct TMovedControl {
        QPointer<TControl> Control;
        TPoint Place;
        TPoint Way;
    };
    TPoint WayOf(const TControl* control) const;

    std::unique_ptr<TcxCanvas> FrameCanvas_;
    TcxPopupFrame FrameStyle_ = TcxPopupFrame::None;
    std::vector<TMovedControl> MovedControls_;
    HWND PreviousActiveWindow_ = NoWindow;
};
