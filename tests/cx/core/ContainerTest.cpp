#include "ControlFixture.h"
#include "Edits.h"
#include "Handlers.h"
#include "LinesControl.h"
#include "Memos.h"
#include "RecordedStyles.h"
#include "cxContainer.h"
#include "cxControlScrollBar.h"
#include "cxMirrorBars.h"

namespace {

// Holds a plain edit, as editors do.
class TInnerEdit : public TEdit {
protected:
    TcxContainer* Container() { return static_cast<TcxContainer*>(Parent()); }
    void KeyDown(int& key, TShiftState shift) override { Container()->KeyDown(key, shift); }
    void WMGetDlgCode(TMessage& message) override { message.Result = DLGC_WANTTAB | DLGC_WANTCHARS; }
    void WMSetFocus(TMessage& message) override {
        TEdit::WMSetFocus(message);
        Container()->InnerFocusSwitched(message.Other);
    }
    void WMKillFocus(TMessage& message) override {
        TEdit::WMKillFocus(message);
        Container()->InnerFocusSwitched(message.Other);
    }
};

class TEditContainer : public TcxContainer {
public:
    void Create(TComponent* owner) override {
        TcxContainer::Create(owner);
        auto* edit = New<TInnerEdit>(this);
        edit->SetBorderStyle(Borders::bsNone);
        edit->SetParent(this);
        SetInnerControl(edit);
    }
    bool KeepsTab = false;

protected:
    bool KeepsTabKey() const override { return KeepsTab; }
};

// Holds a memo under scroll bars of its own.
class TMemoContainer : public TcxContainer {
public:
    void Create(TComponent* owner) override {
        TcxContainer::Create(owner);
        auto* memo = New<TMemo>(this);
        memo->SetBorderStyle(Borders::bsNone);
        memo->SetScrollBars(ssBoth);
        memo->SetParent(this);
        SetInnerControl(memo);
    }
    bool UsesOwnScrollBars() const override { return true; }
    TMemo* Memo() const { return static_cast<TMemo*>(InnerControl()); }

protected:
    void ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) override {
        ScrollAsSystemBar(*Memo(), kind, code, position);
    }
};

} // namespace

class ContainerTest : public ControlTest {
protected:
    TcxContainer* AddShown() {
        auto* control = Add<TcxContainer>({10, 10, 110, 31});
        auto* other = Add<TLinesControl>({200, 0, 300, 100});
        Form->Show();
        other->SetFocus();
        return control;
    }
};

TEST_F(ContainerTest, FramesItsContent) {
    Form->SetColor(TColor(0x0000FF));
    TcxContainer* control = AddShown();
    const auto pixel = [&](int x, int y) {
        desktop.Process();
        return ColorToRGB(FromQColor(desktop.Pixel(Form->Handle(), {10 + x, 10 + y})));
    };
    const quint32 shadow = ColorToRGB(clBtnShadow);
    const quint32 parent = 0x0000FF;
    EXPECT_EQ(control->ViewInfo().InnerRect, (TRect{2, 2, 98, 19}));
    EXPECT_EQ(WindowRegion(control->Handle()), QRegion(TRect{1, 1, 99, 20}));
    EXPECT_EQ(pixel(0, 0), parent);
    EXPECT_EQ(pixel(1, 1), shadow);
    EXPECT_EQ(pixel(98, 19), shadow);
    EXPECT_EQ(pixel(2, 2), ColorToRGB(clWindow));
    control->SetFocus();
    EXPECT_EQ(pixel(1, 1), ColorToRGB(clHighlight));

    control->Style()->SetShadow(true);
    EXPECT_EQ(control->ViewInfo().InnerRect, (TRect{2, 2, 95, 16}));
    for (const auto& [x, y] : {std::pair(4, 17), {95, 19}, {96, 4}, {98, 19}})
        EXPECT_EQ(pixel(x, y), shadow) << x << ", " << y;
    for (const auto& [x, y] : {std::pair(3, 17), {96, 3}, {99, 19}})
        EXPECT_EQ(pixel(x, y), parent) << x << ", " << y;
}

TEST_F(ContainerTest, TheFrameLightsUpInPlace) {
    TcxContainer* control = AddShown();
    const struct {
        TcxContainerBorderStyle Style, Cold, Hot;
    } rows[] = {
        {cbsNone, cbsNone, cbsFlat},    {cbsSingle, cbsSingle, cbsThick},
        {cbsThick, cbsThick, cbsThick}, {cbsFlat, cbsFlat, cbs3D},
        {cbs3D, cbs3D, cbs3D},          {cbsUltraFlat, cbsSingle, cbsSingle},
    };
    const auto move = [&](TPoint point) {
        desktop.MoveTo(Form->Handle(), point);
        desktop.Wait(20);
        return control->ViewInfo().PaintedBorderStyle;
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Style);
        control->Style()->SetBorderStyle(row.Style);
        EXPECT_EQ(move({150, 50}), row.Cold);
        EXPECT_EQ(move({50, 20}), row.Hot);
        EXPECT_EQ(control->ViewInfo().InnerRect, (TRect{2, 2, 98, 19}));
        desktop.LeaveWithMouse();
        desktop.Wait(20);
        EXPECT_EQ(control->ViewInfo().PaintedBorderStyle, row.Cold);
    }
    control->Style()->SetBorderStyle(cbsSingle);
    move({50, 20});
    desktop.Press(Form->Handle(), {50, 20}, mbRight);
    control->Parent()->SelectNext(control, true, true);
    EXPECT_EQ(move({51, 20}), cbsSingle); // a held button shows no hot frame
    desktop.Release(Form->Handle(), {50, 20}, mbRight);
    control->Style()->SetHotTrack(false);
    control->Style()->SetTransparentBorder(false);
    EXPECT_EQ(move({50, 20}), cbsSingle);
    EXPECT_EQ(control->ViewInfo().InnerRect, (TRect{1, 1, 99, 20}));
}

TEST_F(ContainerTest, VisualStylesTakeTheWholeWindow) {
    TRecordedStyles styles;
    const auto setActive = [&](bool active) {
        styles.Active = active;
        TMessage message;
        message.Msg = WM_THEMECHANGED;
        SendToAllWindows(message);
    };
    setActive(true);
    TcxContainer* control = AddShown();
    control->Style()->SetShadow(true);
    control->Style()->LookAndFeel()->SetNativeStyle(true);
    EXPECT_TRUE(control->ViewInfo().ThemeUsed);
    EXPECT_FALSE(control->ViewInfo().ShadowShown);
    EXPECT_EQ(WindowRegion(control->Handle()), std::nullopt);
    setActive(false);
    EXPECT_FALSE(control->ViewInfo().ThemeUsed);
    EXPECT_TRUE(control->ViewInfo().ShadowShown);
}

TEST_F(ContainerTest, IsOneWithItsInnerControl) {
    auto* before = Add<TLinesControl>({0, 0, 50, 50});
    auto* control = Add<TEditContainer>({60, 0, 160, 21});
    auto* after = Add<TLinesControl>({200, 0, 250, 50});
    Form->Show();
    int changes = 0;
    control->OnFocusSwitched = [&](QObject*) { ++changes; };
    EXPECT_EQ(control->InnerControl()->BoundsRect(), (TRect{2, 2, 98, 19}));

    control->SetFocus();
    EXPECT_TRUE(control->InnerControl()->Focused());
    EXPECT_TRUE(control->Focused());
    EXPECT_EQ(changes, 1);
    for (const TDo& focusAgain :
         {TDo([&] { ::SetFocus(control->Handle()); }), TDo([&] { control->TakeFocus(TFocusReason::Key); }),
          TDo([&] { Form->SetActiveControl(control); })}) {
        focusAgain();
        EXPECT_TRUE(control->InnerControl()->Focused());
        control->InnerControl()->SetFocus();
    }
    desktop.Click(control->Handle(), {1, 1});
    EXPECT_EQ(changes, 1);
    control->SetFocus();
    control->InnerControl()->SetFocus();
    desktop.Key(VK_TAB);
    EXPECT_TRUE(after->Focused());
    EXPECT_EQ(changes, 2);
    desktop.Key(VK_TAB, ssShift);
    EXPECT_TRUE(control->InnerControl()->Focused());
    EXPECT_EQ(changes, 3);
    control->KeepsTab = true;
    desktop.Key(VK_TAB, ssShift);
    EXPECT_TRUE(control->InnerControl()->Focused());
    control->KeepsTab = false;
    desktop.Key(VK_TAB, ssShift);
    EXPECT_TRUE(before->Focused());
    control->OnFocusSwitched = nullptr;

    control->SetEnabled(false);
    EXPECT_FALSE(control->InnerControl()->Enabled());
    EXPECT_EQ(control->InnerControl()->Color(), clBtnFace);
    EXPECT_EQ(control->InnerControl()->CurrentFont().Color(), clBtnShadow);
    control->SetEnabled(true);
    EXPECT_EQ(control->InnerControl()->CurrentFont().Color(), clWindowText);
    Free(control->InnerControl());
    control->SetFocus();
    EXPECT_TRUE(control->Focused());
}

TEST_F(ContainerTest, ItsScrollBarsAreThoseOfItsInnerControl) {
    auto* control = Add<TMemoContainer>({0, 0, 204, 104});
    TcxScrollBar* bar = control->VScrollBar();
    Form->Show();
    control->RefreshScrollBars(); // with nothing to scroll
    EXPECT_FALSE(bar->Enabled());
    for (int i = 0; i < 40; ++i)
        control->Memo()->Lines()->Add("A line");
    control->RefreshScrollBars();
    EXPECT_EQ(bar->BoundsRect(), (TRect{186, 2, 202, 86}));
    EXPECT_EQ(control->HScrollBar()->BoundsRect(), (TRect{2, 86, 186, 102}));
    EXPECT_TRUE(bar->Enabled());
    const int position = bar->Position();
    desktop.Click(bar->Handle(), {8, 5});
    EXPECT_EQ(bar->Position(), position - 1);
    EXPECT_TRUE(control->Memo()->Focused());
    control->SetEnabled(false);
    EXPECT_FALSE(bar->Enabled());
}
