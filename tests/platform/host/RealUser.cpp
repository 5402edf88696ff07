#include "RealUser.h"

#include "Overlays.h"

#include <QDeadlineTimer>
#include <QProcess>
#include <QScreen>
#include <QTemporaryDir>
#include <QWindow>
#include <gtest/gtest.h>

static void Xdotool(const QStringList& arguments) {
    if (QProcess::execute("xdotool", arguments) != 0)
        ADD_FAILURE() << "xdotool " << arguments.join(' ').toStdString();
}

void Click(TPoint point) {
    Xdotool({"mousemove", QString::number(point.X), QString::number(point.Y), "click", "1"});
}

void PressButton(TPoint point) {
    Xdotool({"mousemove", QString::number(point.X), QString::number(point.Y), "mousedown", "1"});
}

void MoveMouse(TPoint point) {
    Xdotool({"mousemove", QString::number(point.X), QString::number(point.Y)});
}

void ReleaseButton() {
    Xdotool({"mouseup", "1"});
}

void Type(const QString& text) {
    Xdotool({"type", text});
}

void Key(const QString& name) {
    Keys({name});
}

void Keys(const QStringList& names) {
    Xdotool(QStringList("key") + names);
}

void HoldKey(const QString& name, bool down) {
    Xdotool({down ? "keydown" : "keyup", name});
}

QString AskWindowManager(const QStringList& question) {
    QProcess xdotool;
    xdotool.start("xdotool", question);
    xdotool.waitForFinished(-1);
    return xdotool.readAllStandardOutput().trimmed();
}

bool StartedWith(const char* variable, const QString& value) {
    if (qEnvironmentVariableIsSet(variable))
        return true;
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    QProcess program;
    QProcessEnvironment surroundings = QProcessEnvironment::systemEnvironment();
    surroundings.insert(variable, value);
    program.setProcessEnvironment(surroundings);
    program.start(QCoreApplication::applicationFilePath(),
                  {QString("--gtest_filter=%1.%2").arg(test.test_suite_name(), test.name())});
    EXPECT_TRUE(program.waitForFinished(-1));
    EXPECT_EQ(program.exitCode(), 0) << program.readAllStandardOutput().toStdString();
    return false;
}

bool RunUntil(const std::function<bool()>& holds) {
    const QDeadlineTimer end(60'000); // for a busy machine
    while (!holds()) {
        if (end.hasExpired())
            return false;
        WaitMessage(10);
        DispatchWaitingMessages();
    }
    return true;
}

void RunFor(int milliseconds) {
    const QDeadlineTimer end(milliseconds);
    RunUntil([&] { return end.hasExpired(); });
}

void RunUntilActive(HWND topLevel) {
    RunUntilShown(topLevel);
    EXPECT_TRUE(RunUntil([=] {
        const auto* active = dynamic_cast<const THostWindow*>(QApplication::activeWindow());
        return active && active->Window() == topLevel && GetActiveWindow() == topLevel;
    }));
}

void RunUntilShown(HWND topLevel) {
    DispatchWaitingMessages();
    EXPECT_TRUE(RunUntil([=] {
        const QRect place = SurfaceRect(topLevel);
        const QPixmap shown = QGuiApplication::primaryScreen()->grabWindow(0, place.x(), place.y(),
                                                                           place.width(), place.height());
        return shown.toImage().convertToFormat(QImage::Format_RGB32) == ComposedPicture(topLevel);
    }));
}

bool MenuOrDialogWaits() {
    const QWidget* menu = QApplication::activePopupWidget();
    const QWidget* opened = menu ? menu : QApplication::activeModalWidget();
    return opened && opened->windowHandle()->isExposed() && (menu || opened->isActiveWindow());
}

TMenuEntry MenuItem(int id, const QString& caption) {
    TMenuEntry entry;
    entry.Id = id;
    entry.Caption = caption;
    return entry;
}

QImage Screenshot() {
    return QGuiApplication::primaryScreen()->grabWindow(0).toImage().convertToFormat(QImage::Format_RGB32);
}

QImage ScreenshotByOthers() {
    const QTemporaryDir folder;
    const QString file = folder.filePath("screen.png");
    QProcess::execute(QCoreApplication::applicationFilePath(), {"--screenshot", file});
    return QImage(file).convertToFormat(QImage::Format_RGB32);
}

void TRealWindow::WndProc(TMessage& message) {
    if (message.Msg == WM_ERASEBKGND) {
        TCanvas canvas(*message.Context);
        canvas.Brush.SetColor(Color_);
        canvas.FillRect(GetClientRect(Handle));
        message.Result = 1;
    } else if (message.Msg == WM_PAINT) { // something that no scaling and no shift leaves as it is
        TCanvas canvas(*message.Context);
        for (int i = 0; i < 40; i += 2)
            canvas.SetPixel(i, i / 2, clRed);
    }
    if (OnMessage)
        OnMessage(message);
}
