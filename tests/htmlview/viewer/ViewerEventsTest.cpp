#include "AllEvents.h"
#include "Dice.h"
#include "Edits.h"
#include "ViewerForm.h"

namespace {

// It tells of all that a page can tell of, and has something for each event of a user.
const char* const Page =
    "<HEAD><META NAME=a CONTENT=b><META HTTP-EQUIV=refresh CONTENT='1;url=x'><LINK REL=stylesheet HREF=s>"
    "<SCRIPT>s</SCRIPT><BGSOUND SRC=s></HEAD><BODY BACKGROUND=b><!--#include x-->"
    "<A HREF='#x'>link</A> <IMG SRC=p WIDTH=20 HEIGHT=20> <INPUT VALUE=i ONFOCUS=f ONBLUR=b ONCHANGE=c>"
    "<DIV STYLE='background:url(d)'>text</DIV><INPUT TYPE=submit VALUE=s><INPUT TYPE=file><BR><PANEL NAME=p>"
    "<TABLE><TR><TD>cell<TD><INPUT TYPE=radio NAME=r><INPUT TYPE=radio NAME=r CHECKED></TABLE>"
    "<BR><BR><BR><BR><BR><BR><BR><BR><BR><BR><A NAME=x>end</A><BR><BR><BR><BR><BR><BR><BR><BR><BR><BR>";

// A user with a viewer and an edit beside it. The viewer may go at any moment.
class TUser {
public:
    explicit TUser(const QString& file) : File_(file) {
        Form = NewOwned<TViewerForm>(nullptr);
        Viewer = Form->Viewer;
        Viewer->SetHistoryMaxCount(5);
        Other = New<TEdit>(Form.get());
        Other->SetAlign(alBottom);
        Other->SetParent(Form.get());
        Form->SetClientHeight(300);
        desktop.Process();
    }

    THTMLViewer* View() const { return Viewer; }

    void Load() {
        Do([&](THTMLViewer& view) { view.LoadFromLines({QString::fromLatin1(Page)}, File_); });
    }
    void Do(const std::function<void(THTMLViewer&)>& act) {
        Attempt([&] {
            if (Viewer)
                act(*Viewer);
        });
        desktop.Process();
    }
    // In the tab order of the page, which it enters anew
    TWinControl* Control(int index) {
        std::vector<TWinControl*> controls;
        if (Viewer)
            Viewer->GetTabOrderList(controls);
        return index < int(controls.size()) ? controls[size_t(index)] : nullptr;
    }
    void Click(int index) {
        if (TWinControl* control = Control(index))
            desktop.Click(control->Handle(), {3, 3});
    }
    void ClickAt(TPoint point, TMouseButton button = mbLeft) {
        if (Viewer)
            desktop.Click(Viewer->Handle(), point, button);
    }

    void UseAll() {
        ClickAt({15, 15}); // the link
        Do([](THTMLViewer& view) { view.ScrollTo(0); });
        ClickAt({15, 15}, mbRight);
        ClickAt({70, 15}); // the picture
        if (Viewer)
            desktop.DoubleClick(Viewer->Handle(), {20, 45});
        if (Viewer)
            desktop.Wheel(Viewer->Handle(), {20, 45}, -120);
        Do([](THTMLViewer& view) { view.ScrollTo(0); });
        for (int i = 0; i < 8; ++i)
            Click(i);
        for (int i = 0; TWinControl* control = Control(i); ++i)
            if (qobject_cast<TEdit*>(control) && control->CanFocus()) {
                Attempt([&] { control->SetFocus(); });
                desktop.Type("x");
                break;
            }
        desktop.Key(VK_TAB);
        desktop.Key(VK_DOWN);
        Attempt([&] { Other->SetFocus(); });
        Do([](THTMLViewer& view) { view.SetFocus(); });
        desktop.Key(VK_UP);
        Do([](THTMLViewer& view) { view.SetBorderStyle(htNone); });
        Attempt([&] { Form->SetClientWidth(400); });
        Do([](THTMLViewer& view) { view.SetViewImages(false); });
        Load();
        Do([](THTMLViewer& view) { view.Clear(); });
        Load();
        desktop.LeaveWithMouse();
        desktop.Wait(500);
    }

    Owned<TViewerForm> Form;
    QPointer<THTMLViewer> Viewer;
    TEdit* Other = nullptr;

private:
    QString File_;
};

// Whatever has happened, it shows the next page as a new viewer does.
void ExpectInOrder(TUser& user) {
    ASSERT_TRUE(user.Viewer);
    user.Viewer->SetVisible(true);
    user.Viewer->SetEnabled(true);
    user.Viewer->SetAlign(alClient);
    user.Do([](THTMLViewer& view) { view.LoadFromString("<H1>next</H1>page<TABLE><TR><TD>1</TABLE>", {}); });
    EXPECT_FALSE(user.Viewer->Processing());
    const int height = user.Viewer->MaxVertical();
    TUser fresh({});
    fresh.Do([](THTMLViewer& view) { view.LoadFromString("<H1>next</H1>page<TABLE><TR><TD>1</TABLE>", {}); });
    EXPECT_EQ(fresh.Viewer->MaxVertical(), height);
}

QString AnyPage(TDice& dice) {
    static const QStringList parts = {
        "text <B>bold</B> ",
        "<A HREF='#x'>link</A> ",
        "<A NAME=x>place</A>",
        "<P>",
        "<BR>",
        "<IMG SRC=p WIDTH=30>",
        "<IMG SRC=p ALIGN=right HEIGHT=40>",
        "<INPUT VALUE=i ONFOCUS=f ONBLUR=b ONCHANGE=c>",
        "<INPUT TYPE=radio NAME=r>",
        "<INPUT TYPE=radio NAME=r CHECKED>",
        "<INPUT TYPE=submit>",
        "<INPUT TYPE=reset>",
        "<INPUT TYPE=image SRC=p>",
        "<SELECT ONCHANGE=c><OPTION>1<OPTION>2</SELECT>",
        "<TEXTAREA ONBLUR=b>t</TEXTAREA>",
        "<PANEL NAME=p>",
        "<TABLE><TR><TD>",
        "<TD>",
        "</TABLE>",
        "<UL><LI>",
        "</UL>",
        "<DIV STYLE='float: left; width: 40%; background: url(d)'>",
        "<DIV STYLE='display: none'>",
        "<DIV STYLE='position: absolute; top: 30px'>",
        "</DIV>",
        "<FORM>",
        "</FORM>",
        "<META HTTP-EQUIV=refresh CONTENT='1;url=x'>",
        "<BGSOUND SRC=s>",
        "<LINK REL=stylesheet HREF=s>",
        "<SCRIPT>s</SCRIPT>",
        "<!--#include x-->",
    };
    QString page;
    for (int i = dice(40); i > 0; --i)
        page += parts[dice(int(parts.size()))];
    return page;
}

// A viewer whose handlers all do something now and then.
class TRandomViewer {
public:
    explicit TRandomViewer(int seed) : Dice_(seed) {
        for (const THandledEvent& event : ViewerEvents(Viewer_))
            event.Bind([this] {
                if (ChangesLeft_ > 0 && Dice_(20) == 0) {
                    --ChangesLeft_;
                    Change();
                }
            });
    }

    void Step() {
        ChangesLeft_ = 4;
        Attempt([&] { Dice_(2) ? Use() : Change(); });
        desktop.Process();
        ChangesLeft_ = 0;
    }

private:
    TPoint AnyPoint() { return {Dice_(300), Dice_(300)}; }

    void Use() {
        const HWND window = User.Form->Handle();
        switch (Dice_(8)) {
        case 0:
        case 1:
            return desktop.Click(window, AnyPoint(), Dice_(4) ? mbLeft : mbRight);
        case 2:
            return desktop.DoubleClick(window, AnyPoint());
        case 3:
            return desktop.Drag(window, AnyPoint(), AnyPoint());
        case 4:
            return desktop.Wheel(window, AnyPoint(), Dice_(2) ? 120 : -120);
        case 5:
            return desktop.Key(Dice_(2) ? VK_TAB : VK_SPACE);
        case 6:
            return desktop.Type("a\r");
        case 7:
            return desktop.Wait(200);
        }
    }

    void Change() {
        THTMLViewer* view = User.Viewer;
        if (!view)
            return;
        switch (Dice_(14)) {
        case 0:
        case 1:
        case 2:
            return view->LoadFromString(AnyPage(Dice_), {});
        case 3:
            return view->Clear();
        case 4:
            return User.Form->SetClientWidth(100 + Dice_(300));
        case 5:
            return view->ScrollTo(Dice_(500));
        case 6:
            return view->SetViewImages(Dice_(2));
        case 7:
            return view->SetBorderStyle(Dice_(2) ? htNone : htSingle);
        case 8:
            return Application().ProcessMessages();
        case 9:
            return User.Other->SetFocus();
        case 10:
            return view->SetFocus();
        case 11:
            return view->SetVisible(Dice_(4));
        case 12:
            throw EInvalidOperation("No");
        case 13:
            if (Dice_(10) == 0)
                Free(view);
        }
    }

    TDice Dice_;
    std::function<THTMLViewer*()> Viewer_ = [this] { return User.View(); };
    int ChangesLeft_ = 0; // that handlers may make

public:
    TUser User{"page.htm"};
};

} // namespace

TEST(ViewerEvents, CanBeSetInAForm) {
    const TUser user({});
    const auto viewer = [&] { return user.View(); };
    for (const THandledEvent& event : ViewerEvents(viewer))
        EXPECT_GE(user.Viewer->metaObject()->indexOfProperty(event.Name.c_str()), 0) << event.Name;
}

TEST(ViewerEvents, MayChangeThePageAtRandom) {
    const TSilentErrors silent;
    for (int seed = 1; seed <= 100; ++seed) {
        SCOPED_TRACE(seed);
        TRandomViewer viewer(seed);
        for (int step = 0; step < 30 && viewer.User.Viewer; ++step)
            viewer.Step();
        if (viewer.User.Viewer)
            ExpectInOrder(viewer.User);
    }
}

TEST(ViewerEvents, MayDoAnything) {
    std::unique_ptr<TUser> user;
    const auto viewer = [&]() -> THTMLViewer* { return user->Viewer; };
    TDeeds deeds = CommonDeeds(viewer, [&]() -> TWinControl* { return user->Other; });
    const auto add = [&](const char* name, void (*act)(THTMLViewer&)) {
        deeds.push_back({name, [=] {
                             if (viewer())
                                 act(*viewer());
                         }});
    };
    add("loads a page", [](THTMLViewer& view) { view.LoadFromString("<INPUT>another", {}); });
    add("clears it", [](THTMLViewer& view) { view.Clear(); });
    add("resizes it", [](THTMLViewer& view) { view.Parent()->SetWidth(350); });
    add("moves the mouse over it", [](THTMLViewer& view) {
        desktop.MoveTo(view.Handle(), {15, 15});
        Application().ProcessMessages();
    });

    TryHandlers(ViewerEvents(viewer), deeds, [&](TBadHandler& handler) {
        user = std::make_unique<TUser>(QStringLiteral("page.htm"));
        handler.Bind();
        user->Load();
        user->UseAll();
        if (!user->Viewer)
            return;
        handler.Rest();
        ExpectInOrder(*user);
    });
    user.reset();
}
