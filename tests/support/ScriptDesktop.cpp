#include "ScriptDesktop.h"

#include "MessageQueue.h"
#include "Metrics.h"
#include "Overlays.h"
#include "TextLayout.h"
#include "WindowTree.h"

#include <QPainter>
#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

namespace {

// A program that for this long only looks at its own timers does not get on.
constexpr qint64 LongestIdle = 24 * 60 * 60 * 1000;

[[noreturn]] void Fail(const QString& reason) {
    ADD_FAILURE() << reason.toStdString();
    throw TScriptFailure();
}

// The number of the item that the captions lead to; 0 with the reason when the user can't get there.
int FindItem(const std::vector<TMenuEntry>& items, const QStringList& captions, QString& reason) {
    const std::vector<TMenuEntry>* level = &items;
    int id = 0;
    for (const QString& caption : captions) {
        const auto entry = std::find_if(level->begin(), level->end(), [&](const TMenuEntry& e) {
            return e.Visible && StripHotkey(e.Caption) == StripHotkey(caption);
        });
        if (entry == level->end() || !entry->Enabled) {
            reason = QStringLiteral("The menu item \"%1\" is %2")
                         .arg(caption, entry == level->end() ? "missing" : "disabled");
            return 0;
        }
        id = entry->Id;
        level = &entry->Items;
    }
    return id;
}

// One pixel for each point, as tests count them.
QImage InPoints(const QImage& picture) {
    if (picture.devicePixelRatio() == 1)
        return picture;
    QImage points = picture.scaled(picture.deviceIndependentSize().toSize());
    points.setDevicePixelRatio(1);
    return points;
}

// What a key types on an American keyboard.
QString TextOf(int key, TShiftState modifiers) {
    const bool letter = key >= 'A' && key <= 'Z';
    if (letter && modifiers.testFlag(ssCtrl))
        return modifiers.testFlag(ssAlt) ? QString() : QString(QChar(key - 'A' + 1));
    if (letter)
        return QString(QChar(modifiers.testFlag(ssShift) ? key : key - 'A' + 'a'));
    const bool types = (key >= '0' && key <= '9') || key == VK_SPACE || key == VK_RETURN ||
                       key == VK_ESCAPE || key == VK_TAB || key == VK_BACK;
    return types ? QString(QChar(key)) : QString();
}

} // namespace

TDateTime TScriptClock::Now() const {
    return 45417.5 + Milliseconds_ / double(24 * 60 * 60 * 1000);
}

void TScriptDesktop::Then(std::function<void()> step) {
    Steps_.push_back({std::move(step)});
}

void TScriptDesktop::ThenWait(int milliseconds) {
    Steps_.push_back({{}, milliseconds});
}

void TScriptDesktop::Wait(int milliseconds) {
    const qint64 end = Clock.Milliseconds() + milliseconds;
    Process();
    while (Clock.Milliseconds() < end) {
        WaitMessage(int(end - Clock.Milliseconds()));
        Process();
    }
}

void TScriptDesktop::Process() {
    DispatchWaitingMessages();
}

// Within a step the program handles the input when the step is over.
void TScriptDesktop::Handle() {
    if (!InStep_)
        Process();
}

void TScriptDesktop::Mouse(TMouseInput::TKind kind, HWND window, TPoint point, TMouseButton button,
                           TShiftState modifiers, int delta) {
    PointerPlace_ = ClientToScreen(window, point);
    QueueMouseInput({kind, TopLevelWindow(window), PointerPlace_, button, delta, modifiers});
    Handle();
}

void TScriptDesktop::MoveTo(HWND window, TPoint point, TShiftState modifiers) {
    Mouse(TMouseInput::TKind::Move, window, point, mbLeft, modifiers);
}

// As window managers do: the press comes right behind.
void TScriptDesktop::ActivateForPress(HWND topLevel) {
    const HWND framed = FramedWindow(topLevel);
    if (topLevel != NoWindow && framed != Active_ && !WindowParams(topLevel).NoActivate)
        QueueActivation(Active_ = framed);
}

void TScriptDesktop::Press(HWND window, TPoint point, TMouseButton button, TShiftState modifiers) {
    MoveTo(window, point, modifiers);
    LastPress_ = Clock.Milliseconds();
    ActivateForPress(TopLevelWindow(window));
    Mouse(TMouseInput::TKind::Press, window, point, button, modifiers);
}

void TScriptDesktop::Release(HWND window, TPoint point, TMouseButton button, TShiftState modifiers) {
    MoveTo(window, point, modifiers);
    Mouse(TMouseInput::TKind::Release, window, point, button, modifiers);
}

// Two clicks are a double click only when that is asked for.
void TScriptDesktop::TakeTimeAfterClick() {
    const qint64 ready = LastPress_ + Metrics().DoubleClickTime + 1;
    Clock.Advance(std::max<qint64>(ready - Clock.Milliseconds(), 0));
}

void TScriptDesktop::Click(HWND window, TPoint point, TMouseButton button, TShiftState modifiers) {
    TakeTimeAfterClick();
    Press(window, point, button, modifiers);
    Release(window, point, button, modifiers);
}

void TScriptDesktop::DoubleClick(HWND window, TPoint point) {
    Click(window, point);
    Press(window, point);
    Release(window, point);
}

void TScriptDesktop::Drag(HWND window, TPoint from, TPoint to) {
    TakeTimeAfterClick();
    Press(window, from);
    MoveTo(window, {(from.X + to.X) / 2, (from.Y + to.Y) / 2});
    Release(window, to);
}

void TScriptDesktop::Wheel(HWND window, TPoint point, int delta) {
    MoveTo(window, point);
    Mouse(TMouseInput::TKind::Wheel, window, point, mbLeft, {}, delta);
}

void TScriptDesktop::LeaveWithMouse(TPoint to) {
    Mouse(TMouseInput::TKind::Leave, NoWindow, to, mbLeft, {});
}

void TScriptDesktop::Keyboard(bool pressed, int key, const QString& text, TShiftState modifiers) {
    const bool isHeld = HeldKey_ == key && key != 0;
    HeldKey_ = pressed ? key : 0;
    QueueKeyInput({pressed, key, text, modifiers, pressed && isHeld});
    Handle();
}

void TScriptDesktop::Type(const QString& text) {
    for (const QChar character : text) {
        const bool onKey = character.unicode() < 128 && (character.isLetterOrNumber() || character == ' ');
        const int key = onKey ? character.toUpper().unicode() : 0;
        const TShiftState modifiers = character.isUpper() ? ssShift : TShiftState();
        Keyboard(true, key, character, modifiers);
        Keyboard(false, key, {}, modifiers);
    }
}

void TScriptDesktop::Key(int key, TShiftState modifiers) {
    KeyDown(key, modifiers);
    KeyUp(key, modifiers);
}

void TScriptDesktop::KeyDown(int key, TShiftState modifiers) {
    Keyboard(true, key, TextOf(key, modifiers), modifiers);
}

void TScriptDesktop::KeyUp(int key, TShiftState modifiers) {
    Keyboard(false, key, {}, modifiers);
}

void TScriptDesktop::Compose(const QString& text) {
    Compose({.Text = text, .Caret = int(text.size())});
}

void TScriptDesktop::Compose(const TComposedText& news) {
    Composed_ = news.Text;
    QueueComposedText(news);
    Handle();
}

void TScriptDesktop::FinishComposing() {
    const QString composed = std::exchange(Composed_, {});
    if (InputMethodAnswers)
        QueueComposedText({.Typed = composed});
}

void TScriptDesktop::Activate(HWND topLevel) {
    Active_ = topLevel;
    QueueActivation(topLevel);
    Handle();
}

void TScriptDesktop::MoveWindow(HWND topLevel, const TRect& surfaceRect, TSizeState state) {
    QueueMovedWindow(topLevel, surfaceRect, state);
    Handle();
}

void TScriptDesktop::StartFrameDrag(HWND topLevel) {
    QueueFrameDrag(topLevel);
    Handle();
}

void TScriptDesktop::CloseWindow(HWND topLevel) {
    QueueClose(topLevel);
    Handle();
}

void TScriptDesktop::ChooseMenu(HWND topLevel, const QStringList& captions) {
    QString reason;
    const int item = FindItem(MenuBars_[topLevel], captions, reason);
    if (item == 0)
        Fail(reason);
    QueueMenuChoice(topLevel, item);
    Handle();
}

void TScriptDesktop::Answer(int button, std::function<void()> meanwhile) {
    BoxAnswers_.push_back({button, std::move(meanwhile)});
}

void TScriptDesktop::AnswerFile(const QStringList& fileNames, int filterIndex) {
    FileAnswers_.push_back({fileNames, filterIndex});
}

void TScriptDesktop::AnswerColor(std::optional<quint32> color) {
    ColorAnswers_.push_back(color);
}

void TScriptDesktop::AnswerPopup(const QStringList& captions) {
    PopupAnswers_.push_back(captions);
}

QImage TScriptDesktop::Picture(HWND topLevel) const {
    const TRect surface = SurfaceRect(topLevel);
    const QSize size(surface.Width(), surface.Height());
    const QImage shown = Shown_.value(topLevel);
    return shown.size() == size ? shown : shown.copy({{0, 0}, size}); // it has shrunk and shows less
}

QColor TScriptDesktop::Pixel(HWND window, TPoint point) const {
    const HWND topLevel = TopLevelWindow(window);
    const TPoint onSurface = ClientToScreen(window, point) - SurfaceRect(topLevel).TopLeft();
    return Picture(topLevel).pixelColor(onSurface);
}

void TScriptDesktop::Save(HWND topLevel, const QString& fileName) const {
    if (!Picture(topLevel).save(fileName, "PNG"))
        ADD_FAILURE() << "Can't save " << fileName.toStdString();
}

void TScriptDesktop::Reset() {
    if (!Steps_.empty())
        ADD_FAILURE() << Steps_.size() << " steps of the script have not run";
    if (!BoxAnswers_.empty() || !FileAnswers_.empty() || !ColorAnswers_.empty() || !PopupAnswers_.empty())
        ADD_FAILURE() << "Dialogs that answers are ready for did not come";
    const auto time = Clock; // goes on, as windows may live on
    const auto shown = std::move(Shown_);
    const auto menuBars = std::move(MenuBars_);
    const auto windows = std::move(Windows);
    const HWND active = Active_;
    const int pointer = Pointer;
    *this = {};
    Clock = time;
    Shown_ = shown;
    MenuBars_ = menuBars;
    Windows = windows;
    Active_ = active;
    Pointer = pointer;
}

void TScriptDesktop::WindowCreated(HWND window) {
    Windows.push_back(window);
}

void TScriptDesktop::WindowDestroyed(HWND window) {
    std::erase(Windows, window);
    Shown_.remove(window);
    MenuBars_.erase(window);
}

void TScriptDesktop::WindowChanged(HWND window) {
    if (!WindowShown(window))
        Shown_.remove(window);
}

void TScriptDesktop::Present(HWND window, const QRegion& changed) {
    const TRect surface = SurfaceRect(window);
    QImage& shown = Shown_[window];
    if (shown.isNull() || shown.size() != QSize(surface.Width(), surface.Height())) {
        shown = InPoints(ComposedPicture(window));
        return;
    }
    QPainter painter(&shown);
    for (const QRect& part : changed)
        painter.drawImage(part.topLeft(), InPoints(ComposedPicture(window, TRect::From(part))));
}

void TScriptDesktop::ActivateWindow(HWND window) {
    Active_ = FramedWindow(window);
}

void TScriptDesktop::SetMenuBar(HWND window, const std::vector<TMenuEntry>& items) {
    MenuBars_[window] = items;
}

void TScriptDesktop::OpenMenu(HWND window, int item) {
    const auto& bar = MenuBars_[window];
    const auto entry = std::ranges::find(bar, item, &TMenuEntry::Id);
    if (entry == bar.end())
        return;
    if (const int chosen = PopupMenu(window, {}, entry->Items))
        QueueMenuChoice(window, chosen);
}

void TScriptDesktop::WaitForInput(int milliseconds) {
    if (milliseconds == 0)
        return;
    if (Steps_.empty()) {
        if (milliseconds < 0)
            Fail("The program waits, and nothing will ever come");
        Clock.Advance(milliseconds);
        Idle_ += milliseconds;
        if (Idle_ > LongestIdle)
            Fail("The program waits, and only its own timers come");
        return;
    }
    Idle_ = 0;
    TStep& next = Steps_.front();
    if (next.Pause > 0) {
        const int jump = milliseconds < 0 ? next.Pause : std::min(next.Pause, milliseconds);
        Clock.Advance(jump);
        next.Pause -= jump;
        if (next.Pause == 0)
            Steps_.pop_front();
        return;
    }
    const auto step = std::move(next.Run);
    Steps_.pop_front();
    const bool inStep = std::exchange(InStep_, true);
    step();
    InStep_ = inStep;
}

// What the program goes through when any menu or dialog appears.
void TScriptDesktop::Interrupt() {
    InterruptInput();
    Process();
}

int TScriptDesktop::PopupMenu(HWND, TPoint, const std::vector<TMenuEntry>& items) {
    Popups.push_back(items);
    Interrupt();
    if (PopupAnswers_.empty())
        return 0;
    const QStringList captions = PopupAnswers_.front();
    PopupAnswers_.pop_front();
    QString reason;
    const int item = captions.isEmpty() ? 0 : FindItem(items, captions, reason);
    if (!reason.isEmpty())
        Fail(reason);
    return item;
}

int TScriptDesktop::MessageBox(const QString& text, const QString& caption, quint32 flags) {
    MessageBoxes.push_back({text, caption, flags});
    if (BoxAnswers_.empty())
        Fail(QStringLiteral("No answer is ready for the message box \"%1\"").arg(text));
    const TBoxAnswer answer = std::move(BoxAnswers_.front());
    BoxAnswers_.pop_front();
    const bool inStep = std::exchange(InStep_, false);
    Interrupt();
    if (answer.Meanwhile)
        answer.Meanwhile();
    InStep_ = inStep;
    return answer.Button;
}

TFileDialogAnswer TScriptDesktop::FileDialog(const TFileDialogRequest& request) {
    FileDialogs.push_back(request);
    if (FileAnswers_.empty())
        Fail(QStringLiteral("No answer is ready for the file dialog \"%1\"").arg(request.Title));
    const TFileDialogAnswer answer = FileAnswers_.front();
    FileAnswers_.pop_front();
    Interrupt();
    return answer;
}

std::optional<quint32> TScriptDesktop::ColorDialog(quint32) {
    ++ColorDialogs;
    if (ColorAnswers_.empty())
        Fail("No answer is ready for the colour dialog");
    const auto answer = ColorAnswers_.front();
    ColorAnswers_.pop_front();
    Interrupt();
    return answer;
}

void TScriptDesktop::SetPointer(int cursor, const QImage&, TPoint) {
    Pointer = cursor;
}
