#include "HostMenus.h"

#include "DesktopFonts.h"
#include "HostInput.h"

#include <QAction>
#include <QApplication>
#include <QKeyEvent>
#include <QMenu>

namespace {

// A letter chooses the marked item. Where two items have the same letter, Qt would go on to the other one and
// open that at once.
class TDropDownMenu : public QMenu {
public:
    using QMenu::QMenu;

protected:
    void keyPressEvent(QKeyEvent* event) override {
        const QAction* marked = activeAction();
        const QKeySequence letter(event->modifiers() | Qt::ALT | Qt::Key(event->key()));
        if (!marked || QKeySequence::mnemonic(marked->text()) != letter)
            return QMenu::keyPressEvent(event);
        QKeyEvent choose(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
        QMenu::keyPressEvent(&choose);
    }
};

QAction* AddAction(QWidget& menu, const std::function<void(int)>& choose) {
    auto* action = new QAction(&menu);
    // The program decides what is checked, not the click.
    QObject::connect(action, &QAction::triggered, action, [action, choose](bool checked) {
        if (action->isCheckable())
            action->setChecked(!checked);
        choose(action->data().toInt());
    });
    menu.addAction(action);
    return action;
}

void Show(QAction& action, const TMenuEntry& entry) {
    action.setData(entry.Id);
    const bool separator = entry.Caption == "-";
    action.setSeparator(separator);
    // Behind a tab the shortcut is only shown; the program itself looks for it.
    const QString caption = entry.Shortcut.isEmpty() ? entry.Caption : entry.Caption + '\t' + entry.Shortcut;
    action.setText(separator ? QString() : caption); // Qt shows a separator's text as a heading
    action.setEnabled(entry.Enabled);
    action.setVisible(entry.Visible);
    action.setIcon(QPixmap::fromImage(entry.Image));
    action.setCheckable(entry.Checked);
    action.setChecked(entry.Checked);
}

// Gives the menu the font and the colours of the rest of the window.
void Dress(QWidget& menu) {
    menu.setFont(ToQFont(*NewOwned<TFont>()));
    QPalette colors = menu.palette();
    for (const QPalette::ColorRole role : {QPalette::Window, QPalette::Button, QPalette::Base})
        colors.setColor(role, ToQColor(clMenu));
    for (const QPalette::ColorRole role : {QPalette::WindowText, QPalette::ButtonText, QPalette::Text}) {
        colors.setColor(role, ToQColor(clMenuText));
        colors.setColor(QPalette::Disabled, role, ToQColor(clGrayText));
    }
    menu.setPalette(colors);
}

} // namespace

void FillMenu(QWidget& menu, const std::vector<TMenuEntry>& items, const std::function<void(int)>& choose) {
    Dress(menu);
    const QList<QAction*> old = menu.actions();
    for (qsizetype i = qsizetype(items.size()); i < old.size(); ++i) {
        delete old[i]->menu();
        delete old[i];
    }
    for (size_t i = 0; i < items.size(); ++i) {
        QAction* action = qsizetype(i) < old.size() ? old[qsizetype(i)] : AddAction(menu, choose);
        Show(*action, items[i]);
        if (items[i].Items.empty()) {
            delete action->menu();
            continue;
        }
        if (!action->menu())
            action->setMenu(new TDropDownMenu(&menu));
        FillMenu(*action->menu(), items[i].Items, choose);
    }
}

std::vector<TKeyInput> TypeIntoMenu(std::vector<TKeyInput> keys) {
    auto next = keys.begin();
    for (; next != keys.end(); ++next) {
        QWidget* menu = QApplication::activePopupWidget();
        if (!menu)
            break;
        if (next->Repeated)
            continue; // the key is held down since it opened the menu
        QKeyEvent event = ToQKeyEvent(*next);
        QApplication::sendEvent(menu, &event);
    }
    return {next, keys.end()};
}
