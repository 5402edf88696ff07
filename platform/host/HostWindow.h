#pragma once

#include "Desktop.h"
#include "HostInput.h"

#include <QMenuBar>
#include <QTimer>
#include <QWidget>

#include <functional>

// Passes on a change that the desktop reports. While the desktop still does what the program has asked for,
// its reports are out of date: they are held back until it has settled.
class TDesktopNews {
public:
    explicit TDesktopNews(std::function<void()> tell);

    void ProgramAsks() { Settling_.start(); }
    bool Settled() const { return !Settling_.isActive(); }
    void Came();

private:
    std::function<void()> Tell_;
    QTimer Settling_;
    bool HeldBack_ = false;
};

// Shows the picture of a top-level window and takes the mouse and the keys that belong to it.
class TPictureView : public QWidget {
public:
    TPictureView(QWidget* parent, HWND window, THostInput& input);

    std::function<TPoint()> Corner; // on the screen
    void ShowChanges(const QRegion& changed);

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override { Input_.Mouse(Window_, Corner(), *event); }
    void mouseReleaseEvent(QMouseEvent* event) override { Input_.Mouse(Window_, Corner(), *event); }
    void mouseDoubleClickEvent(QMouseEvent* event) override { Input_.Mouse(Window_, Corner(), *event); }
    void mouseMoveEvent(QMouseEvent* event) override { Input_.Mouse(Window_, Corner(), *event); }
    void wheelEvent(QWheelEvent* event) override { Input_.Wheel(Window_, Corner(), *event); }
    void leaveEvent(QEvent*) override { Input_.Leave(); }
    void keyPressEvent(QKeyEvent* event) override { Input_.Key(*event); }
    void keyReleaseEvent(QKeyEvent* event) override { Input_.Key(*event); }
    void inputMethodEvent(QInputMethodEvent* event) override { Input_.Composed(*event); }
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;
    bool focusNextPrevChild(bool) override { return false; } // Tab is a key like any other

private:
    bool IsScaled() const; // the window shows more or fewer pixels than the picture has

    HWND Window_;
    THostInput& Input_;
};

// Marks the chosen item while the menu bar has the focus: some styles do so only while its menu is open.
class THostMenuBar : public QMenuBar {
public:
    using QMenuBar::QMenuBar;

protected:
    void initStyleOption(QStyleOptionMenuItem* option, const QAction* action) const override;
};

// A top-level window on the real desktop: the menu bar and the picture below it.
class THostWindow : public QWidget {
public:
    THostWindow(HWND window, THostInput& input);

    HWND Window() const { return Window_; }
    void Place();                          // where the program wants it
    void FollowScale();                    // of the screen, which may have changed
    void Change(const THostWindow* owner); // text, icon, frame, shape, whether enabled and shown
    void SetCovered(bool covered);         // hides it while it would lie above windows that belong in front
    void Present(const QRegion& changed);
    void SetMenu(const std::vector<TMenuEntry>& items);
    void OpenMenu(int item);
    void SetPointer(const QCursor& cursor) { View_.setCursor(cursor); }
    bool IsOpenPopup() const;

protected:
    bool eventFilter(QObject* menuBar, QEvent* event) override;
    void moveEvent(QMoveEvent*) override { MovedOrSized(); }
    void resizeEvent(QResizeEvent* event) override;
    void changeEvent(QEvent* event) override;
    void closeEvent(QCloseEvent* event) override;
    void mousePressEvent(QMouseEvent*) override;

private:
    void LimitSize(QSize size);
    int MenuHeight() const;
    TPoint PictureCorner() const;
    void MovedOrSized();
    void TellPlace();
    void WaitUntilExposed();
    bool TakesKeyFromMenuBar(QEvent* event);

    HWND Window_;
    THostInput& Input_;
    THostMenuBar Menu_;
    TPictureView View_;
    TDesktopNews PlaceNews_;
    QTimer FrameDrag_; // runs while the user moves or sizes the window
    qint64 Icon_ = 0;  // the one that is shown
    qreal Scale_ = devicePixelRatio();
    bool Appearing_ = false;
    bool Covered_ = false;
};
