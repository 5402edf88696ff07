#include "Dice.h"
#include "Memos.h"
#include "TestControls.h"
#include "WholeCharacters.h"

#include <gtest/gtest.h>

#include <set>

// A user clicks, types and presses arrows in edits of all kinds, whose words are read from left and from
// right.

namespace {

const QStringList words{"abc",     "אבג", "12", "(ד)", "x-ו",  " ",    ". ",
                        "e\u0301", "😀",   "שׁ",  "5%",  "שלום", "def ", "\r\n"};

class RandomCaret : public testing::Test {
protected:
    struct TPlace { // in the text, however it is scrolled
        int Row;
        int X;
        bool operator==(const TPlace&) const = default;
    };

    void MakeEdit() {
        Form = NewOwned<TTestForm>(nullptr);
        const TRect bounds = TRect::Bounds(10, 10, 60 + Any(150), 26 + Any(100));
        if (Any(2)) {
            auto* memo = Add<TMemo>(Form.get(), "memo", bounds);
            memo->SetScrollBars(TScrollStyle(Any(4)));
            memo->SetWordWrap(Any(3) > 0);
            Edit = memo;
        } else {
            Edit = Add<TEdit>(Form.get(), "edit", bounds);
        }
        Edit->SetBiDiMode(Any(2) ? bdRightToLeft : bdLeftToRight);
        Edit->SetAlignment(TAlignment(Any(3)));
        Form->Show();
        Edit->SetFocus();
    }

    int CaretX() const { return Edit->ScreenToClient(CaretRect().TopLeft()).X; }
    TPlace Caret() const {
        const int row = Edit->OwnRows().RowOf(Edit->Caret());
        return {row, CaretX() - Edit->RowLeft(row)};
    }
    std::set<int> PlacesIn(int row) const {
        const TTextRow line = Edit->OwnRows()[row];
        TWholeCharacters characters(QStringView(Edit->Text()).mid(line.Start, line.End - line.Start));
        std::set<int> places;
        for (int index = line.Start; index <= line.End; ++index)
            if (characters.StartAt(index - line.Start) == index - line.Start &&
                Edit->OwnRows().RowOf(index) == row)
                for (const bool isBeforeNext : {false, true})
                    places.insert(Edit->PosFromChar(index, isBeforeNext).X - Edit->RowLeft(row));
        return places;
    }

    void Click() {
        const TRect area = Edit->TextRect();
        const TPoint point{area.Left + Any(area.Width()), area.Top + Any(area.Height())};
        const int row = Edit->OwnRows().RowOf(Edit->CharFromPos(point));
        const int x = point.X - Edit->RowLeft(row);
        desktop.Click(Edit->Handle(), point);
        desktop.Clock.Advance(1000); // no double click
        if (x < 0 || x >= Edit->OwnRows()[row].Width)
            return; // an end of the row is meant
        for (const int place : PlacesIn(row))
            ASSERT_LE(std::abs(Caret().X - x), std::abs(place - x));
    }

    // To the next place on that side, or to the other end of a row above or below; and back.
    void PressArrow() {
        const bool toRight = Any(2);
        Edit->Select(Edit->Caret(), Edit->Caret());
        const TPlace from = Caret();
        const auto next = [&](int row, int x) -> std::optional<int> {
            const std::set<int> places = PlacesIn(row);
            const auto found = toRight ? places.upper_bound(x) : places.lower_bound(x);
            if (found == (toRight ? places.end() : places.begin()))
                return std::nullopt;
            return toRight ? *found : *std::prev(found);
        };
        desktop.Key(toRight ? VK_RIGHT : VK_LEFT);
        if (const std::optional<int> x = next(from.Row, from.X)) {
            ASSERT_EQ(Caret(), (TPlace{from.Row, *x}));
        } else if (Caret() != from) {
            ASSERT_EQ(std::abs(Caret().Row - from.Row), 1);
            ASSERT_EQ(Caret().X, next(Caret().Row, toRight ? INT_MIN : INT_MAX));
        } else {
            return;
        }
        desktop.Key(toRight ? VK_LEFT : VK_RIGHT);
        ASSERT_EQ(Caret(), from);
    }

    TDice Any;
    Owned<TTestForm> Form;
    TCustomEdit* Edit = nullptr;
};

} // namespace

TEST_F(RandomCaret, IsSeenWhereItWasClickedOrMoved) {
    for (int round = 0; round < 200; ++round) {
        MakeEdit();
        for (int step = 0; step < 50; ++step) {
            SCOPED_TRACE(testing::Message()
                         << "round " << round << ", step " << step << ": " << Edit->Text().toStdString());
            switch (Any(4)) {
            case 0:
                Click();
                break;
            case 1:
                PressArrow();
                break;
            case 2:
                desktop.Key(VK_PRIOR + Any(6)); // or End, Home and arrows
                break;
            case 3:
                desktop.ClipboardContent.Text = words[Any(int(words.size()))];
                desktop.Key('V', ssCtrl);
                break;
            }
            if (HasFatalFailure())
                return;
            ASSERT_GE(CaretX(), Edit->TextRect().Left);
            ASSERT_LE(CaretX(), Edit->TextRect().Right);
        }
    }
}
