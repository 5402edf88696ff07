#include "HostWindow.h"

#include "HostMenus.h"
#include "MessageQueue.h"
#include "Overlays.h"
#include "SizeLimits.h"
#include "Surface.h"
#include "WindowTree.h"

#include <QApplication>
#include <QBackingStore>
#include <QCloseEvent>
#include <QDeadlineTimer>
#include <QPainter>
#include <QScreen>
#include <QStyleOption>
#include <QThread>
#include <QWindow>

namespace {

constexpr int SettleTime = 300;     // milliseconds for the desktop to do what the program has asked
constexpr int FrameDragPause = 500; // after which the next move counts as a new drag
constexpr int LongestExposure = 1000;

bool Sizeable(TWindowFrame frame) {
    return frame == TWindowFrame::Sizeable || frame == TWindowFrame::SizeToolWin;
}

Qt::WindowFlags Flags(const TWindowParams& params) {
    Qt::WindowFlags flags = Qt::Window;
    switch (params.Frame) {
    case TWindowFrame::None: // a popup is placed and stacked by us alone
        flags = (params.NoActivate || params.DropsDown ? Qt::ToolTip : Qt::Window) | Qt::FramelessWindowHint;
        break;
    case TWindowFrame::Dialog:
        flags = Qt::Dialog;
        break;
    case TWindowFrame::ToolWindow:
    case TWindowFrame::SizeToolWin:
        flags = Qt::Tool;
        break;
    default:
        break;
    }
    if (params.Frame != TWindowFrame::None) {
        flags |= Qt::CustomizeWindowHint | Qt::WindowTitleHint;
        if (params.SystemMenu)
            flags |= Qt::WindowSystemMenuHint | Qt::WindowCloseButtonHint;
        const bool fullFrame = params.Frame == TWindowFrame::Single || params.Frame == TWindowFrame::Sizeable;
        const bool allButtons = params.SystemMenu && fullFrame;
        flags.setFlag(Qt::WindowMinimizeButtonHint, allButtons && params.MinimizeBox);
        flags.setFlag(Qt::WindowMaximizeButtonHint, allButtons && params.MaximizeBox);
    }
    flags.setFlag(Qt::WindowStaysOnTopHint, params.StayOnTop);
    flags.setFlag(Qt::WindowDoesNotAcceptFocus, params.NoActivate);
    flags.setFlag(Qt::WindowTransparentForInput, params.MouseTransparent);
    return flags;
}

} // namespace

TDesktopNews::TDesktopNews(std::function<void()> tell) : Tell_(std::move(tell)) {
    Settling_.setSingleShot(true);
    Settling_.setInterval(SettleTime);
    QObject::connect(&Settling_, &QTimer::timeout, [this] {
        if (std::exchange(HeldBack_, false))
            Tell_();
    });
}

void TDesktopNews::Came() {
    if (Settled())
        Tell_();
    else
        HeldBack_ = true;
}

TPictureView::TPictureView(QWidget* parent, HWND window, THostInput& input)
    : QWidget(parent), Window_(window), Input_(input) {
    setMouseTracking(true);
    setFocusPolicy(Qt::StrongFocus);
    setAttribute(Qt::WA_OpaquePaintEvent);
    setAttribute(Qt::WA_InputMethodEnabled); // inputMethodQuery() tells where text can be typed
}

bool TPictureView::event(QEvent* event) {
    // All keys are the program's, before any shortcut of Qt's. Only Alt by itself also leads to the menu bar.
    if (event->type() == QEvent::ShortcutOverride && static_cast<QKeyEvent*>(event)->key() != Qt::Key_Alt) {
        event->accept();
        return true;
    }
    return QWidget::event(event);
}

QVariant TPictureView::inputMethodQuery(Qt::InputMethodQuery query) const {
    const QVariant answer = Input_.Answer(query, Corner());
    return answer.isValid() ? answer : QWidget::inputMethodQuery(query);
}

// Where the picture is scaled, a change also shows in the pixels around it.
void TPictureView::ShowChanges(const QRegion& changed) {
    QRegion touched = changed;
    if (IsScaled())
        for (const QRect& rect : changed)
            touched += rect.adjusted(-1, -1, 1, 1);
    repaint(touched);
}

bool TPictureView::IsScaled() const {
    return devicePixelRatio() != ScreenDensity();
}

void TPictureView::paintEvent(QPaintEvent* event) {
    QPainter painter(this);
    const TRect surface = SurfaceRect(Window_);
    const QRect picture(0, 0, surface.Width(), surface.Height());
    const bool scaled = IsScaled();
    for (const QRect& beside : scaled ? event->region() : event->region() - picture)
        painter.fillRect(beside, palette().window());
    painter.setRenderHint(QPainter::SmoothPixmapTransform, scaled);
    for (const QRect& part : scaled ? picture : event->region() & picture) // scaled parts would show seams
        DrawComposedPicture(painter, Window_, TRect::From(part));
}

void THostMenuBar::initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const {
    QMenuBar::initStyleOption(option, action);
    if (hasFocus() && option->state.testFlag(QStyle::State_Selected))
        option->state |= QStyle::State_Sunken;
}

THostWindow::THostWindow(HWND window, THostInput& input)
    : QWidget(nullptr, Flags(WindowParams(window))), Window_(window), Input_(input), Menu_(this),
      View_(this, window, input), PlaceNews_([this] { TellPlace(); }) {
    Menu_.setNativeMenuBar(false); // in the window, not at the edge of the screen
    Menu_.hide();
    Menu_.installEventFilter(this);
    View_.Corner = [this] { return PictureCorner(); };
    setFocusProxy(&View_);
    FrameDrag_.setSingleShot(true);
    FrameDrag_.setInterval(FrameDragPause);
    winId(); // makes the real window
}

int THostWindow::MenuHeight() const {
    return Menu_.isHidden() ? 0 : Menu_.heightForWidth(width());
}

TPoint THostWindow::PictureCorner() const {
    if (!PlaceNews_.Settled())
        return SurfaceRect(Window_).TopLeft();
    const QPoint corner = View_.mapToGlobal(QPoint(0, 0));
    return {corner.x(), corner.y()};
}

void THostWindow::Place() {
    PlaceNews_.ProgramAsks();
    const TSizeState state = WindowState(Window_);
    Qt::WindowStates states = windowState() & ~(Qt::WindowMinimized | Qt::WindowMaximized);
    if (state != SIZE_RESTORED)
        states |= state == SIZE_MINIMIZED ? Qt::WindowMinimized : Qt::WindowMaximized;
    setWindowState(states);
    if (state != SIZE_RESTORED)
        return; // the desktop decides about the place

    const TRect surface = SurfaceRect(Window_);
    const int menu = Menu_.isHidden() ? 0 : Menu_.heightForWidth(surface.Width());
    const QRect place(surface.Left, surface.Top - menu, surface.Width(), surface.Height() + menu);
    LimitSize(place.size());
    setGeometry(place);
}

// When the screen's scale changes, Qt keeps the window's size in pixels, and ignores a request for its old
// size in points. So the window gets another size first.
void THostWindow::FollowScale() {
    if (std::exchange(Scale_, devicePixelRatio()) == devicePixelRatio())
        return;
    PlaceNews_.ProgramAsks();
    setMinimumSize(0, 0);
    setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
    setGeometry(geometry().adjusted(1, 0, 2, 0));
    Place();
    backingStore()->resize({1, 1}); // it would keep the number of pixels, too
    update();
    if (!isVisible() || isMinimized() || isMaximized())
        return;
    // Keeps the window on the screen, which may have fewer points now.
    const QRect area = screen()->availableGeometry(), inner = geometry();
    QRect outer = frameGeometry();
    const QMargins frame(inner.left() - outer.left(), inner.top() - outer.top(),
                         outer.right() - inner.right(), outer.bottom() - inner.bottom());
    outer.setSize(outer.size().boundedTo(area.size()));
    outer.moveBottomRight({std::min(outer.right(), area.right()), std::min(outer.bottom(), area.bottom())});
    outer.moveTopLeft({std::max(outer.left(), area.left()), std::max(outer.top(), area.top())});
    setGeometry(outer.marginsRemoved(frame));
}

// Converts the program's limits, which include the frame, to sizes without it but with the menu bar.
void THostWindow::LimitSize(QSize size) {
    const TWindowParams& params = WindowParams(Window_);
    const int width = size.width() - params.Bounds.Width();
    const int height = size.height() - params.Bounds.Height();
    TWindowPosition limits;
    SendMessage(Window_, {.Msg = WM_GETMINMAXINFO, .Position = &limits});
    const bool sizeable = Sizeable(params.Frame);
    const auto inside = [](int outer, int difference, int unlimited) {
        return outer > 0 ? std::clamp(outer + difference, 0, QWIDGETSIZE_MAX) : unlimited;
    };
    setMinimumSize(
        sizeable ? QSize(inside(limits.Bounds.Left, width, 0), inside(limits.Bounds.Top, height, 0)) : size);
    setMaximumSize(sizeable ? QSize(inside(limits.Bounds.Right, width, QWIDGETSIZE_MAX),
                                    inside(limits.Bounds.Bottom, height, QWIDGETSIZE_MAX))
                            : size);
}

void THostWindow::Change(const THostWindow* owner) {
    const TWindowParams& params = WindowParams(Window_);
    windowHandle()->setTransientParent(owner ? owner->windowHandle() : nullptr);
    if (const Qt::WindowFlags flags = Flags(params); windowFlags() != flags) {
        overrideWindowFlags(flags); // setWindowFlags would hide the window and make it anew
        windowHandle()->setFlags(flags);
    }
    setAttribute(Qt::WA_X11NetWmWindowTypeCombo, params.DropsDown); // refines the type set by the flags
    setWindowTitle(params.Text);
    if (std::exchange(Icon_, params.Icon.cacheKey()) != params.Icon.cacheKey())
        setWindowIcon(QPixmap::fromImage(params.Icon));
    Menu_.setAttribute(Qt::WA_TransparentForMouseEvents, !params.Enabled);
    if (const auto region = WindowRegion(Window_)) {
        const TPoint corner = params.Bounds.TopLeft() - SurfaceRect(Window_).TopLeft();
        setMask(region->translated(corner.X, corner.Y + MenuHeight()));
    } else {
        clearMask();
    }
    const bool appears = params.Visible && !Covered_ && !isVisible();
    if (appears)
        Place(); // some window managers move a window that they hide to where its frame was
    Appearing_ = Appearing_ || appears;
    // Qt sets this property for WA_ShowWithoutActivating, but only when the window is made.
    windowHandle()->setProperty("_q_showWithoutActivating", params.NoActivate || params.ShownInactive);
    setVisible(params.Visible && !Covered_);
}

void THostWindow::SetCovered(bool covered) {
    if (std::exchange(Covered_, covered) == covered || !WindowParams(Window_).Visible)
        return;
    setVisible(!covered);
    if (!covered)
        raise();
}

void THostWindow::Present(const QRegion& changed) {
    if (std::exchange(Appearing_, false))
        WaitUntilExposed();
    View_.ShowChanges(changed);
}

// What is painted before the desktop shows the window would be lost, should the program handle no messages
// for a while.
void THostWindow::WaitUntilExposed() {
    const bool onScreen = std::ranges::any_of(QGuiApplication::screens(), [this](const QScreen* screen) {
        return screen->geometry().intersects(geometry());
    });
    const QDeadlineTimer end(onScreen && !isMinimized() ? LongestExposure : 0);
    while (!windowHandle()->isExposed() && !end.hasExpired()) {
        QGuiApplication::processEvents();
        QThread::msleep(1);
    }
}

void THostWindow::SetMenu(const std::vector<TMenuEntry>& items) {
    FillMenu(Menu_, items, [this](int item) {
        QueueMenuChoice(Window_, item);
        Input_.Wake();
    });
    Menu_.setVisible(!items.empty());
}

// Marks the menu's first item, as when the menu bar itself gets the key.
void THostWindow::OpenMenu(int item) {
    const std::vector<TKeyInput> keys = InterruptInput();
    for (QAction* action : Menu_.actions()) {
        if (action->data().toInt() != item)
            continue;
        Menu_.setActiveAction(action);
        QKeyEvent down(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier);
        if (action->menu())
            QApplication::sendEvent(action->menu(), &down);
    }
    for (const TKeyInput& key : TypeIntoMenu(keys))
        QueueKeyInput(key);
}

// Alt by itself, or Esc in a menu, moves the focus to the menu bar. Keys with Alt or Ctrl go to the program
// there, too, and the focus back to the window: with Qt's own shortcuts it would stay at the menu bar.
bool THostWindow::TakesKeyFromMenuBar(QEvent* event) {
    if (event->type() != QEvent::ShortcutOverride && event->type() != QEvent::KeyPress)
        return false;
    const auto* key = static_cast<QKeyEvent*>(event);
    if (key->key() == Qt::Key_Alt || key->key() == Qt::Key_Control ||
        !(key->modifiers() & (Qt::AltModifier | Qt::ControlModifier)))
        return false;
    if (event->type() == QEvent::KeyPress)
        View_.setFocus(Qt::MenuBarFocusReason);
    QApplication::sendEvent(&View_, event);
    return true;
}

// A press on the menu bar counts as one on the frame, unless a window has captured the mouse: that gets it.
bool THostWindow::eventFilter(QObject*, QEvent* event) {
    if (TakesKeyFromMenuBar(event))
        return true;
    if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseButtonDblClick)
        return false;
    if (GetCapture() == NoWindow) {
        QueueFrameDrag(Window_);
        Input_.Wake();
        return false;
    }
    Input_.Mouse(Window_, PictureCorner() - TPoint{0, MenuHeight()}, *static_cast<QMouseEvent*>(event));
    return true;
}

void THostWindow::resizeEvent(QResizeEvent*) {
    const int menu = MenuHeight();
    Menu_.setGeometry(0, 0, width(), menu);
    View_.setGeometry(0, menu, width(), height() - menu);
    MovedOrSized();
}

void THostWindow::changeEvent(QEvent* event) {
    if (event->type() == QEvent::WindowStateChange)
        PlaceNews_.Came();
    // When the user comes back, he types in the window, not in the menu bar that he has left.
    if (event->type() == QEvent::ActivationChange && !isActiveWindow() && focusWidget() == &Menu_)
        View_.setFocus(Qt::MenuBarFocusReason);
    QWidget::changeEvent(event);
}

void THostWindow::closeEvent(QCloseEvent* event) {
    event->ignore(); // the program decides
    QueueClose(Window_);
    Input_.Wake();
}

bool THostWindow::IsOpenPopup() const {
    const TWindowParams& params = WindowParams(Window_);
    return params.Frame == TWindowFrame::None && (params.NoActivate || params.DropsDown) &&
           !params.MouseTransparent && isVisible() && windowHandle()->isExposed();
}

// An open popup gets all presses, see THostDesktop::LetPopupHoldMouse. One in another window of ours is
// passed on to that. One outside of all counts as a press on the frame from which the popup dropped down.
void THostWindow::mousePressEvent(QMouseEvent* event) {
    QWidget* pressed = QApplication::widgetAt(event->globalPosition().toPoint());
    if (pressed && pressed->window() != this) {
        QMouseEvent there(event->type(), pressed->mapFromGlobal(event->globalPosition()),
                          event->globalPosition(), event->button(), event->buttons(), event->modifiers());
        there.setTimestamp(event->timestamp());
        if (dynamic_cast<TPictureView*>(pressed))
            pressed->grabMouse(); // else the moves and the release are lost once the popup has closed
        QApplication::sendEvent(pressed, &there);
        return;
    }
    Input_.Leave();
    QueueFrameDrag(FramedWindow(Window_));
    Input_.Wake();
}

// The desktop reports no press on the frame, but a move or a new size shows that there was one.
void THostWindow::MovedOrSized() {
    if (PlaceNews_.Settled() && isActiveWindow()) {
        if (!FrameDrag_.isActive())
            QueueFrameDrag(Window_);
        FrameDrag_.start();
    }
    PlaceNews_.Came();
}

void THostWindow::TellPlace() {
    if (!isVisible())
        return;
    const TSizeState state = isMinimized() ? SIZE_MINIMIZED : isMaximized() ? SIZE_MAXIMIZED : SIZE_RESTORED;
    const QPoint corner = View_.mapToGlobal(QPoint(0, 0));
    QueueMovedWindow(Window_, TRect::Bounds(corner.x(), corner.y(), View_.width(), View_.height()), state);
    Input_.Wake();
}
