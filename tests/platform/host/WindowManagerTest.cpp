#include "Application.h"
#include "Buttons.h"
#include "ComboBoxes.h"
#include "Edits.h"
#include "RealUser.h"
#include "cxCore.h"
#include "cxDateEdit.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"

#include <QDeadlineTimer>
#include <QPushButton>
#include <QTimer>
#include <gtest/gtest.h>

namespace {

bool HasWindowManager() {
    return StartedWith("TEST_WINDOW_MANAGER", "openbox");
}

// A form with a date edit, and the library that it needs.
class TBookings {
public:
    TBookings() {
        Edit->SetParent(Form.get());
        Edit->SetBounds(20, 20, 150, 21);
        Edit->SetDate(45417);
        Form->Show();
        RunUntilActive(Form->Handle());
        EXPECT_TRUE(RunUntil([] { return ActiveWindow() == "Bookings"; }));
    }

    static Owned<TForm> NewForm(const QString& caption, int left) {
        auto form = NewOwned<TForm>(nullptr);
        form->SetText(caption);
        form->SetBounds(left, 100, 300, 300);
        return form;
    }
    static QString ActiveWindow() { return AskWindowManager({"getactivewindow", "getwindowname"}); }
    void ClickDropButton() const {
        const TRect button = Edit->EditViewInfo().Buttons[0].Bounds;
        Click(Edit->ClientToScreen({(button.Left + button.Right) / 2, (button.Top + button.Bottom) / 2}));
    }
    bool DropsDown() const {
        return RunUntil([this] { return Edit->PopupShown(); });
    }

private:
    struct TLibrary {
        TLibrary() {
            InitVcl();
            Core = std::make_unique<TcxCore>();
            InitEditors();
            InitExtendedEditors();
        }
        ~TLibrary() {
            DoneExtendedEditors();
            DoneEditors();
            Core.reset();
            DoneVcl();
        }
        std::unique_ptr<TcxCore> Core;
    } Library_;

public:
    const Owned<TForm> Form = NewForm("Bookings", 100);
    TcxDateEdit* const Edit = New<TcxDateEdit>(Form.get());
};

} // namespace

TEST(WindowManager, LeavesADropDownWindowToItsOwner) {
    if (!HasWindowManager())
        return;
    const TBookings bookings;
    TcxDateEdit* edit = bookings.Edit;
    bookings.ClickDropButton();
    ASSERT_TRUE(bookings.DropsDown());
    RunUntilShown(edit->PopupWindow()->Handle());
    RunFor(500);
    EXPECT_EQ(TBookings::ActiveWindow(), "Bookings");
    bookings.ClickDropButton();
    EXPECT_TRUE(RunUntil([&] { return !edit->PopupShown(); }));
    RunFor(500);
    EXPECT_FALSE(edit->PopupShown()) << "opened again";

    bookings.ClickDropButton();
    ASSERT_TRUE(bookings.DropsDown());
    Key("Right");
    Key("Return");
    EXPECT_TRUE(RunUntil([&] { return !edit->PopupShown(); }));
    EXPECT_EQ(edit->Date(), 45418);
}

// On the frame, which tells the program nothing, and on the desktop.
TEST(WindowManager, ClosesADropDownWindowByAPressBesideAllWindows) {
    if (!HasWindowManager())
        return;
    const TBookings bookings;
    const TRect form = SurfaceRect(bookings.Form->Handle());
    for (const TPoint place : {TPoint{form.Left + 150, form.Top - 8}, TPoint{form.Right + 200, form.Top}}) {
        bookings.ClickDropButton();
        ASSERT_TRUE(bookings.DropsDown());
        RunUntilShown(bookings.Edit->PopupWindow()->Handle());
        Click(place);
        EXPECT_TRUE(RunUntil([&] { return !bookings.Edit->PopupShown(); }));
    }
}

TEST(WindowManager, PressBesideADropDownWindowAlsoCountsWhereItIs) {
    if (!HasWindowManager())
        return;
    const TBookings bookings;
    auto* button = New<TButton>(bookings.Form.get());
    button->SetBounds(220, 20, 60, 21);
    button->SetParent(bookings.Form.get());
    int clicks = 0;
    button->OnClick = [&](QObject*) { ++clicks; };
    bookings.ClickDropButton();
    ASSERT_TRUE(bookings.DropsDown());
    RunUntilShown(bookings.Edit->PopupWindow()->Handle());
    Click(button->ClientToScreen({30, 10}));
    EXPECT_TRUE(RunUntil([&] { return clicks == 1; }));
    EXPECT_FALSE(bookings.Edit->PopupShown());
}

TEST(WindowManager, PressThatClosesADropDownWindowMayBecomeADrag) {
    if (!HasWindowManager())
        return;
    const TBookings bookings;
    auto* edit = New<TEdit>(bookings.Form.get());
    edit->SetBounds(20, 220, 200, 21);
    edit->SetText("The quick brown fox");
    edit->SetParent(bookings.Form.get());
    bookings.ClickDropButton();
    ASSERT_TRUE(bookings.DropsDown());
    RunUntilShown(bookings.Edit->PopupWindow()->Handle());
    const TPoint start = edit->ClientToScreen({150, 10});
    PressButton(start);
    EXPECT_TRUE(RunUntil([&] { return !bookings.Edit->PopupShown() && edit->MouseCapture(); }));
    RunFor(200);
    MoveMouse(start + TPoint{-100, 0});
    EXPECT_TRUE(RunUntil([&] { return edit->SelLength() > 0; }));
    MoveMouse({start.X + 400, start.Y}); // out of the window
    ReleaseButton();
    EXPECT_TRUE(RunUntil([&] { return GetCapture() == NoWindow; }));
}

TEST(WindowManager, DialogOverADroppedListTakesClicks) {
    if (!HasWindowManager())
        return;
    const TBookings bookings;
    auto* combo = New<TComboBox>(bookings.Form.get());
    combo->SetBounds(20, 60, 150, 21);
    combo->SetParent(bookings.Form.get());
    combo->Items()->SetText("One\nTwo");
    RunFor(100);
    Click(combo->ClientToScreen({50, 10}));
    EXPECT_TRUE(RunUntil([&] { return combo->DroppedDown(); }));
    RunFor(500);
    const QDeadlineTimer end(20'000);
    QTimer meanwhile;
    QObject::connect(&meanwhile, &QTimer::timeout, [&] {
        if (!MenuOrDialogWaits())
            return;
        if (end.hasExpired()) {
            ADD_FAILURE() << "the button takes no click";
            return Key("Return");
        }
        const auto* button = QApplication::activeModalWidget()->findChild<QPushButton*>();
        const QPoint place = button->mapToGlobal(button->rect().center());
        Click({place.x(), place.y()});
    });
    meanwhile.start(500);
    RealDesktop().MessageBox("Fully booked", "Bookings", MB_OK);
}

// Nothing of the desktop's could lie above a window that drops down.
TEST(WindowManager, HidesADropDownWindowBehindADialog) {
    if (!HasWindowManager())
        return;
    const TBookings bookings;
    bookings.ClickDropButton();
    ASSERT_TRUE(bookings.DropsDown());
    const HWND popup = bookings.Edit->PopupWindow()->Handle();
    RunUntilShown(popup);
    QRect aboveTheDialog = SurfaceRect(popup);
    aboveTheDialog.setHeight(20);
    const QImage before = Screenshot().copy(aboveTheDialog);
    const QDeadlineTimer end(60'000);
    QTimer meanwhile;
    QObject::connect(&meanwhile, &QTimer::timeout, [&] {
        if (!MenuOrDialogWaits())
            return;
        const bool hides = Screenshot().copy(aboveTheDialog) != before;
        if (!hides && !end.hasExpired())
            return;
        meanwhile.stop();
        EXPECT_TRUE(hides);
        Key("Return");
    });
    meanwhile.start(200);
    RealDesktop().MessageBox("Fully booked", "Bookings", MB_OK);
    RunUntilShown(popup);
    Key("Right");
    Key("Return");
    EXPECT_TRUE(RunUntil([&] { return !bookings.Edit->PopupShown(); }));
    EXPECT_EQ(bookings.Edit->Date(), 45418);
}

TEST(WindowManager, LeavesTheUserWhereHeIsWhenAFormOpensInactive) {
    if (!HasWindowManager())
        return;
    const TBookings bookings;
    const auto other = TBookings::NewForm("Notes", 500);
    other->OpensInactive = true;
    other->Show();
    RunUntilShown(other->Handle());
    RunFor(500);
    EXPECT_EQ(TBookings::ActiveWindow(), "Bookings");
    EXPECT_EQ(GetActiveWindow(), bookings.Form->Handle());
    Click(other->ClientToScreen({50, 50}));
    EXPECT_TRUE(RunUntil([&] { return GetActiveWindow() == other->Handle(); }));
}

// Both before the program gets to see the first.
TEST(WindowManager, WindowThatWasClickedLastHasTheKeys) {
    if (!HasWindowManager())
        return;
    const TBookings bookings;
    const auto other = TBookings::NewForm("Front desk", 500);
    auto* find = New<TEdit>(other.get());
    find->SetBounds(20, 20, 150, 21);
    find->SetParent(other.get());
    auto* remark = New<TEdit>(bookings.Form.get());
    remark->SetBounds(20, 60, 150, 21);
    remark->SetParent(bookings.Form.get());
    other->Show();
    other->SetBounds(500, 100, 300, 300);
    RunUntilActive(other->Handle());
    RunFor(500); // until the window manager has settled
    for (const auto& [first, last] : {std::pair(find, remark), std::pair(remark, find)}) {
        Click(last->ClientToScreen({50, 10}));
        RunFor(500);
        Click(first->ClientToScreen({50, 10}));
        Click(last->ClientToScreen({50, 10}));
        RunFor(500);
        Type("89");
        EXPECT_TRUE(RunUntil([&] { return first->Text().size() + last->Text().size() == 2; }));
        EXPECT_EQ(last->Text(), "89");
        first->SetText("");
        last->SetText("");
    }
}
