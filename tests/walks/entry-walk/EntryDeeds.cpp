#include "EntryDeeds.h"

#include "cxGridSite.h"
#include "cxMemo.h"

namespace {

struct TKey {
    const char* Name;
    int Key;
    TShiftState Shift = {};

    void Press() const { desktop.Key(Key, Shift); }
};

TPoint Middle(const TRect& rect) {
    return {(rect.Left + rect.Right) / 2, (rect.Top + rect.Bottom) / 2};
}

} // namespace

const std::vector<TEntryPerson::TDeed> TEntryPerson::Deeds = {{12, &TEntryPerson::Click},
                                                              {14, &TEntryPerson::Type},
                                                              {4, &TEntryPerson::Correct},
                                                              {2, &TEntryPerson::PastePicture},
                                                              {3, &TEntryPerson::Copy},
                                                              {3, &TEntryPerson::ClearByKey},
                                                              {24, &TEntryPerson::DropDown},
                                                              {8, &TEntryPerson::GoOnByKey},
                                                              {6, &TEntryPerson::Escape},
                                                              {4, &TEntryPerson::SwitchPrograms},
                                                              {3, &TEntryPerson::TurnWheel},
                                                              {4, &TEntryPerson::BreakDrag},
                                                              {2, &TEntryPerson::Sort},
                                                              {3, &TEntryPerson::LookAtFilter},
                                                              {2, &TEntryPerson::OpenOrCloseGroup},
                                                              {3, &TEntryPerson::InsertRecord},
                                                              {2, &TEntryPerson::SelectRecords},
                                                              {2, &TEntryPerson::DeleteRecords},
                                                              {8, &TEntryPerson::ClickNavigator}};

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
    return Perform(Deeds[size_t(step.Deed)].Do);
}

// Whatever opens meanwhile is used and closed again, and all questions are answered.
TMayChange TEntryPerson::Perform(TMayChange (TEntryPerson::*deed)()) {
    Answers_ = 8;
    SaysYes_ = Any(2);
    const int boxes = int(desktop.MessageBoxes.size()) + Answers_, colors = desktop.ColorDialogs + Answers_;
    for (int i = 0; i < Answers_; ++i) {
        desktop.Answer(SaysYes_ ? IDOK : IDCANCEL);
        desktop.AnswerColor(std::nullopt);
        desktop.Then([this] { UseWhatIsOpen(); });
    }
    Window_ = {};
    Window_.Choices = Any(3);
    desktop.Clock.Advance(1000); // else two presses might be a double click
    IsBusy_ = true;
    const TMayChange may = (this->*deed)();
    desktop.Process();
    IsBusy_ = false;
    while (Answers_ > 0)
        desktop.Wait(1);
    while (int(desktop.MessageBoxes.size()) < boxes)
        desktop.MessageBox("", "", 0);
    while (desktop.ColorDialogs < colors)
        desktop.ColorDialog(0);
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
    const TKey& way = OneOf(ways);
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
    const TEntryCell at = Stage_.Focus();
    if (!Stage_.OpenWindow()) {
        if (IsBusy_) // a filter's list, or a dialog
            desktop.Key(VK_ESCAPE);
        return;
    }
    if (!Window_.At)
        Window_.At = at;
    if (Window_.Choices-- > 0) {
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
    // A long text may have taken the first key, or this is the window of the next cell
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
    Window_.Choices = 0; // in one that opens by itself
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

const TcxGridItemPlace* TEntryPerson::AnyHeader() {
    Layout_ = Stage_.View ? Stage_.View->Layout() : nullptr;
    const TcxGridItemPlace* item = Layout_ && !Layout_->Items.empty() ? &OneOf(Layout_->Items) : nullptr;
    return item && !item->Header.Bounds.Empty() ? item : nullptr;
}

TMayChange TEntryPerson::BreakDrag() {
    const TcxGridItemPlace* item = AnyHeader();
    if (!item)
        return {};
    const TRect bounds = item->Header.Bounds;
    const bool byEdge = Any(2);
    const TPoint from = byEdge ? TPoint{bounds.Right - 1, bounds.Top + 8} : bounds.TopLeft() + TPoint{10, 8};
    Tell(QString("drag the %1 of %2, Esc").arg(byEdge ? "edge" : "header", item->Item->Caption()));
    desktop.Press(Stage_.Window(), from);
    desktop.MoveTo(Stage_.Window(), from + TPoint{30, 3});
    desktop.MoveTo(Stage_.Window(), from + TPoint{90, 60});
    desktop.Key(VK_ESCAPE);
    desktop.Release(Stage_.Window(), from + TPoint{90, 60});
    return {};
}

TMayChange TEntryPerson::Sort() {
    const TcxGridItemPlace* item = AnyHeader();
    if (!item || Stage_.View->DataController()->InGridMode())
        return {};
    Tell("sort by " + item->Item->Caption());
    desktop.Click(Stage_.Window(), item->Header.Bounds.TopLeft() + TPoint{10, 8});
    return {};
}

TMayChange TEntryPerson::LookAtFilter() {
    const TcxGridItemPlace* item = AnyHeader();
    if (!item || item->Header.FilterButton.Empty())
        return {};
    Tell("open the filter of " + item->Item->Caption() + ", Esc");
    desktop.Click(Stage_.Window(), Middle(item->Header.FilterButton));
    return {};
}

TMayChange TEntryPerson::OpenOrCloseGroup() {
    std::vector<TPoint> buttons;
    if (AnyHeader())
        for (const TcxGridRowPlace& row : Layout_->Rows)
            if (!row.ExpandButton.Empty())
                buttons.push_back(Middle(row.ExpandButton));
    if (buttons.empty())
        return {};
    Tell("open or close a group");
    desktop.Click(Stage_.Window(), OneOf(buttons));
    return {};
}

// Records come and go

TMayChange TEntryPerson::InsertRecord() {
    Tell("Insert");
    desktop.Key(VK_INSERT);
    return {};
}

TMayChange TEntryPerson::SelectRecords() {
    const auto cells = Stage_.CellsInSight();
    if (!Stage_.View || cells.empty())
        return {};
    const TEntryCell cell = OneOf(cells);
    const bool isRange = Any(2);
    Tell(QString("click %1 with %2").arg(cell.Name(), isRange ? "Shift" : "Ctrl"));
    desktop.Click(Stage_.Window(), Stage_.Bounds(cell).TopLeft() + TPoint{6, 6}, mbLeft,
                  isRange ? ssShift : ssCtrl);
    return Stage_.KindOf(cell).TakesClicks ? Writes(cell) : TMayChange();
}

// He doesn't delete whole groups. The row for new records stays.
bool TEntryPerson::MayDelete() const {
    return Stage_.Focus().Id >= int(Stage_.Has(esNewItemRow)) && !Stage_.SelectedRecords().contains(-1);
}

// What is highlighted goes, or else the record where he is.
TMayChange TEntryPerson::Deletes() const {
    const TEntryCell at = Stage_.Focus();
    const std::set<int> selected = Stage_.SelectedRecords();
    if (!SaysYes_ && !Stage_.Has(esNoQuestion))
        return {};
    if (at.Id == TEntryCell::NewRecord)
        return {.GivenUp = at};
    return {.Deleted = selected.empty() ? std::set{at.Id} : selected};
}

TMayChange TEntryPerson::DeleteRecords() {
    if (!Stage_.View || Stage_.Edit() || !MayDelete())
        return {};
    const TMayChange may = Deletes();
    Window_.Choices = 0;
    Tell("delete " + Stage_.Focus().Name() + (may.Deleted.empty() ? ", no" : ", yes"));
    desktop.Key(VK_DELETE, ssCtrl);
    return may;
}

TMayChange TEntryPerson::ClickNavigator() {
    if (!Stage_.View || !Stage_.Has(esNavigator))
        return {};
    const auto button = TcxNavigatorButtonIndex(Any(NavigatorButtonCount));
    if (button == nbDelete && !MayDelete())
        return {};
    const TEntryCell at = Stage_.Focus();
    Window_.Choices = 0;
    const TMayChange may = button == nbDelete   ? Deletes()
                           : button == nbCancel ? TMayChange{.GivenUp = at}
                                                : TMayChange();
    Tell("click in the navigator: " + Stage_.View->NavigatorButtons()->ButtonAt(button)->GetHintText());
    desktop.Click(Stage_.Window(), Middle(Stage_.View->Navigator().ButtonBounds(button)));
    return may;
}
