#include "cxGridHints.h"

#include "Application.h"
#include "Forms.h"
#include "Hooks.h"
#include "cxControlRoutines.h"
#include "cxGridSite.h"

namespace {

// What a hint window leaves around its text
constexpr int TextMargin = 2;
constexpr int ExtraWidth = 6, ExtraHeight = 2; // of CalcHintRect
constexpr int HigherWhenShown = 4;
constexpr int NoLimit = 107374182;

// Moves `rect` into `area`. If it is too large for that, its left and top edges stay inside.
TRect MovedInto(TRect rect, const TRect& area) {
    rect = rect.Moved(std::min(area.Right - rect.Right, 0), std::min(area.Bottom - rect.Bottom, 0));
    rect = rect.Moved(std::max(area.Left - rect.Left, 0), std::max(area.Top - rect.Top, 0));
    return rect;
}

} // namespace

TcxGridHints::~TcxGridHints() {
    Hide();
}

void TcxGridHints::Hide() {
    StopMouseLeaveWatch(this);
    RemoveHook(std::exchange(KeyHook_, 0));
    Window_.reset();
}

void TcxGridHints::Show(const std::optional<TcxGridCellHint>& hint) {
    if (!hint || !MayShow())
        return Hide();
    if (Window_ && Window_->Text() == hint->Text && TextBounds_ == hint->TextBounds)
        return;
    StopMouseLeaveWatch(this);
    if (!Window_) {
        Window_.reset(Application().HintWindowClass.New(nullptr));
        KeyHook_ = SetHook(THookPoint::BeforeWindow, [this](HWND, const TMessage& message) {
            if (message.Msg == CN_KEYDOWN)
                Hide();
            return false;
        });
    }
    Window_->SetFont(hint->Font);
    Window_->HandleNeeded();
    TextBounds_ = hint->TextBounds;
    Window_->ActivateHint(BoundsFor(*hint), hint->Text);
    StartMouseLeaveWatch(&Site_, hint->Area, this);
}

bool TcxGridHints::MayShow() const {
    const TForm* form = GetParentForm(&Site_);
    return form && form->Active();
}

TRect TcxGridHints::BoundsFor(const TcxGridCellHint& hint) const {
    TRect bounds = Window_->CalcHintRect(hint.Multiline ? hint.TextBounds.Width() : NoLimit, hint.Text);
    bounds.Right -= ExtraWidth;
    bounds.Bottom -= ExtraHeight;
    const TPoint place = Site_.ClientToScreen(hint.TextBounds.TopLeft());
    bounds = bounds.Moved(place.X, place.Y);
    const TPoint frame = Window_->ClientOrigin() - Window_->BoundsRect().TopLeft();
    bounds = MovedInto(bounds.Inflated(frame.X + TextMargin, frame.Y + TextMargin),
                       GetMonitorWorkArea(bounds.TopLeft()));
    bounds.Bottom -= HigherWhenShown;
    return bounds;
}
