#include "../core/ControlFixture.h"
#include "Edits.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxEditors.h"
#include "cxExtendedEditors.h"

namespace {

// Edits that show their value in another form as soon as they have the focus.
class SeenTextTest : public ControlTest {
protected:
    SeenTextTest() {
        InitEditors();
        InitExtendedEditors();
        Add<TcxTextEdit>({10, 40, 131, 61}); // has the focus at first
    }
    ~SeenTextTest() override {
        Form.reset();
        DoneExtendedEditors();
        DoneEditors();
    }
    static TCustomEdit* Focused() { return static_cast<TCustomEdit*>(FindControl(GetFocus())); }
};

TEST_F(SeenTextTest, SelectsWhatIsDraggedOver) {
    auto* amount = Add<TcxCurrencyEdit>({10, 10, 261, 31});
    Form->Show();
    amount->SetValue(1234567.5);
    ASSERT_EQ(amount->DisplayText(), "$1,234,567.50");
    desktop.Drag(amount->Handle(), {3 + 30, 10}, {3 + 60, 10}); // "234"
    EXPECT_EQ(Focused()->SelText(), "234");
    desktop.Drag(amount->Handle(), {3 + 10, 10}, {3 + 30, 10}); // now it is seen as it is edited
    EXPECT_EQ(Focused()->SelText(), "23");
}

// The time of a moment isn't edited: who double-clicks on it doesn't mean the year.
TEST_F(SeenTextTest, SelectsNoWordInThePlaceOfOneThatHasGone) {
    auto* date = Add<TcxDateEdit>({10, 10, 261, 31});
    Form->Show();
    const auto doubleClick = [&](int character) {
        date->SetEditValue(TVariant::Date(StrToDateTime("5/8/2024 2:30:15 PM")));
        desktop.DoubleClick(date->Handle(), {3 + 10 * character + 5, 10});
        const QString selected = Focused()->SelText();
        Form->SetActiveControl(nullptr);
        desktop.Wait(1000);
        return selected;
    };
    EXPECT_EQ(doubleClick(5), "2024");
    EXPECT_EQ(doubleClick(11), "");
}

} // namespace
