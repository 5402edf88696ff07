#include "HostDialogs.h"

#include "FileNames.h"
#include "Input.h"
#include "MessageQueue.h"

#include <QColorDialog>
#include <QFileDialog>
#include <QFileInfo>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QMessageBox>
#include <QPushButton>
#include <QRegularExpression>
#include <QTimer>
#include <QWindow>

#include <exception>

void RunNative(QWidget& menuOrDialog, const std::function<void()>& loop) {
    constexpr int Pause = 10;
    const bool ending = QuitPosted(); // a program that ends may still show a message
    bool busy = false;
    std::exception_ptr error;
    QTimer meanwhile;
    QObject::connect(&meanwhile, &QTimer::timeout, [&] {
        if (std::exchange(busy, true)) // a handler runs a loop of its own
            return;
        try {
            DispatchWaitingMessages();
        } catch (...) {
            error = std::current_exception();
        }
        busy = false;
        if (error || QuitPosted() != ending) {
            meanwhile.stop();
            menuOrDialog.hide();
        }
    });
    meanwhile.start(Pause);
    loop();
    meanwhile.stop();
    QGuiApplication::sync(); // while the menu or dialog exists, keys that X has sent to it reach the program
    if (error)
        std::rethrow_exception(error);
}

namespace {

// The owner is no parent, for the program may destroy it while the dialog is open.
int RunDialog(QDialog& dialog, QWidget* owner) {
    dialog.winId(); // makes the real window
    if (owner) {
        dialog.windowHandle()->setTransientParent(owner->windowHandle());
        dialog.adjustSize();
        dialog.move(owner->geometry().center() - dialog.rect().center());
    }
    InterruptInput();
    int answer = 0;
    RunNative(dialog, [&] { answer = dialog.exec(); });
    return answer;
}

// A letter presses its button at once. Qt's own box first shows the button pressed for a moment, and takes
// what is typed meanwhile.
class TMessageBox : public QMessageBox {
public:
    using QMessageBox::QMessageBox;

protected:
    void keyPressEvent(QKeyEvent* event) override {
        const QKeySequence letter(Qt::ALT | Qt::Key(event->key()));
        if (event->modifiers() == Qt::NoModifier)
            for (QAbstractButton* button : buttons())
                if (button->shortcut() == letter)
                    return button->click();
        QMessageBox::keyPressEvent(event);
    }
};

struct TBoxButton {
    QMessageBox::StandardButton Button;
    int Answer;
};

std::vector<TBoxButton> BoxButtons(quint32 flags) {
    switch (flags & 0xF) {
    case MB_OKCANCEL:
        return {{QMessageBox::Ok, IDOK}, {QMessageBox::Cancel, IDCANCEL}};
    case MB_ABORTRETRYIGNORE:
        return {
            {QMessageBox::Abort, IDABORT}, {QMessageBox::Retry, IDRETRY}, {QMessageBox::Ignore, IDIGNORE}};
    case MB_YESNOCANCEL:
        return {{QMessageBox::Yes, IDYES}, {QMessageBox::No, IDNO}, {QMessageBox::Cancel, IDCANCEL}};
    case MB_YESNO:
        return {{QMessageBox::Yes, IDYES}, {QMessageBox::No, IDNO}};
    case MB_RETRYCANCEL:
        return {{QMessageBox::Retry, IDRETRY}, {QMessageBox::Cancel, IDCANCEL}};
    default:
        return {{QMessageBox::Ok, IDOK}};
    }
}

QMessageBox::Icon BoxIcon(quint32 flags) {
    static constexpr QMessageBox::Icon icons[] = {QMessageBox::NoIcon, QMessageBox::Critical,
                                                  QMessageBox::Question, QMessageBox::Warning,
                                                  QMessageBox::Information};
    const quint32 icon = flags >> 4 & 0xF;
    return icon < std::size(icons) ? icons[icon] : QMessageBox::NoIcon;
}

// "text|*.a;*.b|..." in Qt's way: "text (*.a *.b)".
QStringList NameFilters(const QString& filter) {
    static const QRegularExpression patternsInText(QStringLiteral("\\s*\\([^()]*\\)$"));
    const QStringList parts = filter.split('|');
    QStringList filters;
    for (qsizetype i = 0; i + 1 < parts.size(); i += 2) {
        QString patterns = parts[i + 1];
        patterns.replace("*.*", "*").replace(';', ' ');
        filters << QString(parts[i]).remove(patternsInText) + " (" + patterns + ')';
    }
    return filters;
}

// The extension for a file name without one: that of the chosen type, unless that takes any.
QString EndingOf(const QString& nameFilter, const QString& otherwise) {
    static const QRegularExpression ending(QStringLiteral("\\(\\*\\.([^ *?)]+)[^(]*\\)$"));
    const QRegularExpressionMatch match = ending.match(nameFilter);
    return match.hasMatch() ? match.captured(1) : otherwise;
}

} // namespace

int ShowMessageBox(QWidget* owner, const QString& text, const QString& caption, quint32 flags) {
    TMessageBox box(BoxIcon(flags), caption, text);
    box.setTextFormat(Qt::PlainText);
    const auto buttons = BoxButtons(flags);
    for (const TBoxButton& button : buttons)
        box.addButton(button.Button);
    const size_t first = flags >> 8 & 0xF;
    box.setDefaultButton(buttons[first < buttons.size() ? first : 0].Button);
    const int answer = RunDialog(box, owner);
    const auto pressed = std::ranges::find(buttons, answer, &TBoxButton::Button);
    return pressed == buttons.end() ? IDCANCEL : pressed->Answer;
}

TFileDialogAnswer AskForFiles(QWidget* owner, const TFileDialogRequest& request) {
    using TKind = TFileDialogRequest::TKind;
    const bool save = request.Kind == TKind::Save || request.Kind == TKind::SavePicture;
    QFileDialog dialog;
    dialog.setAcceptMode(save ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    if (request.AllowMultiSelect && !save)
        dialog.setFileMode(QFileDialog::ExistingFiles);
    else
        dialog.setFileMode(request.FileMustExist ? QFileDialog::ExistingFile : QFileDialog::AnyFile);
    dialog.setOption(QFileDialog::DontConfirmOverwrite, !request.OverwritePrompt);
    if (!request.Title.isEmpty())
        dialog.setWindowTitle(request.Title);
    const QStringList filters = NameFilters(request.Filter);
    if (!filters.isEmpty()) {
        dialog.setNameFilters(filters);
        dialog.selectNameFilter(filters.value(request.FilterIndex - 1));
    }
    if (!request.DefaultExt.isEmpty()) {
        const auto takeEnding = [&](const QString& nameFilter) {
            dialog.setDefaultSuffix(EndingOf(nameFilter, request.DefaultExt));
        };
        takeEnding(dialog.selectedNameFilter());
        QObject::connect(&dialog, &QFileDialog::filterSelected, takeEnding);
    }
    if (!request.InitialDir.isEmpty())
        dialog.setDirectory(NativeFileName(request.InitialDir));
    if (!request.FileName.isEmpty())
        dialog.selectFile(NativeFileName(request.FileName));
    while (RunDialog(dialog, owner) == QDialog::Accepted) {
        const QStringList files = dialog.selectedFiles();
        const QString folder = QFileInfo(files.value(0)).path();
        if (!request.PathMustExist || QFileInfo(folder).isDir()) {
            const qsizetype chosen = filters.indexOf(dialog.selectedNameFilter());
            return {files, chosen < 0 ? request.FilterIndex : int(chosen) + 1};
        }
        const QString problem = QStringLiteral("There is no folder %1.").arg(folder);
        if (ShowMessageBox(owner, problem, dialog.windowTitle(), MB_OK | MB_ICONWARNING) != IDOK)
            break; // the program ends
    }
    return {};
}

std::optional<quint32> AskForColor(QWidget* owner, quint32 color) {
    QColorDialog dialog(QColor(int(color & 0xFF), int(color >> 8 & 0xFF), int(color >> 16 & 0xFF)));
    if (RunDialog(dialog, owner) != QDialog::Accepted)
        return std::nullopt;
    const QColor chosen = dialog.selectedColor();
    return quint32(chosen.red() | chosen.green() << 8 | chosen.blue() << 16);
}
