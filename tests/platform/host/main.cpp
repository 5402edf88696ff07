#include "RealUser.h"

#include <QProcess>
#include <QScreen>
#include <gtest/gtest.h>

static constexpr int AsLongAsItTakes = -1; // on a busy machine

// The tests need a real screen, and one of their own: they start an X server for it.
static void StartScreen(QProcess& server) {
    server.setStandardErrorFile(QProcess::nullDevice());
    server.start("Xvfb",
                 {"-displayfd", "1", "-screen", "0", "1280x1024x24", "-nolisten", "tcp", "-terminate"});
    if (!server.waitForStarted(AsLongAsItTakes) || !server.waitForReadyRead(AsLongAsItTakes))
        qFatal("Xvfb does not start");
    qputenv("DISPLAY", ":" + server.readLine().trimmed());
    qputenv("QT_QPA_PLATFORM", "xcb");
    qputenv("DBUS_SESSION_BUS_ADDRESS",
            "disabled:"); // one that is started for this screen would keep it open
}

// Some tests are about what a window manager does. It comes before the program, which looks for one.
static void StartWindowManager(QProcess& manager) {
    QProcessEnvironment surroundings = QProcessEnvironment::systemEnvironment();
    surroundings.insert("XDG_CONFIG_HOME", "/nonexistent"); // as it comes, not as the user has it
    manager.setProcessEnvironment(surroundings);
    manager.setStandardErrorFile(QProcess::nullDevice());
    manager.start("openbox", {"--startup", "echo ready"});
    if (!manager.waitForReadyRead(AsLongAsItTakes))
        qFatal("openbox does not start");
    // What comes while it starts it doesn't look at until more comes, so it has to react once.
    for (const char* desktops : {"2", "3"})
        do
            QProcess::execute("xdotool", {"set_num_desktops", desktops});
        while (AskWindowManager({"get_num_desktops"}) != desktops);
}

// What the desktop tells all programs, as the number of dots per inch, comes from a service.
static void StartSettings(QProcess& service) {
    service.setProcessChannelMode(QProcess::MergedChannels);
    service.start("xsettingsd", {"-c", qEnvironmentVariable("TEST_SETTINGS")});
    for (QByteArray told; !told.contains("ownership"); told += service.readAll())
        if (!service.waitForReadyRead(AsLongAsItTakes))
            qFatal("xsettingsd does not start");
}

static int SaveScreenshot(int argc, char** argv) {
    QGuiApplication application(argc, argv);
    return QGuiApplication::primaryScreen()->grabWindow(0).save(argv[2]) ? 0 : 1;
}

static THostDesktop* Made = nullptr;
THostDesktop& RealDesktop() {
    return *Made;
}

int main(int argc, char** argv) {
    if (argc == 3 && argv[1] == std::string_view("--screenshot"))
        return SaveScreenshot(argc, argv);
    testing::InitGoogleTest(&argc, argv);
    if (testing::GTEST_FLAG(list_tests))
        return RUN_ALL_TESTS();
    QProcess server;
    StartScreen(server);
    QProcess manager;
    if (qEnvironmentVariableIsSet("TEST_WINDOW_MANAGER"))
        StartWindowManager(manager);
    QProcess settings;
    if (qEnvironmentVariableIsSet("TEST_SETTINGS"))
        StartSettings(settings);
    int result = 0;
    {
        THostDesktop desktop(argc, argv);
        Made = &desktop;
        SetDesktop(&desktop);
        result = RUN_ALL_TESTS();
        SetDesktop(nullptr);
    }
    for (QProcess* client : {&manager, &settings}) {
        client->kill();
        client->waitForFinished();
    }
    server.waitForFinished(); // it ends with its last client
    return result;
}
