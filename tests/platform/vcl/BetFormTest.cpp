#include "Buttons.h"
#include "Edits.h"
#include "FormText.h"
#include "Forms.h"
#include "Labels.h"
#include "Menus.h"
#include "Published.h"
#include "ScriptDesktop.h"
#include "StandardControls.h"
#include "TrackBars.h"

#include <gtest/gtest.h>

namespace {

// Its text is built into this program.
class TBetForm : public TForm {
    Q_OBJECT
    PUBLISHED(TLabel*, lblBet);
    PUBLISHED(TTrackBar*, tbBet);
    PUBLISHED(TEdit*, editBet);
    PUBLISHED(TButton*, cmdBet);
    PUBLISHED(TAction*, actBet);
    PUBLISHED(TMenuItem*, menuChallenge);

public:
    Q_INVOKABLE void FormCreate(QObject*) { Log << "create " + QString::number(tbBet->Position()); }
    Q_INVOKABLE void tbChange(QObject*) { Log << "change"; }
    Q_INVOKABLE void Bet(QObject*) { Log << "bet"; }
    Q_INVOKABLE void MenuClick(QObject* item) { Log << qobject_cast<TMenuItem*>(item)->Caption(); }

    QStringList Log;
};

class BetForm : public testing::Test {
protected:
    void SetUp() override {
        RegisterStandardControls();
        Form.reset(New<TBetForm>(nullptr));
    }

    Owned<TBetForm> Form;
};

} // namespace

TEST_F(BetForm, IsCompleteWhenItsEventsBegin) {
    EXPECT_EQ(Form->Log, QStringList("create 30"));
    EXPECT_EQ(Form->lblBet->FocusControl(), Form->editBet);
    EXPECT_EQ(Form->Caption(), "It's on");
    EXPECT_FALSE(Form->editBet->IsLoading());
}

TEST_F(BetForm, TextReadsBackTheSame) {
    const QString text = WriteFormText(Form.get());
    const Owned<TBetForm> copy(New<TBetForm>(nullptr));
    while (!copy->Components().empty())
        Free(copy->Components().back());
    ReadFormText(text, copy.get());
    EXPECT_EQ(WriteFormText(copy.get()), text);
    EXPECT_TRUE(text.contains("Picture = 'chip'"));
}

TEST_F(BetForm, ButtonDoesItsAction) {
    Form->Show();
    EXPECT_EQ(Form->cmdBet->Caption(), "Place");
    desktop.Click(Form->cmdBet->Handle(), {5, 5});
    EXPECT_EQ(Form->Log.last(), "bet");
    Form->actBet->SetEnabled(false);
    EXPECT_FALSE(Form->cmdBet->Enabled());
}

TEST_F(BetForm, MenuClickWaitsForTheCurrentHandler) {
    Form->Show();
    Form->tbBet->OnChange = [&](QObject*) {
        QueueMenuChoice(Form->Handle(), Form->menuChallenge->Items()[0]->Id());
        Form->Log << "handled";
    };
    Form->tbBet->SetPosition(40);
    desktop.Process();
    EXPECT_EQ(Form->Log, QStringList({"create 30", "handled", "5 Player Ring Game"}));

    Form->Log.clear();
    desktop.ChooseMenu(Form->Handle(), {"Game", "New Challenge", "5 Player Ring Game"});
    EXPECT_EQ(Form->Log, QStringList("5 Player Ring Game"));
    Form->menuChallenge->SetEnabled(false);
    EXPECT_FALSE(desktop.MenuBar(Form->Handle())[0].Items[0].Enabled);
}

TEST_F(BetForm, PopupMenuClicksAfterItHasClosed) {
    Form->Show();
    auto* menu = New<TPopupMenu>(Form.get());
    auto* item = New<TMenuItem>(Form.get());
    item->SetCaption("&Show");
    item->OnClick = [&](QObject*) { Form->Log << "show"; };
    menu->Items()->Add(item);
    desktop.AnswerPopup({"Show"});
    menu->Popup(10, 10);
    Form->Log << "closed";
    desktop.Process();
    EXPECT_EQ(Form->Log, QStringList({"create 30", "closed", "show"}));
}

#include "BetFormTest.moc"
