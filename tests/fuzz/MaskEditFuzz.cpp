#include "Application.h"
#include "Forms.h"
#include "Fuzz.h"
#include "Metrics.h"
#include "ScriptDesktop.h"
#include "cxCore.h"
#include "cxMaskEdit.h"

// A mask edit in use. The first line begins with the kind of the mask, then comes the mask. Each character of
// the rest is a key, or one of these:
//
//     ~ Backspace   < > arrows   { } Home and End   ^ Shift for the next key   ! Undo   % Select all
//     = paste what follows up to the next "="       & set the rest of the line as the value
//     @ leave and come back                         $ set another mask: the rest of the line
std::vector<QByteArray> Seeds() {
    return {
        "0!99/99/0000;1;_\n12~3<<4>{}5^<^<6!7=1/2/2024=~~^}~%8",
        "0+1 (000) >L<lac<>C#9\\0:;0;_\n555Ab1@~~&5551234567\n^{x!$00-00\n12~~",
        "1(((0?[1-9]|1[012])|('Jan'|'it''s'))'/''\\d\\d\\d\\d)|(('today'|'now')((\\+|-)\\d(\\d(\\d?)?)?))\n"
        "12/2024{1>~<^>9@=today+1=!!",
        "2'+1-'\\d{3}'-'\\x41(\\w:/)?\n555{~~^>^>6}~~!=1-2-3-4=@%7&+1-555-A\n~$\\d\\d/\\d\\d\n12345!",
        "2((a?){1,}b{2,4}|[^x-z\\d]+?c)*\nabbb^<<c%~!"};
}

namespace {

class TUse {
public:
    explicit TUse(const QString& input) : Input_(input) {
        Form_->SetBounds(0, 0, 200, 100);
        Edit_ = New<TcxMaskEdit>(Form_.get());
        Edit_->SetParent(Form_.get());
        Other_ = New<TcxMaskEdit>(Form_.get());
        Other_->SetParent(Form_.get());
        Form_->Show();
        Edit_->SetFocus();
    }

    void Run() {
        const QString first = TakeUntil('\n');
        Edit_->Properties()->SetMaskKind(TcxEditMaskKind(first.left(1).toUInt() % 3));
        SetMask(first.mid(1));
        for (int steps = 0; Next_ < Input_.size() && steps < 200; ++steps) {
            Step(Input_[Next_++]);
            if (Shown() != Written_)
                Writing_ = {};
            Check();
        }
    }

private:
    QString TakeUntil(QChar end) {
        const qsizetype start = Next_;
        while (Next_ < Input_.size() && Input_[Next_] != end)
            ++Next_;
        return Input_.mid(start, Next_++ - start);
    }

    void SetMask(const QString& mask) {
        try {
            Edit_->Properties()->SetEditMask(mask);
        } catch (const EcxMaskEditError&) {
        }
    }

    void Step(QChar step) {
        const TShiftState shift = std::exchange(Shift_, {});
        GoesOn_ = QStringLiteral("~$").contains(step) || (GoesOn_ && step != '&');
        if (QStringLiteral("&@=!").contains(step))
            Writing_ = {};
        switch (step.unicode()) {
        case '~':
            return desktop.Key(shift ? VK_DELETE : VK_BACK);
        case '<':
            return desktop.Key(VK_LEFT, shift);
        case '>':
            return desktop.Key(VK_RIGHT, shift);
        case '{':
            return desktop.Key(VK_HOME, shift);
        case '}':
            return desktop.Key(VK_END, shift);
        case '^':
            Shift_ = ssShift;
            return;
        case '!':
            return desktop.Key('Z', ssCtrl);
        case '%':
            return desktop.Key('A', ssCtrl);
        case '=':
            desktop.ClipboardContent.Text = TakeUntil('=');
            return desktop.Key('V', ssCtrl);
        case '&':
            return Edit_->SetEditValue(TakeUntil('\n'));
        case '$':
            return SetMask(TakeUntil('\n'));
        case '@':
            try {
                Other_->SetFocus();
            } catch (const EcxEditError&) { // not complete
            }
            return Edit_->SetFocus();
        default:
            if (step >= ' ' && step != QChar(127))
                TypeAndCompare(step);
        }
    }

    TcxShownText Shown() const {
        const int start = Edit_->SelStart();
        return {Edit_->DisplayText(), start, start + Edit_->SelLength()};
    }

    // The edit shows what its mask makes of all keys.
    void TypeAndCompare(QChar character) {
        TcxMaskEditCustomMode* mask = Edit_->Properties()->Mask();
        if (!mask || GoesOn_)
            return desktop.Type(character);
        if (Writing_.Keys.isEmpty())
            Writing_.Found = Shown();
        const auto written = mask->Write({Writing_.Found, Writing_.Keys + character});
        const QString expected = written ? written->Text : Edit_->DisplayText();
        desktop.Type(character);
        Require(Edit_->DisplayText() == expected, "the edit differs from its mask");
        if (written)
            Writing_.Keys += character;
        Written_ = Shown();
    }

    void Check() {
        TcxMaskEditCustomMode* mask = Edit_->Properties()->Mask();
        const QString shown = Edit_->DisplayText();
        const bool isChecked = mask && Edit_->Focused() && !GoesOn_; // else it may have a gap
        Require(!isChecked || mask->MaskedText(shown) == shown, "the text has left its mask");
    }

    const QString Input_;
    qsizetype Next_ = 0;
    TShiftState Shift_;
    bool GoesOn_ = false;  // after something was erased, or in another mask
    TcxWriting Writing_;   // by the last keys
    TcxShownText Written_; // by them
    Owned<TForm> Form_ = NewOwned<TForm>(nullptr);
    TcxMaskEdit* Edit_ = nullptr;
    TcxMaskEdit* Other_ = nullptr;
};

struct TProgram {
    TProgram() {
        InitVcl();
        TSystemMetrics metrics;
        metrics.CaretBlinkTime = 0; // else no key would ever be done
        SetMetrics(metrics);
    }
    ~TProgram() { DoneVcl(); }
};

} // namespace

int TestOneInput(const uint8_t* data, size_t size) {
    static const TProgram program;
    const TcxCore core;
    try {
        TUse(QString::fromLatin1(reinterpret_cast<const char*>(data), qsizetype(size)).left(1000)).Run();
    } catch (const Exception&) {
    }
    return 0;
}
