#include "Buttons.h"
#include "ComboBoxes.h"
#include "ControlDeaths.h"
#include "Images.h"
#include "Labels.h"
#include "ListBoxes.h"
#include "Memos.h"
#include "PageControls.h"
#include "Panels.h"
#include "ScrollBars.h"
#include "SpeedButtons.h"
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
