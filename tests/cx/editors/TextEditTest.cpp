#include "../core/ControlFixture.h"
#include "Application.h"
#include "ControlDeaths.h"
#include "Handlers.h"
#include "Menus.h"
#include "Panels.h"
#include "cxInplaceEdits.h"
#include "cxTextEdit.h"

#include <QLocale>

namespace {

class TextEditTest : public ControlTest {
protected:
    TextEditTest() {
        Form->Font()->SetName("Test");
        Edit = Add<TcxTextEdit>({10, 10, 131, 40});
        Next = Add<TcxTextEdit>({10, 60, 131, 90});
        for (TcxTextEdit* edit : {Edit, Next}) {
            edit->Properties()->OnChange = [this](QObject*) { Log += "change "; };
            edit->Properties()->OnEditValueChanged = [this](QObject*) { Log += "value "; };
        }
        Form->Show();
        Edit->SetFocus();
    }
    QString Told() { return std::exchange(Log, {}).trimmed(); }

    TcxTextEdit* Edit = nullptr;
    TcxTextEdit* Next = nullptr;
    QString Log;
};

TEST_F(TextEditTest, MayBeFreedAsItsWindowIsMade) {
    const auto form = NewOwned<TForm>(nullptr);
    const QPointer<TcxTextEdit> edit = New<TcxTextEdit>(form.get());
    edit->SetParent(form.get());
    edit->Constraints()->MinWidth = 300;
    edit->OnResize = [&](QObject*) { Free(edit); };
    form->Show();
    EXPECT_TRUE(edit.isNull());
}

TEST_F(TextEditTest, TellsOnceOfAValueFromCode) {
    Edit->SetEditValue("abc");
    EXPECT_EQ(Told(), "change value");
    EXPECT_EQ(Edit->Text(), "abc");
    EXPECT_FALSE(Edit->Modified());
    Edit->SetEditValue("abc");
    EXPECT_EQ(Told(), "");
    Edit->ReleaseChangeEvents(true); // though none are held
    Edit->HoldChangeEvents();
    for (const char* text : {"x", "y", "z"})
        Edit->SetEditValue(text);
    EXPECT_EQ(Told(), "");
    Edit->ReleaseChangeEvents(true);
    EXPECT_EQ(Told(), "change value");
    desktop.Type("x");
    Edit->SetText("abc");
    EXPECT_FALSE(Edit->Modified());
    Edit->ClearValue();
    Told();
    Edit->SetText("");
    EXPECT_EQ(Told(), ""); // there was none before
}

TEST_F(TextEditTest, TakesWhatIsTypedWhenItIsLeft) {
    desktop.Type("ab");
    EXPECT_EQ(Edit->Text(), "ab");
    EXPECT_TRUE(Edit->Modified());
    EXPECT_EQ(Told(), "change change");
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Next->Focused());
    EXPECT_EQ(Edit->EditValue(), TVariant("ab"));
    EXPECT_EQ(Told(), "value");
    desktop.Key(VK_TAB, ssShift);
    EXPECT_EQ(Edit->SelText(), "ab");
}

TEST_F(TextEditTest, ChangesCaseAsTheUsersLanguageDoes) {
    const QLocale before;
    QLocale::setDefault(QLocale("tr_TR")); // which has two letters: i with İ, and ı with I
    const QString capitals = "DİYARBAKIR", small = "diyarbakır";
    for (const auto& [charCase, typed, text] :
         {std::tuple(ecUpperCase, small, capitals), {ecLowerCase, capitals, small}}) {
        Edit->Properties()->SetCharCase(charCase);
        Edit->SetText("");
        desktop.Type(typed.first(1) + typed.sliced(2));
        Edit->SetSelStart(1);
        desktop.Type(typed.sliced(1, 1));
        EXPECT_EQ(Edit->Text(), text);
        EXPECT_EQ(Edit->SelStart(), 2);
    }
    QLocale::setDefault(before);
}

TEST_F(TextEditTest, TypesOnWhereAHandlerHasCorrectedTheText) {
    for (const bool placesCaret : {false, true}) {
        Edit->SetText("");
        Edit->Properties()->OnChange = [&](QObject*) {
            if (Edit->Text().endsWith(" kg"))
                return;
            Edit->SetText(Edit->Text() + " kg");
            if (placesCaret)
                Edit->SetSelStart(0);
        };
        desktop.Type("5");
        desktop.Type("1");
        EXPECT_EQ(Edit->Text(), placesCaret ? "15 kg" : "51 kg");
        Edit->Properties()->OnChange = nullptr;
    }
}

TEST_F(TextEditTest, BeepsOnEnterWhereItIsToldTo) {
    for (const bool beeps : {true, false}) {
        Edit->BeepOnEnter = beeps;
        desktop.Beeps = 0;
        desktop.Key(VK_RETURN);
        EXPECT_EQ(desktop.Beeps, beeps);
    }
}

TEST_F(TextEditTest, EscapeBringsTheOldValueBack) {
    Edit->SetEditValue("old");
    Next->SetFocus();
    Edit->SetFocus();
    QString characters;
    Edit->OnKeyPress = [&](QObject*, QChar& key) { characters += QString::number(key.unicode()) + ' '; };
    desktop.Type("n");
    EXPECT_EQ(Edit->Text(), "n");
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Edit->Text(), "old");
    EXPECT_EQ(Edit->EditValue(), TVariant("old"));
    EXPECT_FALSE(Edit->Modified());
    EXPECT_EQ(characters, "110 ");
}

TEST_F(TextEditTest, KeepsTheFocusUntilItsValueIsValid) {
    Edit->Properties()->BeepOnError = true;
    Edit->Properties()->OnValidate = [](QObject*, TVariant& value, QString& text, bool& error) {
        error = VarToStr(value) == "bad";
        if (error)
            text = "No!";
    };
    for (int i = 0; i < 2; ++i) {
        desktop.MessageBoxes.clear();
        desktop.Answer(IDOK);
        desktop.Beeps = 0;
        desktop.Type("bad");
        desktop.Key(VK_TAB);
        ASSERT_EQ(desktop.MessageBoxes.size(), 1u) << i;
        EXPECT_EQ(desktop.MessageBoxes[0].Text, "No!");
        EXPECT_EQ(desktop.Beeps, 1);
        EXPECT_TRUE(Edit->Focused());
        EXPECT_EQ(Edit->SelText(), "bad");
    }
    desktop.Type("good");
    desktop.Key(VK_TAB);
    EXPECT_TRUE(Next->Focused());
    EXPECT_EQ(Edit->EditValue(), TVariant("good"));
}

TEST_F(TextEditTest, AsksBeforeTheUserChangesIt) {
    Edit->SetEditValue("abc");
    bool allowed = false;
    Edit->OnEditing = [&](QObject*, bool& canEdit) { canEdit = allowed; };
    desktop.Type("x");
    desktop.Key(VK_DELETE);
    EXPECT_EQ(Edit->Text(), "abc");
    allowed = true;
    desktop.Type("x");
    EXPECT_NE(Edit->Text(), "abc");
    Edit->Properties()->SetReadOnly(true);
    Edit->SetEditValue("abc");
    desktop.Type("x");
    EXPECT_EQ(Edit->Text(), "abc");
}

TEST_F(TextEditTest, PastesWhatThereIsRoomFor) {
    Edit->Properties()->SetMaxLength(5);
    Edit->SetEditValue("abcd");
    Edit->SetSelStart(1);
    Edit->DeleteByUser(); // nothing is selected
    EXPECT_FALSE(Edit->Modified());
    desktop.ClipboardContent.Text = "XYZ";
    desktop.Key('V', ssCtrl);
    EXPECT_EQ(Edit->Text(), "aXbcd");
    EXPECT_EQ(desktop.Beeps, 1); // for the rest
    EXPECT_EQ(Edit->SelStart(), 2);
    EXPECT_TRUE(Edit->Modified());
    Edit->InsertTextAtSelection("YZ"); // by the program, which the length doesn't limit
    EXPECT_EQ(Edit->Text(), "aXYZbcd");
    desktop.ClipboardContent.Text = "";
    Edit->PasteByUser();
    EXPECT_EQ(desktop.Beeps, 1);
    Edit->SelectAllText();
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(Edit->Text(), "");
    EXPECT_EQ(desktop.ClipboardContent.Text, "aXYZbcd");
    desktop.Key('Z', ssCtrl);
    EXPECT_EQ(Edit->Text(), "aXYZbcd");

    // A password stays in the edit.
    Edit->Properties()->SetEchoMode(eemPassword);
    desktop.ClipboardContent.Text = "";
    Edit->SelectAllText();
    desktop.Key('C', ssCtrl);
    desktop.Key('X', ssCtrl);
    EXPECT_EQ(desktop.ClipboardContent.Text, "");
    EXPECT_EQ(Edit->Text(), "aXYZbcd");
}

TEST_F(TextEditTest, IsAsHighAsItsText) {
    const int textHeight = Edit->DrawingCanvas().MeasureFontHeight(*Edit->Style()->Font());
    EXPECT_EQ(Edit->Height(), textHeight + 8);
    Edit->Style()->SetBorderStyle(ebsSingle);
    Edit->Style()->SetHotTrack(false);
    Edit->Style()->SetTransparentBorder(false);
    EXPECT_EQ(Edit->Height(), textHeight + 6);
    Edit->Style()->SetShadow(true);
    EXPECT_EQ(Edit->Height(), textHeight + 9);
}

TEST_F(TextEditTest, ClicksAButtonWhenItIsReleasedThere) {
    Edit->Properties()->Buttons()->Add();
    int clicks = 0;
    Edit->Properties()->OnButtonClick = [&](QObject*, int index) { clicks += index + 1; };
    const TRect button = Edit->EditViewInfo().Buttons.at(0).Bounds;
    const TPoint over{(button.Left + button.Right) / 2, 10};
    desktop.Click(Edit->Handle(), over);
    EXPECT_EQ(clicks, 1);
    desktop.Drag(Edit->Handle(), over, {5, 5});
    EXPECT_EQ(clicks, 1);
}

TEST_F(TextEditTest, ArrowsLeaveASelectionAtItsSide) {
    Edit->SetText("one two three four");
    for (const TShiftState shift : {TShiftState(), TShiftState(ssCtrl)})
        for (const auto& [key, place] : {std::pair(VK_LEFT, 5), std::pair(VK_RIGHT, 7)}) {
            Edit->SetSelStart(5);
            Edit->SetSelLength(2);
            desktop.Key(key, shift);
            EXPECT_EQ(Edit->SelStart(), place);
            EXPECT_EQ(Edit->SelLength(), 0);
        }
}

TEST_F(TextEditTest, FollowsItsRepositoryItem) {
    auto item = NewOwned<TcxEditRepositoryItem>(nullptr);
    EXPECT_THROW(Edit->SetRepositoryItem(item.get()), EcxEditError);
    EXPECT_EQ(Edit->RepositoryItem(), nullptr);
}

TEST_F(TextEditTest, ServesTheCellsOfAHost) {
    const auto properties = NewOwned<TcxTextEditProperties>(nullptr);
    properties->SetCharCase(ecUpperCase);
    TcxInplaceEditList list;
    TcxCustomEdit* edit = list.EditForProperties(properties.get());
    EXPECT_EQ(list.EditForProperties(properties.get()), edit);
    EXPECT_EQ(list.EditForPropertiesClass(edit->EditPropertiesClass()), edit);
    TcxInplaceEditList others;
    TcxCustomEdit* other = others.EditForPropertiesClass(edit->EditPropertiesClass());
    EXPECT_EQ(others.EditForPropertiesClass(edit->EditPropertiesClass()), other);
    EXPECT_NE(others.EditForProperties(properties.get()), other);
    edit->SetParent(Form.get());
    edit->SetBounds(200, 10, 80, 20);
    edit->SetEditValue("old");
    std::shared_ptr<TcxCustomEditData> data;
    edit->ActivateInplaceByKey('a', data);
    EXPECT_TRUE(edit->Focused());
    EXPECT_EQ(edit->DisplayText(), "A");
    EXPECT_EQ(edit->Height(), 20);
    QString host;
    edit->OnHostKeyDown = [&](QObject*, int& key, TShiftState) { host += QString::number(key) + ' '; };
    desktop.Key(VK_RIGHT);
    EXPECT_EQ(host, QString::number(VK_RIGHT) + ' ');

    // Its host learns of an error by the exception, or by the answer when there is nothing to tell.
    QString problem = "No!";
    edit->OwnProperties()->OnValidate = [&](QObject*, TVariant&, QString& text, bool& error) {
        text = problem;
        error = true;
    };
    EXPECT_THROW(edit->DeactivateInplace(), Exception);
    problem.clear();
    EXPECT_FALSE(edit->DeactivateInplace());
    edit->OwnProperties()->OnValidate = nullptr;
    EXPECT_TRUE(edit->DeactivateInplace());
    EXPECT_EQ(edit->EditValue(), TVariant("A"));
    desktop.Beeps = 0;
    desktop.Key(VK_RETURN);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(desktop.Beeps, 0); // its host has a use for them
}

TEST_F(TextEditTest, LooksLikeAnEdit) {
    Edit->SetEditValue("Alpha");
    Next->SetEditValue("right");
    Next->Properties()->Alignment()->SetHorz(taRightJustify);
    desktop.Process();
    if (qEnvironmentVariableIsSet("SAVE_PICTURES"))
        desktop.Save(Form->Handle(), qEnvironmentVariable("SAVE_PICTURES"));
    const auto textPixels = [&](TcxTextEdit* edit) {
        const QImage image = desktop.Picture(Form->Handle());
        int dark = 0;
        for (int y = edit->Top() + 3; y < edit->Top() + edit->Height() - 3; ++y)
            for (int x = edit->Left() + 4; x < edit->Left() + edit->Width() - 4; ++x)
                dark += qGray(image.pixel(x, y)) < 100;
        return dark;
    };
    EXPECT_GT(textPixels(Edit), 20);
    EXPECT_GT(textPixels(Next), 20);
    Next->SetText("");
    desktop.Process();
    EXPECT_EQ(textPixels(Next), 0);
}

// Whether the control or its inner edit shows the text, it looks the same.
TEST_F(TextEditTest, ItsTextStaysWhereItIsWhenTheFocusComes) {
    for (const bool isInplace : {false, true}) {
        const Owned<TcxTextEdit> edit(New<TcxTextEdit>(nullptr, isInplace));
        edit->Properties()->SetUseLeftAlignmentOnEditing(false);
        edit->Properties()->SetAutoSelect(false);
        edit->SetParent(Form.get());
        edit->SetAutoSize(false);
        const auto look = [&](TcxTextEdit* focused) {
            focused->SetSelStart(0);
            focused->SetFocus();
            DestroyCaret(focused->InnerControl()->Handle());
            desktop.Process();
            return desktop.Picture(Form->Handle()).copy(203, 13, 94, edit->Height() - 6);
        };
        for (const TBiDiMode mode : {bdLeftToRight, bdRightToLeft, bdRightToLeftNoAlign})
            for (const char* text : {"Mg", "abc def ghi jkl", "אבג דהו זחט יכל", "abc אבג דהו 123"})
                for (const int height : {28, 41})
                    for (const TAlignment horz : {taLeftJustify, taRightJustify, taCenter})
                        for (const TcxEditVertAlignment vert : {taTopJustify, taBottomJustify, taVCenter}) {
                            edit->SetBiDiMode(mode);
                            edit->SetEditValue(text);
                            edit->SetBounds(200, 10, 100, height);
                            edit->Properties()->Alignment()->SetHorz(horz);
                            edit->Properties()->Alignment()->SetVert(vert);
                            // In this order: an edit that had the focus before may have scrolled its text.
                            const QImage withFocus = look(edit.get());
                            EXPECT_EQ(look(Edit), withFocus)
                                << isInplace << mode << text << height << horz << vert;
                        }
    }
}

TEST_F(TextEditTest, KeepsWhatWasTypedWhenItsDialogIsAccepted) {
    for (const int result : {int(mrOk), int(mrCancel)}) {
        const Owned<TForm> dialog = NewOwned<TForm>(nullptr);
        auto* edit = New<TcxTextEdit>(dialog.get());
        edit->SetParent(dialog.get());
        desktop.Then([] { desktop.Type("new"); });
        desktop.Then([&] {
            dialog->ModalResult = result;
            desktop.Key(VK_LEFT); // wakes the dialog
        });
        EXPECT_EQ(dialog->ShowModal(), result);
        EXPECT_EQ(VarToStr(edit->EditValue()), result == mrOk ? "new" : "");
    }
}

TEST_F(TextEditTest, ChangesItsTextForAHandlerThatFreesIt) {
    Edit->SetText("abc");
    const QPointer<TcxTextEdit> edit = Edit;
    Edit->Properties()->OnChange = [&](QObject*) { Free(edit); };
    Edit->Properties()->SetCharCase(ecUpperCase);
    EXPECT_FALSE(edit);
}

// There is no way back to a text that can't be reached any more.
TEST_F(TextEditTest, RefusesATextWhenItsHostGoes) {
    const std::pair<std::function<void(TWinControl*)>, QString> cases[] = {
        {[](TWinControl* host) { host->SetVisible(false); }, "no"},
        {[](TWinControl* host) { host->SetEnabled(false); }, "no"},
        {[](TWinControl* host) { Free(host); }, ""},
    };
    for (const auto& [act, message] : cases) {
        auto* host = Add<TPanel>({150, 10, 300, 90});
        auto* edit = New<TcxTextEdit>(host);
        edit->SetParent(host);
        edit->Properties()->OnValidate = [](QObject*, TVariant&, QString& text, bool& error) {
            text = "no";
            error = true;
        };
        edit->SetFocus();
        desktop.Type("x");
        const QPointer<TPanel> living = host;
        QString told;
        const TSilentErrors silent;
        Application().OnException = [&](QObject*, const Exception& e) { told += e.Message(); };
        act(host);
        EXPECT_EQ(told, message);
        if (living)
            Free(host);
        Edit->SetFocus();
    }
}

// The text goes to the left only when the press has given the focus.
TEST_F(TextEditTest, TakesTheMouseWhereTheTextWasSeen) {
    auto* fixed = Add<TcxTextEdit>({10, 110, 131, 140}); // whose text stays where it is
    fixed->Properties()->SetUseLeftAlignmentOnEditing(false);
    for (const TBiDiMode mode : {bdLeftToRight, bdRightToLeft, bdRightToLeftNoAlign})
        for (const char* text : {"ab cd", "ab אב 12"})
            for (int x = 20; x < 120; x += 3) {
                Form->SetBiDiMode(mode);
                QString selected[2];
                for (TcxTextEdit* edit : {Edit, fixed}) {
                    edit->Properties()->Alignment()->SetHorz(taRightJustify);
                    edit->SetEditValue(text);
                    Next->SetFocus();
                    desktop.Press(edit->Handle(), {x, 15});
                    desktop.MoveTo(edit->Handle(), {x - 16, 15});
                    desktop.Release(edit->Handle(), {x - 16, 15});
                    selected[edit == fixed] = QString("%1+%2").arg(edit->SelStart()).arg(edit->SelLength());
                }
                EXPECT_EQ(selected[0], selected[1]) << mode << ' ' << text << " at " << x;
            }
}

TEST_F(TextEditTest, TellsOfRightClicksOnItsText) {
    const auto menu = NewOwned<TPopupMenu>(nullptr);
    auto* item = New<TMenuItem>(menu.get());
    item->SetCaption("Own");
    menu->Items()->Add(item);
    Edit->SetPopupMenu(menu.get());
    QString told;
    bool handles = false;
    Edit->OnContextPopup = [&](QObject* sender, TPoint point, bool& handled) {
        EXPECT_EQ(sender, Edit);
        told += QString("%1,%2 ").arg(point.X).arg(point.Y);
        handled = handles;
    };
    desktop.AnswerPopup({});
    desktop.Click(Edit->Handle(), {20, 10}, mbRight);
    ASSERT_EQ(desktop.Popups.size(), 1);
    EXPECT_EQ(desktop.Popups[0][0].Caption, "Own");
    EXPECT_EQ(menu->PopupComponent, Edit);
    handles = true;
    desktop.Click(Edit->Handle(), {30, 10}, mbRight);
    EXPECT_EQ(desktop.Popups.size(), 1);
    EXPECT_EQ(told, "20,10 30,10 ");
}

TEST_F(TextEditTest, HasNoMenuForATextThatCannotBeTyped) {
    Edit->SetFocus();
    desktop.AnswerPopup({});
    desktop.Key(VK_APPS);
    EXPECT_EQ(desktop.Popups.size(), 1);
    Edit->Properties()->SetHideCursor(true);
    desktop.Key(VK_APPS);
    EXPECT_EQ(desktop.Popups.size(), 1);
}

TEST_F(TextEditTest, MayBeFreedInEachEvent) {
    FreeInEachEvent<TcxTextEdit>([](TcxTextEdit& edit) {
        edit.Properties()->Buttons()->Add();
        edit.Properties()->LookupItems()->Add("item");
    });
}

} // namespace
