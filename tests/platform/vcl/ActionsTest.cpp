#include "Actions.h"
#include "ClassOf.h"
#include "FormText.h"
#include "Menus.h"

#include <gtest/gtest.h>

namespace {

class TActionForm : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TAction* save MEMBER save STORED false)
    Q_PROPERTY(TMenuItem* plain MEMBER plain STORED false)
    Q_PROPERTY(TMenuItem* own MEMBER own STORED false)

public:
    Q_INVOKABLE void Save(QObject*) { ++Saved; }
    Q_INVOKABLE void Refresh(QObject*) { save->SetEnabled(Changed); }

    TAction* save = nullptr;
    TMenuItem* plain = nullptr;
    TMenuItem* own = nullptr;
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

#include "ActionsTest.moc"
