#include "../core/ControlFixture.h"
#include "ControlDeaths.h"
#include "FormText.h"
#include "cxListBox.h"

namespace {

class ListBoxTest : public ControlTest {
protected:
    ListBoxTest() {
        Form->Font()->SetName("Test"); // rows of 20
        List = Add<TcxListBox>({10, 10, 131, 114});
        for (const char* item : {"Alpha", "Beta", "Gamma", "Delta", "Epsilon", "Zeta"})
            List->Items()->Add(item);
        Form->Show();
    }

    TcxListBox* List = nullptr;
};

TEST_F(ListBoxTest, CutsOffNoItem) {
    List->SetHeight(110);
    List->SetIntegralHeight(true);
    EXPECT_EQ(List->Height(), 104);
    for (const auto& [asked, height] : {std::pair(103, 84), {84, 84}, {64, 64}, {30, 24}, {5, 24}}) {
        List->SetHeight(asked);
        EXPECT_EQ(List->Height(), height) << asked;
    }
    List->SetListStyle(lbOwnerDrawFixed);
    List->SetItemHeight(16);
    List->SetHeight(60);
    EXPECT_EQ(List->Height(), 52);
    List->SetItemHeight(30);
    EXPECT_EQ(List->Height(), 34);
    List->Style()->SetShadow(true);
    EXPECT_EQ(List->Height(), 37);
    List->Style()->SetShadow(false);
    List->SetListStyle(lbOwnerDrawVariable);
    List->OnMeasureItem = [](QObject*, int index, int& height) { height = 10 * (index + 1); };
    List->SetHeight(70);
    EXPECT_EQ(List->Height(), 64);
    List->SetListStyle(lbVirtualOwnerDraw);
    List->SetCount(6);
    List->SetHeight(70);
    EXPECT_EQ(List->Height(), 64);

    List->SetListStyle(lbStandard);
    for (const bool enabled : {false, true})
        List->SetEnabled(enabled);
    UseTestFont(false);
    List->Font()->SetName("DejaVu Sans");
    for (const int fontHeight : {-40, -20, -30}) {
        List->SetHeight(200);
        List->Font()->SetHeight(fontHeight);
        EXPECT_EQ((List->Height() - 4) % List->ItemHeight(), 0) << fontHeight;
    }
    UseTestFont(true);
}

TEST_F(ListBoxTest, LetsTheOwnerDraw) {
    QStringList drawn;
    List->OnDrawItem = [&](QObject*, TcxCanvas& canvas, int index, const TRect& rect, TOwnerDrawState state) {
        drawn << QString("%1%2").arg(index).arg(state & odSelected ? "*" : "");
        canvas.FillColor(rect, clRed);
    };
    List->SelectIndex(1);
    desktop.Process();
    EXPECT_TRUE(drawn.isEmpty());
    List->SetListStyle(lbOwnerDrawFixed);
    List->SelectIndex(1);
    drawn.clear();
    List->Repaint();
    EXPECT_EQ(drawn.mid(0, 3), (QStringList{"0", "1*", "2"}));
}

class TStoredText : public TcxCustomDataBinding {
public:
    bool CanModifyValue() const override { return Modifiable; }
    TVariant ReadStoredValue(int, bool) const override { return Value; }
    void WriteStoredValue(int, const TVariant& value) override { Value = value; }
    void ResetValue() override { SignalDataChange(); }
    void UpdateOnExit() override {
        SignalUpdateData();
        if (VarToStr(Value) == "Beta")
            throw Exception("Not Beta");
    }

    TVariant Value = "Gamma";
    bool Modifiable = true;
};

class TBoundList : public TcxListBox {
protected:
    Owned<TcxCustomDataBinding> CreateDataBinding() override { return NewOwned<TStoredText>(this, 0); }
};

TEST_F(ListBoxTest, StandsForAStoredValue) {
    auto* bound = Add<TBoundList>({150, 10, 271, 114});
    auto& stored = static_cast<TStoredText&>(bound->DataBinding());
    bound->SetItems(List->Items());
    EXPECT_EQ(bound->ItemIndex(), 2);
    desktop.Click(bound->InnerListBox()->Handle(), {20, 5});
    EXPECT_EQ(bound->ItemIndex(), 0);
    desktop.Key(VK_ESCAPE);
    EXPECT_EQ(bound->ItemIndex(), 2);
    desktop.Key(VK_DOWN);
    List->SetFocus();
    EXPECT_EQ(stored.Value, TVariant("Delta"));

    stored.Modifiable = false;
    desktop.Click(bound->InnerListBox()->Handle(), {20, 5});
    EXPECT_TRUE(bound->Focused());
    desktop.Key(VK_DOWN);
    desktop.Type("z");
    desktop.DoubleClick(bound->InnerListBox()->Handle(), {20, 5});
    EXPECT_EQ(bound->ItemIndex(), 3);
    bound->SetMultiSelect(true);
    desktop.Key(VK_SPACE);
    EXPECT_TRUE(bound->InnerListBox()->Selected(3));
    bound->SetMultiSelect(false);

    bound->SelectIndex(1);
    EXPECT_THROW(List->SetFocus(), Exception);
    EXPECT_TRUE(bound->Focused());
    bound->SelectIndex(0);
}

TEST_F(ListBoxTest, ComesBackFromAFormWithoutItemsThatItAsksFor) {
    RegisterClasses<TcxListBox>();
    List->SetListStyle(lbVirtual);
    List->SetOnData([](QObject*, int index, QString& text) { text = QString::number(index); });
    List->SetCount(3);
    const Owned<TForm> copy = NewOwned<TForm>(nullptr);
    ReadFormText(WriteFormText(Form.get()), copy.get());
    EXPECT_EQ(qobject_cast<TcxListBox*>(copy->Controls(0))->ListStyle(), lbVirtual);
}

TEST_F(ListBoxTest, MayBeFreedInEachEvent) {
    FreeInEachEvent<TcxListBox>([](TcxListBox& list) {
        list.SetListStyle(lbOwnerDrawVariable);
        list.Items()->Add("item");
    });
}

} // namespace
