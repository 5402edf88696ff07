#include "Desktop.h"
#include "WindowNode.h"

#include <algorithm>

// Top-level windows among themselves: who owns whom, and who lies in front.

namespace {

const TWindow* OwnerOf(const TWindow& window) {
    return FindWindow(window.Params.Owner);
}

// What a window owns lies in front of it, so it stays on top as its owner does.
bool LiesOnTop(const TWindow* window) {
    while (window && !window->Params.StayOnTop)
        window = OwnerOf(*window);
    return window != nullptr;
}

bool IsOwnedBy(const TWindow* window, const TWindow& owner) { // directly or not, or it is the owner
    while (window && window != &owner)
        window = OwnerOf(*window);
    return window != nullptr;
}

std::vector<TWindow*>::iterator LowestPlace(const TWindow& window) {
    auto& all = TopLevelWindows();
    const auto bottom = LiesOnTop(&window) ? std::ranges::find_if(all, LiesOnTop) : all.begin();
    const auto owner = std::ranges::find(all, OwnerOf(window));
    return owner == all.end() ? bottom : std::max(bottom, owner + 1);
}

} // namespace

void RaiseTopLevel(TWindow& window) {
    auto& all = TopLevelWindows();
    std::erase(all, &window);
    all.insert(LiesOnTop(&window) ? all.end() : std::ranges::find_if(all, LiesOnTop), &window);
    for (const HWND owned : OwnedWindows(window.Number))
        RaiseTopLevel(*FindWindow(owned));
}

void LowerTopLevel(TWindow& window) {
    auto& all = TopLevelWindows();
    std::erase(all, &window);
    all.insert(LowestPlace(window), &window);
}

HWND GetOwner(HWND window) {
    return WindowParams(window).Owner;
}

std::vector<HWND> OwnedWindows(HWND owner) {
    std::vector<HWND> owned;
    if (owner == NoWindow)
        return owned;
    for (const TWindow* window : TopLevelWindows())
        if (window->Params.Owner == owner)
            owned.push_back(window->Number);
    return owned;
}

HWND FramedWindow(HWND topLevel) {
    while (WindowParams(topLevel).DropsDown && GetOwner(topLevel) != NoWindow)
        topLevel = TopLevelWindow(GetOwner(topLevel));
    return topLevel;
}

void SetOwner(HWND topLevel, HWND newOwner) {
    TWindow* window = FindWindow(topLevel);
    const TWindow* owner = FindWindow(TopLevelWindow(newOwner));
    if (!window || !window->TopLevel() || owner == OwnerOf(*window))
        return;
    window->Params.Owner = owner && !IsOwnedBy(owner, *window) ? owner->Number : NoWindow;
    RaiseTopLevel(*window);
    Desktop().WindowChanged(topLevel);
}

void SetWindowFrame(HWND topLevel, const TWindowParams& look) {
    TWindow* window = FindWindow(topLevel);
    if (!window || !window->TopLevel())
        return;
    TWindowParams& params = window->Params;
    params.Frame = look.Frame;
    params.SystemMenu = look.SystemMenu;
    params.MinimizeBox = look.MinimizeBox;
    params.MaximizeBox = look.MaximizeBox;
    if (std::exchange(params.StayOnTop, look.StayOnTop) != look.StayOnTop)
        RaiseTopLevel(*window);
    Desktop().WindowChanged(topLevel);
    FrameChanged(topLevel);
}
