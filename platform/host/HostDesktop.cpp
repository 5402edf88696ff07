#include "HostDesktop.h"

#include "Cursors.h"
#include "Exceptions.h"
#include "FileNames.h"
#include "HostClipboard.h"
#include "HostDialogs.h"
#include "HostMenus.h"
#include "MessageQueue.h"
#include "Metrics.h"
#include "WindowTree.h"

#include <QDesktopServices>
#include <QFileInfo>
#include <QMenu>
#include <QScreen>
#include <QWindow>

#include <cmath>

// Wayland lets no program place its windows, so X11 is preferred.
THostDesktop::TPlatform::TPlatform() {
    if (qEnvironmentVariableIsSet("WAYLAND_DISPLAY") && !qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "xcb;wayland");
}

THostDesktop::THostDesktop(int& argc, char** argv)
    : Application_(argc, argv), ActivationNews_([this] { TellActivation(); }) {
    Application_.installNativeEventFilter(&Input_);
    Application_.installEventFilter(&KeyWatch_);
    Input_.OnPress = [this](HWND window) { FollowPress(window); };
    QApplication::setQuitOnLastWindowClosed(false); // the program has its own loop and its own end
    QObject::connect(&Application_, &QGuiApplication::focusWindowChanged, &Listener_, [this] {
        CoverDropDowns();
        ActivationNews_.Came();
    });

    const auto changed = [this] { ScreensChanged_ = true; };
    const auto watch = [this, changed](const QScreen* screen) {
        QObject::connect(screen, &QScreen::geometryChanged, &Listener_, changed);
        QObject::connect(screen, &QScreen::availableGeometryChanged, &Listener_, changed);
        QObject::connect(screen, &QScreen::logicalDotsPerInchChanged, &Listener_, changed);
    };
    for (const QScreen* screen : QGuiApplication::screens())
        watch(screen);
    QObject::connect(&Application_, &QGuiApplication::screenAdded, &Listener_,
                     [changed, watch](const QScreen* screen) {
                         watch(screen);
                         changed();
                     });
    QObject::connect(&Application_, &QGuiApplication::screenRemoved, &Listener_, changed);
    QObject::connect(&Application_, &QGuiApplication::primaryScreenChanged, &Listener_, changed);
    ReadScreens();
}

THostDesktop::~THostDesktop() = default;

// The highest density of all screens, rounded up. Qt scales the picture down where a screen has fewer pixels.
static int FinestDensity() {
    double ratio = 1;
    for (const QScreen* screen : QGuiApplication::screens())
        ratio = std::max(ratio, screen->devicePixelRatio());
    return std::min(int(std::ceil(ratio)), MaxDensity);
}

void THostDesktop::ReadScreens() {
    TSystemMetrics metrics = Metrics();
    metrics.Monitors.clear();
    for (const QScreen* screen : QGuiApplication::screens())
        metrics.Monitors.push_back(
            {TRect::From(screen->geometry()), TRect::From(screen->availableGeometry())});
    ChangeScreenDensity(FinestDensity()); // first, for what is painted anew when the metrics change
    SetMetrics(metrics);
    for (const auto& [number, window] : Windows_)
        window->FollowScale();
}

THostWindow* THostDesktop::Find(HWND window) const {
    const auto found = Windows_.find(window);
    return found == Windows_.end() ? nullptr : found->second.get();
}

void THostDesktop::WindowCreated(HWND window) {
    auto made = std::make_unique<THostWindow>(window, Input_);
    made->SetPointer(Pointer_);
    made->Place();
    made->Change(Find(FramedWindow(GetOwner(window))));
    Windows_[window] = std::move(made);
}

// Keeps the hidden window until X knows that it has gone: the keys that X sends to it meanwhile are passed on
// to the program.
void THostDesktop::WindowDestroyed(HWND window) {
    if (auto gone = Windows_.extract(window)) {
        gone.mapped()->hide();
        Gone_.push_back(std::move(gone.mapped()));
    }
}

void THostDesktop::WindowPlaced(HWND window) {
    if (THostWindow* found = Find(window))
        found->Place();
}

void THostDesktop::WindowChanged(HWND window) {
    if (THostWindow* found = Find(window))
        found->Change(Find(FramedWindow(GetOwner(window))));
}

void THostDesktop::Present(HWND window, const QRegion& changed) {
    if (THostWindow* found = Find(window))
        found->Present(changed);
}

// Lets the popup in front grab the mouse, as any press outside closes it. Window managers don't report
// presses on a frame, on the desktop or on another program's window when these leave our window active.
void THostDesktop::LetPopupHoldMouse() {
    HWND front = NoWindow;
    for (const HWND window : ChildWindows(NoWindow))
        if (const THostWindow* found = Find(window); found && found->IsOpenPopup())
            front = window;
    if (auto* pressed = dynamic_cast<TPictureView*>(QWidget::mouseGrabber())) {
        if (QGuiApplication::mouseButtons() == Qt::NoButton)
            pressed->releaseMouse();
        else if (front == NoWindow) // keeps the mouse for the press that has closed the popup
            front = static_cast<THostWindow*>(pressed->window())->Window();
    }
    const HWND before = std::exchange(MouseHolder_, front);
    if (before == front)
        return;
    if (const THostWindow* found = Find(before))
        found->windowHandle()->setMouseGrabEnabled(false);
    if (front != NoWindow)
        Find(front)->windowHandle()->setMouseGrabEnabled(true);
}

// The window may be active now, but not for long, when another one has just been asked for.
void THostDesktop::ActivateWindow(HWND window) {
    THostWindow* found = Find(window);
    THostWindow* framed = Find(FramedWindow(window));
    if (!found || !framed || !framed->isVisible())
        return;
    if (!framed->isActiveWindow() || !ActivationNews_.Settled()) {
        ActivationNews_.ProgramAsks();
        framed->raise();
        framed->activateWindow();
    }
    found->raise();
}

// Activates a pressed window. Qt does so only for a window that it takes for inactive: after quick presses in
// two windows, it doesn't know yet that the first one has become active.
void THostDesktop::FollowPress(HWND window) {
    const TWindowParams& params = WindowParams(window);
    if (params.NoActivate || params.DropsDown || !params.Enabled || std::exchange(Pressed_, window) == window)
        return;
    ActivationNews_.ProgramAsks();
    Find(window)->activateWindow();
}

// Shows drop-down windows only while the window to which they belong is active: the desktop has them above
// all other windows, even dialogs and those of other programs.
void THostDesktop::CoverDropDowns() {
    const auto* active = dynamic_cast<const THostWindow*>(QApplication::activeWindow());
    for (const auto& [number, window] : Windows_)
        if (WindowParams(number).DropsDown)
            window->SetCovered(!active || active->Window() != FramedWindow(number));
}

void THostDesktop::TellActivation() {
    const QWidget* active = QApplication::activeWindow();
    const HWND last = LastActiveWindow(); // may drop down from the one that the desktop calls active
    if (const auto* ours = dynamic_cast<const THostWindow*>(active))
        QueueActivation(FramedWindow(last) == ours->Window() ? last : ours->Window());
    else if (!active) // nor is a dialog that the program has opened
        QueueActivation(NoWindow);
    Input_.Wake();
}

void THostDesktop::SetMenuBar(HWND window, const std::vector<TMenuEntry>& items) {
    if (THostWindow* found = Find(window))
        found->SetMenu(items);
}

void THostDesktop::OpenMenu(HWND window, int item) {
    if (THostWindow* found = Find(window))
        found->OpenMenu(item);
}

void THostDesktop::WaitForInput(int milliseconds) {
    Input_.TellMissedRelease();
    if (!Gone_.empty()) {
        QGuiApplication::sync();
        Gone_.clear();
    }
    if (milliseconds == 0) {
        QCoreApplication::processEvents();
    } else if (!Input_.TakeNews()) { // nothing was queued since the last call
        Input_.LookForTypingPlace();
        QTimer end;
        end.setTimerType(Qt::PreciseTimer);
        end.setSingleShot(true);
        if (milliseconds > 0)
            end.start(milliseconds);
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    }
    Input_.AllHasCome();
    Input_.TakeNews();
    LetPopupHoldMouse();
    if (std::exchange(ScreensChanged_, false))
        DespiteErrors([this] { ReadScreens(); });
}

int THostDesktop::PopupMenu(HWND, TPoint screenPoint, const std::vector<TMenuEntry>& items) {
    int chosen = 0;
    QMenu menu;
    FillMenu(menu, items, [&](int item) { chosen = item; });
    std::vector<TKeyInput> keys = InterruptInput();
    const auto type = [&] {
        for (const TKeyInput& key : TypeIntoMenu(std::exchange(keys, {})))
            QueueKeyInput(key);
    };
    QTimer::singleShot(0, &menu, type);
    RunNative(menu, [&] { menu.exec(screenPoint); });
    type(); // if the menu has closed before the timer
    return chosen;
}

int THostDesktop::MessageBox(const QString& text, const QString& caption, quint32 flags) {
    return ShowMessageBox(Find(FramedWindow(GetActiveWindow())), text, caption, flags);
}

TFileDialogAnswer THostDesktop::FileDialog(const TFileDialogRequest& request) {
    return AskForFiles(Find(FramedWindow(GetActiveWindow())), request);
}

std::optional<quint32> THostDesktop::ColorDialog(quint32 color) {
    return AskForColor(Find(FramedWindow(GetActiveWindow())), color);
}

TClipboardContent THostDesktop::Clipboard() {
    return ReadClipboard();
}

QString THostDesktop::ClipboardText() {
    return ReadClipboardText();
}

void THostDesktop::SetClipboard(const TClipboardContent& content) {
    WriteClipboard(content);
}

std::optional<QUrl> CheckedLink(const QString& link) {
    const QString text = link.trimmed();
    const QFileInfo file(NativeFileName(text));
    if (file.exists())
        return QUrl::fromLocalFile(file.absoluteFilePath());
    const QUrl url(text.startsWith("www.", Qt::CaseInsensitive) ? "http://" + text : text, QUrl::StrictMode);
    const bool web = (url.scheme() == "http" || url.scheme() == "https") && !url.host().isEmpty();
    const bool local = url.isLocalFile() && QFileInfo::exists(url.toLocalFile());
    const bool mail = url.scheme() == "mailto" && !url.path().isEmpty();
    return url.isValid() && (web || mail || local) ? std::optional(url) : std::nullopt;
}

void THostDesktop::OpenLink(const QString& link) {
    const auto url = CheckedLink(link);
    if (url && !QDesktopServices::openUrl(*url))
        throw EInvalidOperation(
            QStringLiteral("No program was found that opens %1.").arg(url->toDisplayString()));
}

static QCursor PointerShape(int cursor, const QImage& image, TPoint hotSpot) {
    static const std::map<int, Qt::CursorShape> shapes = {
        {crNone, Qt::BlankCursor},      {crCross, Qt::CrossCursor},
        {crIBeam, Qt::IBeamCursor},     {crSizeNESW, Qt::SizeBDiagCursor},
        {crSizeNS, Qt::SizeVerCursor},  {crSizeNWSE, Qt::SizeFDiagCursor},
        {crSizeWE, Qt::SizeHorCursor},  {crHourGlass, Qt::WaitCursor},
        {crDrag, Qt::DragMoveCursor},   {crNoDrop, Qt::ForbiddenCursor},
        {crHSplit, Qt::SplitHCursor},   {crVSplit, Qt::SplitVCursor},
        {crHelp, Qt::WhatsThisCursor},  {crHandPoint, Qt::PointingHandCursor},
        {crSizeAll, Qt::SizeAllCursor},
    };
    if (!image.isNull())
        return QCursor(QPixmap::fromImage(image), hotSpot.X, hotSpot.Y);
    const auto shape = shapes.find(cursor);
    return shape == shapes.end() ? Qt::ArrowCursor : shape->second;
}

void THostDesktop::SetPointer(int cursor, const QImage& image, TPoint hotSpot) {
    Pointer_ = PointerShape(cursor, image, hotSpot);
    for (const auto& [number, window] : Windows_)
        window->SetPointer(Pointer_);
}

TPoint THostDesktop::PointerPlace() {
    const QPoint place = QCursor::pos();
    return {place.x(), place.y()};
}
