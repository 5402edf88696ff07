#include "ViewerForm.h"

#include "DocumentForms.h"
#include "ListBoxes.h"
#include "TestDocument.h"

#include <gtest/gtest.h>

namespace {

class PageForms : public ViewerTest {
protected:
    PageForms() {
        View.OnFormSubmit = [this](QObject*, const QString& action, const QString& target,
                                   const QString& encType, const QString& method,
                                   const QStringList& results) {
            Sent << action << target << encType << method << results;
        };
    }

    // As the user sees it
    TWinControl* ControlWith(const QString& text) {
        std::vector<TWinControl*> controls;
        View.GetTabOrderList(controls);
        for (TWinControl* control : controls)
            if (control->Text() == text)
                return control;
        return nullptr;
    }

    QStringList Sent;
};

} // namespace

TEST_F(PageForms, SubmitWhatIsInThem) {
    Form->SetClientHeight(300);
    View.LoadFromString(
        "<FORM METHOD=post ACTION=go TARGET=t><INPUT NAME=a VALUE=1><INPUT TYPE=checkbox NAME=b CHECKED>"
        "<INPUT TYPE=checkbox NAME=c><SELECT NAME=d MULTIPLE SIZE=3><OPTION VALUE=x SELECTED>X"
        "<OPTION SELECTED>Y<OPTION>Z</SELECT><INPUT NAME=e VALUE=9 DISABLED>"
        "<INPUT TYPE=submit NAME=s VALUE=Go></FORM>",
        {});
    desktop.Process();
    TWinControl* button = ControlWith("Go");
    ASSERT_TRUE(button);
    QStringList sentAtClick{"not clicked"};
    View.OnObjectClick = [&](QObject*, TFormControlObj*, const QString&) { sentAtClick = Sent; };
    desktop.Click(button->Handle(), {5, 5});
    EXPECT_EQ(QStringList(), sentAtClick);
    EXPECT_EQ(QStringList({"go", "t", "", "post", "a=1", "b=on", "d=x", "d=Y", "s=Go"}), Sent);

    Sent.clear();
    ControlWith("1")->SetFocus();
    desktop.Type("\r");
    EXPECT_EQ(QStringList({"go", "t", "", "post", "a=1", "b=on", "d=x", "d=Y"}), Sent);
}

TEST_F(PageForms, HaveRoomForTheirTexts) {
    View.LoadFromString("<INPUT VALUE=gy>", {});
    const auto* edit = dynamic_cast<TEdit*>(ControlWith("gy"));
    ASSERT_TRUE(edit);
    EXPECT_GT(edit->TextRect().Height(), 20); // of the font
    View.LoadFromString("<SELECT><OPTION>gy</SELECT>", {});
    const TWinControl* select = ControlWith("gy");
    ASSERT_TRUE(select);
    EXPECT_GT(select->ClientHeight(), 20);
}

TEST_F(PageForms, ButtonsShowTheirTextsAndHaveNoKeys) {
    for (const auto& [text, key] : {std::pair("a & b", " "), std::pair("AT&T", "t")}) {
        Sent.clear();
        View.LoadFromString(
            QStringLiteral("<INPUT TYPE=checkbox><INPUT TYPE=submit VALUE='%1'>").arg(QLatin1String(text)),
            {});
        TWinControl* button = ControlWith(QString(text).replace('&', "&&"));
        ASSERT_TRUE(button);
        EXPECT_EQ(10 * int(strlen(text)) + 20, button->Width()) << text;
        View.SetFocus();
        desktop.Key(VK_TAB);
        desktop.Type(key);
        EXPECT_EQ(QStringList(), Sent) << text;
    }
}

TEST_F(PageForms, RadioButtonsOfOneNameExcludeEachOther) {
    View.LoadFromString("<INPUT TYPE=radio NAME=r VALUE=1 CHECKED><INPUT TYPE=radio NAME=R VALUE=2>"
                        "<INPUT TYPE=submit VALUE=Go>",
                        {});
    desktop.Process();
    desktop.Click(View.Handle(), {10 + 13 + 6, 25});
    desktop.Click(ControlWith("Go")->Handle(), {5, 5});
    EXPECT_EQ(QStringList({"", "", "", "Get", "R=2"}), Sent);
}

TEST_F(PageForms, ArrowKeysChooseAmongRadioButtons) {
    View.LoadFromString("<INPUT TYPE=radio NAME=r VALUE=1 CHECKED><INPUT TYPE=radio NAME=r VALUE=2 DISABLED>"
                        "<INPUT TYPE=radio NAME=r VALUE=3><INPUT TYPE=submit VALUE=Go>",
                        {});
    desktop.Process();
    View.SetFocus();
    desktop.Key(VK_TAB);
    const std::pair<int, int> cases[] = {
        {VK_DOWN, 36}, {VK_RIGHT, 36}, {VK_UP, 10}, {VK_LEFT, 10}, {VK_DOWN, 36}};
    for (const auto& [key, left] : cases) {
        desktop.Key(key);
        EXPECT_EQ(left, Form->ActiveControl()->Left());
    }
    desktop.Click(ControlWith("Go")->Handle(), {5, 5});
    EXPECT_EQ("r=3", Sent.last());
}

// Nobody could take back a choice among them.
TEST_F(PageForms, ArrowKeysChooseNoneOfTheRadioButtonsWithoutAName) {
    View.LoadFromString("<INPUT TYPE=radio VALUE=1><INPUT TYPE=radio VALUE=2><INPUT TYPE=submit VALUE=Go>",
                        {});
    View.SetFocus();
    desktop.Key(VK_TAB);
    desktop.Key(VK_DOWN);
    EXPECT_EQ(23, Form->ActiveControl()->Left());
    desktop.Click(ControlWith("Go")->Handle(), {5, 5});
    EXPECT_EQ(QStringList({"", "", "", "Get"}), Sent);
}

TEST_F(PageForms, TheTabKeyFindsLinksAndControlsInOrder) {
    View.LoadFromString(
        "<A HREF=one>1</A> <INPUT VALUE=b TABINDEX=2><INPUT VALUE=a TABINDEX=1> <A HREF=two>2</A>", {});
    desktop.Process();
    QStringList followed;
    View.OnHotSpotClick = [&](QObject*, const QString& link, bool& handled) {
        followed << link;
        handled = true;
    };
    ControlWith("a")->SetFocus();
    desktop.Key(VK_TAB);
    EXPECT_TRUE(ControlWith("b")->Focused());
    desktop.Key(VK_TAB);
    desktop.Key(VK_RETURN);
    desktop.Key(VK_TAB);
    desktop.Key(VK_RETURN);
    EXPECT_EQ(QStringList({"one", "two"}), followed);
}

TEST_F(PageForms, TheTabKeyFindsAllThoughAHandlerHasMovedTheFocusWhileTheyWereRead) {
    View.OnParseEnd = [&](QObject*) { Form->SelectNext(Form->ActiveControl(), true, true); };
    View.LoadFromString(
        "<INPUT VALUE=b TABINDEX=2><INPUT VALUE=a TABINDEX=1> <A HREF=x>x</A> <INPUT VALUE=c>", {});
    desktop.Process();
    View.SetFocus();
    for (const char* text : {"a", "b", "", "c"}) {
        desktop.Key(VK_TAB);
        EXPECT_EQ(Form->ActiveControl()->Text(), text);
    }
}

TEST_F(PageForms, TheTabKeyGoesThroughPanelsOnItsWay) {
    View.OnPanelCreate = [](QObject*, const QString&, const QString&, const QString&, ThvPanel* panel) {
        auto* edit = New<TEdit>(panel);
        edit->SetText("b");
        edit->SetParent(panel);
    };
    View.LoadFromString("<INPUT VALUE=a><PANEL NAME=p><INPUT VALUE=c>", {});
    View.SetFocus();
    for (const char* text : {"a", "b", "c"}) {
        desktop.Key(VK_TAB);
        EXPECT_EQ(text, Form->ActiveControl()->Text());
    }
}

TEST_F(PageForms, TheTabKeyFindsItsWayWhenAPanelHasGone) {
    ThvPanel* shown = nullptr;
    View.OnPanelCreate = [&](QObject*, const QString&, const QString&, const QString&, ThvPanel* panel) {
        shown = panel;
    };
    View.LoadFromString(
        "<INPUT VALUE=a><PANEL NAME=p>" + QStringLiteral("<BR>x").repeated(99) + "<INPUT VALUE=b>", {});
    View.SetFocus();
    desktop.Key(VK_TAB);
    Free(shown);
    View.SetVerticalPosition(View.MaxVertical());
    desktop.Key(VK_TAB);
    EXPECT_EQ("b", Form->ActiveControl()->Text());
}

TEST_F(PageForms, ControlsMoveWithTheText) {
    View.LoadFromString("<INPUT VALUE=a>" + QStringLiteral("<BR>x").repeated(50), {});
    desktop.Process();
    TWinControl* edit = ControlWith("a");
    EXPECT_EQ(10, edit->Left());
    EXPECT_EQ(5, edit->Top());
    View.ScrollTo(10);
    EXPECT_EQ(-5, edit->Top());
    View.ScrollTo(300);
    EXPECT_EQ(-4000, edit->Left());
    View.ScrollTo(0);
    EXPECT_EQ(5, edit->Top());
}

TEST_F(PageForms, OfSeveralCheckedRadioButtonsTheLastCounts) {
    View.LoadFromString("<INPUT TYPE=radio NAME=r VALUE=1 CHECKED><INPUT TYPE=radio NAME=r VALUE=2 CHECKED>"
                        "<INPUT TYPE=reset VALUE=Reset><INPUT TYPE=submit VALUE=Go>",
                        {});
    desktop.Process();
    for (int i = 0; i < 2; ++i) {
        Sent.clear();
        desktop.Click(ControlWith("Go")->Handle(), {5, 5});
        EXPECT_EQ(QStringList({"", "", "", "Get", "r=2"}), Sent);
        desktop.Click(ControlWith("Reset")->Handle(), {5, 5});
    }
}

// What has the focus after one press of the Tab key, and the next ones
TEST_F(PageForms, TheTabKeyStopsWhereSomethingCanBeDone) {
    const struct {
        const char* Html;
        std::vector<int> Stops; // by the controls' left edges
    } cases[] = {
        {"<INPUT TYPE=radio NAME=a><INPUT TYPE=radio NAME=a CHECKED><INPUT TYPE=radio NAME=b>"
         "<INPUT TYPE=radio NAME=b>",
         {23, 36}},
        {"<INPUT TYPE=radio NAME=a DISABLED><INPUT TYPE=radio NAME=a><INPUT TYPE=radio><INPUT TYPE=radio>",
         {23, 36, 49}},
        {"<INPUT TYPE=radio NAME=a CHECKED DISABLED><INPUT TYPE=radio NAME=a><INPUT TYPE=radio>", {23, 36}},
        {"<INPUT TYPE=checkbox><DIV STYLE='display: none'><INPUT><A HREF=x>x</A></DIV><INPUT TYPE=checkbox>",
         {10, 10}},
    };
    for (const auto& c : cases) {
        View.LoadFromString(c.Html, {});
        desktop.Process();
        View.SetFocus();
        std::vector<int> stops;
        for (size_t i = 0; i < c.Stops.size(); ++i) {
            desktop.Key(VK_TAB);
            stops.push_back(Form->ActiveControl()->Left());
        }
        EXPECT_EQ(c.Stops, stops) << c.Html;
        desktop.Key(VK_TAB);
        EXPECT_EQ(c.Stops.front(), Form->ActiveControl()->Left()) << c.Html;
    }
}

TEST_F(PageForms, ALoadLeavesOnlyTheFieldWithTheCursor) {
    QStringList told;
    View.OnObjectFocus = [&](QObject*, TFormControlObj*, const QString& text) { told << text; };
    View.OnObjectBlur = View.OnObjectFocus;
    QString page;
    for (const char* name : {"a", "b", "c"})
        page += QStringLiteral("<INPUT VALUE=%1 ONFOCUS=+%1 ONBLUR=-%1>").arg(QLatin1String(name));
    View.LoadFromString(page, {});
    ControlWith("b")->SetFocus();
    View.LoadFromString(page, {});
    EXPECT_EQ(QStringList({"+b", "-b"}), told);
    EXPECT_TRUE(View.Focused());
}

TEST_F(PageForms, OnlyTheUserChangesAField) {
    QStringList told;
    View.OnObjectFocus = [&](QObject*, TFormControlObj* field, const QString&) {
        static_cast<TEdit*>(field->GetControl())->SetText({});
    };
    View.OnObjectChange = [&](QObject*, TFormControlObj*, const QString& text) { told << text; };
    View.LoadFromString("<INPUT VALUE=hint ONFOCUS=empty ONCHANGE=changed>", {});
    TWinControl* field = ControlWith("hint");
    field->SetFocus();
    View.SetFocus();
    EXPECT_EQ(told, QStringList());
    field->SetFocus();
    desktop.Type("x");
    View.SetFocus();
    EXPECT_EQ(told, QStringList("changed"));
}

TEST_F(PageForms, TellOfTheRadioButtonsThatHaveChanged) {
    QStringList told;
    View.OnObjectChange = [&](QObject*, TFormControlObj*, const QString& text) { told << text; };
    QString page;
    for (int i = 0; i < 4; ++i)
        page += QStringLiteral("<INPUT TYPE=radio NAME=r ONCHANGE=%1 %2>").arg(i).arg(i ? "" : "CHECKED");
    View.LoadFromString(page, {});
    desktop.Process();
    const QStringList changes[] = {{}, {"0"}, {"1", "1"}, {"2", "2"}}; // on, and off again
    for (int i = 0; i < 4; ++i) {
        told.clear();
        desktop.Click(View.Handle(), {10 + 13 * i + 6, 12});
        EXPECT_EQ(changes[i], told) << i;
    }
}

TEST_F(PageForms, PanelsKeepTheirSizeAndPlaceUnlessThePageAsksForOthers) {
    ThvPanel* panel = nullptr;
    View.OnPanelCreate = [&](QObject*, const QString&, const QString&, const QString&, ThvPanel* created) {
        panel = created;
        panel->SetBounds(0, 0, 50, 10);
    };
    const struct {
        const char* Attributes;
        TRect Place;
    } cases[] = {{"", {20, 11, 70, 21}},
                 {"WIDTH=auto HEIGHT=20px ALIGN=center", {20, 11, 70, 21}},
                 {"WIDTH=0", {20, 11, 70, 21}},
                 {"ALIGN=middle", {20, 10, 70, 20}},
                 {"WIDTH=100", {20, 5, 120, 25}}};
    for (const auto& c : cases) {
        View.LoadFromString(QStringLiteral("a<PANEL %1>").arg(QLatin1String(c.Attributes)), {});
        desktop.Process();
        EXPECT_EQ(c.Place, panel->BoundsRect()) << c.Attributes;
    }
}

TEST_F(PageForms, ListsBeginWithTheirFirstOption) {
    for (const char* kind : {"SIZE=3", "MULTIPLE"}) {
        TTestDocument test(QStringLiteral("<SELECT %1>").arg(QLatin1String(kind)) +
                           QStringLiteral("<OPTION>a").repeated(20) + "<OPTION SELECTED>b<OPTION>c</SELECT>");
        TFormControlObj& select = *test.Document.Forms().Controls().front();
        const auto* list = dynamic_cast<TListBox*>(select.GetControl());
        ASSERT_TRUE(list) << kind;
        EXPECT_EQ(0, list->TopIndex()) << kind;
        EXPECT_EQ(20, list->ItemIndex()) << kind;
        select.SetStoredValue(0, "c");
        EXPECT_EQ(0, list->TopIndex()) << kind;
        EXPECT_EQ(21, list->ItemIndex()) << kind;
    }
}

TEST_F(PageForms, TextAreasSendTheLinesThatAreSeen) {
    const struct {
        const char* Wrap;
        const char* Value;
    } cases[] = {{"hard", "t=one two \r\nthree"}, {"soft", "t=one two three"}, {"off", "t=one two three"}};
    for (const auto& c : cases) {
        View.LoadFromString(QStringLiteral("<TEXTAREA NAME=t COLS=9 ROWS=2 WRAP=%1>one two three</TEXTAREA>"
                                           "<INPUT TYPE=submit VALUE=Go>")
                                .arg(QLatin1String(c.Wrap)),
                            {});
        desktop.Process();
        Sent.clear();
        desktop.Click(ControlWith("Go")->Handle(), {5, 5});
        ASSERT_EQ(5, Sent.size());
        EXPECT_EQ(c.Value, Sent.last()) << c.Wrap;
    }
}

TEST_F(PageForms, FieldsAreAsWideAsTheirStyleSays) {
    const std::pair<const char*, int> widths[] = {
        {"", 170}, {"width: 50px", 50}, {"width: 50%", 139}, {"width: 100%", 278}, {"width: 200%", 170}};
    for (const auto& [style, width] : widths) {
        View.LoadFromString(QStringLiteral("<INPUT VALUE=a STYLE='%1'>").arg(QLatin1String(style)), {});
        EXPECT_EQ(width, ControlWith("a")->Width()) << style;
    }
}

// Each control tells of its click, and the handler throws the control away.
TEST_F(PageForms, HandlersMayLoadAnotherDocumentOrFreeTheViewer) {
    const char* controls[] = {"<INPUT TYPE=submit VALUE=x>",
                              "<INPUT TYPE=button VALUE=x>",
                              "<INPUT TYPE=radio NAME=r><INPUT TYPE=radio NAME=r CHECKED>",
                              "<INPUT TYPE=checkbox>",
                              "<INPUT TYPE=radio NAME=r CHECKED><INPUT TYPE=reset VALUE=x>",
                              "<INPUT TYPE=image SRC=x WIDTH=30 HEIGHT=30>"};
    for (const char* control : controls)
        for (const bool frees : {false, true}) {
            Form = NewOwned<TViewerForm>(nullptr);
            THTMLViewer* viewer = Form->Viewer;
            int calls = 0;
            viewer->OnObjectClick = [&](QObject*, TFormControlObj*, const QString&) {
                ++calls;
                if (frees)
                    Free(std::exchange(Form->Viewer, nullptr));
                else
                    viewer->LoadFromString("another", {});
            };
            viewer->LoadFromString(control, {});
            desktop.Process();
            const bool isLast = QByteArray(control).contains("reset");
            desktop.Click(viewer->Handle(), {isLast ? 10 + 30 : 15, 15});
            EXPECT_EQ(1, calls) << control;
        }
}

TEST_F(PageForms, APictureSubmitsWhereItWasClicked) {
    View.LoadFromString("<TABLE><TR><TD>text<TD><INPUT TYPE=image NAME=i SRC=x WIDTH=30 HEIGHT=30></TABLE>"
                        "<INPUT TYPE=submit VALUE=Go>",
                        {});
    desktop.Process();
    desktop.MoveTo(View.Handle(), {0, 90});
    int x = 0; // of the picture: the pointer is a hand over it
    for (; x < 200 && desktop.Pointer != crHandPoint; ++x)
        desktop.MoveTo(View.Handle(), {x, 20});
    int y = 20;
    for (desktop.MoveTo(View.Handle(), {x + 12, y}); desktop.Pointer == crHandPoint; --y)
        desktop.MoveTo(View.Handle(), {x + 12, y - 1});
    desktop.Click(View.Handle(), {x - 1 + 12, y + 1 + 7});
    EXPECT_EQ(QStringList({"", "", "", "Get", "i.x=12", "i.y=7"}), Sent);
    Sent.clear();
    desktop.Click(ControlWith("Go")->Handle(), {5, 5});
    EXPECT_EQ(QStringList({"", "", "", "Get"}), Sent);
}

TEST_F(PageForms, APictureSubmitsByKeyWhereTheMouseWasLast) {
    View.LoadFromString("<INPUT TYPE=image SRC=x WIDTH=30 HEIGHT=30>", {});
    desktop.MoveTo(View.Handle(), {20, 20});
    desktop.MoveTo(View.Handle(), {90, 90});
    View.SetFocus();
    desktop.Key(VK_TAB);
    desktop.Type(" ");
    EXPECT_EQ(QStringList({"", "", "", "Get", "x=9", "y=14"}), Sent);
}

TEST_F(PageForms, ADoubleClickOnAPictureSubmitsOnce) {
    View.LoadFromString("<INPUT TYPE=image SRC=x WIDTH=30 HEIGHT=30>", {});
    desktop.DoubleClick(View.Handle(), {20, 20});
    EXPECT_EQ(QStringList({"", "", "", "Get", "x=9", "y=14"}), Sent);
}

TEST_F(PageForms, APictureStaysInViewWhenItIsClicked) {
    View.LoadFromString(
        QStringLiteral("x<BR>").repeated(50) + "<INPUT TYPE=image NAME=i SRC=x WIDTH=30 HEIGHT=30><BR>x", {});
    const int bottom = View.MaxVertical();
    View.ScrollTo(bottom);
    const int position = View.VerticalPosition();
    desktop.Click(View.Handle(), {20, 100 - 5 - 20 - 15});
    EXPECT_EQ(5, Sent.size() - 1);
    EXPECT_EQ(position, View.VerticalPosition());
}

TEST_F(PageForms, AClickedPictureMayLeadToAFieldOutOfView) {
    View.LoadFromString("<INPUT TYPE=image SRC=x WIDTH=30 HEIGHT=30 ONCLICK=c>" +
                            QStringLiteral("x<BR>").repeated(50) + "<INPUT VALUE=far>",
                        {});
    View.OnObjectClick = [&](auto&&...) { ControlWith("far")->SetFocus(); };
    desktop.Click(View.Handle(), {20, 20});
    EXPECT_GT(View.VerticalPosition(), 800);
}

TEST_F(PageForms, WhatIsClickedIsSeenAlready) {
    for (const char* control :
         {"<TEXTAREA ROWS=40></TEXTAREA>", "<INPUT TYPE=image SRC=x WIDTH=30 HEIGHT=800>"}) {
        View.LoadFromString(control, {});
        View.ScrollTo(400);
        desktop.Process();
        desktop.Click(View.Handle(), {20, 50});
        EXPECT_TRUE(Form->ActiveControl() != &View) << control;
        EXPECT_EQ(400, View.VerticalPosition()) << control;
    }
}

// What a page submitted can be put back into its controls.
TEST_F(PageForms, TakeStoredValues) {
    const struct {
        const char* Html;
        QStringList Stored;
        QStringList Values;
    } cases[] = {
        {"<INPUT TYPE=hidden NAME=a VALUE=1>", {"2"}, {"a=2"}},
        {"<INPUT NAME=a VALUE=1>", {"2"}, {"a=2"}},
        {"<TEXTAREA NAME=a>1</TEXTAREA>", {"2"}, {"a=2"}},
        {"<INPUT TYPE=checkbox NAME=a VALUE=Yes>", {"yes"}, {"a=Yes"}},
        {"<INPUT TYPE=checkbox NAME=a VALUE=Yes CHECKED>", {"no"}, {}},
        {"<INPUT TYPE=radio NAME=a VALUE=1 CHECKED><INPUT TYPE=radio NAME=a VALUE=2>", {"2"}, {"a=2"}},
        {"<SELECT NAME=a><OPTION>x<OPTION SELECTED>y<OPTION>z</SELECT>", {"Z"}, {"a=z"}},
        {"<SELECT NAME=a><OPTION>x<OPTION SELECTED>y</SELECT>", {"none"}, {"a=x"}},
        {"<SELECT NAME=a SIZE=3 MULTIPLE><OPTION SELECTED>x<OPTION>y<OPTION>z</SELECT>",
         {"y", "z"},
         {"a=y", "a=z"}},
    };
    for (const auto& c : cases) {
        TTestDocument test(c.Html);
        for (TFormControlObj* control : test.Document.Forms().Controls()) {
            control->ClearStoredValue();
            for (int i = 0; i < c.Stored.size(); ++i)
                control->SetStoredValue(i, c.Stored[i]);
        }
        EXPECT_EQ(std::vector{c.Values}, test.Document.Forms().CollectFormData()) << c.Html;
    }
}
