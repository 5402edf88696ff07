#include "InputQueue.h"

#include "Clock.h"
#include "Composing.h"
#include "Focus.h"
#include "InputState.h"
#include "WindowNode.h"

#include <algorithm>
#include <deque>
#include <variant>

namespace {

// News from the desktop that are handled here and reach the windows as other messages.
enum : int {
    DesktopActivates = 0xFF01, // Other
    DesktopMoves,              // Point, Size, Value: TSizeState
};

struct TInput {
    std::variant<TMouseInput, TKeyInput, TQueuedMessage> What;
    qint64 Time = 0;
};

struct TInputs {
    std::deque<TInput> Waiting;
    int Wheel = 0; // less than a notch so far
};

TInputs& Inputs() {
    static TInputs inputs;
    return inputs;
}

void Queue(decltype(TInput::What) what) {
    const auto* mouse = std::get_if<TMouseInput>(&what);
    const qint64 time = mouse && mouse->Time != 0 ? mouse->Time : Clock().Milliseconds();
    Inputs().Waiting.push_back({std::move(what), time});
}

void Queue(HWND window, TMessage message) {
    Queue(TQueuedMessage{window, std::move(message)});
}

bool IsComposed(const TQueuedMessage& queued) {
    const int msg = queued.Message.Msg;
    return queued.Window == NoWindow && (msg == WM_CHAR || msg == WM_IME_COMPOSITION || msg == WM_IME_SELECT);
}

bool MakeMessage(const TInput& input, TQueuedMessage& queued) {
    if (const auto* mouse = std::get_if<TMouseInput>(&input.What))
        return MakeMouseMessage(*mouse, input.Time, queued);
    if (const auto* key = std::get_if<TKeyInput>(&input.What))
        return MakeKeyMessage(*key, queued);
    queued = std::get<TQueuedMessage>(input.What);
    if (IsComposed(queued)) {
        queued.Window = GetFocus();
        return IsWindowEnabled(queued.Window);
    }
    const TWindow* window = FindWindow(queued.Window);
    const int msg = queued.Message.Msg;
    const bool behindDialog = window && !window->Params.Enabled && (msg == WM_CLOSE || msg == WM_COMMAND);
    return queued.Window == NoWindow || (window && !behindDialog);
}

void Taken(const TInput& input, const TQueuedMessage& queued) {
    if (const auto* mouse = std::get_if<TMouseInput>(&input.What))
        MouseInputTaken(*mouse, input.Time, queued);
    else if (const auto* key = std::get_if<TKeyInput>(&input.What))
        KeyInputTaken(*key);
}

} // namespace

bool NextInput(const TMessageFilter& filter, bool remove, TQueuedMessage& message) {
    auto& waiting = Inputs().Waiting;
    for (auto i = waiting.begin(); i != waiting.end();) {
        TQueuedMessage made;
        const bool wanted = MakeMessage(*i, made);
        const bool fits = wanted && filter.Fits(made.Window, made.Message.Msg);
        const bool isNext = i == waiting.begin(); // a later one may still get a window by those before it
        if (!fits && (wanted || !isNext)) {
            ++i;
            continue;
        }
        if (remove || !wanted) {
            Taken(*i, made);
            i = waiting.erase(i);
        }
        if (fits) {
            message = std::move(made);
            return true;
        }
    }
    return false;
}

// Window managers activate a window because it is pressed: the press comes right behind.
static bool TakePressInto(HWND topLevel, TQueuedMessage& press) {
    auto& waiting = Inputs().Waiting;
    if (waiting.empty() || !MakeMessage(waiting.front(), press) || !IsMousePress(press.Message.Msg) ||
        TopLevelWindow(press.Window) != topLevel)
        return false;
    Taken(waiting.front(), press);
    waiting.pop_front();
    return true;
}

bool DeliverInput(HWND window, TMessage& message) {
    if (message.Msg == WM_IME_COMPOSITION || message.Msg == WM_IME_SELECT ||
        (message.Msg == WM_CHAR && !message.Text.isEmpty())) {
        DeliverComposed(window, message);
    } else if (IsKeyMessage(message.Msg)) {
        DeliverKey(window, message);
    } else if (IsMouseMessage(message.Msg) || message.Msg == WM_NCMOUSEMOVE ||
               message.Msg == WM_NCLBUTTONDOWN) {
        DeliverMouse(window, message);
    } else if (message.Msg == DesktopActivates) {
        if (message.Other == NoWindow)
            ForgetPressedKeys();
        if (TQueuedMessage press; TakePressInto(message.Other, press))
            DeliverMouse(press.Window, press.Message); // which activates the window
        else
            ActivatedByDesktop(message.Other);
    } else if (message.Msg == DesktopMoves) {
        WindowMovedByDesktop(
            window, TRect::Bounds(message.Point.X, message.Point.Y, message.Size.Width, message.Size.Height),
            TSizeState(message.Value));
    } else {
        return false;
    }
    return true;
}

void ForgetActivations() {
    std::erase_if(Inputs().Waiting, [](const TInput& input) {
        const auto* news = std::get_if<TQueuedMessage>(&input.What);
        return news && news->Message.Msg == DesktopActivates && news->Message.Other != NoWindow;
    });
}

void QueueForFocus(TMessage message) {
    Queue(NoWindow, std::move(message));
}

static bool IsPress(const TInput& input) {
    const auto* mouse = std::get_if<TMouseInput>(&input.What);
    const auto* key = std::get_if<TKeyInput>(&input.What);
    return mouse ? mouse->Kind == TMouseInput::TKind::Press : key && key->Pressed && !IsModifier(key->Key);
}

// Takes the composed texts up to the next press, which may move the focus: those behind it are for the window
// that has the focus then.
std::vector<TMessage> TakeComposed() {
    auto& waiting = Inputs().Waiting;
    const auto end = std::ranges::find_if(waiting, IsPress);
    std::vector<TMessage> taken;
    const auto left = std::remove_if(waiting.begin(), end, [&](TInput& input) {
        auto* queued = std::get_if<TQueuedMessage>(&input.What);
        if (!queued || !IsComposed(*queued))
            return false;
        taken.push_back(std::move(queued->Message));
        return true;
    });
    waiting.erase(left, end);
    return taken;
}

// False for what the desktop did with the windows.
static bool ComesFromUser(const TInput& input) {
    const auto* queued = std::get_if<TQueuedMessage>(&input.What);
    return !queued || (queued->Message.Msg != DesktopActivates && queued->Message.Msg != DesktopMoves);
}

std::vector<TKeyInput> InterruptInput() {
    LeaveComposing();
    CancelCapture();
    std::vector<TKeyInput> keys;
    for (const TInput& input : Inputs().Waiting) {
        Taken(input, {});
        if (const auto* key = std::get_if<TKeyInput>(&input.What))
            keys.push_back(*key);
    }
    std::erase_if(Inputs().Waiting, ComesFromUser);
    DropCharacters();
    ForgetPressedButtons();
    ForgetPressedKeys();
    return keys;
}

void ResetInput() {
    Inputs() = {};
    ResetComposing();
    ResetFocus();
    ResetMouse();
    ForgetPressedKeys();
}

void QueueMouseInput(const TMouseInput& input) {
    auto& waiting = Inputs().Waiting;
    if (input.Kind == TMouseInput::TKind::Wheel) {
        if (input.Delta == 0)
            return; // horizontal
        int& sum = Inputs().Wheel;
        sum =
            (sum < 0) == (input.Delta < 0) ? sum + input.Delta : input.Delta; // another direction begins at 0
        TMouseInput notches = input;
        notches.Delta = sum / WheelNotch * WheelNotch;
        sum -= notches.Delta;
        if (notches.Delta != 0)
            Queue(notches);
        return;
    }
    if (input.Kind == TMouseInput::TKind::Move && !waiting.empty()) {
        auto* last = std::get_if<TMouseInput>(&waiting.back().What);
        if (last && last->Kind == TMouseInput::TKind::Move) { // only the newest place counts
            *last = input;
            return;
        }
    }
    if (input.Kind == TMouseInput::TKind::Press)
        EndComposing();
    Queue(input);
}

void QueueKeyInput(const TKeyInput& input) {
    if (input.Pressed && !IsModifier(input.Key))
        EndComposing();
    Queue(input);
}

void QueueActivation(HWND topLevel) {
    Queue(NoWindow, {.Msg = DesktopActivates, .Other = topLevel});
}

void QueueMovedWindow(HWND topLevel, const TRect& surfaceRect, TSizeState state) {
    Queue(topLevel,
          {.Msg = DesktopMoves, .Point = surfaceRect.TopLeft(), .Size = surfaceRect.Size(), .Value = state});
}

void QueueFrameDrag(HWND topLevel) {
    Queue(topLevel, {.Msg = WM_NCLBUTTONDOWN, .Point = GetCursorPos()});
}

void QueueClose(HWND topLevel) {
    EndComposing();
    Queue(topLevel, {.Msg = WM_CLOSE});
}

void QueueMenuChoice(HWND topLevel, int item) {
    EndComposing();
    Queue(topLevel, {.Msg = WM_COMMAND, .Value = item});
}
