#include "../core/ControlFixture.h"
#include "Dice.h"
#include "Regional.h"
#include "cxCalcEdit.h"
#include "cxComboBox.h"
#include "cxCurrencyEdit.h"
#include "cxDateEdit.h"
#include "cxTimeEdit.h"

#include <QDateTime>

namespace {

using TAnyText = QString (*)(TDice&);

QString AnyItem(TDice& any) {
    static const QStringList texts{"Smart", "smith", "JONES", "India", "Sm", "jon", "Smx", "Indiana", "x"};
    return texts[any(int(texts.size()))];
}

QString AnyPhone(TDice& any) {
    return QString(any(2) ? "+1 (%1) 123-4567" : "%11234567").arg(100 + any(900));
}

QString AnyDate(TDice& any) {
    static const QStringList forms{"M/d/yyyy", "MMddyyyy", "dd.MM.yyyy", "yyyy/MM/dd", "yyyy-M-d", "M/d"};
    return QDate(2019 + any(8), 1 + any(12), 1 + any(28)).toString(forms[any(int(forms.size()))]);
}

QString AnyTime(TDice& any) {
    static const QStringList forms{"h:mm", "hhmm", "hh:mm:ss", "h:mm AP", "h.mm", "AP h:mm"};
    return QTime(any(24), any(60), any(60)).toString(forms[any(int(forms.size()))]);
}

QString AnyNumber(TDice& any) {
    return QLocale(any(2) ? "en_US" : "de_DE").toString((any(200000) - 20000) / 100.0, 'f', 2);
}

// A text with a slip in it, typed over all of an old value, over a part of it, or where there is none.
class RandomTypingTest : public ControlTest {
protected:
    RandomTypingTest() { Next = Add<TcxTextEdit>({10, 60, 131, 90}); }

    struct TResult {
        QString Shown, Stored;
    };
    TResult Type(TcxCustomTextEdit& edit, const QString& text, const QString& slip, int slipAt, bool undoes) {
        for (int i = 0; i <= text.size(); ++i) {
            if (i == slipAt) {
                desktop.Type(slip);
                for (qsizetype key = 0; key < slip.size(); ++key)
                    desktop.Key(VK_BACK);
            }
            desktop.Type(text.mid(i, 1));
        }
        if (undoes)
            desktop.Key('Z', ssCtrl);
        const QString shown = QString("%1, %2").arg(edit.DisplayText()).arg(edit.SelStart());
        bool isTaken = false;
        try {
            isTaken = edit.TakeDisplayValue();
        } catch (const EcxEditError&) {
        }
        edit.SetModified(false);
        return {shown, isTaken ? VarToStr(edit.EditValue()) : "refused"};
    }

    // Among fixed places a slip leaves blanks, where the text ends before them.
    static QString WithBlanksOf(const QString& corrected, QString rightly, QChar blank) {
        for (qsizetype i = 0; i < std::min(corrected.size(), rightly.size()) && !blank.isNull(); ++i)
            if (corrected[i] == blank)
                rightly[i] = blank;
        return rightly;
    }

    template <class T, class F>
    void Try(const TVariant& old, TAnyText anyText, const QString& slips, F prepare, QChar blank = {}) {
        T* edit = Add<T>({10, 10, 200, 40});
        prepare(*edit->Properties());
        Form->Show();
        for (int round = 0; round < 300; ++round) {
            const char* region = std::array{"en_US", "de_DE", "ja_JP"}[round % 3];
            SetRegional(TRegionalSettings(QLocale(region)));
            const int kind = Any(3), start = Any(10), length = Any(10);
            const QString text = anyText(Any);
            const int slipAt = Any(int(text.size()) + 1);
            QString slip;
            for (int i = 1 + Any(3); i > 0; --i)
                slip += slips[Any(int(slips.size()))];
            const auto typed = [&](const QString& text, const QString& slip, bool undoes) {
                Next->SetFocus();
                edit->SetEditValue(kind == 0 ? TVariant::Null() : old);
                edit->SetFocus();
                edit->SelectAllText();
                if (kind == 1) {
                    edit->SetSelStart(start);
                    edit->SetSelLength(length);
                }
                return Type(*edit, text, slip, slipAt, undoes);
            };
            SCOPED_TRACE(QString("%1 %2: '%3', '%4' at %5, over %6 (%7 %8)")
                             .arg(edit->metaObject()->className(), region, text, slip)
                             .arg(slipAt)
                             .arg(kind)
                             .arg(start)
                             .arg(length)
                             .toStdString());
            const TResult rightly = typed(text, {}, false), corrected = typed(text, slip, false);
            ASSERT_EQ(corrected.Shown, WithBlanksOf(corrected.Shown, rightly.Shown, blank));
            if (corrected.Shown == rightly.Shown) {
                ASSERT_EQ(corrected.Stored, rightly.Stored);
            }
            ASSERT_EQ(typed(text, slip, true).Stored, typed({}, {}, false).Stored);
        }
        Next->SetFocus();
        Free(edit);
    }

    TcxTextEdit* Next;
    TDice Any{1};
};

// As if the text had been typed rightly at once; and undoing gives back the value.
TEST_F(RandomTypingTest, ForgetsWhatWasTakenBack) {
    for (const auto style : {lsEditList, lsEditFixedList, lsFixedList})
        Try<TcxComboBox>("India", AnyItem, "abSmijo x", [&](auto& properties) {
            properties.SetDropDownListStyle(style);
            properties.ImmediateDropDown = false;
            properties.Items()->AddStrings({"Smart", "Smith", "Jones", "Jonas", "India"});
        });
    for (const auto& [kind, mask] : {std::pair(emkStandard, "+1 (000) 000-0000;1;_"),
                                     {emkRegExprEx, "'+1 ('\\d\\d\\d') '\\d\\d\\d'-'\\d{4}"}})
        Try<TcxMaskEdit>(
            "+1 (999) 999-9999", AnyPhone, "0123 -()x",
            [&](auto& properties) {
                properties.BeepOnError = true;
                properties.SetMaskKind(kind);
                properties.SetEditMask(mask);
            },
            kind == emkStandard ? '_' : QChar());
    for (const auto kind : {ikRegExpr, ikMask, ikStandard})
        Try<TcxDateEdit>(
            TVariant::Date(43600), AnyDate, "0123456789/.- x",
            [&](auto& properties) { properties.SetInputKind(kind); }, kind == ikMask ? ' ' : QChar());
    for (const bool uses24Hours : {true, false})
        Try<TcxTimeEdit>(TVariant::Date(0.8), AnyTime, "0123456789:. pAx",
                         [&](auto& properties) { properties.SetUse24HourFormat(uses24Hours); });
    Try<TcxSpinEdit>(42, AnyNumber, "0123456789.,-x",
                     [](auto& properties) { properties.SetValueType(vtFloat); });
    Try<TcxCalcEdit>(42, AnyNumber, "0123456789.,-x", [](auto&) {});
    Try<TcxCurrencyEdit>(42, AnyNumber, "0123456789.,-x", [](auto&) {});
}

// No mask cuts what it doesn't know.
TEST_F(RandomTypingTest, LeavesAFreeTextAsItWasWritten) {
    auto* time = Add<TcxTimeEdit>({10, 10, 200, 40});
    Form->Show();
    time->SetFocus();
    desktop.Type("p88p");
    desktop.Key('A', ssCtrl);
    desktop.Key(VK_HOME);
    EXPECT_EQ(time->SelLength(), 0);
    desktop.Key(VK_DELETE);
    EXPECT_EQ(time->DisplayText(), "88p");
}

// What is one step of undoing is the same in every edit: that of the platform says what it is.
class RandomUndoingTest : public ControlTest {
protected:
    struct TKey {
        int Key; // or a digit that is typed
        TShiftState Shift;
    };

    static QStringList Press(TWinControl& control, const TCustomEdit& inner, const std::vector<TKey>& keys) {
        QStringList shown;
        control.SetFocus();
        for (const auto& [key, shift] : keys) {
            if (key >= '0' && key <= '9')
                desktop.Type(QChar(key));
            else
                desktop.Key(key, shift);
            shown += QString("%1 %2: %3, %4 %5")
                         .arg(key)
                         .arg(int(shift))
                         .arg(inner.Text())
                         .arg(inner.SelStart())
                         .arg(inner.SelLength());
        }
        return shown;
    }

    template <class T, class F>
    void Compare(F prepare) {
        const TKey keys[] = {{VK_BACK, {}},      {VK_BACK, {}},       {VK_BACK, ssCtrl}, {VK_DELETE, {}},
                             {VK_DELETE, {}},    {VK_LEFT, {}},       {VK_RIGHT, {}},    {VK_HOME, {}},
                             {VK_LEFT, ssShift}, {VK_RIGHT, ssShift}, {'A', ssCtrl},     {'Z', ssCtrl},
                             {'Z', ssCtrl},      {'V', ssCtrl},       {'X', ssCtrl}};
        T* edit = Add<T>({10, 10, 200, 40});
        TEdit* model = Add<TEdit>({10, 60, 200, 90});
        prepare(*edit->Properties());
        Form->Show();
        for (int round = 0; round < 500; ++round) {
            desktop.ClipboardContent.Text = "77";
            std::vector<TKey> script;
            for (int i = 0; i < 10; ++i)
                script.push_back(Any(2) ? TKey{'1' + Any(9), {}} : keys[Any(int(std::size(keys)))]);
            model->SetFocus();
            edit->SetEditValue(12345);
            edit->SetFocus(); // where it isn't, a new text leaves nothing to undo
            model->SetText("12345");
            const QStringList expected = Press(*model, *model, script);
            desktop.ClipboardContent.Text = "77";
            const QStringList shown =
                Press(*edit, static_cast<const TCustomEdit&>(*edit->InnerControl()), script);
            ASSERT_EQ(shown.join('\n').toStdString(), expected.join('\n').toStdString())
                << edit->metaObject()->className() << ' ' << round;
        }
        Free(edit);
        Free(model);
    }

    TDice Any{1};
};

TEST_F(RandomUndoingTest, IsTheSameEverywhere) {
    Compare<TcxTextEdit>([](auto&) {});
    Compare<TcxSpinEdit>([](auto&) {});
    Compare<TcxCalcEdit>([](auto&) {});
    Compare<TcxCurrencyEdit>([](auto&) {});
    Compare<TcxMaskEdit>([](auto& properties) {
        properties.SetMaskKind(emkRegExpr);
        properties.SetEditMask("\\d*");
    });
}

} // namespace
