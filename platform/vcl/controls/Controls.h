#pragma once

#include "Canvas.h"
#include "Components.h"
#include "Cursors.h"
#include "Dragging.h"
#include "Fonts.h"
#include "Messages.h"

Q_MOC_INCLUDE("Actions.h")
Q_MOC_INCLUDE("Menus.h")

class TActionLink;
class TPopupMenu;
class TWinControl;

namespace ControlTypes {
Q_NAMESPACE

enum TAlign { alNone, alTop, alBottom, alLeft, alRight, alClient, alCustom };
Q_ENUM_NS(TAlign)

enum TAnchorKind { akLeft = 1, akTop = 2, akRight = 4, akBottom = 8 };
Q_DECLARE_FLAGS(TAnchors, TAnchorKind)
Q_FLAG_NS(TAnchors)
Q_DECLARE_OPERATORS_FOR_FLAGS(TAnchors)

enum TControlStyleFlag {
    csAcceptsControls = 0x1,
    csCaptureMouse = 0x2,
    csClickEvents = 0x8,
    csSetCaption = 0x20, // SetName changes the caption, too, if that was the old name
    csOpaque = 0x40,     // paints all of itself
    csDoubleClicks = 0x80,
    csDisplayDragImage = 0x800,
    csReplicatable = 0x1000,
    csNoDesignVisible = 0x2000,
    csParentBackground = 0x8000, // the parent is seen behind it
};
Q_DECLARE_FLAGS(TControlStyle, TControlStyleFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(TControlStyle)

enum TControlStateFlag { csLButtonDown = 1, csClicked = 2 };
Q_DECLARE_FLAGS(TControlState, TControlStateFlag)
Q_DECLARE_OPERATORS_FOR_FLAGS(TControlState)

enum TAlignment { taLeftJustify, taRightJustify, taCenter };
Q_ENUM_NS(TAlignment)

// Whether texts are read from right to left, as Hebrew and Arabic ones are. With bdRightToLeft they are also
// aligned to the other side.
enum TBiDiMode { bdLeftToRight, bdRightToLeft, bdRightToLeftNoAlign, bdRightToLeftReadingOnly };
Q_ENUM_NS(TBiDiMode)

enum TDragMode { dmManual, dmAutomatic };
Q_ENUM_NS(TDragMode)

enum TDragKind { dkDrag, dkDock };
Q_ENUM_NS(TDragKind)

enum TDragState { dsDragEnter, dsDragLeave, dsDragMove };
Q_ENUM_NS(TDragState)
} // namespace ControlTypes
using namespace ControlTypes;

using TMouseEvent = TEvent<QObject*, TMouseButton, TShiftState, int, int>;
using TMouseMoveEvent = TEvent<QObject*, TShiftState, int, int>;
using TMouseWheelEvent = TEvent<QObject*, TShiftState, int, const TPoint&, bool&>;
using TMouseWheelUpDownEvent = TEvent<QObject*, TShiftState, const TPoint&, bool&>;
using TContextPopupEvent = TEvent<QObject*, const TPoint&, bool&>;
using TCanResizeEvent = TEvent<QObject*, int&, int&, bool&>;

// The source of a drag is the control, or the drag object that OnStartDrag brought.
using TStartDragEvent = TEvent<QObject*, TDragObject*&>;
using TDragOverEvent = TEvent<QObject*, QObject*, int, int, ControlTypes::TDragState, bool&>;
using TDragDropEvent = TEvent<QObject*, QObject*, int, int>;
using TStartDockEvent = TEvent<QObject*, TDockDragObject*&>;
using TEndDragEvent = TEvent<QObject*, QObject*, int, int>; // target: null when nobody took it

// What a control's BiDiMode means for its texts, and for what stands beside them.
struct TTextDirection {
    bool FromRight = false;  // each text as a whole is read from right to left
    bool IsMirrored = false; // what would be at the left is at the right, and the other way round

    TAlignment Aligned(TAlignment alignment) const;
    TRect Placed(const TRect& part, const TRect& whole) const;
    quint32 Flags(TAlignment alignment = taLeftJustify) const; // for DrawText
};

// The least and the most that a control may measure; 0 is no limit. They apply at the next change of size.
class TSizeConstraints : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int MaxHeight MEMBER MaxHeight)
    Q_PROPERTY(int MaxWidth MEMBER MaxWidth)
    Q_PROPERTY(int MinHeight MEMBER MinHeight)
    Q_PROPERTY(int MinWidth MEMBER MinWidth)

public:
    int MaxHeight = 0;
    int MaxWidth = 0;
    int MinHeight = 0;
    int MinWidth = 0;
};

// All that can be seen on a form. Without a window of its own it is painted by its parent, above the parent's
// own painting and below all children that have windows.
//
// Each heading names the file that defines what stands below it.
class TControl : public TComponent {
    Q_OBJECT
    Q_PROPERTY(int Left READ Left WRITE SetLeft)
    Q_PROPERTY(int Top READ Top WRITE SetTop)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)
    Q_PROPERTY(int Height READ Height WRITE SetHeight)
    Q_PROPERTY(ControlTypes::TAlign Align READ Align WRITE SetAlign)
    Q_PROPERTY(ControlTypes::TAnchors Anchors READ Anchors WRITE SetAnchors)
    Q_PROPERTY(bool AutoSize READ AutoSize WRITE SetAutoSize)
    Q_PROPERTY(TSizeConstraints* Constraints READ Constraints)
    Q_PROPERTY(QString Caption READ Text WRITE SetText STORED false)
    Q_PROPERTY(Cursors::TCursor Cursor READ Cursor WRITE SetCursor)
    Q_PROPERTY(ControlTypes::TDragKind DragKind MEMBER DragKind)
    Q_PROPERTY(ControlTypes::TDragMode DragMode READ DragMode WRITE SetDragMode)
    Q_PROPERTY(Cursors::TCursor DragCursor MEMBER DragCursor)
    Q_PROPERTY(bool Enabled READ Enabled WRITE SetEnabled)
    Q_PROPERTY(bool ParentColor READ ParentColor WRITE SetParentColor)
    Q_PROPERTY(Colors::TColor Color READ Color WRITE SetColor)
    Q_PROPERTY(bool ParentFont READ ParentFont WRITE SetParentFont)
    Q_PROPERTY(TFont* Font READ Font WRITE SetFont)
    Q_PROPERTY(bool ParentBiDiMode READ ParentBiDiMode WRITE SetParentBiDiMode)
    Q_PROPERTY(ControlTypes::TBiDiMode BiDiMode READ BiDiMode WRITE SetBiDiMode)
    Q_PROPERTY(bool ParentShowHint READ ParentShowHint WRITE SetParentShowHint)
    Q_PROPERTY(bool ShowHint READ ShowHint WRITE SetShowHint)
    Q_PROPERTY(QString Hint MEMBER Hint)
    Q_PROPERTY(int HelpContext MEMBER HelpContext)
    Q_PROPERTY(TPopupMenu* PopupMenu READ PopupMenu WRITE SetPopupMenu)
    Q_PROPERTY(bool Visible READ Visible WRITE SetVisible)
    Q_PROPERTY(TCustomAction* Action READ Action WRITE SetAction)
    Q_PROPERTY(TNotifyEvent OnClick MEMBER OnClick)
    Q_PROPERTY(TNotifyEvent OnDblClick MEMBER OnDblClick)
    Q_PROPERTY(TDragDropEvent OnDragDrop MEMBER OnDragDrop)
    Q_PROPERTY(TDragOverEvent OnDragOver MEMBER OnDragOver)
    Q_PROPERTY(TEndDragEvent OnEndDock MEMBER OnEndDock)
    Q_PROPERTY(TEndDragEvent OnEndDrag MEMBER OnEndDrag)
    Q_PROPERTY(TStartDockEvent OnStartDock MEMBER OnStartDock)
    Q_PROPERTY(TStartDragEvent OnStartDrag MEMBER OnStartDrag)
    Q_PROPERTY(TContextPopupEvent OnContextPopup MEMBER OnContextPopup)
    Q_PROPERTY(TMouseEvent OnMouseDown MEMBER OnMouseDown)
    Q_PROPERTY(TMouseMoveEvent OnMouseMove MEMBER OnMouseMove)
    Q_PROPERTY(TMouseEvent OnMouseUp MEMBER OnMouseUp)
    Q_PROPERTY(TMouseWheelEvent OnMouseWheel MEMBER OnMouseWheel)
    Q_PROPERTY(TMouseWheelUpDownEvent OnMouseWheelDown MEMBER OnMouseWheelDown)
    Q_PROPERTY(TMouseWheelUpDownEvent OnMouseWheelUp MEMBER OnMouseWheelUp)
    Q_PROPERTY(TNotifyEvent OnResize MEMBER OnResize)

public:
    TControl();
    ~TControl() override;

    // Controls: the parent
    TWinControl* Parent() const { return Parent_; }
    virtual void SetParent(TWinControl* parent);

    // ControlPlace: place, size and layout
    int Left() const { return Left_; }
    int Top() const { return Top_; }
    int Width() const { return Width_; }
    int Height() const { return Height_; }
    void SetLeft(int left) { SetBounds(left, Top_, Width_, Height_); }
    void SetTop(int top) { SetBounds(Left_, top, Width_, Height_); }
    void SetWidth(int width) { SetBounds(Left_, Top_, width, Height_); }
    void SetHeight(int height) { SetBounds(Left_, Top_, Width_, height); }
    virtual void SetBounds(int left, int top, int width, int height); // within Constraints, if CanResize
    void SetBoundsRect(const TRect& rect) { SetBounds(rect.Left, rect.Top, rect.Width(), rect.Height()); }
    TRect BoundsRect() const { return TRect::Bounds(Left_, Top_, Width_, Height_); }
    virtual TRect ClientRect() const { return {0, 0, Width_, Height_}; }
    int ClientWidth() const { return ClientRect().Width(); }
    int ClientHeight() const { return ClientRect().Height(); }
    void SetClientWidth(int width);
    void SetClientHeight(int height);
    virtual TPoint ClientOrigin() const; // on the screen
    TPoint ClientToScreen(TPoint point) const;
    TPoint ScreenToClient(TPoint point) const;
    virtual void BringToFront(); // among its siblings with a window, or those without
    virtual void SendToBack();

    TAlign Align() const { return Align_; }
    void SetAlign(TAlign align);
    TAnchors Anchors() const { return Anchors_; }
    void SetAnchors(TAnchors anchors);
    bool AutoSize() const { return AutoSize_; }
    virtual void SetAutoSize(bool autoSize);
    void AdjustSize(); // when the content or its limits have changed
    TSizeConstraints* Constraints() const;

    // Controls: state
    bool Visible() const { return Visible_; }
    virtual void SetVisible(bool visible);
    void Show();
    void Hide() { SetVisible(false); }
    virtual bool Enabled() const { return Enabled_; }
    virtual void SetEnabled(bool enabled);
    virtual QString Text() const { return Text_; } // the caption, or what an editor holds
    virtual void SetText(const QString& text);
    QString Caption() const { return Text(); }
    void SetCaption(const QString& caption) { SetText(caption); }
    TControlStyle ControlStyle() const { return ControlStyle_; }
    TControlState ControlState() const { return ControlState_; }

    // Controls: looks, taken from the parent until set
    TColor Color() const { return Color_; }
    void SetColor(TColor color);
    bool ParentColor() const { return ParentColor_; }
    void SetParentColor(bool parentColor);
    TFont* Font() const; // for changes; CurrentFont is cheaper to read, as it makes no object
    const TFont& CurrentFont() const;
    void SetFont(const TFont* font);
    bool ParentFont() const { return ParentFont_; }
    void SetParentFont(bool parentFont);
    TBiDiMode BiDiMode() const { return BiDiMode_; }
    void SetBiDiMode(TBiDiMode mode);
    bool ParentBiDiMode() const { return ParentBiDiMode_; }
    void SetParentBiDiMode(bool parentBiDiMode);
    virtual TTextDirection TextDirection() const {
        return {BiDiMode_ != bdLeftToRight, BiDiMode_ == bdRightToLeft};
    }
    bool ShowHint() const { return ShowHint_; }
    void SetShowHint(bool showHint);
    bool ParentShowHint() const { return ParentShowHint_; }
    void SetParentShowHint(bool parentShowHint);
    TCursor Cursor() const { return Cursor_; }
    void SetCursor(TCursor cursor);
    virtual TPopupMenu* PopupMenu() const { return PopupMenu_; }
    void SetPopupMenu(TPopupMenu* menu);

    // ControlActions
    TCustomAction* Action() const; // carried out by a click if there is no OnClick
    void SetAction(TCustomAction* action);

    QString Hint;
    int HelpContext = 0;

    // Controls: painting
    virtual void Invalidate();
    virtual void Repaint(); // at once, with all inside
    virtual void Update();
    void Refresh() { Repaint(); }

    // Controls: messages
    virtual void WndProc(TMessage& message);
    qintptr Perform(TMessage& message);
    qintptr Perform(TMessage&& message) { return Perform(message); }
    qintptr Perform(int msg, qint64 value = 0, QObject* object = nullptr);

    // ControlMouse
    bool MouseCapture() const;
    void SetMouseCapture(bool capture);

    // Dragging
    TDragMode DragMode() const { return DragMode_; }
    virtual void SetDragMode(TDragMode mode) { DragMode_ = mode; }
    // At once, or when the mouse has moved by the threshold; -1 is the desktop's.
    void BeginDrag(bool immediate, int threshold = -1);
    void EndDrag(bool drop);
    bool Dragging() const;
    virtual void DragDrop(QObject* source, int x, int y); // something was dropped here
    TCursor DragCursor = crDrag;
    TDragKind DragKind = dkDrag; // dkDock: it is taken to another site, see TDockDragObject

    TNotifyEvent OnClick;
    TNotifyEvent OnDblClick;
    TContextPopupEvent OnContextPopup;
    TMouseEvent OnMouseDown;
    TMouseMoveEvent OnMouseMove;
    TMouseEvent OnMouseUp;
    TMouseWheelEvent OnMouseWheel;
    TMouseWheelUpDownEvent OnMouseWheelDown; // towards the user, when OnMouseWheel has not taken it
    TMouseWheelUpDownEvent OnMouseWheelUp;
    TNotifyEvent OnResize;
    TNotifyEvent OnMouseEnter;
    TNotifyEvent OnMouseLeave;
    TCanResizeEvent OnCanResize;
    TStartDragEvent OnStartDrag;
    TDragOverEvent OnDragOver;
    TDragDropEvent OnDragDrop;
    TEndDragEvent OnEndDrag;
    TStartDockEvent OnStartDock;
    TEndDragEvent OnEndDock;

    TComponent* GetParentComponent() const override;
    bool IsGoing() const override;
    const TPersistent* Whole() const override;
    void SetParentComponent(TComponent* parent) override;
    void SetName(const QString& name) override;
    void Loaded() override;
    bool StoresProperty(const QByteArray& name) const override;
    void DefineProperties(TFormFiler& filer) override;

protected:
    void Destroy() override;
    void Detach() override;
    void Notification(TComponent* component, TOperation operation) override;

    void StartHidden() { Visible_ = false; } // for constructors
    void SetControlStyle(TControlStyle style) { ControlStyle_ = style; }
    void SetControlState(TControlStateFlag flag, bool on) { ControlState_.setFlag(flag, on); }

    virtual std::unique_ptr<TActionLink> CreateActionLink();
    virtual void ActionChange(TCustomAction& action, bool keepOwn); // takes its looks, or only those not set

    // What descendants answer and extend. The base fires the event of the same name.
    // ControlMouse
    virtual void Click();
    virtual void DblClick();
    virtual void MouseDown(TMouseButton button, TShiftState shift, int x, int y);
    virtual void MouseMove(TShiftState shift, int x, int y);
    virtual void MouseUp(TMouseButton button, TShiftState shift, int x, int y);
    virtual bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint); // true: taken
    virtual bool DoMouseWheelDown(TShiftState shift, TPoint screenPoint);
    virtual bool DoMouseWheelUp(TShiftState shift, TPoint screenPoint);
    virtual void DoContextPopup(TPoint point, bool& handled);
    // ControlPlace
    virtual void Resize();
    virtual bool CanResize(int& width, int& height);
    virtual bool BeginsAtRight() const { return false; } // and grows to the left by AutoSize
    virtual bool CanAutoSize(int& width, int& height);   // the size that the content asks for
    virtual void RequestAlign();                         // after a change of place, size or visibility
    // Of controls without a window: the context is the parent's, with (0, 0) at this control's corner.
    virtual void PaintOn(TDeviceContext& context) { Q_UNUSED(context) }

    // Dragging
    virtual void BeginAutoDrag();                  // a press on a control whose DragMode is dmAutomatic
    virtual QImage GetDragImage(TPoint& hotSpot) { // goes with the mouse; null: none
        Q_UNUSED(hotSpot)
        return {};
    }
    virtual void DoStartDrag(TDragObject*& object);
    virtual void DoEndDrag(QObject* target, int x, int y);
    virtual void DragOver(QObject* source, int x, int y, TDragState state, bool& accept);

    // One handler for each message; a descendant's handler that does not call its base drops the message.
    virtual void CMColorChanged(TMessage& message);
    virtual void CMFontChanged(TMessage& message);
    virtual void CMBiDiModeChanged(TMessage& message);
    virtual void CMTextChanged(TMessage& message);
    virtual void CMEnabledChanged(TMessage& message);
    virtual void CMVisibleChanged(TMessage& message);
    virtual void CMCursorChanged(TMessage& message);
    virtual void CMParentColorChanged(TMessage& message);
    virtual void CMParentFontChanged(TMessage& message);
    virtual void CMParentBiDiModeChanged(TMessage& message);
    virtual void CMParentShowHintChanged(TMessage& message);
    virtual void CMShowHintChanged(TMessage& message);
    virtual void CMHintShow(TMessage& message);
    virtual void CMMouseEnter(TMessage& message);
    virtual void CMMouseLeave(TMessage& message);
    virtual void CMHitTest(TMessage& message);
    virtual void CMDialogChar(TMessage& message);
    virtual void WMContextMenu(TMessage& message);
    virtual void WMLButtonDown(TMessage& message);
    virtual void WMLButtonDblClk(TMessage& message);
    virtual void WMLButtonUp(TMessage& message);
    virtual void WMCaptureChanged(TMessage& message); // the capture has been taken away or given back
    virtual void WMCancelMode(TMessage& message);

private:
    friend class TWinControl;
    friend class TDragging;

    bool ApplyLimits(int& width, int& height);
    void StoreBounds(const TRect& bounds);
    virtual void SizeChanged();
    void RememberAnchors();
    void FollowDesignedParent();
    TRect AnchoredBounds(TSize parentSize) const;
    void InvalidateIn(TWinControl* parent);

    void FollowParent(); // colour, font, direction and hints of a new parent
    void FontEdited();

    void HandleMouse(TMessage& message);
    void Press(TMessage& message, TMouseButton button, bool isDouble);
    void Release(TMessage& message, TMouseButton button);

    TWinControl* Parent_ = nullptr;
    int Left_ = 0;
    int Top_ = 0;
    int Width_ = 0;
    int Height_ = 0;
    TAlign Align_ = alNone;
    TAnchors Anchors_ = akLeft | akTop;
    TRect AnchorBounds_;     // the last bounds that weren't set by the layout
    TSize AnchorParentSize_; // the parent's size then
    bool WidthRead_ = false; // a form's text has set the width, instead of leaving it to the layout
    bool HeightRead_ = false;
    bool AutoSize_ = false;
    bool Visible_ = true;
    bool Enabled_ = true;
    bool ParentColor_ = true;
    bool ParentFont_ = true;
    bool ParentBiDiMode_ = true;
    TBiDiMode BiDiMode_ = bdLeftToRight;
    bool ParentShowHint_ = true;
    bool ShowHint_ = false;
    TColor Color_ = clWindow;
    mutable Owned<TFont> Font_; // null until Font() is called; then the parent's font is copied
    TCursor Cursor_ = crDefault;
    TDragMode DragMode_ = dmManual;
    TPopupMenu* PopupMenu_ = nullptr;
    std::unique_ptr<TActionLink> ActionLink_;
    QString Text_;
    mutable Owned<TSizeConstraints> Constraints_; // made when asked for
    TControlStyle ControlStyle_ = csCaptureMouse | csClickEvents | csSetCaption | csDoubleClicks;
    TControlState ControlState_;
};
