#include "WinControls.h"

// A window paints itself first, then the controls in it that have no window, then the windows in it.

namespace {

// Restores the context's state at the end of the scope.
class TContextState {
public:
    explicit TContextState(TDeviceContext& context) : Context_(context), Number_(context.Save()) {}
    ~TContextState() { Context_.Restore(Number_); }
    TContextState(const TContextState&) = delete;
    TContextState& operator=(const TContextState&) = delete;

private:
    TDeviceContext& Context_;
    int Number_;
};

// Sets a control's PaintContext_ until the end of the scope.
class TPainting {
public:
    TPainting(const TControl* control, TDeviceContext*& place, TDeviceContext& context)
        : Guard_(control), Place_(place), Outer_(std::exchange(place, &context)) {}
    ~TPainting() {
        if (!Guard_.Fired())
            Place_ = Outer_;
    }
    TPainting(const TPainting&) = delete;
    TPainting& operator=(const TPainting&) = delete;

    bool ControlGone() const { return Guard_.Fired(); }

private:
    DestroyGuard Guard_;
    TDeviceContext*& Place_;
    TDeviceContext* Outer_;
};

void ShiftTo(TDeviceContext& context, const TRect& bounds) {
    context.IntersectClipRect(bounds);
    context.SetWindowOrigin(context.WindowOrigin() - bounds.TopLeft());
}

TDeviceContext& MeasuringContext() {
    static TDeviceContext context;
    return context;
}

void StartCanvas(TCanvas& canvas, const TControl& control) {
    if (!canvas.Font().SameAs(control.CurrentFont()))
        canvas.Font().Assign(&control.CurrentFont());
    canvas.Pen = {};
    canvas.Brush.SetColor(control.Color());
}

} // namespace

void TWinControl::Invalidate() {
    ::Invalidate(Handle_);
    InvalidateSeenThrough(ClientRect());
}

// Children with csParentBackground show this control's background, so they are painted again, too.
void TWinControl::InvalidateSeenThrough(const TRect& rect) {
    for (TWinControl* child : Windows_)
        if (child->ParentBackground() && child->Visible() && !child->BoundsRect().Intersected(rect).Empty())
            child->Invalidate();
}

void TWinControl::Update() {
    UpdateWindow(Handle_);
}

void TWinControl::SetParentBackground(bool parentBackground) {
    if (parentBackground == ParentBackground())
        return;
    SetControlStyle(ControlStyle().setFlag(csParentBackground, parentBackground));
    Invalidate();
}

TDeviceContext& TWinControl::PaintContext() {
    if (PaintContext_)
        return *PaintContext_;
    return HandleAllocated() ? WindowContext(Handle_) : MeasuringContext();
}

void TWinControl::WMEraseBkgnd(TMessage& message) {
    TCanvas canvas(*message.Context);
    if (ParentBackground() && Parent()) {
        Parent()->PaintParentBackground(*this, canvas);
    } else {
        canvas.Brush.SetColor(Color());
        canvas.FillRect(ClientRect());
    }
    message.Result = 1;
}

void TWinControl::WMNCPaint(TMessage& message) {
    DefaultWindowProc(Handle_, message);
}

void TWinControl::WMPaint(TMessage& message) {
    PaintHandler(*message.Context);
}

void TWinControl::PaintHandler(TDeviceContext& context) {
    const TPainting painting(this, PaintContext_, context);
    PaintWindow(context);
    if (!painting.ControlGone())
        PaintControls(context);
}

void TWinControl::PaintControls(TDeviceContext& context) {
    const DestroyGuard guard(this);
    for (size_t i = 0; !guard.Fired() && i < Graphics_.size(); ++i) {
        TControl* control = Graphics_[i];
        if (!control->Visible() || !context.RectVisible(control->BoundsRect()))
            continue;
        const TContextState state(context);
        ShiftTo(context, control->BoundsRect());
        control->PaintOn(context);
    }
}

void TWinControl::PaintParentBackground(TWinControl& child, TCanvas& canvas) {
    TDeviceContext& context = canvas.Context();
    const TContextState state(context);
    context.SetWindowOrigin(context.WindowOrigin() + child.ClientOrigin() - ClientOrigin());
    Perform({.Msg = WM_ERASEBKGND, .Context = &context});
    PaintHandler(context);
}

// Canvases

class TWindowCanvas : public TCanvas {
public:
    explicit TWindowCanvas(TCustomControl& control) : Control_(control) {}
    TDeviceContext& Context() override { return Control_.PaintContext(); }

private:
    TCustomControl& Control_;
};

TCustomControl::TCustomControl() = default;
TCustomControl::~TCustomControl() = default;

TCanvas& TCustomControl::Canvas() {
    if (!Canvas_) {
        Canvas_ = std::make_unique<TWindowCanvas>(*this);
        StartCanvas(*Canvas_, *this);
    }
    return *Canvas_;
}

void TCustomControl::PaintWindow(TDeviceContext&) {
    StartCanvas(Canvas(), *this);
    Paint();
}

void TCustomControl::CMFontChanged(TMessage& message) {
    if (Canvas_)
        StartCanvas(*Canvas_, *this);
    TWinControl::CMFontChanged(message);
}

class TGraphicCanvas : public TCanvas {
public:
    explicit TGraphicCanvas(TGraphicControl& control) : Control_(control) {}

    TDeviceContext& Context() override {
        if (Control_.PaintContext_)
            return *Control_.PaintContext_;
        TWinControl* parent = Control_.Parent();
        if (!parent || !parent->HandleAllocated())
            return MeasuringContext();
        Outside_ = WindowContext(parent->Handle());
        ShiftTo(Outside_, Control_.BoundsRect());
        return Outside_;
    }

private:
    TGraphicControl& Control_;
    TDeviceContext Outside_; // of painting
};

TGraphicControl::TGraphicControl() = default;
TGraphicControl::~TGraphicControl() = default;

TCanvas& TGraphicControl::Canvas() {
    if (!Canvas_) {
        Canvas_ = std::make_unique<TGraphicCanvas>(*this);
        StartCanvas(*Canvas_, *this);
    }
    return *Canvas_;
}

void TGraphicControl::PaintOn(TDeviceContext& context) {
    const TPainting painting(this, PaintContext_, context);
    StartCanvas(Canvas(), *this);
    Paint();
}

void TGraphicControl::CMFontChanged(TMessage& message) {
    if (Canvas_)
        StartCanvas(*Canvas_, *this);
    TControl::CMFontChanged(message);
}
