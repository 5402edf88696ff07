#include "Application.h"
#include "EntryStage.h"
#include "cxDBEditors.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"
#include "cxGridSite.h"

#include <QDate>

#include <random>

// Somebody fills in editors and tables, looks here and there, and changes his mind. What he has entered stays
// where he has entered it, and nothing else changes. From the environment:
//
//     FIRST=500 WALKS=1000    a thousand walks from number 500
//     KIND=2 PLACE=1          all with this kind of editors, at this place
//     WITHOUT=96              without these settings, by their bits
//     SHOW_WALKS=1            tells also the walks that end well
//
// A walk that fails is told with the fewest steps and settings that still fail.
namespace {

int Outside(const char* name, int otherwise) {
    return qEnvironmentVariableIsSet(name) ? qEnvironmentVariableIntValue(name) : otherwise;
}

struct TStep {
    int Deed;
    unsigned Seed;
};

struct TEntryWalk {
    int Place = 0, Kind = 0, OtherKind = 0, Settings = 0;
    std::vector<TStep> Steps;
};

class EntryWalk : public CoreTest {
protected:
    EntryWalk() {
        InitEditors();
        InitExtendedEditors();
        InitDBEditors();
        Application().OnException = [this](QObject*, const Exception& error) {
            Messages_ << error.Message();
        };
    }
    ~EntryWalk() override {
        Stage_.reset();
        UseUpAnswers();
        Application().OnException = {};
        DoneDBEditors();
        DoneExtendedEditors();
        DoneEditors();
    }

    // How it fails; empty: it doesn't.
    QString Run(const TEntryWalk& walk) {
        Log_.clear();
        Failure_.clear();
        Messages_.clear();
        ForgetAll();
        BeforeWindow_.reset();
        WindowUsed_ = IsStuck_ = false;
        desktop.ClipboardContent = {};
        KeepAnswersReady();
        try {
            Stage_ = std::make_unique<TEntryStage>(TEntryPlace(walk.Place), walk.Kind, walk.OtherKind,
                                                   walk.Settings);
            Settled_ = Stage_->Stored();
            FirstShown_ = Stage_->Shown();
            Entered_ = {};
            Check();
            for (const TStep& step : walk.Steps) {
                if (!Failure_.isEmpty() || IsStuck_)
                    break;
                Random_.seed(step.Seed);
                KeepAnswersReady();
                desktop.Clock.Advance(1000); // else two presses might be a double click
                Remember();
                (this->*Deeds()[size_t(step.Deed)].Do)();
                desktop.Process();
                Check();
            }
            if (Failure_.isEmpty() && !IsStuck_)
                Finish();
        } catch (const std::exception& error) {
            Fail(QString("RAISED ") + error.what());
        }
        Stage_.reset();
        return Failure_;
    }

    struct TDeed {
        int Weight;
        void (EntryWalk::*Do)();
    };
    static const std::vector<TDeed>& Deeds() {
        static const std::vector<TDeed> deeds = {
            {12, &EntryWalk::GoTo},        {14, &EntryWalk::Type},     {4, &EntryWalk::Correct},
            {3, &EntryWalk::Copy},         {14, &EntryWalk::DropDown}, {10, &EntryWalk::UseWindow},
            {10, &EntryWalk::CloseWindow}, {12, &EntryWalk::Choose},   {8, &EntryWalk::Leave},
            {6, &EntryWalk::Escape},       {3, &EntryWalk::Clear},     {4, &EntryWalk::SwitchPrograms},
            {4, &EntryWalk::BreakDrag},    {2, &EntryWalk::Sort},      {3, &EntryWalk::LookAtFilter},
            {2, &EntryWalk::Fold},         {3, &EntryWalk::Wheel}};
        return deeds;
    }

    void Reduce(TEntryWalk& walk) {
        const QString kind = Run(walk).section(' ', 0, 0);
        const auto fails = [&](const TEntryWalk& fewer) { return Run(fewer).section(' ', 0, 0) == kind; };
        for (bool shorter = true; std::exchange(shorter, false);) {
            for (int i = int(walk.Steps.size()) - 1; i >= 0; --i) {
                TEntryWalk fewer = walk;
                fewer.Steps.erase(fewer.Steps.begin() + i);
                if (fails(fewer)) {
                    walk = fewer;
                    shorter = true;
                }
            }
            for (int setting = 0; setting < esSettingCount; ++setting) {
                TEntryWalk fewer = walk;
                fewer.Settings &= ~(1 << setting);
                if (fewer.Settings != walk.Settings && fails(fewer)) {
                    walk = fewer;
                    shorter = true;
                }
            }
        }
    }
    static QString Told(const TEntryWalk& walk) {
        static constexpr const char* places[] = {"alone", "in a table", "in a table over a dataset"};
        QStringList words = {EntryKinds()[walk.Kind].Name, places[walk.Place], "beside",
                             EntryKinds()[walk.OtherKind].Name};
        for (int setting = 0; setting < esSettingCount; ++setting)
            if (walk.Settings >> setting & 1)
                words << NameOf(TEntrySetting(setting));
        return words.join(' ');
    }

    QStringList Log_;

private:
    int Dice(int count) { return int(Random_() % unsigned(count)); }
    template <class T>
    const T& OneOf(const std::vector<T>& all) {
        return all[size_t(Dice(int(all.size())))];
    }
    void Note(const QString& text) { Log_ << text; }
    void Fail(const QString& text) {
        if (Failure_.isEmpty())
            Failure_ = text;
    }
    static QString Name(TEntryCell cell) {
        return cell ? QString("%1%2").arg(QChar('a' + cell.Column)).arg(cell.Id) : "nothing";
    }

    // What waits for an answer gets one.
    void KeepAnswersReady() {
        while (Closings_ < 6) {
            ++Closings_;
            desktop.Then([this] {
                --Closings_;
                desktop.Key(VK_ESCAPE);
            });
        }
        for (; Boxes_ < int(desktop.MessageBoxes.size()) + 10; ++Boxes_)
            desktop.Answer(IDCANCEL);
        for (; Colors_ < desktop.ColorDialogs + 5; ++Colors_)
            desktop.AnswerColor(std::nullopt);
    }
    void UseUpAnswers() {
        while (Closings_ > 0)
            desktop.Wait(1);
        while (int(desktop.MessageBoxes.size()) < Boxes_)
            desktop.MessageBox("", "", 0);
        while (desktop.ColorDialogs < Colors_)
            desktop.ColorDialog(0);
    }

    // Judging

    // Numbers and masks look otherwise while they are edited.
    QString Plain(int column, QString text) const {
        if (QString("imf").contains(Stage_->KindOf(column).Type)) {
            bool isNumber = false;
            const bool negative = text.startsWith('(');
            const double number = text.remove('$').remove(',').remove('(').remove(')').toDouble(&isNumber);
            return isNumber ? QString::number(negative ? -number : number) : text;
        }
        if (Stage_->KindOf(column).Properties == QByteArray("TcxMaskEditProperties"))
            text.remove('_').remove('-').remove(' ');
        return text;
    }
    bool Same(TEntryCell cell, const QString& a, const QString& b) const {
        return Plain(cell.Column, a) == Plain(cell.Column, b);
    }
    bool LooksSame(TEntryCell cell, const QString& a, const QString& b) const {
        const auto isEmpty = [](const QString& text) {
            return text.isEmpty() || text == "00:00:00" || text == "0";
        };
        return Same(cell, a, b) ||
               (QString("hi").contains(Stage_->KindOf(cell.Column).Type) && isEmpty(a) && isEmpty(b));
    }
    bool Stores(int column) const { // what is typed there
        return !Stage_->IsFrozen(column);
    }
    void Touch(TEntryCell cell) {
        if (cell && Stores(cell.Column))
            Touched_.insert(cell);
        Owed_.erase(cell);
    }
    // What is seen before the next step.
    void Remember() {
        const TEntryCell at = Stage_->Focus();
        if (at != Entered_.first || !Stage_->Edit() || !Stage_->Edit()->Modified())
            Entered_ = {at, at ? Stage_->ShownAt(at) : ""};
        if (Typed_.contains(at) && !Stage_->OpenWindow() && IsWhole(at))
            Owed_[at] = Stage_->ShownAt(at);
        if (!Stage_->OpenWindow() || at != WindowAt_) { // that of a BLOB opens by itself
            BeforeWindow_.reset();
            WindowUsed_ = false;
        }
    }
    bool IsWhole(TEntryCell cell) const { // half a date is none, and an empty time looks like midnight
        const char type = Stage_->KindOf(cell.Column).Type;
        const QString text = Stage_->ShownAt(cell);
        return type == 'd'   ? QDate::fromString(text, "M/d/yyyy").isValid()
               : type == 'h' ? text != "00:00:00"
                             : true;
    }
    void Check() {
        if (!Failure_.isEmpty())
            return;
        if (!Messages_.isEmpty())
            return HandleRefusal();
        const auto stored = Stage_->Stored();
        for (const auto& [cell, text] : stored)
            if (!Touched_.contains(cell) && Settled_[cell] != text)
                return Fail(QString("CHANGED %1 from %2 to %3").arg(Name(cell), Settled_[cell], text));
        if (stored.size() != Settled_.size())
            return Fail("COUNT of records");
        for (const auto& [cell, text] : FirstShown_)
            if (!Stores(cell.Column) && !LooksSame(cell, Stage_->ShownAt(cell), text))
                return Fail(
                    QString("SHOWN %1 as %2 instead of %3").arg(Name(cell), Stage_->ShownAt(cell), text));
        for (const auto& [cell, text] : Owed_)
            if (Stage_->IsSettled(cell) && !IsCorrected(cell) && !Same(cell, Stage_->ShownAt(cell), text))
                return Fail(
                    QString("LOST %1: %2 instead of %3").arg(Name(cell), Stage_->ShownAt(cell), text));
        for (const auto& [cell, text] : stored)
            if (Stage_->IsSettled(cell)) {
                Settled_[cell] = text;
                Forget(cell);
            }
    }
    void Forget(TEntryCell cell) {
        Touched_.erase(cell);
        Typed_.erase(cell);
        Owed_.erase(cell);
    }
    bool IsCorrected(TEntryCell cell) const {
        return cell.Column == 0 && (Stage_->Has(esCorrects) || Stage_->Has(esLimits));
    }
    void HandleRefusal() {
        Note("    told: " + Messages_.join("; "));
        if (Touched_.empty() && !Stage_->Has(esRefuses) && !Stage_->Has(esLimits))
            return Fail("MESSAGE " + Messages_.join("; "));
        GiveUp();
    }
    void ForgetAll() {
        Touched_.clear();
        Typed_.clear();
        Owed_.clear();
    }
    void GiveUp() {
        Note("  Esc, until all is given up");
        for (int i = 0; i < 4; ++i) {
            desktop.Key(VK_ESCAPE);
            desktop.Process();
        }
        Messages_.clear();
        ForgetAll();
        const auto* edit = Stage_->View ? nullptr : Stage_->Edit();
        if (edit && !edit->OwnProperties()->KeepsValueOnEnter()) { // Esc does nothing there
            IsStuck_ = true;
            return;
        }
        if (!Stage_->IsSettled())
            return Fail("STILL editing after Esc");
        Check();
    }
    void Finish() {
        Remember();
        if (Stage_->OpenWindow())
            CloseBy(VK_ESCAPE);
        for (const TEntryCell cell : Stage_->Cells())
            if (cell.Column == 3 && cell.Id != Stage_->Focus().Id && Stage_->View) {
                Note("click " + Name(cell));
                Remember();
                desktop.Click(Stage_->Window(), Stage_->Bounds(cell).TopLeft() + TPoint{5, 5});
                break;
            }
        desktop.Process();
        Check();
        if (!Failure_.isEmpty() || Stage_->Place != TEntryPlace::Dataset || !Stage_->IsSettled())
            return;
        const auto shown = Stage_->Shown();
        Note("open it anew");
        Stage_->Reopen();
        for (const auto& [cell, text] : Stage_->Shown())
            if (!LooksSame(cell, text, shown.at(cell)))
                return Fail(QString("RELOADED %1 as %2 instead of %3").arg(Name(cell), text, shown.at(cell)));
    }
    // Looking changes nothing that is seen.
    template <class F>
    void Look(const QString& name, F look) {
        Note(name);
        const auto before = Stage_->Shown();
        look();
        desktop.Process();
        if (!Messages_.isEmpty())
            return;
        for (const auto& [cell, text] : Stage_->Shown())
            if (!LooksSame(cell, text, before.at(cell)) &&
                !(Touched_.contains(cell) && (IsCorrected(cell) || !Typed_.contains(cell))))
                return Fail(
                    QString("LOOKING changes %1 from %2 to %3").arg(Name(cell), before.at(cell), text));
    }

    // Doing

    bool TakesClicks(int column) const { // as a choice
        static const QStringList kinds = {"TcxCheckBoxProperties", "TcxRadioGroupProperties",
                                          "TcxTrackBarProperties", "TcxSpinEditProperties",
                                          "TcxTimeEditProperties"};
        return kinds.contains(Stage_->KindOf(column).Properties);
    }
    void ClickAt(TEntryCell cell) {
        const TRect bounds = Stage_->Bounds(cell);
        if (TakesClicks(cell.Column))
            Touch(cell);
        const auto entered = Stage_->Focus() == cell ? Entered_ : std::pair(cell, Stage_->ShownAt(cell));
        Note("click " + Name(cell));
        desktop.Click(Stage_->Window(), {bounds.Left + 5 + Dice(30), bounds.Top + 5 + Dice(15)});
        if (Stage_->Focus() == cell)
            Entered_ = entered;
    }
    void GoTo() {
        if (const auto cells = Stage_->Cells(); !Stage_->OpenWindow() && !cells.empty())
            ClickAt(OneOf(cells));
    }
    void Type() {
        const TEntryCell at = Stage_->Focus();
        if (!at || Stage_->OpenWindow())
            return;
        const TEntryKind& kind = Stage_->KindOf(at.Column);
        if (Stage_->View && !Stage_->Edit() && Stage_->Has(esIncSearch))
            desktop.Key(VK_F2);
        if (Stage_->View && !Stage_->Edit() && Stage_->Has(esIncSearch))
            return;
        Touch(at);
        if (kind.Typed.isEmpty()) {
            if (kind.Type != 'p' || !Stage_->Edit())
                return;
            desktop.ClipboardContent.Image = QImage(1 + Dice(20), 1, QImage::Format_RGB32);
            desktop.ClipboardContent.Image.fill(Qt::red);
            Note("paste a picture into " + Name(at));
            return desktop.Key('V', ssCtrl);
        }
        const int way = Dice(4);
        const QString text = kind.Typed[Dice(int(kind.Typed.size()))];
        Note(QString("type %1%2 into %3")
                 .arg(way == 0   ? "over all "
                      : way == 1 ? "at the end "
                                 : "",
                      text, Name(at)));
        if (way == 0 && Stage_->Edit())
            desktop.Key('A', ssCtrl);
        if (way == 1 && Stage_->Edit())
            desktop.Key(VK_END);
        desktop.Type(text);
        if (Touched_.contains(at))
            Typed_.insert(at);
        WindowUsed_ = Stage_->OpenWindow(); // by typing
        WindowAt_ = at;
        Note("    shows " + Stage_->ShownAt(at));
    }
    void Correct() {
        const TEntryCell at = Stage_->Focus();
        if (!at || !Stage_->Edit() || Stage_->OpenWindow())
            return;
        Touch(at);
        const bool back = Dice(2);
        Note(QString("%1 in %2").arg(back ? "Backspace" : "Delete", Name(at)));
        desktop.Key(back ? VK_BACK : VK_DELETE);
        if (QString("dhi").contains(
                Stage_->KindOf(at.Column).Type)) { // half a date is none, and no time is 00:00:00
            Typed_.erase(at);
        } else if (Touched_.contains(at)) {
            Typed_.insert(at);
        }
        Note("    shows " + Stage_->ShownAt(at));
    }
    void Copy() {
        if (Stage_->Edit() && !Stage_->OpenWindow())
            Look("select all and copy", [] {
                desktop.Key('A', ssCtrl);
                desktop.Key('C', ssCtrl);
            });
    }
    void DropDown() {
        const TEntryCell at = Stage_->Focus();
        if (!at || Stage_->OpenWindow())
            return;
        if (Stage_->View && !Stage_->Edit())
            desktop.Key(VK_F2);
        if (!qobject_cast<TcxCustomDropDownEdit*>(Stage_->Edit()))
            return;
        BeforeWindow_ = Stage_->ShownAt(at);
        WindowAt_ = at;
        const int way = Dice(3);
        static constexpr const char* ways[] = {"F4", "Alt+Down", "click its button"};
        Look(QString("%1 in %2").arg(ways[way], Name(at)), [&] {
            if (way == 0)
                desktop.Key(VK_F4);
            else if (way == 1)
                desktop.Key(VK_DOWN, ssAlt);
            else
                desktop.Click(Stage_->Edit()->Handle(), {Stage_->Edit()->Width() - 9, 9});
        });
        if (!Stage_->OpenWindow())
            Note("    none opens");
    }
    void UseWindow() {
        TcxCustomDropDownEdit* edit = Stage_->OpenWindow();
        if (!edit)
            return;
        const TEntryCell at = Stage_->Focus();
        Touch(at);
        WindowUsed_ = true;
        Owed_.erase(at);
        const int way = Dice(4);
        if (way == 0) {
            const HWND window = edit->PopupWindow()->Handle();
            const TPoint place = {3 + Dice(std::max(1, edit->PopupWindow()->Width() - 6)),
                                  3 + Dice(std::max(1, edit->PopupWindow()->Height() - 6))};
            Note(QString("click the window at %1, %2").arg(place.X).arg(place.Y));
            desktop.Click(window, place);
        } else if (way == 1 && !Stage_->KindOf(at.Column).Typed.isEmpty()) {
            const QStringList& texts = Stage_->KindOf(at.Column).Typed;
            const QString text = texts[Dice(int(texts.size()))];
            Note("type " + text + " in the window");
            desktop.Type(text);
        } else {
            static constexpr std::pair<const char*, int> keys[] = {{"Down", VK_DOWN},
                                                                   {"Up", VK_UP},
                                                                   {"Home", VK_HOME},
                                                                   {"PageDown", VK_NEXT},
                                                                   {"Right", VK_RIGHT}};
            const auto& [name, key] = keys[Dice(int(std::size(keys)))];
            Note(QString(name) + " in the window");
            desktop.Key(key);
        }
        desktop.Process();
        Note("    shows " + Stage_->ShownAt(at));
    }
    void Choose() {
        DropDown();
        desktop.Process();
        for (int i = Dice(3); i > 0 && Failure_.isEmpty(); --i)
            UseWindow();
        if (Failure_.isEmpty())
            CloseWindow();
    }
    void CloseWindow() {
        static constexpr int keys[] = {VK_ESCAPE, VK_ESCAPE, VK_F4, VK_RETURN, VK_TAB, VK_UP, 0, 0};
        if (Stage_->OpenWindow())
            CloseBy(keys[Dice(int(std::size(keys)))]);
    }
    void CloseBy(int key) {
        const TEntryCell at = Stage_->Focus();
        const auto close = [&] {
            if (key)
                return desktop.Key(key, key == VK_UP ? TShiftState(ssAlt) : TShiftState());
            for (const TEntryCell cell : Stage_->Cells())
                if (cell.Column == 3 && cell != at) {
                    Note("  at " + Name(cell));
                    return desktop.Click(Stage_->Window(), Stage_->Bounds(cell).TopLeft() + TPoint{5, 5});
                }
        };
        const QString name = QString("close the window by ") + (key == VK_ESCAPE   ? "Esc"
                                                                : key == VK_F4     ? "F4"
                                                                : key == VK_RETURN ? "Enter"
                                                                : key == VK_TAB    ? "Tab"
                                                                : key == VK_UP     ? "Alt+Up"
                                                                                   : "a click elsewhere");
        const char type = at ? Stage_->KindOf(at.Column).Type : ' ';
        const bool chooses = (key == VK_RETURN && type == 'd') || type == 'n'; // today; a tab is written
        if (!WindowUsed_ && BeforeWindow_ && !chooses)
            return Look(name, close);
        Touch(at);
        WindowUsed_ = true;
        Note(name);
        close();
        desktop.Process();
        if (key == VK_ESCAPE && BeforeWindow_ && Messages_.isEmpty()) {
            if (Stage_->OpenWindow())
                return Fail("OPEN after Esc");
            if (Stage_->Focus() != at || !LooksSame(at, Stage_->ShownAt(at), *BeforeWindow_))
                return Fail(QString("ESCAPED %1, which shows %2 instead of %3")
                                .arg(Name(at), Stage_->ShownAt(at), *BeforeWindow_));
        }
    }
    void Leave() {
        if (Stage_->OpenWindow())
            return;
        static constexpr std::pair<const char*, int> keys[] = {
            {"Enter", VK_RETURN}, {"Tab", VK_TAB}, {"Down", VK_DOWN}, {"Up", VK_UP}};
        const TEntryCell at = Stage_->Focus();
        const int way = Dice(6);
        if (way >= 4)
            return GoTo();
        const auto& [name, key] = keys[way];
        if (at && Stage_->Edit() && way != 1) { // it may be for the editor
            Touch(at);
            Owed_.erase(at);
        }
        Note(name);
        desktop.Key(key);
    }
    void Escape() {
        if (Stage_->OpenWindow())
            return;
        const TEntryCell at = Stage_->Focus();
        if (!at)
            return;
        if (!Stage_->View && !Stage_->Edit()->OwnProperties()->KeepsValueOnEnter())
            return;
        const bool isStored =
            Stage_->View && at.Column == 0 && Stage_->Has(esImmediatePost); // the next Esc takes it back
        const bool changed =
            Stage_->Edit() && Stage_->Edit()->Modified() && Entered_.first == at && !isStored;
        Note("Esc in " + Name(at));
        const bool settled = Stage_->IsSettled();
        desktop.Key(VK_ESCAPE);
        desktop.Process();
        if (!Messages_.isEmpty())
            return;
        if (changed && !LooksSame(at, Stage_->ShownAt(at), Entered_.second))
            return Fail(QString("ESC leaves %1 in %2 instead of %3")
                            .arg(Stage_->ShownAt(at), Name(at), Entered_.second));
        if (changed) {
            Typed_.erase(at);
            Owed_.erase(at);
            if (Stage_->KindOf(at.Column).Type != 'h')
                Owed_[at] = Entered_.second; // the record may have got it before
        } else if (settled) {
            Forget(at);
        } else if (!isStored || Stage_->IsSettled()) {
            ForgetAll();
        }
    }
    void Clear() {
        const TEntryCell at = Stage_->Focus();
        if (!Stage_->Has(esClearKey) || at.Column != 0 || !Stage_->Edit() || Stage_->OpenWindow())
            return;
        Touch(at);
        Note("Ctrl+Delete in " + Name(at));
        desktop.Key(VK_DELETE, ssCtrl);
        Note("    shows " + Stage_->ShownAt(at));
    }
    void SwitchPrograms() {
        const auto turn = [&] {
            desktop.Activate(NoWindow);
            desktop.Process();
            desktop.Activate(Stage_->Form->Handle());
        };
        if (!Stage_->OpenWindow() || !WindowUsed_)
            return Look("switch to another program and back", turn);
        Note("switch to another program and back");
        turn();
    }
    const TcxGridItemPlace* AnyHeader() {
        if (!Stage_->View || Stage_->OpenWindow() || !Stage_->View->Layout())
            return nullptr;
        Layout_ = Stage_->View->Layout();
        return &Layout_->Items[size_t(Dice(int(Layout_->Items.size())))];
    }
    void BreakDrag() {
        const TcxGridItemPlace* item = AnyHeader();
        if (!item)
            return;
        const TRect bounds = item->Header.Bounds;
        const bool edge = Dice(2);
        const TPoint from =
            edge ? TPoint{bounds.Right - 1, bounds.Top + 8} : bounds.TopLeft() + TPoint{10, 8};
        Look(QString("drag the %1 of %2, Esc").arg(edge ? "edge" : "header", item->Item->Caption()), [&] {
            desktop.Press(Stage_->Window(), from);
            desktop.MoveTo(Stage_->Window(), from + TPoint{30, 3});
            desktop.MoveTo(Stage_->Window(), from + TPoint{90, 60});
            const bool settled = Stage_->IsSettled();
            desktop.Key(VK_ESCAPE);
            if (Stage_->IsSettled() != settled)
                Fail("ESC ends more than the drag");
            desktop.Release(Stage_->Window(), from + TPoint{90, 60});
        });
    }
    void Sort() {
        const TcxGridItemPlace* item = AnyHeader();
        if (!item || Stage_->Has(esGridMode))
            return;
        const TPoint place = item->Header.Bounds.TopLeft() + TPoint{10, 8};
        Look("sort by " + item->Item->Caption(), [&] { desktop.Click(Stage_->Window(), place); });
    }
    void LookAtFilter() {
        const TcxGridItemPlace* item = AnyHeader();
        if (!item || item->Header.FilterButton.Empty())
            return;
        const TRect button = item->Header.FilterButton;
        Look("open the filter of " + item->Item->Caption() + ", Esc", [&] {
            desktop.Click(Stage_->Window(),
                          {(button.Left + button.Right) / 2, (button.Top + button.Bottom) / 2});
        });
    }
    void Fold() {
        if (!AnyHeader())
            return;
        std::vector<TPoint> buttons;
        for (const TcxGridRowPlace& row : Layout_->Rows)
            if (!row.ExpandButton.Empty())
                buttons.push_back(row.ExpandButton.TopLeft() + TPoint{4, 4});
        if (buttons.empty())
            return;
        const TPoint place = OneOf(buttons);
        Note("open or close a group");
        desktop.Click(Stage_->Window(), place);
    }
    void Wheel() {
        const auto cells = Stage_->Cells();
        if (Stage_->OpenWindow() || cells.empty())
            return;
        const TEntryCell cell = OneOf(cells), at = Stage_->Focus();
        Note("wheel over " + Name(cell));
        if (at && Stage_->Edit()) {
            Touch(at);
            Owed_.erase(at);
        }
        desktop.Wheel(Stage_->Window(), Stage_->Bounds(cell).TopLeft() + TPoint{6, 6}, Dice(2) ? 120 : -120);
    }

    std::unique_ptr<TEntryStage> Stage_;
    std::mt19937 Random_;
    QString Failure_;
    QStringList Messages_;
    int Closings_ = 0, Boxes_ = int(desktop.MessageBoxes.size()), Colors_ = desktop.ColorDialogs;
    decltype(std::declval<TcxGridTableView>().Layout()) Layout_;

    std::map<TEntryCell, QString> Settled_; // stored when nothing was being edited last
    std::map<TEntryCell, QString> FirstShown_;
    std::set<TEntryCell> Touched_;           // since then, by the user
    std::set<TEntryCell> Typed_;             // what is seen there is to be stored
    std::map<TEntryCell, QString> Owed_;     // what he has seen there
    std::pair<TEntryCell, QString> Entered_; // what stood there when he came
    std::optional<QString> BeforeWindow_;    // what stood there when it opened
    TEntryCell WindowAt_;
    bool WindowUsed_ = false;
    bool IsStuck_ = false; // with a value that is refused
};

TEST_F(EntryWalk, KeepsWhatIsEntered) {
    const int first = Outside("FIRST", 1), walks = Outside("WALKS", 200), length = Outside("LENGTH", 14);
    std::map<QString, int> failures;
    std::vector<int> weights;
    for (const TDeed& deed : Deeds())
        weights.push_back(deed.Weight);
    for (int number = first; number < first + walks; ++number) {
        std::mt19937 random{unsigned(number)};
        const auto below = [&](int end) { return int(random() % unsigned(end)); };
        TEntryWalk walk;
        walk.Place = Outside("PLACE", below(3));
        walk.Kind = Outside("KIND", below(int(EntryKinds().size())));
        walk.OtherKind = below(int(EntryKinds().size()));
        for (int setting = 0; setting < esSettingCount; ++setting)
            walk.Settings |= (below(5) == 0) << setting;
        walk.Settings &= ~Outside("WITHOUT", 0);
        std::discrete_distribution<int> deeds(weights.begin(), weights.end());
        for (int i = 0; i < length; ++i)
            walk.Steps.push_back({deeds(random), unsigned(random())});
        if (qEnvironmentVariableIsSet("SHOW_NUMBERS"))
            fprintf(stderr, "%d\n", number);
        QString failure = Run(walk);
        if (failure.isEmpty()) {
            if (qEnvironmentVariableIsSet("SHOW_WALKS"))
                printf("%d %s\n   %s\n", number, qPrintable(Told(walk)), qPrintable(Log_.join("\n   ")));
            continue;
        }
        const QString kind = failure.section(' ', 0, 0) + ' ' + EntryKinds()[walk.Kind].Name;
        if (++failures[kind] <= Outside("EACH", 1)) {
            Reduce(walk);
            failure = Run(walk);
            printf("%d %s\n   %s\n  %s\n\n", number, qPrintable(Told(walk)), qPrintable(Log_.join("\n   ")),
                   qPrintable(failure));
            fflush(stdout);
        }
        ADD_FAILURE() << number << ' ' << qPrintable(failure);
    }
    for (const auto& [kind, count] : failures)
        printf("%4d %s\n", count, qPrintable(kind));
}

} // namespace
