#include "../core/ControlFixture.h"
#include "Handlers.h"
#include "ResourceStrings.h"
#include "cxBlobEdit.h"
#include "cxBlobEditViews.h"
#include "cxControlRoutines.h"

namespace {

class TBlobData : public TcxCustomEditDefaultValuesProvider {
public:
    TcxBlobKind DefaultBlobKind() const override { return Kind; }
    TcxBlobKind Kind = bkNone;
};

class BlobEditTest : public ControlTest {
protected:
    BlobEditTest() {
        Edit = Add<TcxCustomBlobEdit>({10, 10, 171, 41});
        Form->Show();
        Edit->SetFocus();
    }
    TcxCustomEdit* Editor() {
        return qobject_cast<TcxCustomEdit*>(FindControl(GetFocus()))
                   ?: qobject_cast<TcxCustomEdit*>(FindControl(GetFocus())->Parent());
    }
    TcxBlobEditViewInfo& Info() { return static_cast<TcxBlobEditViewInfo&>(Edit->EditViewInfo()); }
    TcxButton* Button(const QString& caption) {
        for (int i = 0; i < Edit->PopupWindow()->ControlCount(); ++i)
            if (auto* button = qobject_cast<TcxButton*>(Edit->PopupWindow()->Controls(i)))
                if (button->Visible() && button->Text() == caption)
                    return button;
        return nullptr;
    }

    QPointer<TcxCustomBlobEdit> Edit;
};

TEST_F(BlobEditTest, ShowsAValueInOneLine) {
    const QByteArray bytes("\1\2\3");
    const QString memo = "\r\n  Hello\r\nWorld";
    const struct {
        TcxBlobEditKind Kind;
        TcxBlobPaintStyle Style;
        TVariant Value;
        int Icon;
        QString Text;
        QString FullText;
    } rows[] = {
        {bekMemo, bpsIcon, memo, 3, "", memo},
        {bekMemo, bpsIcon, "", 2, "", ""},
        {bekMemo, bpsIcon, TVariant::Null(), 2, "", ""},
        {bekMemo, bpsDefault, memo, -1, "(MEMO)", memo},
        {bekMemo, bpsDefault, TVariant::Null(), -1, "(memo)", ""},
        {bekMemo, bpsText, memo, -1, "Hello  World", memo},
        {bekMemo, bpsText, QString(100, 'x'), -1, QString(80, 'x'), QString(100, 'x')},
        {bekPict, bpsIcon, bytes, 5, "", "(PICTURE)"},
        {bekPict, bpsDefault, bytes, -1, "(PICTURE)", "(PICTURE)"},
        {bekOle, bpsIcon, bytes, 7, "", "OLE"},
        {bekBlob, bpsIcon, bytes, 1, "", "BLOB"},
        {bekBlob, bpsDefault, bytes, -1, "", "BLOB"},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(&row - rows);
        Edit->Properties()->SetBlobEditKind(row.Kind);
        Edit->Properties()->SetBlobPaintStyle(row.Style);
        Edit->SetEditValue(row.Value);
        EXPECT_EQ(Info().IconIndex, row.Icon);
        EXPECT_EQ(Info().Text, row.Text);
        EXPECT_EQ(Edit->Properties()->DisplayTextOf(row.Value), row.FullText);
    }
}

TEST_F(BlobEditTest, AsksTheDataForItsKind) {
    const auto data = NewOwned<TBlobData>(nullptr);
    Edit->Properties()->AttachDefaultValuesProvider(data.get());
    for (const auto& [dataKind, kind, button] :
         {std::tuple(bkNone, bekBlob, bkEllipsis), {bkMemo, bekMemo, bkDown}, {bkGraphic, bekPict, bkDown}}) {
        data->Kind = dataKind; // the first one: it isn't open yet
        Edit->RefreshState();
        EXPECT_EQ(Edit->Properties()->BlobEditKind(), kind);
        EXPECT_EQ(Info().Buttons.front().Kind, button);
    }
    Edit->Properties()->AttachDefaultValuesProvider(nullptr);
    EXPECT_EQ(Edit->Properties()->BlobEditKind(), bekBlob);
    int clicked = 0;
    Edit->Properties()->OnButtonClick = [&](QObject*, int) { ++clicked; };
    desktop.Click(Edit->Handle(), {150, 15});
    EXPECT_EQ(clicked, 1);
    EXPECT_FALSE(Edit->PopupShown());
    desktop.Type("x");
    EXPECT_FALSE(Edit->Modified());
}

// How the window is closed decides about what was typed.
TEST_F(BlobEditTest, KeepsWhatWasTypedUnlessCancelled) {
    const auto click = [&](const QString& caption) {
        return [this, caption] { desktop.Click(Button(caption)->Handle(), {5, 5}); };
    };
    const auto key = [](int code, TShiftState shift = {}) { return [=] { desktop.Key(code, shift); }; };
    const auto elsewhere = [this] { desktop.Click(Form->Handle(), {350, 280}); };
    const struct {
        const char* Name;
        bool AlwaysSaves;
        std::function<void()> Close;
        bool Keeps;
    } rows[] = {
        {"F4", true, key(VK_F4), true},
        {"F4, not always", false, key(VK_F4), false},
        {"Alt+Up", true, key(VK_UP, ssAlt), true},
        {"Esc", true, key(VK_ESCAPE), false},
        {"Ctrl+Enter", false, key(VK_RETURN, ssCtrl), true},
        {"OK", false, click("&OK"), true},
        {"Cancel", true, click("&Cancel"), false},
        {"OK by its letter", false, key('O', ssAlt), true},
        {"Cancel by its letter", true, key('C', ssAlt), false},
        {"elsewhere", true, elsewhere, true},
        {"elsewhere, not always", false, elsewhere, false},
    };
    for (const auto& row : rows) {
        SCOPED_TRACE(row.Name);
        Edit->Properties()->AlwaysSaveData = row.AlwaysSaves;
        Edit->SetEditValue("old");
        Edit->SetFocus();
        int changes = 0;
        Edit->Properties()->OnEditValueChanged = [&](QObject*) { ++changes; };
        desktop.Key(VK_F4);
        ASSERT_TRUE(Edit->PopupShown());
        EXPECT_FALSE(Button("&OK")->Enabled());
        desktop.Key(VK_END, ssCtrl);
        desktop.Key(VK_RETURN);
        desktop.Type("new");
        Edit->Properties()->SetBlobPaintStyle(bpsText);
        EXPECT_TRUE(Button("&OK")->Enabled());
        row.Close();
        EXPECT_FALSE(Edit->PopupShown());
        EXPECT_EQ(Edit->EditValue().ToText(), row.Keeps ? "old\r\nnew" : "old");
        EXPECT_EQ(changes, row.Keeps);
        EXPECT_EQ(Edit->Modified(), row.Keeps);
        desktop.Key(VK_ESCAPE);
        EXPECT_EQ(Edit->EditValue().ToText(), "old");
        Edit->Properties()->OnEditValueChanged = nullptr;
    }
}

TEST_F(BlobEditTest, KeepsWhatWasTypedWhateverAHandlerDoesAsItCloses) {
    const TSilentErrors silent;
    const TDo deeds[] = {[this] { Edit->ShowPopup(); }, [] { throw Exception("No"); }};
    for (const TDo& deed : deeds) {
        Edit->SetEditValue("old");
        desktop.Key(VK_F4);
        desktop.Type("new");
        Edit->Properties()->OnCloseUp = [&](QObject*) { deed(); };
        desktop.Key(VK_F4);
        Edit->Properties()->OnCloseUp = nullptr;
        EXPECT_EQ(Edit->Text(), "oldnew"); // also in the window that has opened again
        Edit->ClosePopup(/*accept*/ false);
        EXPECT_EQ(Edit->EditValue().ToText(), "oldnew");
    }
}

TEST_F(BlobEditTest, EscFirstEndsTheResizing) {
    desktop.Type("a");
    const TcxCustomEditPopupWindow* window = Edit->PopupWindow();
    const TRect bounds = window->BoundsRect();
    const TPoint corner{bounds.Width() - 2, bounds.Height() - 2};
    desktop.Press(Edit->PopupWindow()->Handle(), corner);
    desktop.MoveTo(Edit->PopupWindow()->Handle(), corner + TPoint{20, 20});
    desktop.Key(VK_ESCAPE);
    desktop.MoveTo(Edit->PopupWindow()->Handle(), corner + TPoint{90, 90});
    EXPECT_TRUE(Edit->PopupShown());
    EXPECT_EQ(window->Width(), bounds.Width() + 20);
    desktop.Key(VK_ESCAPE);
    EXPECT_FALSE(Edit->PopupShown());
}

TEST_F(BlobEditTest, KeepsTheTextThatAProgramSetsInItsWindow) {
    const struct {
        bool ReadOnly;
        int Key;
        const char* Kept;
    } cases[] = {
        {false, VK_F4, "NEW"}, {false, VK_ESCAPE, "old"}, {true, VK_F4, "NEW"}, {true, VK_ESCAPE, "NEW"}};
    for (const auto& [readOnly, key, kept] : cases) {
        Edit->SetEditValue("old");
        Edit->Properties()->SetBlobEditKind(bekMemo);
        Edit->Properties()->SetReadOnly(readOnly);
        desktop.Key(VK_F4);
        desktop.Type("new");
        Edit->SetText("NEW");
        EXPECT_EQ(Edit->Text(), "NEW");
        desktop.Key(key);
        EXPECT_EQ(Edit->EditValue().ToText(), kept);
    }
}

TEST_F(BlobEditTest, TypingOpensTheMemo) {
    for (const bool replaces : {false, true}) {
        Edit->SetEditValue("old");
        Edit->Properties()->MemoAutoReplace = replaces;
        desktop.Type("ab");
        ASSERT_TRUE(Edit->PopupShown());
        desktop.Key(VK_F4);
        EXPECT_EQ(Edit->EditValue().ToText(), replaces ? "ab" : "oldab");
        EXPECT_TRUE(Edit->Focused());
    }
    for (const char* word : {"한글", "😀"}) { // all at once
        Edit->SetEditValue("old");
        desktop.Compose({.Typed = word});
        desktop.Key(VK_F4);
        EXPECT_EQ(Edit->EditValue().ToText(), word);
    }
    Edit->SetEditValue("old");
    Edit->Properties()->SetReadOnly(true);
    desktop.Type("a");
    EXPECT_TRUE(Button("&Close"));
    EXPECT_FALSE(Button("&OK"));
    desktop.Type("b");
    desktop.Click(Button("&Close")->Handle(), {5, 5});
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(Edit->EditValue().ToText(), "old");
}

TEST_F(BlobEditTest, TypingDoesNotReplaceWhatWasSelectedBefore) {
    Edit->SetEditValue("old");
    desktop.Key(VK_F4);
    desktop.Key('A', ssCtrl);
    desktop.Key(VK_ESCAPE);
    desktop.Type("x");
    desktop.Key(VK_F4);
    EXPECT_EQ(Edit->EditValue().ToText(), "oldx");
}

TEST_F(BlobEditTest, ItsButtonsSpeakTheLanguageOfTheProgram) {
    const auto english = qScopeGuard([] { ReplaceResourceString("&Cancel", "&Cancel"); });
    ReplaceResourceString("&Cancel", "&Abbrechen");
    Edit->SetEditValue("text");
    desktop.Key(VK_F4);
    EXPECT_TRUE(Button("&Abbrechen"));
}

// A question that the form asks when it is left takes no letter away.
TEST_F(BlobEditTest, KeepsWhatIsTypedBeforeItsWindowIsReady) {
    Form->OnDeactivate = [this](QObject*) {
        Form->OnDeactivate = nullptr;
        Desktop().MessageBox("Save?", "", 0);
    };
    desktop.Answer(mrOk, [] { desktop.Process(); });
    desktop.Type("Hello");
    desktop.Key(VK_F4);
    EXPECT_EQ(Edit->EditValue().ToText(), "Hello");
}

TEST_F(BlobEditTest, ShowsALargePictureOnTheScreen) {
    Edit->Properties()->SetBlobEditKind(bekPict);
    const auto picture = NewOwned<TPicture>();
    const TRect area = GetMonitorWorkArea({0, 0});
    for (const auto& [size, top] :
         {std::pair{TSize{3000, 2000}, 100}, {{3000, 10}, 100}, {{10, 9000}, 500}}) {
        Form->SetTop(top);
        picture->Bitmap()->SetImage(QImage(size.Width, size.Height, QImage::Format_RGB32));
        Edit->SetEditValue(PictureToValue(*picture));
        desktop.Key(VK_F4);
        const TRect window = Edit->PopupWindow()->BoundsRect();
        EXPECT_EQ(window.Intersected(area), window);
        EXPECT_TRUE(window.Intersected(Edit->PopupWindow()->OwnerScreenBounds()).Empty());
        EXPECT_TRUE(Button("&OK") && window.Width() > 100);
        desktop.Key(VK_ESCAPE);
    }
}

TEST_F(BlobEditTest, EditsAPicture) {
    Edit->Properties()->SetBlobEditKind(bekPict);
    QImage image(300, 200, QImage::Format_RGB32);
    image.fill(Qt::red);
    const auto picture = NewOwned<TPicture>();
    picture->Bitmap()->SetImage(image);
    Edit->SetEditValue(PictureToValue(*picture));
    int assigned = 0;
    Edit->Properties()->OnAssignPicture = [&](QObject* sender, TPicture* changed) {
        assigned += sender == Edit && changed->Width() == 20;
    };
    desktop.Key(VK_F4);
    ASSERT_TRUE(Edit->PopupShown());
    EXPECT_EQ(Edit->PopupWindow()->ViewInfo().InnerRect.Size(), TSize(304, 204));
    desktop.ClipboardContent.Image = image.scaled(20, 20);
    desktop.Key('V', ssCtrl);
    desktop.Key(VK_RETURN);
    EXPECT_FALSE(Edit->PopupShown());
    EXPECT_EQ(assigned, 1);
    LoadPictureFromValue(*picture, ClassOf<TGraphic>::Of<TBitmap>(), Edit->EditValue());
    EXPECT_EQ(picture->Width(), 20);

    desktop.Key(VK_F4);
    desktop.AnswerPopup({"Delete"});
    desktop.Click(Editor()->Handle(), {20, 20}, mbRight);
    desktop.Key(VK_F4);
    EXPECT_TRUE(VarIsNull(Edit->EditValue()));
}

TEST_F(BlobEditTest, HandlersMayDoAnything) {
    TcxTextEdit* other = Add<TcxTextEdit>({10, 100, 130, 125});
    const auto properties = [&] { return Edit->OwnProperties(); };
    const auto blob = [&] { return Edit->Properties(); };
    const std::vector<THandledEvent> events = {
        EventOf(properties, "OnChange", &TcxCustomEditProperties::OnChange),
        EventOf(properties, "OnEditValueChanged", &TcxCustomEditProperties::OnEditValueChanged),
        EventOf(blob, "OnInitPopup", &TcxCustomDropDownEditProperties::OnInitPopup),
        EventOf(blob, "OnPopup", &TcxCustomDropDownEditProperties::OnPopup),
        EventOf(blob, "OnCloseUp", &TcxCustomDropDownEditProperties::OnCloseUp),
        EventOf(blob, "OnCloseQuery", &TcxCustomDropDownEditProperties::OnCloseQuery),
        EventOf(blob, "OnAssignPicture", &TcxCustomBlobEditProperties::OnAssignPicture),
        EventOf(Edit, "OnEditing", &TcxCustomEdit::OnEditing),
    };
    const TDeeds more = {
        {"sets the value", [&] { Edit->SetEditValue("7"); }},
        {"edits another kind", [&] { Edit->Properties()->SetBlobEditKind(bekBlob); }},
        {"closes the window", [&] { Edit->ClosePopup(/*accept*/ true); }},
    };
    Free(Edit);
    for (const TcxBlobEditKind kind : {bekMemo, bekPict})
        TryHandlers(events, DeedsTo(Edit, other, more), [&](TBadHandler& handler) {
            if (kind == bekMemo)
                handler.MayStaySilent(); // there is no picture
            other->SetFocus();
            Edit = Add<TcxCustomBlobEdit>({10, 10, 171, 41});
            Edit->Properties()->SetBlobEditKind(kind);
            Edit->Properties()->ImmediatePost = true;
            handler.Bind();
            Attempt([&] { Edit->SetFocus(); });
            desktop.Key(VK_F4);
            desktop.ClipboardContent = {
                .Text = "5", .Image = QImage(2, 2, QImage::Format_RGB32), .Picture = {}};
            desktop.Key('V', ssCtrl);
            desktop.Key(VK_RETURN, ssCtrl);
            desktop.Key(VK_F4);
            desktop.Key(VK_ESCAPE);
            other->SetEditValue("");
            other->SetFocus();
            desktop.Type("x");
            EXPECT_EQ(other->Text(), "x");
            Free(Edit);
        });
    Edit = nullptr;
}

} // namespace
