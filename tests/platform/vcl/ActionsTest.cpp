#include "Actions.h"
#include "ClassOf.h"
#include "FormText.h"
#include "Menus.h"
#include "Published.h"
#include "TestControls.h"

#include <gtest/gtest.h>

namespace {

class TActionForm : public TComponent {
    Q_OBJECT
    PUBLISHED(TAction*, save);
    PUBLISHED(TMenuItem*, plain);
    PUBLISHED(TMenuItem*, own);

public:
    Q_INVOKABLE void Save(QObject*) { ++Saved; }
    Q_INVOKABLE void Refresh(QObject*) { save->SetEnabled(Changed); }

    bool Changed = true;
    int Saved = 0;
};

} // namespace

TEST(Actions, MenuItemsFollowButKeepWhatIsTheirOwn) {
    RegisterClasses<TAction, TActionList, TMenuItem>();
    const Owned<TActionForm> form(New<TActionForm>(nullptr));
    ReadFormText(R"(
object form: TActionForm
  object plain: TMenuItem
    Action = save
  end
  object own: TMenuItem
    Action = save
    Caption = 'Keep'
  end
  object actions: TActionList
    object save: TAction
      Caption = '&Save'
      ShortCut = 'Ctrl+S'
      OnExecute = Save
      OnUpdate = Refresh
    end
  end
end
)",
                 form.get());
    EXPECT_EQ(form->plain->Caption(), "&Save");
    EXPECT_EQ(form->own->Caption(), "Keep");
    EXPECT_EQ(form->own->ShortCutText(), "Ctrl+S");

    form->save->SetCaption("Store");
    EXPECT_EQ(form->plain->Caption(), "Store");
    EXPECT_EQ(form->own->Caption(), "Keep");

    form->plain->Click();
    EXPECT_EQ(form->Saved, 1);
    form->Changed = false;
    UpdateActions();
    EXPECT_FALSE(form->own->Enabled());
    form->save->Execute();
    EXPECT_EQ(form->Saved, 1);

    Free(form->FindComponent("actions"));
    EXPECT_EQ(form->plain->Action(), nullptr);
}

// Without a menu, in the form that has the focus, or around it.
TEST(Actions, AreDoneByTheirShortCuts) {
    const auto form = NewOwned<TTestForm>(nullptr), other = NewOwned<TTestForm>(nullptr);
    auto* docked = Add<TTestForm>(form.get(), "docked", {0, 0, 100, 100});
    Add(docked, "control", {0, 0, 50, 50});
    TLog log;
    const std::pair<TForm*, const char*> owners[] = {{other.get(), "other"}, {form.get(), "form"}};
    for (const auto& [owner, name] : owners) {
        auto* action = New<TAction>(owner);
        action->SetParentComponent(New<TActionList>(owner));
        action->SetShortCut("Ctrl+S");
        action->OnExecute = [&log, name = name](QObject*) { log << name; };
    }
    other->Show();
    form->Show();
    docked->Show();
    docked->SelectFirst();
    desktop.Key('S', ssCtrl);
    EXPECT_EQ(Joined(log), "form");
}

#include "ActionsTest.moc"
