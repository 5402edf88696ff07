#include "HostInput.h"

#include "MessageQueue.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QCursor>
#include <QInputMethod>
#include <QTextFormat>
#include <QWidget>

#include <algorithm>
#include <cstring>
#include <limits>
#include <optional>

namespace {

constexpr std::pair<Qt::MouseButton, TMouseButton> MouseButtons[] = {
    {Qt::LeftButton, mbLeft}, {Qt::RightButton, mbRight}, {Qt::MiddleButton, mbMiddle}};

constexpr std::pair<int, int> Keys[] = {
    {Qt::Key_Backspace, VK_BACK},   {Qt::Key_Tab, VK_TAB},       {Qt::Key_Backtab, VK_TAB},
    {Qt::Key_Return, VK_RETURN},    {Qt::Key_Enter, VK_RETURN},  {Qt::Key_Shift, VK_SHIFT},
    {Qt::Key_Control, VK_CONTROL},  {Qt::Key_Alt, VK_MENU},      {Qt::Key_Pause, VK_PAUSE},
    {Qt::Key_CapsLock, VK_CAPITAL}, {Qt::Key_Escape, VK_ESCAPE}, {Qt::Key_Space, VK_SPACE},
    {Qt::Key_PageUp, VK_PRIOR},     {Qt::Key_PageDown, VK_NEXT}, {Qt::Key_End, VK_END},
    {Qt::Key_Home, VK_HOME},        {Qt::Key_Left, VK_LEFT},     {Qt::Key_Up, VK_UP},
    {Qt::Key_Right, VK_RIGHT},      {Qt::Key_Down, VK_DOWN},     {Qt::Key_Insert, VK_INSERT},
    {Qt::Key_Delete, VK_DELETE},    {Qt::Key_Menu, VK_APPS},
};

constexpr std::pair<int, int> KeypadKeys[] = {{Qt::Key_Asterisk, VK_MULTIPLY}, {Qt::Key_Plus, VK_ADD},
                                              {Qt::Key_Minus, VK_SUBTRACT},    {Qt::Key_Period, VK_DECIMAL},
                                              {Qt::Key_Comma, VK_DECIMAL},     {Qt::Key_Slash, VK_DIVIDE}};

template <size_t Size>
int Find(const std::pair<int, int> (&table)[Size], int key) {
    const auto found = std::ranges::find(table, key, &std::pair<int, int>::first);
    return found == std::end(table) ? 0 : found->second;
}

// What most Latin keyboards have in the place of the key.
int KeyInPlace(quint32 scanCode) {
    static constexpr std::pair<quint32, std::string_view> rows[] = {
        {10, "1234567890"}, {24, "QWERTYUIOP"}, {38, "ASDFGHJKL"}, {52, "ZXCVBNM"}};
    for (const auto& [first, keys] : rows)
        if (scanCode >= first && scanCode - first < keys.size())
            return keys[scanCode - first];
    return 0;
}

bool IsLetter(int key) {
    return key >= 'A' && key <= 'Z';
}

// 0 for a key that only types. The keys above the letters are digits, though some keyboards type these only
// with Shift. Where letters aren't Latin, the place of the key counts.
int VirtualKey(const QKeyEvent& event) {
    const int key = event.key();
    if ((key >= Qt::Key_0 && key <= Qt::Key_9) || IsLetter(key))
        return key;
    if (key >= Qt::Key_F1 && key <= Qt::Key_F12)
        return VK_F1 + key - Qt::Key_F1;
    const int onKeypad = event.modifiers() & Qt::KeypadModifier ? Find(KeypadKeys, key) : 0;
    if (const int known = onKeypad ? onKeypad : Find(Keys, key))
        return known;
    constexpr int firstBeyondLatin = 0x250, firstSign = 0x2000, lastSign = 0x2BFF; // as the euro
    const bool isLatin =
        key < firstBeyondLatin || (key >= firstSign && key <= lastSign) || key >= Qt::Key_Escape;
    const int inPlace = KeyInPlace(event.nativeScanCode());
    return isLatin && IsLetter(inPlace) ? 0 : inPlace;
}

// With Ctrl, letters type a control character, which X knows only beside a Latin layout, and other keys
// nothing. With Alt, keys press buttons: one that is held down types only once, as another button may have
// taken the place of the pressed one.
QString TypedText(const QKeyEvent& event, int key, bool isRepeated) {
    const bool withCtrl = event.modifiers() & Qt::ControlModifier;
    const bool withAlt = event.modifiers() & Qt::AltModifier;
    if (withAlt && !withCtrl && isRepeated)
        return {};
    if (withAlt && withCtrl && IsLetter(key))
        return {}; // X knows the character of Ctrl alone, which may cut a text
    if (!withCtrl || withAlt || Find(Keys, event.key()))
        return event.text();
    return IsLetter(key) ? QString(QChar(key - 'A' + 1)) : QString();
}

// The accent of a dead key, as a combining character; null for all other keys.
QChar AccentOf(int key) {
    static constexpr std::pair<int, int> accents[] = {
        {Qt::Key_Dead_Grave, 0x300},       {Qt::Key_Dead_Acute, 0x301},     {Qt::Key_Dead_Circumflex, 0x302},
        {Qt::Key_Dead_Tilde, 0x303},       {Qt::Key_Dead_Macron, 0x304},    {Qt::Key_Dead_Breve, 0x306},
        {Qt::Key_Dead_Abovedot, 0x307},    {Qt::Key_Dead_Diaeresis, 0x308}, {Qt::Key_Dead_Abovering, 0x30A},
        {Qt::Key_Dead_Doubleacute, 0x30B}, {Qt::Key_Dead_Caron, 0x30C},     {Qt::Key_Dead_Cedilla, 0x327},
        {Qt::Key_Dead_Ogonek, 0x328}};
    return QChar(Find(accents, key));
}

TShiftState Modifiers(Qt::KeyboardModifiers modifiers) {
    TShiftState state;
    state.setFlag(ssShift, modifiers & Qt::ShiftModifier);
    state.setFlag(ssCtrl, modifiers & Qt::ControlModifier);
    state.setFlag(ssAlt, modifiers & Qt::AltModifier);
    return state;
}

} // namespace

void THostInput::Queue(const TMouseInput& input) {
    QueueMouseInput(input);
    Wake();
}

void THostInput::Mouse(HWND window, TPoint surface, const QMouseEvent& event) {
    TellComposed(event.timestamp());
    TMouseInput input;
    input.TopLevel = window;
    input.Screen = surface + TPoint{event.position().toPoint().x(), event.position().toPoint().y()};
    input.Modifiers = Modifiers(event.modifiers());
    input.Time = qint64(event.timestamp()); // the program may have been busy since
    if (event.type() == QEvent::MouseMove)
        Queue(input);
    const bool pressed =
        event.type() == QEvent::MouseButtonPress || event.type() == QEvent::MouseButtonDblClick;
    if (pressed) {
        Accent_ = {};
        OnPress(window);
        Buttons(input, event.buttons() & ~event.button()); // first the releases that were missed
    }
    Buttons(input, event.buttons());
}

void THostInput::Buttons(TMouseInput input, Qt::MouseButtons pressed) {
    const Qt::MouseButtons changed = std::exchange(Pressed_, pressed) ^ pressed;
    for (const auto& [button, ours] : MouseButtons) {
        if (!changed.testFlag(button))
            continue;
        input.Kind = pressed.testFlag(button) ? TMouseInput::TKind::Press : TMouseInput::TKind::Release;
        input.Button = ours;
        Queue(input);
    }
}

void THostInput::TellMissedRelease() {
    const Qt::MouseButtons held = Pressed_ & QGuiApplication::mouseButtons();
    if (held == Pressed_)
        return;
    const QPoint pointer = QCursor::pos();
    TMouseInput input;
    input.Screen = {pointer.x(), pointer.y()};
    Buttons(input, held);
}

void THostInput::Wheel(HWND window, TPoint surface, const QWheelEvent& event) {
    TMouseInput input;
    input.Kind = TMouseInput::TKind::Wheel;
    input.TopLevel = window;
    input.Screen = surface + TPoint{event.position().toPoint().x(), event.position().toPoint().y()};
    input.Delta = event.angleDelta().y();
    input.Modifiers = Modifiers(event.modifiers());
    Queue(input);
}

void THostInput::Leave() {
    TMouseInput input;
    input.Kind = TMouseInput::TKind::Leave;
    Queue(input);
}

// While a key is held down, X sends releases and presses in pairs of the same time. Qt notices a pair only
// when both have arrived.
static bool IsRepeated(const QKeyEvent& event) {
    static std::optional<std::pair<quint32, quint64>> lastRelease; // of which key, and when
    const std::pair now(event.nativeScanCode(), event.timestamp());
    if (event.type() == QEvent::KeyRelease)
        lastRelease = now;
    return event.isAutoRepeat() || (event.type() == QEvent::KeyPress && lastRelease == now);
}

bool TKeyWatch::eventFilter(QObject* receiver, QEvent* event) {
    const bool isPress = event->type() == QEvent::KeyPress;
    if ((!isPress && event->type() != QEvent::KeyRelease) || !event->spontaneous() ||
        !receiver->isWidgetType())
        return false;
    const auto& key = *static_cast<QKeyEvent*>(event);
    QWidget* window = static_cast<QWidget*>(receiver)->window();
    const bool hasClosed = !window->isVisible();
    if (hasClosed)
        window = QApplication::activeWindow();
    else if (const QWidget* typesThere = window->focusProxy()) // such as the edit of a list of completions
        window = typesThere->window();
    if (!IsRepeated(key) && isPress)
        Window_ = window;
    if (isPress && window != Window_ && !key.text().isEmpty())
        return true;
    if (hasClosed)
        Input_.Key(key);
    return hasClosed;
}

void THostInput::Key(const QKeyEvent& event) {
    TellComposed(event.timestamp());
    const bool pressed = event.type() == QEvent::KeyPress;
    const bool isRepeated = IsRepeated(event);
    if (!pressed && isRepeated)
        return; // the key is still held down
    TKeyInput input;
    input.Pressed = pressed;
    input.Key = VirtualKey(event);
    input.Modifiers = Modifiers(event.modifiers());
    input.Repeated = isRepeated;
    if (pressed && input.Key != VK_DELETE) // which types nothing, though X knows a character for it
        input.Text = TypedText(event, input.Key, isRepeated);
    if (pressed)
        AddAccent(event.key(), input.Text);
    if (input.Key == 0 && input.Text.isEmpty())
        return;
    QueueKeyInput(input);
    Wake();
}

// Joins a dead key's accent and the next letter. Input methods do so only if an edit has the focus when Qt
// reads the keys: a quick user may have typed them before.
void THostInput::AddAccent(int key, QString& text) {
    if (const QChar accent = AccentOf(key); !accent.isNull()) {
        Accent_ = accent;
    } else if (!text.isEmpty() && !Accent_.isNull()) {
        const QString letter = (text + std::exchange(Accent_, {})).normalized(QString::NormalizationForm_C);
        if (letter.size() == text.size())
            text = letter;
    }
}

QKeyEvent ToQKeyEvent(const TKeyInput& input) {
    const auto known = std::ranges::find(Keys, input.Key, &std::pair<int, int>::second);
    int key = input.Key;
    if (known != std::end(Keys))
        key = known->first;
    else if (input.Key >= VK_F1 && input.Key <= VK_F12)
        key = Qt::Key_F1 + input.Key - VK_F1;
    else if (!input.Text.isEmpty())
        key = input.Text[0].toUpper().unicode();
    Qt::KeyboardModifiers modifiers;
    modifiers.setFlag(Qt::ShiftModifier, input.Modifiers & ssShift);
    modifiers.setFlag(Qt::ControlModifier, input.Modifiers & ssCtrl);
    modifiers.setFlag(Qt::AltModifier, input.Modifiers & ssAlt);
    return {input.Pressed ? QEvent::KeyPress : QEvent::KeyRelease, key, modifiers, input.Text};
}

void THostInput::Composed(const QInputMethodEvent& event) {
    TComposedText news;
    news.Typed = event.commitString();
    news.Start = event.replacementStart();
    news.Replaced = event.replacementLength();
    news.Text = event.preeditString();
    news.Caret = int(news.Text.size());
    for (const QInputMethodEvent::Attribute& attribute : event.attributes())
        if (attribute.type == QInputMethodEvent::Cursor)
            news.Caret = attribute.start;
    for (const QInputMethodEvent::Attribute& attribute : event.attributes()) {
        const auto format = attribute.value.value<QTextFormat>();
        const int end = attribute.start + attribute.length;
        if (attribute.type != QInputMethodEvent::TextFormat ||
            !format.hasProperty(QTextFormat::BackgroundBrush) || attribute.length == news.Text.size())
            continue; // when all is marked, no part is being converted
        if (news.Caret != end)
            news.Caret = attribute.start;
        news.Marked = news.Caret == end ? -attribute.length : attribute.length;
    }
    Composing_ = !news.Text.isEmpty();
    Composed_.push_back({PressTime_, news});
    if (PressTime_ == 0)
        AllHasCome();
}

void THostInput::TellComposed(quint64 before) {
    while (!Composed_.empty() && Composed_.front().Time < before) {
        const TComposedText text = std::move(Composed_.front().Text);
        Composed_.erase(Composed_.begin());
        QueueComposedText(text);
        Wake();
    }
}

void THostInput::AllHasCome() {
    PressTime_ = 0;
    TellComposed(std::numeric_limits<quint64>::max());
}

// X's message of a key begins with one byte for its kind; bytes 4 to 7 are its time.
bool THostInput::nativeEventFilter(const QByteArray& type, void* message, qintptr*) {
    constexpr quint8 KeyPress = 2, SentByProgram = 0x80;
    const auto* bytes = static_cast<const quint8*>(message);
    if (type == "xcb_generic_event_t" && (bytes[0] & ~SentByProgram) == KeyPress) {
        quint32 time = 0;
        std::memcpy(&time, bytes + sizeof time, sizeof time);
        PressTime_ = time;
    }
    return false;
}

// Some input methods react to commit(), some to reset().
void THostInput::FinishComposing() {
    QGuiApplication::inputMethod()->commit();
    if (Composing_)
        QGuiApplication::inputMethod()->reset();
    Composing_ = false;
    AllHasCome();
}

void THostInput::LookForTypingPlace() {
    TTypingPlace now;
    TMessage request{.Msg = WM_IME_REQUEST};
    now.Exists = SendMessage(GetFocus(), request) != 0;
    if (now.Exists) {
        now.IsSecret = request.Flag;
        now.Text = request.Text;
        now.Caret = int(request.Value);
        now.Anchor = now.Caret + request.Delta;
        now.CaretRect = CaretRect();
    }
    if (now == TypingPlace_)
        return;
    const TTypingPlace old = std::exchange(TypingPlace_, now);
    const bool isOtherKind = old.Exists != now.Exists || old.IsSecret != now.IsSecret;
    QGuiApplication::inputMethod()->update(isOtherKind ? Qt::ImQueryAll : Qt::ImQueryInput);
}

QVariant THostInput::Answer(Qt::InputMethodQuery query, TPoint surface) const {
    const TTypingPlace& place = TypingPlace_;
    switch (query) {
    case Qt::ImEnabled:
        return place.Exists;
    case Qt::ImHints:
        return int(place.IsSecret ? Qt::ImhHiddenText | Qt::ImhSensitiveData | Qt::ImhNoPredictiveText
                                  : Qt::ImhNone);
    case Qt::ImCursorRectangle:
        return place.CaretRect.Empty() ? QVariant()
                                       : QRect(place.CaretRect).translated(-surface.X, -surface.Y);
    case Qt::ImSurroundingText:
        return place.Text;
    case Qt::ImCursorPosition:
        return place.Caret;
    case Qt::ImAnchorPosition:
        return place.Anchor;
    case Qt::ImCurrentSelection:
        return place.Text.mid(std::min(place.Caret, place.Anchor), std::abs(place.Anchor - place.Caret));
    default:
        return {};
    }
}

void THostInput::Wake() {
    News_ = true;
    QAbstractEventDispatcher::instance()->wakeUp();
}
