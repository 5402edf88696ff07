#include "Buttons.h"
#include "ComboBoxes.h"
#include "ControlDeaths.h"
#include "Handlers.h"
#include "Hooks.h"
#include "Images.h"
#include "Labels.h"
#include "ListBoxes.h"
#include "Memos.h"
#include "MessageQueue.h"
#include "PageControls.h"
#include "Panels.h"
#include "ScrollBars.h"
#include "SpeedButtons.h"
#include "TestControls.h"
#include "TrackBars.h"

#include <gtest/gtest.h>

namespace {

void Fill(TStrings* items) {
    for (int i = 0; i < 12; ++i)
        items->Add(QStringLiteral("a %1").arg(i));
}

} // namespace

TEST(ControlDeaths, OfButtons) {
    FreeInEachEvent<TButton>();
    FreeInEachEvent<TCheckBox>();
    FreeInEachEvent<TRadioButton>();
    FreeInEachEvent<TSpeedButton>([](TSpeedButton& button) { button.SetGroupIndex(1); });
}

TEST(ControlDeaths, OfPanels) {
    FreeInEachEvent<TLabel>();
    FreeInEachEvent<TImage>();
    FreeInEachEvent<TBevel>();
    FreeInEachEvent<TPanel>();
    FreeInEachEvent<TScrollBar>();
    FreeInEachEvent<TTrackBar>();
}

TEST(ControlDeaths, OfTexts) {
    FreeInEachEvent<TEdit>();
    FreeInEachEvent<TMemo>([](TMemo& memo) { Fill(memo.Lines()); });
}

TEST(ControlDeaths, OfLists) {
    FreeInEachEvent<TListBox>([](TListBox& list) { Fill(list.Items()); });
    FreeInEachEvent<TListBox>([](TListBox& list) {
        Fill(list.Items());
        list.SetStyle(lbOwnerDrawVariable);
    });
    FreeInEachEvent<TListBox>([](TListBox& list) {
        list.SetStyle(lbVirtual);
        list.SetCount(12);
    });
    FreeInEachEvent<TComboBox>([](TComboBox& combo) { Fill(combo.Items()); });
}

TEST(ControlDeaths, OfPages) {
    FreeInEachEvent<TPageControl>([](TPageControl& pages) {
        for (const char* caption : {"&a", "&b"})
            New<TTabSheet>(&pages)->SetCaption(caption);
        for (TComponent* page : pages.Components())
            static_cast<TTabSheet*>(page)->SetPageControl(&pages);
    });
}

// The bar makes the client area smaller in the midst of the control's work.
TEST(ControlDeaths, WhileABarAppears) {
    struct TPlace {
        QPointer<TForm> Form = New<TTestForm>(nullptr);
        QPointer<TPanel> Panel = Add<TPanel>(Form, "panel", {0, 0, 200, 200});
        QPointer<TListBox> List = Add<TListBox>(Panel, "list", {0, 0, 100, 100});
        QPointer<TMemo> Memo = Add<TMemo>(Panel, "memo", {100, 0, 200, 100});
        TTestControl* Next = Add(Panel, "next", {0, 100, 100, 200});
    };
    void (*const deaths[])(TPlace&, TControl*) = {
        [](TPlace&, TControl* control) { Free(control); },
        [](TPlace& place, TControl*) { Free(place.Panel); },
        [](TPlace& place, TControl*) { Free(place.Form); },
    };
    for (const auto die : deaths)
        for (const bool ofList : {true, false})
            for (const bool whenShown : {true, false}) {
                TPlace place;
                QPointer<TControl> control = place.Memo.data();
                if (ofList)
                    control = place.List.data();
                if (!whenShown)
                    place.Form->Show();
                control->OnResize = [&](QObject*) { die(place, control); };
                if (ofList)
                    Fill(place.List->Items());
                else
                    place.Memo->SetScrollBars(ssBoth);
                if (whenShown)
                    place.Form->Show();
                PostMessage(NoWindow, WM_USER);
                desktop.Process();
                EXPECT_TRUE(control.isNull());
                EXPECT_TRUE(!place.Panel || place.Next->Showing());
                Free(place.Form);
            }
}

// Limits that were set last count from then on.
TEST(ControlDeaths, AsTheirWindowsAreMade) {
    for (const auto& kind : {ClassOf<TControl>::Of<TListBox>(), ClassOf<TControl>::Of<TMemo>()}) {
        const auto form = NewOwned<TTestForm>(nullptr);
        const QPointer<TControl> control = kind.New(form.get());
        control->SetParent(form.get());
        control->Constraints()->MinWidth = 300;
        control->OnResize = [&](QObject*) { Free(control); };
        form->Show();
        EXPECT_EQ(form->ControlCount(), 0);
    }
}

TEST(ControlDeaths, ADeepControlKnowsAtOnceThatItGoes) {
    const auto form = NewOwned<TTestForm>(nullptr);
    TWinControl* innermost = form.get();
    for (int i = 0; i < 60; ++i) {
        auto* panel = New<TPanel>(innermost);
        panel->SetParent(innermost);
        innermost = panel;
    }
    EXPECT_FALSE(innermost->IsGoing());
}

TEST(ControlDeaths, AreWholeWhateverIsRaisedAsTheirWindowsGo) {
    const QPointer<TTestForm> form = New<TTestForm>(nullptr);
    const QPointer<TTestControl> outer = Add(form.data(), "", {0, 0, 50, 50});
    const QPointer<TTestControl> inner = Add(outer.data(), "", {0, 0, 50, 50});
    form->Show();
    int raised = 0;
    const int hook = SetHook(THookPoint::BeforeWindow, [&](HWND, TMessage& message) {
        if (message.Msg == WM_SHOWWINDOW) {
            ++raised;
            throw EAbort();
        }
        return false;
    });
    Attempt([&] { Free(form); });
    RemoveHook(hook);
    EXPECT_GT(raised, 0);
    EXPECT_FALSE(form || outer || inner);
}
