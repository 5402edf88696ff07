#include "../core/ControlFixture.h"
#include "Application.h"
#include "Dice.h"
#include "Handlers.h"
#include "cxComboBox.h"
#include "cxMemo.h"
#include "cxTextEdit.h"

namespace {

// To its user an edit is as that of the platform.
template <class TOurs, class TPlain>
class TEditPair {
public:
    TEditPair(TOurs* edit, TPlain* model) : Edit_(edit), Model_(model) {
        edit->Properties()->OnChange = [this](QObject*) { ++EditChanges_; };
        model->OnChange = [this](QObject*) { ++ModelChanges_; };
    }

    void Key(int key, TShiftState shift) {
        if (Model_->ReadOnly && (key == 'X' || key == VK_DELETE)) // ours are not even asked for a copy
            return;
        const bool leavesSelection = (key == VK_LEFT || key == VK_RIGHT) && Model_->SelLength() > 0;
        if (leavesSelection && shift == ssCtrl) // the platform's goes on by a word
            shift = {};
        OnBoth([&](TWinControl& control) {
            control.Perform({.Msg = WM_KEYDOWN, .Shift = shift, .Key = key});
            if (shift.testFlag(ssCtrl) && key >= 'A' && key <= 'Z')
                control.Perform({.Msg = WM_CHAR, .Shift = shift, .Char = QChar(key - 'A' + 1)});
        });
    }
    void Type(QChar character) {
        OnBoth([&](TWinControl& control) { control.Perform({.Msg = WM_CHAR, .Char = character}); });
    }
    void SetText(const QString& text) {
        Edit_->SetText(text);
        Model_->SetText(text);
    }
    void Select(int start, int length) {
        Edit_->SetSelStart(start);
        Edit_->SetSelLength(length);
        Model_->SetSelStart(start);
        Model_->SetSelLength(length);
    }
    void SetSettings(int maxLength, TEditCharCase charCase, bool readOnly, bool isPassword) {
        Edit_->Properties()->SetMaxLength(maxLength);
        Edit_->Properties()->SetCharCase(charCase);
        Edit_->Properties()->SetReadOnly(readOnly);
        Model_->MaxLength = maxLength;
        Model_->SetCharCase(charCase);
        Model_->ReadOnly = readOnly;
        Edit_->Properties()->SetEchoMode(isPassword ? eemPassword : eemNormal);
        Model_->SetPasswordChar(isPassword ? QChar('*') : QChar());
    }
    // How much it takes back is its own affair, but it was there before.
    void Undo(const QStringList& earlier) {
        Edit_->InnerControl()->Perform({.Msg = WM_CHAR, .Char = QChar(26)});
        EXPECT_TRUE(earlier.contains(Edit_->Text())) << Edit_->Text().toStdString();
        Model_->SetText(Edit_->Text());
        Select(0, 0);
        EditChanges_ = ModelChanges_ = 0;
    }

    QString Difference() const {
        const auto state = [](const QString& text, int start, int length, int changes) {
            return QString("%1 [%2 %3] %4").arg(text).arg(start).arg(length).arg(changes);
        };
        const QString edit = state(Edit_->Text(), Edit_->SelStart(), Edit_->SelLength(), EditChanges_);
        const QString model = state(Model_->Text(), Model_->SelStart(), Model_->SelLength(), ModelChanges_);
        return edit == model ? QString() : edit + " instead of " + model;
    }

private:
    void OnBoth(const std::function<void(TWinControl&)>& act) {
        const TClipboardContent clipboard = desktop.ClipboardContent;
        act(*Edit_->InnerControl());
        const QString copied = std::exchange(desktop.ClipboardContent, clipboard).Text;
        act(*Model_);
        EXPECT_EQ(copied, desktop.ClipboardContent.Text);
    }

    TOurs* Edit_;
    TPlain* Model_;
    int EditChanges_ = 0;
    int ModelChanges_ = 0;
};

// A user, and a program that does what it likes meanwhile.
class RandomTextEditTest : public ControlTest {
protected:
    template <class T>
    T AnyOf(std::initializer_list<T> values) {
        return values.begin()[Any(int(values.size()))];
    }
    QString AnyText() { return AnyOf<const char*>({"", "x", "ab", "B b", "one\r\ntwo", "0123456789"}); }

    template <class TPlain, class TOurs>
    void CompareWith(TOurs* edit, std::vector<int> moreKeys = {}) {
        std::vector<int> keys{VK_LEFT, VK_LEFT, VK_RIGHT, VK_RIGHT, VK_HOME, VK_END, VK_DELETE, VK_INSERT};
        keys.insert(keys.end(), moreKeys.begin(), moreKeys.end());
        TPlain* model = Add<TPlain>({});
        model->SetBorderStyle(Borders::bsNone);
        model->SetMargins(0, 1);
        TEditPair pair(edit, model);
        Form->Show();
        model->SetBoundsRect(edit->InnerControl()->BoundsRect().Moved(200, 0));
        edit->SetFocus();
        QStringList texts{""};
        for (int i = 0; i < 20000; ++i) {
            if (Any(10) == 0)
                desktop.ClipboardContent.Text = AnyText();
            const int kind = Any(20);
            const TShiftState shift = AnyOf<TShiftState>({{}, {}, ssShift, ssCtrl, ssShift | ssCtrl});
            if (kind < 6) {
                pair.Type(AnyOf<QChar>({'a', 'b', 'B', ' ', '\r', QChar(0xe4)}));
            } else if (kind < 8) {
                pair.Type(CharOf(VK_BACK));
            } else if (kind < 14) {
                pair.Key(keys[Any(int(keys.size()))], shift);
            } else if (kind < 17) {
                pair.Key(AnyOf<int>({'A', 'C', 'V', 'V', 'X'}), ssCtrl);
            } else if (kind == 17) {
                pair.Undo(texts);
            } else if (kind == 18) {
                pair.Select(Any(8), Any(5));
            } else if (Any(4) == 0) {
                pair.SetText(AnyText().left(3));
                pair.SetSettings(AnyOf<int>({0, 0, 5}),
                                 AnyOf<TEditCharCase>({ecNormal, ecNormal, ecUpperCase}), Any(6) == 0,
                                 Any(6) == 0);
            }
            desktop.Process();
            ASSERT_EQ(pair.Difference(), "") << i << ' ' << kind;
            texts << edit->Text();
        }
    }

    TDice Any{1};
};

TEST_F(RandomTextEditTest, BehavesAsAnyEdit) {
    CompareWith<TEdit>(Add<TcxTextEdit>({10, 10, 131, 40}));
}

TEST_F(RandomTextEditTest, BehavesAsAnyMemo) {
    CompareWith<TMemo>(Add<TcxMemo>({10, 10, 131, 100}), {VK_UP, VK_DOWN, VK_PRIOR, VK_NEXT});
}

// Whatever handlers do, a text that must be an item is one, and what the user left is the value.
TEST_F(RandomTextEditTest, KeepsToItsItems) {
    auto* next = Add<TcxTextEdit>({10, 60, 131, 90});
    Form->Show();
    const TSilentErrors silent;
    const QStringList items{"Red", "Green", "Gray", "Blue", "Blueberry"};
    for (const TcxEditDropDownListStyle style : {lsEditFixedList, lsFixedList}) {
        auto* edit = Add<TcxComboBox>({10, 10, 131, 40});
        edit->Properties()->SetDropDownListStyle(style);
        edit->Properties()->Items()->AddStrings(items);
        const auto meddle = [&](QObject*) {
            switch (Any(60)) {
            case 0:
                return next->SetFocus();
            case 1:
                return edit->SetText(items[Any(5)]);
            case 2:
                return edit->SetEnabled(false);
            case 3:
                return edit->Hide();
            case 4:
                throw Exception("no");
            }
        };
        edit->Properties()->OnChange = meddle;
        edit->Properties()->OnEditValueChanged = meddle;
        edit->OnClick = meddle;
        edit->OnExit = meddle;
        for (int i = 0; i < 4000; ++i) {
            edit->SetEnabled(true);
            edit->Show();
            if (!edit->Focused())
                edit->SetFocus();
            const int kind = Any(10);
            if (kind < 5) {
                desktop.Type(AnyOf<const char*>({"r", "g", "b", "l", "u", "e", "x", "blueb"}));
            } else if (kind < 8) {
                desktop.Key(AnyOf<int>({VK_BACK, VK_DELETE, VK_LEFT, VK_RIGHT, VK_UP, VK_DOWN, VK_HOME,
                                        VK_END, VK_TAB, VK_ESCAPE, VK_RETURN, VK_F4}));
            } else if (kind == 8) {
                desktop.ClipboardContent.Text = AnyOf<const char*>({"Gray", "blue", "e", ""});
                desktop.Key(AnyOf<int>({'A', 'C', 'V', 'X', 'Z'}), ssCtrl);
            } else {
                desktop.Click(edit->Handle(), {Any(120), 10});
            }
            ASSERT_TRUE(edit->Text().isEmpty() || items.contains(edit->Text(), Qt::CaseInsensitive))
                << style << ' ' << i << ' ' << edit->Text().toStdString();
            if (!edit->Focused()) {
                ASSERT_EQ(VarToStr(edit->EditValue()), edit->Text()) << style << ' ' << i;
            }
        }
        edit->Properties()->OnChange = nullptr;
        edit->Properties()->OnEditValueChanged = nullptr;
        edit->OnExit = nullptr;
        Free(edit);
    }
}

} // namespace
