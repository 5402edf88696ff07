#include "WindowTree.h"

#include "Focus.h"
#include "MessageQueue.h"
#include "WindowNode.h"
#include "WindowPainting.h"

#include <algorithm>
#include <unordered_map>

namespace {

struct TWindows {
    std::unordered_map<quint32, std::unique_ptr<TWindow>> All;
    std::vector<TWindow*> TopLevels;
    quint32 LastNumber = HWND_BOTTOM;
};

TWindows& Windows() {
    static TWindows windows;
    return windows;
}

void Enter(TWindow& window, TWindow* parent) { // none: the desktop
    window.Parent = parent;
    parent ? parent->Children.Add(window) : Windows().TopLevels.push_back(&window);
}

void Leave(TWindow& window) {
    if (window.Parent)
        window.Parent->Children.Remove(window);
    else
        std::erase(Windows().TopLevels, &window);
}

// Takes the window and all in it out of the tree. It sends nothing and can't fail.
void Remove(HWND number) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    while (!window->Children.Empty())
        Remove(window->Children.InOrder().back()->Number);
    ForgetWindow(number);
    KillTimersOf(number);
    Leave(*window);
    Windows().All.erase(number);
}

struct TRemoval {
    HWND Number;
    ~TRemoval() {
        const TWindow* window = FindWindow(Number);
        const bool topLevel = window && window->TopLevel();
        Remove(Number);
        if (topLevel)
            Desktop().WindowDestroyed(Number);
    }
};

void TellDestroyed(HWND number) {
    const TRemoval removal{number}; // also when a handler raises
    FindWindow(number)->Destroying = true;
    SendMessage(number, WM_DESTROY);
    for (const HWND child : ChildWindows(number))
        if (IsWindow(child))
            TellDestroyed(child);
    SendMessage(number, WM_NCDESTROY);
}

// In the order in which they were made: mostly, parents come before their children.
std::vector<HWND> AllWindows() {
    std::vector<HWND> numbers;
    for (const auto& [number, window] : Windows().All)
        numbers.push_back(window->Number);
    std::sort(numbers.begin(), numbers.end());
    return numbers;
}

} // namespace

TWindow* FindWindow(HWND window) {
    const auto found = Windows().All.find(window);
    return found == Windows().All.end() ? nullptr : found->second.get();
}

std::vector<TWindow*>& TopLevelWindows() {
    return Windows().TopLevels;
}

void CreateWindow(HWND& number, const TWindowParams& params, IMessageHandler& handler) {
    auto made = std::make_unique<TWindow>();
    TWindow* window = made.get();
    window->Number = HWND(++Windows().LastNumber);
    window->Handler = &handler;
    window->Params = params;
    window->Params.Visible = false;
    window->Params.Bounds = PossibleBounds(params.Bounds, !FindWindow(params.Parent));
    Enter(*window, FindWindow(params.Parent));
    window->Params.Owner = window->TopLevel() ? TopLevelWindow(params.Owner) : NoWindow;
    number = window->Number;
    const HWND self = number; // `number` may change while messages are sent
    Windows().All.emplace(self, std::move(made));

    if (window->TopLevel()) {
        window->Surface = std::make_shared<TSurface>();
        RaiseTopLevel(*window);
    }
    AskInsets(self);
    window = FindWindow(self);
    if (!window)
        return;
    GeometryChanged(*window);
    if (window->TopLevel()) {
        ResizeSurface(*window);
        Desktop().WindowCreated(self);
    }
    SendMessage(self, WM_CREATE);
    if (GetWindowBounds(self) != params.Bounds) { // which its maker expects
        TWindowPosition position{GetWindowBounds(self)};
        SendMessage(self, {.Msg = WM_WINDOWPOSCHANGED, .Position = &position});
    }
    if (params.Visible)
        ShowWindow(self, TShowState::Show);
}

void DestroyWindow(HWND number) {
    TWindow* window = FindWindow(number);
    if (!window)
        return;
    const TRemoval removal{number};
    if (std::exchange(window->Destroying, true))
        return; // a handler of the outer call frees the control
    if (window->Params.Visible)
        ShowWindow(number, TShowState::Hide);
    for (const HWND owned : OwnedWindows(number))
        DestroyWindow(owned);
    if (IsWindow(number))
        TellDestroyed(number);
}

bool IsWindow(HWND window) {
    return FindWindow(window) != nullptr;
}

IMessageHandler* WindowHandler(HWND window) {
    const TWindow* found = FindWindow(window);
    return found ? found->Handler : nullptr;
}

HWND GetParent(HWND window) {
    const TWindow* found = FindWindow(window);
    return found && found->Parent ? found->Parent->Number : NoWindow;
}

HWND TopLevelWindow(HWND window) {
    TWindow* found = FindWindow(window);
    return found ? found->Top().Number : NoWindow;
}

bool IsChild(HWND parent, HWND window) {
    const TWindow* found = FindWindow(window);
    while (found && found->Parent) {
        found = found->Parent;
        if (found->Number == parent)
            return true;
    }
    return false;
}

std::vector<HWND> ChildWindows(HWND parent) {
    const TWindow* found = FindWindow(parent);
    std::vector<HWND> numbers;
    if (parent == NoWindow || found)
        for (const TWindow* window : found ? found->Children.InOrder() : TopLevelWindows())
            numbers.push_back(window->Number);
    return numbers;
}

const TWindowParams& WindowParams(HWND window) {
    static const TWindowParams none;
    const TWindow* found = FindWindow(window);
    return found ? found->Params : none;
}

void SendToAllWindows(const TMessage& message) {
    for (const HWND number : AllWindows()) {
        TMessage copy = message;
        SendMessage(number, copy);
    }
}

void RefreshFrames() {
    for (const HWND number : AllWindows())
        FrameChanged(number);
}

void SetParent(HWND number, HWND parent) {
    const auto canMove = [=] {
        return IsWindow(number) && (parent == NoWindow || IsWindow(parent)) && GetParent(number) != parent &&
               number != parent && !IsChild(number, parent);
    };
    if (!canMove())
        return;
    const bool shown = WindowShown(number);
    ShowWindow(number, TShowState::Hide);
    if (!canMove()) // a handler may have changed the tree
        return;

    TWindow* window = FindWindow(number);
    const TRect bounds = window->State == SIZE_RESTORED ? window->Params.Bounds : window->RestoredBounds;
    if (window->TopLevel())
        Desktop().WindowDestroyed(number);
    Leave(*window);
    Enter(*window, FindWindow(parent));
    window->Params.Parent = parent;
    window->Params.Owner = NoWindow;
    window->State = SIZE_RESTORED;
    window->PaintWaiting = false; // until it shows
    window->Surface = window->TopLevel() ? std::make_shared<TSurface>() : nullptr;
    GeometryChanged(*window);
    if (window->TopLevel()) {
        RaiseTopLevel(*window);
        Desktop().WindowCreated(number);
        if (!window->MenuBar.empty())
            Desktop().SetMenuBar(number, window->MenuBar);
    }
    for (const HWND owned : OwnedWindows(number))
        SetOwner(owned, number); // for a child window, its top-level window becomes the owner
    SetWindowPos(number, NoWindow, bounds, SWP_NOZORDER | SWP_NOACTIVATE | SWP_FRAMECHANGED);
    if (shown)
        ShowWindow(number, TShowState::ShowNoActivate);
}

bool ShownWithParents(const TWindow& window) {
    for (const TWindow* w = &window; w; w = w->Parent)
        if (!w->Params.Visible)
            return false;
    return true;
}

bool EnabledWithParents(const TWindow& window) {
    for (const TWindow* w = &window; w; w = w->Parent)
        if (!w->Params.Enabled)
            return false;
    return true;
}

bool IsWindowVisible(HWND window) {
    const TWindow* found = FindWindow(window);
    return found && ShownWithParents(*found);
}

bool WindowShown(HWND window) {
    const TWindow* found = FindWindow(window);
    return found && found->Params.Visible;
}

TSizeState WindowState(HWND window) {
    const TWindow* found = FindWindow(window);
    return found ? found->State : SIZE_RESTORED;
}

bool IsWindowEnabled(HWND window) {
    const TWindow* found = FindWindow(window);
    return found && found->Params.Enabled;
}

void EnableWindow(HWND number, bool enable) {
    TWindow* window = FindWindow(number);
    if (!window || window->Params.Enabled == enable)
        return;
    window->Params.Enabled = enable;
    const bool topLevel = window->TopLevel();
    if (!enable)
        WindowUnavailable(number);
    SendMessage(number, {.Msg = WM_ENABLE, .Flag = enable});
    if (topLevel && IsWindow(number))
        Desktop().WindowChanged(number);
}

void SetWindowText(HWND number, const QString& text) {
    TWindow* window = FindWindow(number);
    if (!window || window->Params.Text == text)
        return;
    window->Params.Text = text;
    if (window->TopLevel())
        Desktop().WindowChanged(number);
}

void SetWindowIcon(HWND number, const QImage& icon) {
    if (TWindow* window = FindWindow(number)) {
        window->Params.Icon = icon;
        Desktop().WindowChanged(number);
    }
}

void SetWindowMenu(HWND topLevel, const std::vector<TMenuEntry>& items) {
    TWindow* window = FindWindow(topLevel);
    if (!window || !window->TopLevel())
        return;
    const bool comesOrGoes = window->MenuBar.empty() != items.empty();
    window->MenuBar = items;
    Desktop().SetMenuBar(topLevel, items);
    if (comesOrGoes)
        FrameChanged(topLevel);
}

void SetWindowRegion(HWND number, const std::optional<QRegion>& region) {
    TWindow* window = FindWindow(number);
    if (!window || window->Params.Region == region)
        return;
    window->Params.Region = region;
    GeometryChanged(*window);
    if (window->TopLevel())
        Desktop().WindowChanged(number);
    else
        InvalidateAll(*window->Parent, QRect(window->Params.Bounds));
}

std::optional<QRegion> WindowRegion(HWND window) {
    return WindowParams(window).Region;
}
