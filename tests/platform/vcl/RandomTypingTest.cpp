#include "Dice.h"
#include "Memos.h"
#include "TestControls.h"
#include "TextRows.h"

#include <QTextBoundaryFinder>

#include <gtest/gtest.h>

// An impatient user types, selects, pastes, deletes and undoes. A plain string says what must come of it.

namespace {

const QStringList pieces{
    "a",    "word", " ",     "e\u0301", "\u0301", "😀",         "👍🏽", "🇩🇪", "👨‍👩‍👧",
    "שלום", "한",   "don't", "...",     "\r\n",   "one\r\ntwo"};

bool IsWhole(const QString& text, int index) {
    QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, text);
    finder.setPosition(index);
    return text.isEmpty() || finder.isAtBoundary();
}

class RandomTyping : public testing::Test {
protected:
    // A selection goes, or something beside the caret.
    void CheckErased(const QString& text, const QString& before, int start, int end, bool back) {
        const int removed = int(before.size() - text.size());
        ASSERT_EQ(text, QString(before).remove(start == end && back ? start - removed : start, removed));
        if (start != end) {
            ASSERT_EQ(removed, end - start);
        } else {
            ASSERT_EQ(removed > 0, back ? start > 0 : end < before.size());
        }
    }

    template <class TEditor>
    void Try(int maxLength) {
        const auto form = NewOwned<TTestForm>(nullptr);
        auto* edit = Add<TEditor>(form.get(), "edit", TRect::Bounds(10, 10, 126, 106));
        edit->MaxLength = maxLength;
        form->Show();
        edit->SetFocus();
        const TRowFormat format{&FontFace(*edit->Font()), /*Lines*/ true, /*WrapWidth*/ 100};
        TTextRows rows;
        QStringList earlier{""};
        for (int round = 0; round < 20000; ++round) {
            SCOPED_TRACE(round);
            const QString before = edit->Text();
            const int start = edit->SelStart(), end = start + edit->SelLength();
            const QString piece = pieces[Any(int(pieces.size()))];
            const TShiftState shift = TShiftState(Any(2) * ssShift) | TShiftState(Any(2) * ssCtrl);
            const int kind = Any(12);
            if (kind < 4) {
                desktop.ClipboardContent.Text = piece;
                const bool pastes = maxLength > 0 || (end < before.size() && before[end] > QChar(127));
                if (piece.contains('\n') || pastes || Any(2) == 0)
                    desktop.Key('V', ssCtrl);
                else
                    desktop.Type(piece);
                const QString taken =
                    edit->Text().mid(start, edit->Text().size() - (before.size() - end) - start);
                ASSERT_EQ(edit->Text(), before.left(start) + taken + before.mid(end));
                if (edit->Text() != before) {
                    ASSERT_EQ(taken, piece.left(taken.size()));
                }
                if (maxLength == 0 && (!piece.contains('\n') || std::is_same_v<TEditor, TMemo>)) {
                    ASSERT_EQ(taken, piece);
                }
            } else if (kind < 6) {
                const bool back = kind == 4;
                desktop.Key(back ? VK_BACK : VK_DELETE, shift & ssCtrl);
                CheckErased(edit->Text(), before, start, end, back);
                if (start != end) {
                    earlier << edit->Text();
                    desktop.Key('Z', ssCtrl);
                    ASSERT_EQ(edit->Text(), before);
                }
            } else if (kind < 9) {
                constexpr int keys[]{VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_HOME, VK_END};
                desktop.Key(keys[Any(6)], shift);
                ASSERT_EQ(edit->Text(), before);
            } else if (kind == 9) {
                edit->Select(Any(30), Any(30));
            } else if (kind == 10) {
                const TPoint from{Any(120), Any(100)}, to{Any(120), Any(100)};
                if (Any(2) == 0)
                    desktop.DoubleClick(edit->Handle(), from);
                else
                    desktop.Drag(edit->Handle(), from, to);
            } else {
                desktop.Key('Z', ssCtrl);
                ASSERT_TRUE(earlier.contains(edit->Text()));
                desktop.Key('Z', ssCtrl);
                ASSERT_EQ(edit->Text(), before);
            }
            const QString text = edit->Text();
            ASSERT_TRUE(IsWhole(text, edit->SelStart()) &&
                        IsWhole(text, edit->SelStart() + edit->SelLength()));
            ASSERT_TRUE(maxLength == 0 || text.size() <= maxLength);
            if (text != earlier.last())
                earlier << text;
            CheckRows(rows, text, format);
            if (text.size() > 60) {
                edit->SetText({});
                earlier = {""};
            }
        }
    }

    // Lines that are kept are as if all had been laid out anew.
    static void CheckRows(TTextRows& rows, const QString& text, const TRowFormat& format) {
        rows.Lay(text, format);
        TTextRows fresh;
        fresh.Lay(text, format);
        ASSERT_EQ(rows.Count(), fresh.Count());
        for (int row = 0; row < rows.Count(); ++row) {
            ASSERT_EQ(rows[row].Start, fresh[row].Start);
            ASSERT_EQ(rows[row].End, fresh[row].End);
            ASSERT_EQ(rows[row].Width, fresh[row].Width);
            ASSERT_TRUE(IsWhole(text, rows[row].End));
        }
    }

    TDice Any{1};
};

} // namespace

TEST_F(RandomTyping, InAnEdit) {
    Try<TEdit>(0);
    Try<TEdit>(7);
}

TEST_F(RandomTyping, InAMemo) {
    Try<TMemo>(0);
    Try<TMemo>(7);
}
