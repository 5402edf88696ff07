#include "Menus.h"
#include "ClassOf.h"
#include "Exceptions.h"
#include "FormText.h"
#include "Published.h"

#include <gtest/gtest.h>

namespace {

class TMenuHolder : public TComponent {
    Q_OBJECT
    PUBLISHED(TMainMenu*, menu);

public:
    Q_INVOKABLE void Play(QObject* sender) { Clicked << qobject_cast<TMenuItem*>(sender)->Name(); }

    QStringList Clicked;
};

Owned<TMenuHolder> NewHolder() {
    RegisterClasses<TMainMenu, TMenuItem>();
    Owned<TMenuHolder> holder(New<TMenuHolder>(nullptr));
    ReadFormText(R"(
object holder: TMenuHolder
  object menu: TMainMenu
    object game: TMenuItem
      Caption = '&Game'
      object challenge: TMenuItem
        Caption = 'New &Challenge'
        object five: TMenuItem
          Caption = '5 Player Ring Game'
          ShortCut = 'Shift+Ctrl+5'
          OnClick = Play
        end
      end
      object line: TMenuItem
        Caption = '-'
      end
    end
  end
end
)",
                 holder.get());
    return holder;
}

} // namespace

TEST(Menus, ShowTheTreeThatTheFormDescribes) {
    const auto holder = NewHolder();
    const std::vector<TMenuEntry> entries = holder->menu->Entries();
    ASSERT_EQ(entries.size(), 1u);
    ASSERT_EQ(entries[0].Items.size(), 2u);
    EXPECT_EQ(entries[0].Items[1].Caption, "-");
    const TMenuEntry& five = entries[0].Items[0].Items.at(0);
    EXPECT_EQ(five.Caption, "5 Player Ring Game");
    EXPECT_EQ(five.Shortcut, "Shift+Ctrl+5");
    holder->menu->FindItem(five.Id)->Click();
    EXPECT_EQ(holder->Clicked, QStringList("five"));
}

TEST(Menus, NothingInADisabledSubmenuCanBeChosen) {
    const auto holder = NewHolder();
    auto* challenge = qobject_cast<TMenuItem*>(holder->FindComponent("challenge"));
    EXPECT_TRUE(holder->menu->IsShortCut('5', ssShift | ssCtrl));
    challenge->SetEnabled(false);
    EXPECT_FALSE(holder->menu->IsShortCut('5', ssShift | ssCtrl));
    challenge->Items()[0]->Click();
    EXPECT_EQ(holder->Clicked, QStringList("five"));
}

TEST(Menus, AnItemCanBecomeTheLast) {
    const auto holder = NewHolder();
    auto* game = qobject_cast<TMenuItem*>(holder->FindComponent("game"));
    game->Add(game->Items()[0]);
    ASSERT_EQ(game->Items().size(), 2u);
    EXPECT_EQ(game->Items()[1]->Name(), "challenge");
}

TEST(Menus, ItemsGoWithTheirSubmenu) {
    const auto holder = NewHolder();
    Free(holder->FindComponent("game"));
    EXPECT_FALSE(holder->FindComponent("five"));
    EXPECT_TRUE(holder->menu->Entries().empty());
}

TEST(Menus, ShortCutsAreTexts) {
    for (const char* text : {"", "Ctrl+S", "F12", "Shift+Ctrl+Alt+Del", "Alt+BkSp"})
        EXPECT_EQ(ShortCutToText(TextToShortCut(text)), text);
    EXPECT_EQ(TextToShortCut("ctrl+shift+s"), (TShortCut{'S', ssCtrl | ssShift}));
    EXPECT_THROW(TextToShortCut("Ctrl+"), EConvertError);
}

#include "MenusTest.moc"
