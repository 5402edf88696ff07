#include "../core/ControlFixture.h"
#include "Actions.h"
#include "ControlDeaths.h"
#include "Edits.h"
#include "Handlers.h"
#include "Menus.h"
#include "cxButtons.h"
#include "cxRadioGroup.h"

namespace {

class ButtonTest : public ControlTest {
protected:
    ButtonTest() {
        Button = Add<TcxButton>({10, 10, 85, 35});
        Button->OnClick = [this](QObject*) { ++Clicks; };
        Menu = New<TPopupMenu>(Form.get());
        auto* item = New<TMenuItem>(Menu);
        item->SetCaption("Item");
        Menu->Items()->Add(item);
        Menu->OnPopup = [this](QObject*) { ++Drops; };
        Form->Show();
    }
    static Owned<TBitmap> Picture(int width, int height) {
        Owned<TBitmap> picture = NewOwned<TBitmap>();
        picture->SetSize(width, height);
        return picture;
    }
    QString PixelAt(int x, int y) {
        desktop.Process();
        return desktop.Pixel(Button->Handle(), {x, y}).name();
    }

    TcxButton* Button = nullptr;
    TPopupMenu* Menu = nullptr;
    int Clicks = 0;
    int Drops = 0;
};

TEST_F(ButtonTest, CountsThePicturesInItsGlyph) {
    const std::tuple<int, int, int> cases[] = {
        {64, 16, 4}, {80, 16, 1}, {32, 16, 2}, {50, 16, 2}, {16, 16, 1}};
    for (const auto& [width, height, count] : cases) {
        Button->SetGlyph(Picture(width, height).get());
        EXPECT_EQ(Button->NumGlyphs(), count) << width;
    }
    EXPECT_FALSE(Button->UseSystemPaint());
    Button->SetNumGlyphs(7);
    EXPECT_EQ(Button->NumGlyphs(), 4);
    Button->SetNumGlyphs(0);
    Button->SetNumGlyphs(-1);
    EXPECT_EQ(Button->NumGlyphs(), 4);
    Button->SetMargin(-2);
    EXPECT_EQ(Button->Margin(), -1);
    Button->SetGlyph(Picture(3, 16).get()); // too narrow for four
    desktop.Process();
}

TEST_F(ButtonTest, ShowsThePictureOfItsState) {
    const Owned<TBitmap> strip = Picture(48, 16);
    const TColor colors[] = {clRed, clLime, clBlue};
    for (int i = 0; i < 3; ++i) {
        strip->Canvas().Brush.SetColor(colors[i]);
        strip->Canvas().FillRect(TRect::Bounds(i * 16 + 2, 2, 12, 12));
    }
    Button->SetGlyph(strip.get());
    EXPECT_EQ(PixelAt(37, 12), "#ff0000");
    desktop.Press(Button->Handle(), {37, 12});
    EXPECT_EQ(PixelAt(37, 12), "#0000ff");
    desktop.Release(Button->Handle(), {37, 12});
    Button->SetEnabled(false);
    EXPECT_EQ(PixelAt(37, 12), "#00ff00");
}

TEST_F(ButtonTest, HasColorsForItsStates) {
    Add<TcxButton>({200, 10, 275, 35})->SetFocus();
    Button->Colors()->SetNormal(clLime);
    Button->Colors()->SetHot(clYellow);
    EXPECT_EQ(PixelAt(10, 10), "#00ff00");
    desktop.MoveTo(Button->Handle(), {10, 10});
    EXPECT_EQ(PixelAt(10, 10), "#ffff00");
    for (const bool enabled : {false, true})
        Button->SetEnabled(enabled);
    EXPECT_EQ(PixelAt(10, 10), "#ffff00");
    using TColors = TcxButtonColors;
    const TColors::TcxButtonAssignedColors normal = TColors::TAssigned::cxbsNormal;
    EXPECT_EQ(Button->Colors()->AssignedColors(), normal | TColors::TAssigned::cxbsHot);
    Button->Colors()->SetAssignedColors({}); // only while it is designed
    Button->Colors()->SetHot(clNone);
    EXPECT_EQ(Button->Colors()->AssignedColors(), normal);
    EXPECT_EQ(Button->Colors()->Hot(), TColor(clDefault));
    EXPECT_NE(PixelAt(10, 10), "#ffff00");
    desktop.MoveTo(Form->Handle(), {200, 200});
    EXPECT_EQ(PixelAt(10, 10), "#00ff00");
    Button->OnGetDrawParams = [](QObject*, TcxButtonState state, TColor& color, TFont*) {
        color = state == cxbsDisabled ? clBlue : clRed;
    };
    Button->Invalidate();
    EXPECT_EQ(PixelAt(10, 10), "#ff0000");
    Button->SetEnabled(false);
    EXPECT_EQ(PixelAt(10, 10), "#0000ff");
}

TEST_F(ButtonTest, LooksPressedOnlyWhereAPressClicks) {
    Button->Colors()->SetPressed(clRed);
    Button->SetKind(cxbkDropDownButton);
    for (const int x : {10, 70, 10}) {
        desktop.Press(Button->Handle(), {x, 10});
        EXPECT_EQ(PixelAt(10, 10) == "#ff0000", x == 10);
        desktop.Release(Button->Handle(), {x, 10});
    }
}

TEST_F(ButtonTest, DropsItsMenuDown) {
    const TPoint face{10, 10};
    const TPoint arrow{70, 10};
    const struct {
        TcxButtonKind Kind;
        bool HasMenu;
        TPoint Point;
        int Drops;
        int Clicks;
    } cases[] = {
        {cxbkStandard, true, arrow, 0, 1},       {cxbkDropDown, true, face, 1, 0},
        {cxbkDropDown, false, face, 0, 0},       {cxbkDropDownButton, true, face, 0, 1},
        {cxbkDropDownButton, true, arrow, 1, 0},
    };
    for (const auto& [kind, hasMenu, point, drops, clicks] : cases) {
        Button->SetKind(kind);
        Button->SetDropDownMenu(hasMenu ? Menu : nullptr);
        Drops = Clicks = 0;
        desktop.Click(Button->Handle(), point);
        EXPECT_EQ(std::pair(Drops, Clicks), std::pair(drops, clicks)) << kind << point.X;
        EXPECT_EQ(GetCapture(), NoWindow);
    }
    Button->SetFocus();
    Drops = Clicks = 0;
    desktop.Key(VK_DOWN, ssAlt);
    EXPECT_EQ(Drops, 1);
    desktop.Key(VK_DOWN, ssShift);
    EXPECT_EQ(Drops, 2);
    desktop.Key(VK_SPACE);
    EXPECT_EQ(Clicks, 1);
    Button->SetKind(cxbkDropDown);
    desktop.Key(VK_SPACE);
    EXPECT_EQ(std::pair(Drops, Clicks), std::pair(3, 1));

    auto* field = Add<TEdit>({10, 60, 85, 85});
    field->SetFocus();
    field->OnExit = [](QObject*) { throw EAbort(); };
    desktop.Click(Button->Handle(), face);
    EXPECT_EQ(Drops, 3); // the field keeps the focus
    field->OnExit = nullptr;
}

// The press that closes the menu does not open it again; the next one does.
TEST_F(ButtonTest, SecondPressClosesTheMenu) {
    Button->SetKind(cxbkDropDown);
    Button->SetDropDownMenu(Menu);
    Menu->OnPopup = [this](QObject*) {
        if (++Drops == 1)
            for (const auto kind : {TMouseInput::TKind::Press, TMouseInput::TKind::Release})
                QueueMouseInput({kind, Form->Handle(), Button->ClientToScreen({10, 10}), mbLeft, 0, {}});
    };
    desktop.Click(Button->Handle(), {10, 10});
    EXPECT_EQ(Drops, 1);
    EXPECT_EQ(Clicks, 0);
    desktop.Click(Button->Handle(), {10, 10});
    EXPECT_EQ(Drops, 2);
}

// Whatever a handler does, nothing stays pressed, and the next press works.
TEST_F(ButtonTest, HandlersMayDoAnything) {
    auto* other = Add<TcxButton>({200, 10, 275, 35});
    QPointer<TcxButton> button;
    QPointer<TPopupMenu> menu;
    const std::vector<THandledEvent> events = {
        EventOf(button, "OnClick", &TcxButton::OnClick),
        EventOf(button, "OnEnter", &TcxButton::OnEnter),
        EventOf(button, "OnMouseDown", &TcxButton::OnMouseDown),
        EventOf(button, "OnMouseUp", &TcxButton::OnMouseUp),
        EventOf(button, "OnGetDrawParams", &TcxButton::OnGetDrawParams),
        EventOf(menu, "the menu's OnPopup", &TPopupMenu::OnPopup),
    };
    const TDeeds more = {
        {"changes its kind", [&] { button->SetKind(cxbkStandard); }},
        {"takes its menu", [&] { button->SetDropDownMenu(nullptr); }},
        {"takes it from the form", [&] { button->SetParent(nullptr); }},
        {"frees the menu", [&] { Free(menu.data()); }},
    };
    const TPoint arrow{70, 10};
    for (const TcxButtonKind kind : {cxbkStandard, cxbkDropDown, cxbkDropDownButton}) {
        SCOPED_TRACE(kind);
        TryHandlers(events, DeedsTo(button, other, more), [&](TBadHandler& handler) {
            other->SetFocus();
            button = Add<TcxButton>({10, 100, 85, 125});
            menu = New<TPopupMenu>(Form.get());
            auto* item = New<TMenuItem>(menu);
            item->SetCaption("Item");
            menu->Items()->Add(item);
            button->SetKind(kind);
            button->SetDropDownMenu(menu);
            handler.MayStaySilent(); // some kinds open a menu, others are clicked
            handler.Bind();
            desktop.Click(button->Handle(), arrow);
            EXPECT_EQ(GetCapture(), NoWindow);
            if (button) {
                int answers = 0;
                const auto count = [&] { ++answers; };
                button->SetParent(Form.get());
                button->Show();
                button->SetEnabled(true);
                ActIn(button->OnClick, count);
                if (menu)
                    ActIn(menu->OnPopup, count);
                button->SetKind(kind);
                button->SetDropDownMenu(menu);
                desktop.Click(button->Handle(), arrow);
                const bool silentKind = kind == cxbkDropDown && !menu;
                EXPECT_EQ(answers, silentKind ? 0 : 1);
            }
            Free(button.data());
            Free(menu.data());
        });
    }
}

TEST_F(ButtonTest, EnterAndEscapeEndADialog) {
    const Owned<TForm> dialog = NewOwned<TForm>(nullptr);
    const auto add = [&](int top, int result) {
        auto* button = New<TcxButton>(dialog.get());
        button->SetBounds(10, top, 75, 25);
        button->SetParent(dialog.get());
        button->ModalResult = result;
        return button;
    };
    auto* edit = New<TcxRadioGroup>(dialog.get());
    edit->SetParent(dialog.get());
    for (const char* caption : {"One", "Two"})
        static_cast<TcxRadioGroupItem*>(edit->Properties()->Items()->Add())->SetCaption(caption);
    add(130, mrOk)->SetDefault(true);
    TcxButton* retry = add(160, mrRetry);
    add(190, mrCancel)->Cancel = true;
    const std::tuple<TWinControl*, int, int> cases[] = {{edit, VK_RETURN, mrOk},
                                                        {retry, VK_RETURN, mrRetry},
                                                        {edit, VK_ESCAPE, mrCancel},
                                                        {retry, VK_ESCAPE, mrCancel}};
    for (const auto& [focused, key, result] : cases) {
        desktop.Then([&, control = focused, pressed = key] {
            control->SetFocus();
            desktop.Key(pressed);
        });
        EXPECT_EQ(dialog->ShowModal(), result) << key;
    }
}

TEST_F(ButtonTest, TakesThePictureOfItsAction) {
    TCustomImageList images;
    images.Add(*Picture(16, 16));
    auto* actions = New<TActionList>(Form.get());
    actions->SetImages(&images);
    auto* action = New<TAction>(Form.get());
    action->SetParentComponent(actions);
    action->SetImageIndex(0);
    Button->SetAction(action);
    EXPECT_EQ(Button->Glyph()->Width(), 16);
    Free(Menu);
    EXPECT_EQ(Button->DropDownMenu(), nullptr);
}

TEST(ExtendedEditorsTest, ButtonsMayBeFreedInTheirEvents) {
    const TcxCore core;
    FreeInEachEvent<TcxButton>({}, {{"OnGetDrawParams", &TcxCustomButton::OnGetDrawParams}});
}

} // namespace
