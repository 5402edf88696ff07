#include "EntryDeeds.h"

#include "TextLayout.h"
#include "cxGridSite.h"
#include "cxMemo.h"

namespace {

struct TKey {
    const char* Name;
    int Key;
    TShiftState Shift = {};

    void Press() const { desktop.Key(Key, Shift); }
};

} // namespace

const std::vector<TEntryPerson::TDeed> TEntryPerson::Deeds = {
    {12, &TEntryPerson::Click, /*Opens*/ true},
    {14, &TEntryPerson::Type, /*Opens*/ true},
    {4, &TEntryPerson::Correct, /*Opens*/ true},
    {2, &TEntryPerson::PastePicture},
    {3, &TEntryPerson::Copy},
    {3, &TEntryPerson::ClearByKey},
    {24, &TEntryPerson::DropDown, /*Opens*/ true},
    {8, &TEntryPerson::GoOnByKey, /*Opens*/ true},
    {6, &TEntryPerson::Escape},
    {4, &TEntryPerson::SwitchPrograms},
    {3, &TEntryPerson::TurnWheel},
    {4, &TEntryPerson::BreakDrag},
    {2, &TEntryPerson::Sort},
    {4, &TEntryPerson::OpenFilter},
    {2, &TEntryPerson::OpenOrCloseGroup},
    {3, &TEntryPerson::InsertRecord},
    {2, &TEntryPerson::SelectRecords},
    {2, &TEntryPerson::DeleteRecords},
    {8, &TEntryPerson::ClickNavigator},
    {2, &TEntryPerson::ClickFilterBox},
    {2, &TEntryPerson::DragHeader},
    {2, &TEntryPerson::Ungroup},
    {3, &TEntryPerson::UseMenu, /*Opens*/ true},
    {2, &TEntryPerson::ReadAnew},
    {5, &TEntryPerson::GoToOtherView, /*Opens*/ true},
};

TEntryPerson::TStep TEntryPerson::AnyStep(std::mt19937& random) {
    static const std::vector<int> lots = [] {
        std::vector<int> all;
        for (size_t deed = 0; deed < Deeds.size(); ++deed)
            all.insert(all.end(), size_t(Deeds[deed].Weight), int(deed));
        return all;
    }();
    const int deed = lots[random() % lots.size()];
    return {deed, unsigned(random())};
}

TMayChange TEntryPerson::Do(TStep step) {
    Random_.seed(step.Chance);
    return Perform(Deeds[size_t(step.Deed)]);
}

// Whatever opens meanwhile is used and closed again, and all questions are answered.
TMayChange TEntryPerson::Perform(const TDeed& deed) {
    Answers_ = 8;
    SaysYes_ = Any(2);
    const int boxes = int(desktop.MessageBoxes.size()) + Answers_, colors = desktop.ColorDialogs + Answers_;
    for (int i = 0; i < Answers_; ++i) {
        desktop.Answer(SaysYes_ ? IDOK : IDCANCEL);
        desktop.AnswerColor(std::nullopt);
        desktop.Then([this] { UseWhatIsOpen(); });
    }
    const auto useUpAnswers = qScopeGuard([=] {
        while (int(desktop.MessageBoxes.size()) < boxes)
            desktop.MessageBox("", "", 0);
        while (desktop.ColorDialogs < colors)
            desktop.ColorDialog(0);
    });
    Window_ = {};
    Window_.Choices = Any(3);
    Window_.IsClosing = !deed.Opens; // it opens by itself
    IsBusy_ = true;
    const TMayChange may = (this->*deed.Do)();
    desktop.Process();
    desktop.Clock.Advance(1000); // a click may have waited for a second one
    desktop.Process();
    IsBusy_ = false;
    while (Answers_ > 0)
        desktop.Wait(1);
    Stage_.FollowFocus();
    if (Window_.HasFiltered)
        return {.HasFiltered = true};
    if (Window_.HasChosen)
        return Writes(Window_.At);
    return Window_.IsEscaped && may == TMayChange() ? TMayChange{.Stays = Window_.At} : may;
}

TMayChange TEntryPerson::Writes(TEntryCell cell) const {
    return {.Written = Stage_.IsFrozen(cell) ? TEntryCell() : cell};
}

// In a table that searches by typing, and elsewhere.
bool TEntryPerson::BeginEditing() {
    if (Stage_.View && !Stage_.Edit())
        desktop.Key(VK_F2);
    return Stage_.Edit();
}

// Entering

TMayChange TEntryPerson::Click() {
    const auto cells = Stage_.CellsInSight();
    return cells.empty() ? TMayChange() : ClickAt(OneOf(cells));
}

TMayChange TEntryPerson::ClickAt(TEntryCell cell) {
    Tell("click " + cell.Name());
    const TPoint corner = Stage_.Bounds(cell).TopLeft();
    const int x = 5 + Any(30), y = 5 + Any(15);
    desktop.Click(Stage_.Window(), corner + TPoint{x, y});
    return Stage_.KindOf(cell).TakesClicks ? Writes(cell) : TMayChange();
}

TMayChange TEntryPerson::Type() {
    const TEntryCell at = Stage_.Focus();
    if (!at || Stage_.KindOf(at).Typed.isEmpty() || (Stage_.Has(esIncSearch) && !BeginEditing()))
        return {};
    const QString& text = OneOf(Stage_.KindOf(at).Typed);
    static constexpr TKey ways[] = {{"", 0}, {"", 0}, {"over all ", 'A', ssCtrl}, {"at the end ", VK_END}};
    const TKey& way = OneOf(ways);
    Tell(QString("type \"%1\" %2into %3").arg(text, way.Name, at.Name()));
    if (way.Key && Stage_.Edit())
        way.Press();
    for (int i = 0; i < text.size() && !Window_.At; ++i) // who sees a window open looks there first
        desktop.Type(text[i]);
    return Writes(at);
}

TMayChange TEntryPerson::Correct() {
    const TEntryCell at = Stage_.Focus();
    if (!at || !Stage_.Edit()) // else it would delete the record
        return {};
    static constexpr TKey keys[] = {{"Backspace", VK_BACK}, {"Delete", VK_DELETE}};
    const TKey& key = OneOf(keys);
    Tell(QString("%1 in %2").arg(key.Name, at.Name()));
    key.Press();
    return Writes(at);
}

TMayChange TEntryPerson::PastePicture() {
    const TEntryCell at = Stage_.Focus();
    if (!at || !Stage_.Edit() || Stage_.KindOf(at).Field != QByteArray("GRAPHIC"))
        return {};
    Tell("paste a picture into " + at.Name());
    desktop.ClipboardContent.Image = QImage(1 + Any(20), 1, QImage::Format_RGB32);
    desktop.ClipboardContent.Image.fill(Qt::red);
    desktop.Key('V', ssCtrl);
    return Writes(at);
}

TMayChange TEntryPerson::Copy() {
    if (!Stage_.Edit())
        return {};
    const TEntryCell at = Stage_.Focus();
    Tell("select all and copy");
    desktop.Key('A', ssCtrl);
    desktop.Key('C', ssCtrl);
    return {.Stays = at};
}

TMayChange TEntryPerson::UseMenu() {
    static const QStringList known = {"Undo", "Cut", "Copy", "Paste", "Delete", "Select All"};
    const TEntryCell at = Stage_.Focus();
    const auto rightClick = [&](const QStringList& choice) {
        desktop.AnswerPopup(choice);
        desktop.Click(Stage_.Edit()->Handle(), {8, 8}, mbRight);
    };
    if (!Stage_.Edit())
        return {};
    const size_t menus = desktop.Popups.size();
    rightClick({});
    if (desktop.Popups.size() == menus) // it has none
        desktop.PopupMenu(NoWindow, {}, {});
    QStringList choices;
    for (const TMenuEntry& entry : desktop.Popups.back())
        if (entry.Enabled && known.contains(StripHotkey(entry.Caption)))
            choices << StripHotkey(entry.Caption);
    if (choices.empty() || !Stage_.Edit())
        return {};
    const QString& choice = OneOf(choices);
    Tell(QString("choose %1 in the menu of %2").arg(choice, at.Name()));
    rightClick({choice});
    return choice == "Copy" || choice == "Select All" ? TMayChange{.Stays = at} : Writes(at);
}

TMayChange TEntryPerson::ClearByKey() {
    const TEntryCell at = Stage_.Focus();
    if (!Stage_.Has(esClearKey) || at.Column != 0 || !Stage_.Edit())
        return {};
    Tell("Ctrl+Delete, which clears, in " + at.Name());
    desktop.Key(VK_DELETE, ssCtrl);
    return Writes(at);
}

// Windows that drop down: he may choose something there, and always closes them

TMayChange TEntryPerson::DropDown() {
    const TEntryCell at = Stage_.Focus();
    if (!at || !BeginEditing() || !qobject_cast<TcxCustomDropDownEdit*>(Stage_.Edit()))
        return {};
    static constexpr TKey ways[] = {{"F4", VK_F4}, {"Alt+Down", VK_DOWN, ssAlt}, {"click the button", 0}};
    const TKey& way = Stage_.Bounds(at).Empty() ? ways[0] : OneOf(ways); // the button may be scrolled away
    Tell(QString("%1 in %2").arg(way.Name, at.Name()));
    if (way.Key)
        way.Press();
    else
        desktop.Click(Stage_.Edit()->Handle(), {Stage_.Edit()->Width() - 9, 9});
    return {};
}

// One step there. Clicks and letters open such windows, too.
void TEntryPerson::UseWhatIsOpen() {
    --Answers_;
    Stage_.FollowFocus();
    const TEntryCell at = Stage_.Focus();
    if (!Stage_.OpenWindow()) {
        if (IsBusy_)
            AnswerDialog();
        return;
    }
    if (!Window_.At)
        Window_.At = at;
    Window_.IsClosing |= at != Window_.At || Window_.HasFiltered; // this one has opened by itself
    if (!Window_.IsClosing && Window_.Choices-- > 0) {
        Window_.HasChosen = true;
        return ChooseInWindow();
    }
    static constexpr TKey escape = {"Esc", VK_ESCAPE};
    static constexpr TKey ways[] = {escape,
                                    escape,
                                    {"F4", VK_F4},
                                    {"Enter", VK_RETURN},
                                    {"Tab", VK_TAB},
                                    {"Alt+Up", VK_UP, ssAlt},
                                    {"click elsewhere", 0}};
    // A long text may have taken the first key
    const TKey& way = std::exchange(Window_.IsClosing, true) ? escape : OneOf(ways);
    Tell(QString("  close it: ") + way.Name);
    Window_.IsEscaped |= way.Key == VK_ESCAPE && at == Window_.At;
    if (way.Key == VK_RETURN && Stage_.KindOf(at).Field == QByteArray("DATE"))
        Window_.HasChosen = true; // today
    if (way.Key)
        way.Press();
    else
        ClickElsewhere();
}

void TEntryPerson::ChooseInWindow() {
    TWinControl* window = Stage_.OpenWindow()->PopupWindow();
    const QStringList& texts = Stage_.KindOf(Stage_.Focus()).Typed;
    static constexpr TKey keys[] = {
        {"Down", VK_DOWN}, {"Up", VK_UP}, {"Home", VK_HOME}, {"Page Down", VK_NEXT}, {"Right", VK_RIGHT}};
    switch (Any(4)) {
    case 0: {
        const int x = 3 + Any(std::max(1, window->Width() - 6));
        const int y = 3 + Any(std::max(1, window->Height() - 6));
        Tell(QString("  click at %1, %2 there").arg(x).arg(y));
        desktop.Click(window->Handle(), {x, y});
        break;
    }
    case 1:
        if (!texts.isEmpty()) {
            const QString& text = OneOf(texts);
            Tell("  type " + text + " there");
            desktop.Type(text);
            break;
        }
        [[fallthrough]];
    default: {
        const TKey& key = OneOf(keys);
        Tell(QString("  %1 there").arg(key.Name));
        key.Press();
    }
    }
}

// Going on, and giving up

TMayChange TEntryPerson::GoOnByKey() {
    static constexpr TKey keys[] = {{"Enter", VK_RETURN}, {"Tab", VK_TAB}, {"Down", VK_DOWN}, {"Up", VK_UP}};
    const TKey& key = OneOf(keys);
    const TEntryCell at = Stage_.Focus();
    const QPointer edit = Stage_.Edit();
    const bool breaksLine = key.Key == VK_RETURN && qobject_cast<TcxCustomMemo*>(edit);
    const bool isArrow = key.Key == VK_DOWN || key.Key == VK_UP;
    Tell(QString("%1 in %2").arg(key.Name, at.Name()));
    Window_.IsClosing = key.Key == VK_RETURN; // the same cell may open its window again
    key.Press();
    desktop.Process();
    const bool isForEditor = edit && edit == Stage_.Edit() && at == Stage_.Focus();
    return isForEditor && (isArrow || breaksLine) ? Writes(at) : TMayChange();
}

TMayChange TEntryPerson::Escape() {
    const TEntryCell at = Stage_.Focus();
    if (!at)
        return {};
    Tell("Esc in " + at.Name());
    const bool isForEditor = !Stage_.View && !Stage_.Edit()->OwnProperties()->KeepsValueOnEnter();
    desktop.Key(VK_ESCAPE);
    return isForEditor ? TMayChange() : TMayChange{.TakenBack = at};
}

TMayChange TEntryPerson::GiveUp() {
    const TEntryCell at = Stage_.Focus();
    Tell("  Esc, until all is given up");
    for (int i = 0; i < 4; ++i)
        desktop.Key(VK_ESCAPE);
    return {.GivenUp = at};
}

TMayChange TEntryPerson::GoAway() {
    ClickElsewhere();
    return {};
}

void TEntryPerson::ClickElsewhere() {
    const TEntryCell at = Stage_.Focus();
    for (const TEntryCell cell : Stage_.CellsInSight())
        if (cell.Column == TEntryStage::Columns - 1 && cell.Id != at.Id) {
            ClickAt(cell);
            return;
        }
}

// Looking here and there

TMayChange TEntryPerson::SwitchPrograms() {
    const TEntryCell at = Stage_.Focus();
    Tell("switch to another program and back");
    desktop.Activate(NoWindow);
    desktop.Process();
    desktop.Activate(Stage_.Form->Handle());
    return {.Stays = at};
}

TMayChange TEntryPerson::TurnWheel() {
    const auto cells = Stage_.CellsInSight();
    if (cells.empty())
        return {};
    const TEntryCell cell = OneOf(cells), at = Stage_.Focus();
    const int delta = Any(2) ? WheelNotch : -WheelNotch;
    Tell("wheel over " + cell.Name());
    desktop.Wheel(Stage_.Window(), Stage_.Bounds(cell).TopLeft() + TPoint{6, 6}, delta);
    return Stage_.Edit() && Stage_.Focus() == at ? Writes(at) : TMayChange();
}
