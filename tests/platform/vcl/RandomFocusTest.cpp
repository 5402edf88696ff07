#include "TestControls.h"

#include "Application.h"
#include "Edits.h"
#include "Input.h"

#include <gtest/gtest.h>

#include <QSet>

#include <random>

namespace {

// A form whose controls change it at random while the focus comes and goes. It notes who has been entered and
// who gets what is typed.
class TRandomFocus {
public:
    explicit TRandomFocus(unsigned seed) : Random_(seed) {
        Dialog_->SetBounds(600, 100, 200, 100);
        for (int i = 0; i < 10; ++i) {
            TWinControl* parent = i < 4 ? Form_.get() : Controls_[Below(i)];
            auto* control = New<TTestControl>(Below(2) ? Form_.get() : parent); // not always the form's own
            control->SetName(QString(QChar('A' + i)));
            control->SetBoundsRect(TRect::Bounds(40 * i, 0, i < 4 ? 40 : 10, 40));
            control->SetParent(parent);
            Watch(control);
        }
        Form_->Show();
    }

    void Step() {
        ChangesLeft_ = 3;
        TWinControl* control = Any();
        try {
            if (Below(4) == 0)
                Change();
            else if (Below(3) == 0)
                desktop.Key(VK_TAB, Below(2) ? ssShift : TShiftState());
            else if (control && control->CanFocus() && Below(2))
                control->SetFocus();
            else if (control && control->Showing())
                desktop.Press(control->Handle(), {5, 5});
        } catch (const Exception&) { // a handler's
        }
        ChangesLeft_ = 0;
        desktop.Process();
    }

    void Check() {
        TWinControl* active = Form_->ActiveControl();
        TWinControl* expected = active ? active : Form_.get();
        ASSERT_EQ(FindControl(GetFocus()), expected);
        Typed_ = nullptr;
        desktop.Type("x");
        ASSERT_EQ(Typed_, active);
        for (const auto& control : Controls_) {
            if (!control)
                continue;
            const bool inside = active && control->ContainsControl(active);
            if (Refused_.remove(control) && inside)
                Entered_.insert(control);
            ASSERT_EQ(Entered_.contains(control), inside) << control->Name().toStdString();
        }
    }

private:
    int Below(int end) { return int(Random_() % unsigned(end)); }
    TWinControl* Any() { return Controls_[size_t(Below(int(Controls_.size())))]; }

    void Watch(TWinControl* control) {
        Controls_.emplace_back(control);
        control->OnEnter = [this, control](QObject*) {
            ASSERT_FALSE(Entered_.contains(control)) << control->Name().toStdString();
            Refused_.remove(control);
            Entered_.insert(control);
            MayChange();
        };
        control->OnExit = [this, control](QObject*) {
            ASSERT_TRUE(Entered_.remove(control) || Refused_.remove(control))
                << control->Name().toStdString();
            try {
                MayChange();
            } catch (const Exception&) {
                Refused_.insert(control);
                throw;
            }
        };
        control->OnKeyPress = [this, control](QObject*, QChar&) { Typed_ = control; };
    }

    void MayChange() {
        if (ChangesLeft_ == 0 || Below(2))
            return;
        --ChangesLeft_;
        Change();
        if (Below(4) == 0)
            throw Exception("no");
    }

    void Change() {
        const QPointer<TWinControl> control = Any();
        if (!control)
            return;
        switch (Below(8)) {
        case 0:
            return control->Hide();
        case 1:
            return control->Show();
        case 2:
            return control->SetEnabled(Below(3) != 0);
        case 3:
            return Below(3) ? void() : Free(control);
        case 4:
            return Below(3) ? void() : ReleaseLater(control);
        case 5:
            if (control->CanFocus())
                control->SetFocus();
            return;
        case 6:
            if (TWinControl* parent = Any(); parent && !control->ContainsControl(parent))
                control->SetParent(parent);
            return;
        case 7:
            if (Dialog_->Visible())
                return;
            desktop.Then([this] { desktop.CloseWindow(Dialog_->Handle()); });
            Dialog_->ShowModal();
        }
    }

    std::mt19937 Random_;
    Owned<TTestForm> Form_ = NewOwned<TTestForm>(nullptr);
    Owned<TTestForm> Dialog_ = NewOwned<TTestForm>(nullptr);
    std::vector<QPointer<TWinControl>> Controls_;
    QSet<TWinControl*> Entered_;
    QSet<TWinControl*> Refused_; // to be left, and may have been heard
    TWinControl* Typed_ = nullptr;
    int ChangesLeft_ = 0; // that handlers may make
};

} // namespace

TEST(RandomFocus, IsWhereTheFormSaysWhateverHandlersDo) {
    Application().OnException = [](QObject*, const Exception&) {};
    for (unsigned seed = 1; seed <= 300 && !testing::Test::HasFailure(); ++seed) {
        TRandomFocus focus(seed);
        for (int step = 0; step < 20 && !testing::Test::HasFailure(); ++step) {
            SCOPED_TRACE("seed " + std::to_string(seed) + ", step " + std::to_string(step));
            focus.Step();
            focus.Check();
        }
    }
    Application().OnException = nullptr;
}
