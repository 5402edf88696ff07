#include "InputState.h"
#include "WindowNode.h"

#include <set>

namespace {

struct TKeyboard {
    std::set<int> Pressed;
    TShiftState Modifiers;
};

TKeyboard& KeyboardState() {
    static TKeyboard state;
    return state;
}

TShiftState ModifierOf(int key) {
    switch (key) {
    case VK_SHIFT:
        return ssShift;
    case VK_CONTROL:
        return ssCtrl;
    case VK_MENU:
        return ssAlt;
    default:
        return {};
    }
}

} // namespace

bool MakeKeyMessage(const TKeyInput& input, TQueuedMessage& queued) {
    if (!input.Pressed && !GetKeyState(input.Key))
        return false; // its press was for another program or a dialog of the desktop's
    queued.Window = GetFocus() != NoWindow ? GetFocus() : GetActiveWindow();
    const TWindow* target = FindWindow(queued.Window);
    if (!target || !EnabledWithParents(*target))
        return false;
    const bool system = input.Key == VK_MENU || (input.Modifiers & (ssAlt | ssCtrl)) == ssAlt;
    TMessage& message = queued.Message;
    message = {};
    message.Msg = (system ? WM_SYSKEYDOWN : WM_KEYDOWN) + (input.Pressed ? 0 : 1);
    message.Key = input.Key;
    message.Shift = input.Modifiers | PressedButtons();
    message.Flag = input.Repeated;
    if (input.Pressed)
        message.Text = input.Text;
    return true;
}

void KeyInputTaken(const TKeyInput& input) {
    if (input.Pressed)
        KeyboardState().Pressed.insert(input.Key);
    else
        KeyboardState().Pressed.erase(input.Key);
    const TShiftState own = ModifierOf(input.Key); // some desktops leave out the key itself, some don't
    SetModifiers(input.Pressed ? input.Modifiers | own : input.Modifiers & ~own);
}

bool IsModifier(int key) {
    return ModifierOf(key) || key == VK_CAPITAL;
}

namespace {

// Offers a key or character, which may press a button or open a menu. A character beyond ASCII that isn't
// taken is offered again as the Latin letter of its key, so that hotkeys work with all keyboard layouts.
bool IsTaken(HWND window, TMessage offer) {
    if (SendMessage(window, offer) != 0)
        return true;
    const bool isLetter = offer.Key >= 'A' && offer.Key <= 'Z';
    if (offer.Char.isNull() || offer.Char.unicode() < 128 || !isLetter)
        return false;
    offer.Char = QChar(offer.Key);
    return SendMessage(window, offer) != 0;
}

} // namespace

// Sends the key, unless its offer is taken. Its characters are already queued by then, so that the key's
// handler can drop them (DropCharacters).
void DeliverKey(HWND window, TMessage& message) {
    const bool isCharacter = message.Msg == WM_CHAR || message.Msg == WM_SYSCHAR;
    const TWindow* target = FindWindow(window);
    if (isCharacter && target && !EnabledWithParents(*target))
        return; // its key has opened a dialog
    if (isCharacter && message.Flag && IsChild(window, GetFocus()))
        window = GetFocus(); // the first character of the text has opened an edit there
    static constexpr int offers[][2] = {{WM_KEYDOWN, CN_KEYDOWN},
                                        {WM_CHAR, CN_CHAR},
                                        {WM_SYSKEYDOWN, CN_SYSKEYDOWN},
                                        {WM_SYSCHAR, CN_SYSCHAR}};
    for (const auto& [msg, offer] : offers) {
        if (message.Msg != msg)
            continue;
        TMessage offered = message;
        offered.Msg = offer;
        if (IsTaken(window, offered))
            return;
    }
    const int typed = message.Msg == WM_SYSKEYDOWN ? WM_SYSCHAR : WM_CHAR;
    for (const QChar& character : message.Text)
        PostMessage(window, {.Msg = typed,
                             .Shift = message.Shift,
                             .Key = message.Key,
                             .Char = character,
                             .Flag = &character != message.Text.begin()});
    SendMessage(window, message);
}

void TypeText(HWND window, const QString& text) {
    for (const QChar& character : text) {
        TMessage message{.Msg = WM_CHAR, .Char = character, .Flag = &character != text.begin()};
        DespiteErrors([&] { DeliverKey(window, message); });
    }
}

void SetModifiers(TShiftState modifiers) {
    KeyboardState().Modifiers = modifiers;
}

void ForgetPressedKeys() {
    KeyboardState() = {};
}

bool GetKeyState(int key) {
    switch (key) {
    case VK_LBUTTON:
        return PressedButtons().testFlag(ssLeft);
    case VK_RBUTTON:
        return PressedButtons().testFlag(ssRight);
    case VK_MBUTTON:
        return PressedButtons().testFlag(ssMiddle);
    default:
        return (KeyboardState().Modifiers & ModifierOf(key)) || KeyboardState().Pressed.contains(key);
    }
}

TShiftState CurrentShiftState() {
    return KeyboardState().Modifiers | PressedButtons();
}
