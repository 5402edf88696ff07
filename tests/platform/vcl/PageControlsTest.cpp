#include "PageControls.h"

#include "ClassOf.h"
#include "FormText.h"
#include "Input.h"
#include "StandardControls.h"
#include "TestControls.h"

#include <gtest/gtest.h>

namespace {

class TPagesTest : public testing::Test {
public:
    Owned<TTestForm> Form = NewOwned<TTestForm>(nullptr);
    TPageControl* Pages = Add<TPageControl>(Form.get(), "pages", TRect::Bounds(0, 0, 300, 200));
    TTestControl* Fields[3];
    int Changes = 0;

    void SetUp() override {
        for (const char* name : {"One", "T&wo", "Three"}) {
            auto* page = New<TTabSheet>(Form.get());
            page->SetCaption(name);
            page->SetPageControl(Pages);
            Fields[page->PageIndex()] = Add(page, "", TRect::Bounds(10, 10, 50, 20));
        }
        Pages->OnChange = [this](QObject*) { ++Changes; };
        Form->Show();
    }
};

} // namespace

using PageControls = TPagesTest;

TEST_F(PageControls, ShowOnePageThatKeysAndTabsChoose) {
    EXPECT_EQ(Pages->ActivePageIndex(), 0);
    EXPECT_TRUE(Fields[0]->Showing());
    EXPECT_FALSE(Fields[1]->Showing());
    Fields[0]->SetFocus();
    Pages->Pages(1)->SetTabVisible(false);
    desktop.Key(VK_TAB, ssCtrl);
    EXPECT_EQ(Pages->ActivePageIndex(), 2);
    EXPECT_TRUE(Fields[2]->Focused());
    desktop.Key(VK_TAB, ssCtrl);
    EXPECT_EQ(Pages->ActivePageIndex(), 0);
    Pages->Pages(1)->SetTabVisible(true);
    desktop.Key('W', ssAlt);
    EXPECT_EQ(Pages->ActivePageIndex(), 1);
    const TRect tab = Pages->TabRect(2);
    desktop.Click(Pages->Handle(), {tab.Left + 5, tab.Top + 5});
    EXPECT_EQ(Pages->ActivePageIndex(), 2);
    EXPECT_EQ(Changes, 4);
}

TEST_F(PageControls, StayWhereAFieldRefusesToBeLeft) {
    Fields[0]->SetFocus();
    const TNotifyEvent refusals[] = {[](QObject*) { throw EAbort(); },
                                     [&](QObject*) { Fields[0]->SetFocus(); }};
    for (const TNotifyEvent& refuse : refusals) {
        Fields[0]->OnExit = refuse;
        desktop.Key(VK_TAB, ssCtrl);
        EXPECT_EQ(Pages->ActivePageIndex(), 0);
        EXPECT_TRUE(Fields[0]->Focused());
    }
    EXPECT_EQ(Changes, 0);
    Fields[0]->OnExit = nullptr;
}

TEST_F(PageControls, TurnAlsoWhileTheirFormIsHidden) {
    Fields[0]->SetFocus();
    Form->Hide();
    Pages->SetActivePageIndex(1);
    Form->Show();
    EXPECT_TRUE(Fields[1]->Focused());
}

TEST_F(PageControls, TurnToANeighbourWhenThePageGoes) {
    Pages->SetActivePageIndex(1);
    Free(Pages->ActivePage());
    EXPECT_EQ(Pages->ActivePage()->Caption(), "Three");
    Pages->ActivePage()->SetTabVisible(false);
    EXPECT_EQ(Pages->ActivePage()->Caption(), "One");
    Free(Pages->ActivePage());
    EXPECT_EQ(Pages->ActivePage(), nullptr);
}

TEST_F(PageControls, TurnWhateverTheNextPageDoesWhenItIsShown) {
    const QPointer<TTabSheet> old = Pages->ActivePage();
    desktop.Answer(IDOK);
    for (const auto& act : std::initializer_list<std::function<void()>>{[] { throw EInvalidOperation("No"); },
                                                                        [&] { Free(old); }}) {
        Pages->SetActivePage(old);
        Pages->Pages(1)->OnShow = [&](QObject*) { act(); };
        desktop.Key('W', ssAlt);
        EXPECT_EQ(Pages->ActivePage()->Caption(), "T&wo");
        EXPECT_TRUE(!old || !old->Visible());
    }
    EXPECT_EQ(Pages->PageCount(), 2);
}

TEST_F(PageControls, LetAPageGoWhateverTheNextOneRaises) {
    Pages->Pages(1)->OnShow = [](QObject*) { throw EInvalidOperation("No"); };
    desktop.Answer(IDOK);
    Free(Pages->Pages(0));
    EXPECT_EQ(Pages->PageCount(), 2);
    EXPECT_EQ(Pages->ControlCount(), 2);
}

TEST_F(PageControls, StayWhenTheNextPageGoesOnTheWay) {
    Fields[0]->SetFocus();
    Fields[0]->OnExit = [&](QObject*) { Free(Pages->Pages(1)); };
    desktop.Key(VK_TAB, ssCtrl);
    EXPECT_EQ(Pages->ActivePage()->Caption(), "One");
    Fields[0]->OnExit = nullptr;
}

TEST_F(PageControls, MayGoWhileTheyTurnToAField) {
    for (const bool withPages : {false, true}) {
        const QPointer<TControl> field = Fields[withPages ? 2 : 1];
        Pages->Pages(withPages ? 2 : 1)->OnShow = [&](QObject*) { Free(withPages ? Pages : field.data()); };
        field->Show();
        EXPECT_FALSE(field) << withPages;
    }
}

TEST_F(PageControls, ShowANeighbourOfThePageThatMoves) {
    auto* other = Add<TPageControl>(Form.get(), "other", TRect::Bounds(0, 200, 300, 100));
    Fields[0]->SetFocus();
    Fields[0]->OnExit = [](QObject*) { throw EInvalidOperation("No"); };
    desktop.Answer(IDOK);
    Pages->Pages(0)->SetPageControl(other);
    EXPECT_EQ(other->ActivePage()->Caption(), "One");
    ASSERT_TRUE(Pages->ActivePage());
    EXPECT_EQ(Pages->ActivePage()->Caption(), "T&wo");
    EXPECT_TRUE(Pages->ActivePage()->Visible());
    Fields[0]->OnExit = nullptr;
}

TEST(PageControlsOfForms, OpenOnTheFormsPage) {
    RegisterStandardControls();
    const auto form = NewOwned<TTestForm>(nullptr);
    ReadFormText(R"(
object form: TTestForm
  object pages: TPageControl
    Width = 300
    Height = 200
    ActivePage = speed
    object sound: TTabSheet
      Caption = 'Sound'
    end
    object speed: TTabSheet
      Caption = 'Speed'
    end
  end
end
)",
                 form.get());
    auto* pages = qobject_cast<TPageControl*>(form->FindComponent("pages"));
    ASSERT_NE(pages, nullptr);
    EXPECT_EQ(pages->ActivePage()->Caption(), "Speed");
    EXPECT_TRUE(pages->Pages(1)->Visible());
    EXPECT_FALSE(pages->Pages(0)->Visible());
    EXPECT_GT(pages->Pages(1)->Width(), 280);
}
