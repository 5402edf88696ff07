#include "../core/ControlFixture.h"
#include "Application.h"
#include "FormText.h"
#include "cxColorComboBox.h"
#include "cxColorComboBoxViews.h"
#include "cxEditRepositoryItems.h"

namespace {

constexpr TColor Orange = TColor(0x0080FF);

TEST(ColorTables, NameColors) {
    EXPECT_EQ(ColorTable(cxplIdent).size(), 52u);
    EXPECT_EQ(ColorTable(cxplHTML4).size(), 16u);
    EXPECT_EQ(ColorTable(cxplX11).size(), 140u);
    EXPECT_EQ(ColorTable(cxplX11Ordered).size(), 140u);
    for (const TcxColorPrepareList list : {cxplIdent, cxplHTML4, cxplX11, cxplX11Ordered})
        for (const TcxNamedColor& named : ColorTable(list))
            EXPECT_TRUE(named.Color != clBlack || named.Name.endsWith("Black")) << named.Name.toStdString();
    const struct {
        TColor Color;
        TcxColorNamingConvention Convention;
        TcxColorValueFormat Format;
        const char* Text;
    } rows[] = {
        {clRed, cxncIdent, cxcvRGB, "clRed"},          {clRed, cxncHTML4, cxcvRGB, "Red"},
        {TColor(0xFFFF00), cxncX11, cxcvRGB, "Aqua"},  {TColor(0xFF00FF), cxncX11, cxcvRGB, "Fuchsia"},
        {Orange, cxncIdent, cxcvRGB, "255.128.0"},     {Orange, cxncX11, cxcvHexadecimal, "FF8000"},
        {clWindow, cxncX11, cxcvInteger, "-16777211"}, {clWindow, cxncHTML4, cxcvHexadecimal, "FFFFFF"},
        {clBtnFace, cxncIdent, cxcvRGB, "clBtnFace"},  {clRed, cxncNone, cxcvRGB, "mine"},
    };
    for (const auto& row : rows)
        EXPECT_EQ(ColorText(row.Color, "mine", row.Convention, row.Format), row.Text);
}

class ColorComboBoxTest : public ControlTest {
protected:
    ColorComboBoxTest() {
        RegisterClasses<TcxColorComboBox>();
        Combo = Add<TcxColorComboBox>({10, 10, 211, 41});
        for (const TColor color : {clRed, clGreen, clBlue, clYellow, clWhite})
            Combo->Properties()->Items()->AddColor(color, "mine");
        Form->Show();
        Combo->SetFocus();
    }
    QList<TColor> Recent() {
        QList<TColor> colors;
        for (int i = 0; i < Combo->Properties()->MRUColors()->Count(); ++i)
            colors << Combo->Properties()->MRUColors()->ItemAt(i)->Color();
        return colors;
    }
    void ChooseInList(int index) {
        desktop.Key(VK_F4);
        ASSERT_TRUE(Combo->PopupShown());
        auto* list = qobject_cast<TcxComboBoxListBox*>(Combo->LookupDataOf().ListBox());
        const TRect item = list->ItemRect(index);
        desktop.Click(list->Handle(), {item.Left + 10, item.Top + 5});
    }
    TcxCustomColorComboBoxViewInfo& Info() {
        return static_cast<TcxCustomColorComboBoxViewInfo&>(Combo->EditViewInfo());
    }

    TcxColorComboBox* Combo = nullptr;
};

TEST_F(ColorComboBoxTest, ShowsTheValueAndItsName) {
    EXPECT_TRUE(VarIsNull(Combo->EditValue()));
    EXPECT_EQ(Combo->ColorValue(), clWindow);
    EXPECT_EQ(Info().Text, "Color not selected");
    Combo->SetColorValue(clGreen);
    EXPECT_EQ(Combo->EditValue(), TVariant(int(clGreen)));
    EXPECT_EQ(Info().Text, "clGreen");
    EXPECT_EQ(Info().Color, clGreen);
    Combo->SetEditValue(int(Orange)); // which isn't listed
    EXPECT_EQ(Info().Text, "255.128.0");
    EXPECT_EQ(Info().Color, Orange);
    Combo->Properties()->SetColorComboStyle(cxccsComboList);
    EXPECT_EQ(Info().Text, "Color not selected");
    EXPECT_EQ(Info().Color, clWindow);
    Combo->Properties()->SetShowDescriptions(false);
    EXPECT_EQ(Info().Text, "");
    EXPECT_EQ(Info().ColorBoxRect, Info().ContentRect);
}

TEST_F(ColorComboBoxTest, KeepsTheColorsChosenLast) {
    int deleted = 0;
    Combo->Properties()->OnDeletedMRUColor = [&](QObject*) { ++deleted; };
    for (const int index : {0, 2, 4}) { // each has moved the others down
        ChooseInList(index);
        EXPECT_EQ(Combo->SelectedItemIndex(), 0);
    }
    EXPECT_EQ(Recent(), QList({clBlue, clGreen, clRed}));
    EXPECT_EQ(Combo->ColorValue(), clBlue);
    ChooseInList(1);
    EXPECT_EQ(Recent(), QList({clGreen, clBlue, clRed}));
    EXPECT_EQ(Combo->ColorValue(), clGreen); // not the one that has taken its place
    Combo->Properties()->SetMaxMRUColors(1);
    EXPECT_EQ(Recent(), QList({clGreen}));
    EXPECT_EQ(deleted, 2);
    EXPECT_EQ(Combo->ColorValue(), clGreen);

    using enum TcxColorComboBoxProperties::TMRUChange;
    EXPECT_EQ(Combo->Properties()->AddMRUColor(clGreen), None);
    EXPECT_EQ(Combo->Properties()->AddMRUColor(Orange), None); // isn't listed
    EXPECT_EQ(Combo->Properties()->AddMRUColor(clYellow), Added);
    EXPECT_EQ(Combo->Properties()->DeleteMRUColor(clYellow), Deleted);

    Combo->Properties()->SetReadOnly(true);
    ChooseInList(3);
    EXPECT_EQ(Recent(), QList<TColor>());
}

// The list has the colours chosen last a second time.
TEST_F(ColorComboBoxTest, StepsOnFromAChosenColor) {
    for (const int index : {0, 3}) {
        ChooseInList(index);
        QList<TColor> seen{Combo->ColorValue()};
        for (int i = 0; i < 5; ++i) {
            i % 2 ? desktop.Key(VK_DOWN) : desktop.Wheel(Combo->Handle(), {5, 5}, -120);
            EXPECT_TRUE(Combo->ColorValue() != seen.back() || seen.back() == clWhite);
            seen << Combo->ColorValue();
        }
        EXPECT_EQ(seen.back(), clWhite);
        for (int i = 0; i < 7; ++i)
            desktop.Key(VK_UP);
        EXPECT_EQ(Combo->SelectedItemIndex(), 0);
    }
}

TEST_F(ColorComboBoxTest, ChangesNothingThatAHandlerLocks) {
    Combo->SetColorValue(clGreen);
    Combo->OnEditing = [](QObject*, bool& allow) { allow = false; };
    for (const int key : {VK_DELETE, VK_DOWN, VK_F4, VK_DOWN, VK_RETURN}) {
        desktop.Key(key);
        EXPECT_EQ(Combo->ColorValue(), clGreen) << key;
        EXPECT_FALSE(Combo->Modified()) << key;
    }
}

TEST_F(ColorComboBoxTest, HandlersChangeTheUsualHeightOfRows) {
    Combo->Properties()->SetItemHeight(10); // less than a colour needs
    Combo->Properties()->OnMeasureItem = [](QObject*, int index, TcxCanvas&, int& height) {
        if (index == 0)
            height = 40;
    };
    desktop.Key(VK_F4);
    auto* list = qobject_cast<TcxComboBoxListBox*>(Combo->LookupDataOf().ListBox());
    EXPECT_EQ(list->ItemRect(0).Height(), 40);
    EXPECT_EQ(list->ItemRect(1).Height(), 16);
}

TEST_F(ColorComboBoxTest, MayBeFreedByWhoNamesItsColors) {
    bool isDone = false;
    for (int callsBefore = 0; !isDone; ++callsBefore) {
        Free(Combo);
        Combo = Add<TcxColorComboBox>({10, 10, 211, 41});
        Combo->Properties()->Items()->AddColor(clRed, "mine");
        Combo->SetFocus();
        int left = callsBefore;
        const auto freeInTime = [&] {
            if (left-- == 0)
                Free(std::exchange(Combo, nullptr));
        };
        Combo->Properties()->OnNamingConvention = [&](QObject*, TColor, QString&) { freeInTime(); };
        Combo->Properties()->SetDefaultColorStyle(cxdcCustom);
        Combo->Properties()->OnGetDefaultColor = [&](QObject*, TColor& color) {
            freeInTime();
            color = clLime;
        };
        for (const int key : {VK_F4, VK_DOWN, VK_RETURN, VK_F4, VK_ESCAPE})
            desktop.Key(key);
        isDone = left >= 0;
    }
    EXPECT_TRUE(Combo);
}

TEST_F(ColorComboBoxTest, MayBeClosedByWhoNamesItsColors) {
    Combo->SetColorValue(clRed);
    Combo->SetFocus();
    int closed = 0;
    Combo->Properties()->OnCloseUp = [&](QObject*) { ++closed; };
    int names = 0;
    Combo->Properties()->OnNamingConvention = [&](QObject*, TColor, QString& name) {
        name = QString("color %1").arg(++names);
        Application().ProcessMessages(); // in which the list drops down
        Combo->SetPopupShown(false);
    };
    desktop.Type("mx");
    EXPECT_GT(closed, 0);
    EXPECT_FALSE(Combo->PopupShown());
    EXPECT_TRUE(Combo->Focused());
}

TEST_F(ColorComboBoxTest, TakesAColorFromTheDialog) {
    Combo->Properties()->SetAllowSelectColor(true);
    const TRect dialogButton = Info().Buttons.back().Bounds;
    const auto openDialog = [&] {
        desktop.Click(Combo->Handle(), {dialogButton.Left + 5, dialogButton.Top + 5});
    };
    Combo->SetColorValue(clRed);
    desktop.AnswerColor({});
    openDialog();
    EXPECT_EQ(Combo->ColorValue(), clRed);
    desktop.AnswerColor(quint32(Orange));
    openDialog();
    EXPECT_EQ(Combo->ColorValue(), Orange);
    EXPECT_EQ(Combo->Properties()->Items()->Count(), 6);
    EXPECT_EQ(Recent(), QList({Orange}));

    Combo->Properties()->ColorDialogType = cxcdtCustom; // without a handler
    openDialog();
    EXPECT_EQ(Combo->ColorValue(), Orange);
    Combo->Properties()->OnSelectCustomColor = [](QObject*, TColor& color, QString&, bool& add) {
        color = clAqua;
        add = false;
    };
    openDialog();
    EXPECT_EQ(Combo->ColorValue(), clAqua);
    EXPECT_EQ(Combo->Properties()->Items()->Count(), 6);

    Combo->Properties()->SetReadOnly(true);
    openDialog();
    desktop.Key(VK_DELETE);
    EXPECT_EQ(Combo->ColorValue(), clAqua);
    Combo->Properties()->SetReadOnly(false);
    desktop.Key(VK_DELETE);
    EXPECT_TRUE(VarIsNull(Combo->EditValue()));
    EXPECT_TRUE(Combo->Modified());
    Combo->SetColorValue(clRed);
    desktop.Key(VK_DELETE);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(Combo->ColorValue(), clRed);
}

TEST_F(ColorComboBoxTest, FormsKeepAChoiceFromSharedColors) {
    const auto shared = NewOwned<TcxEditRepositoryItemOf<TcxColorComboBoxProperties>>(nullptr);
    shared->Properties()->Items()->AddColor(clPurple, "shared");
    Combo->Properties()->SetColorComboStyle(cxccsComboList);
    Combo->SetRepositoryItem(shared.get());
    Combo->SetEditValue(int(clPurple));
    Combo->SetName("Combo");
    Form->Hide();
    EXPECT_TRUE(WriteFormText(Form.get()).contains("ColorValue = clPurple"));
}

TEST_F(ColorComboBoxTest, FormsKeepOnlyTheUsersColors) {
    Combo->SetName("Combo");
    Combo->Properties()->PrepareList = cxplHTML4;
    Combo->Properties()->SetPrepareInfo("");
    const int count = 5 + 16 - 5; // all of them are in the table
    EXPECT_EQ(Combo->Properties()->Items()->Count(), count);
    Form->Hide();
    const QString text = WriteFormText(Form.get());
    EXPECT_EQ(text.count("'mine'"), 5);
    EXPECT_EQ(text.count("Navy"), 0);
    const Owned<TForm> copy = NewOwned<TForm>(nullptr);
    ReadFormText(text, copy.get());
    const auto* read = qobject_cast<TcxColorComboBox*>(copy->FindComponent("Combo"));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Properties()->Items()->Count(), count);
    EXPECT_EQ(WriteFormText(copy.get()), text);
}

} // namespace
