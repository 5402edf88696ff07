#include "../core/ControlFixture.h"
#include "Dice.h"
#include "Edits.h"
#include "Regional.h"
#include "cxDateEdit.h"
#include "cxMaskEdit.h"
#include "cxTimeEdit.h"

#include <QDateTime>

namespace {

// One part of a date or time is selected, deleted or clicked, and typed or pasted anew.
class RandomPartsTest : public ControlTest {
protected:
    RandomPartsTest() { Next = Add<TcxTextEdit>({10, 80, 131, 101}); }

    void Begin(TcxCustomTextEdit& edit, TDateTime value) {
        Next->SetFocus();
        edit.SetEditValue(TVariant::Date(value));
        edit.SetFocus();
        desktop.Clock.Advance(1000); // no double click
    }

    void Change(TcxCustomTextEdit& edit, int part, QChar separator, const QString& text) {
        const QStringList parts = edit.DisplayText().split(separator);
        const int start = int(parts.first(part).join(separator).size()) + (part > 0);
        const int length = int(parts[part].section(' ', 0, 0).size()); // without AM or PM
        auto& inner = static_cast<TCustomEdit&>(*edit.InnerControl());
        const auto at = [&](int character, int x) { return inner.PosFromChar(character) + TPoint{x, 8}; };
        const TPoint anywhere = at(start + Any(length), 1 + Any(9));
        const int way = Any(4);
        if (way == 0)
            desktop.Click(inner.Handle(), anywhere);
        else if (way == 1)
            desktop.Drag(inner.Handle(), at(start, 1), at(start + length - 1, 9));
        else
            desktop.DoubleClick(inner.Handle(), anywhere);
        if (way == 3)
            desktop.Key(Any(2) ? VK_DELETE : VK_BACK);
        if (text[0].isDigit() && Any(3) == 0) {
            desktop.ClipboardContent.Text = text;
            desktop.Key('V', ssCtrl);
        } else {
            desktop.Type(text);
        }
    }

    static QString Stored(TcxCustomTextEdit& edit) {
        bool isTaken = false;
        try {
            isTaken = edit.TakeDisplayValue();
        } catch (const EcxEditError&) {
        }
        edit.SetModified(false);
        return isTaken ? FormatDateTime("yyyy-mm-dd hh.nn.ss", edit.EditValue().ToDate()) : "refused";
    }

    TcxTextEdit* Next;
    TDice Any{1};
};

// In every country, and where the user has shorter years or the names of months.
TEST_F(RandomPartsTest, ChangeNoOtherPartOfADate) {
    auto* edit = Add<TcxDateEdit>({10, 10, 391, 41});
    Form->Show();
    const auto locales =
        QLocale::matchingLocales(QLocale::AnyLanguage, QLocale::AnyScript, QLocale::AnyTerritory);
    for (int round = 0; round < 3000; ++round) {
        const bool hasNames = Any(3) == 0;
        const char* withNames = std::array{"en_US", "de_DE", "sv_SE", "ru_RU"}[Any(4)];
        TRegionalSettings settings(hasNames ? QLocale(withNames) : locales[Any(int(locales.size()))]);
        QStringList format = settings.ShortDateFormat.split('/');
        for (QString& part : format)
            part = part[0] == 'M' && hasNames ? "MMM" : part[0] == 'y' && Any(3) == 0 ? "yy" : part;
        settings.ShortDateFormat = format.join('/');
        SetRegional(settings);
        edit->Properties()->SetInputKind(Any(2) ? ikRegExpr : ikMask);

        int old[] = {1900 + Any(200), 1 + Any(12), 1 + Any(28)};
        const int now[] = {1990 + Any(60), 1 + Any(12), 1 + Any(31)};
        Begin(*edit, EncodeDate(old[0], old[1], old[2]) + 0.25);
        const int part = Any(3);
        const int kind = int(QStringView(u"yMd").indexOf(format[part][0]));
        const QString before = edit->DisplayText();
        const QString text =
            format[part] == "MMM"
                ? settings.ShortMonthNames[now[1] - 1]
                : QString::number(now[kind]).rightJustified(2, '0').right(format[part] == "yy" ? 2 : 4);
        old[kind] = now[kind];
        Change(*edit, part, settings.DateSeparator, text);
        const QString seen = edit->DisplayText();
        const QString expected = QDate::isValid(old[0], old[1], old[2])
                                     ? QDate(old[0], old[1], old[2]).toString("yyyy-MM-dd 06.00.00")
                                     : "refused";
        ASSERT_EQ(Stored(*edit), expected)
            << settings.ShortDateFormat.toStdString() << ": " << text.toStdString() << " in part " << part
            << " of " << before.toStdString() << " was seen as " << seen.toStdString();
    }
}

TEST_F(RandomPartsTest, ChangeNoOtherPartOfATime) {
    auto* edit = Add<TcxTimeEdit>({10, 10, 391, 41});
    Form->Show();
    for (int round = 0; round < 2000; ++round) {
        const bool uses24Hours = Any(2);
        edit->Properties()->SetUse24HourFormat(uses24Hours);
        int time[] = {Any(24), Any(60), Any(60)};
        Begin(*edit, EncodeDate(2024, 5, 8) + EncodeTime(time[0], time[1], time[2], 0));
        const int part = Any(3);
        const int typed = Any(part == 0 ? 24 : 60);
        const bool isHourOf12 = part == 0 && !uses24Hours && typed > 0 && typed <= 12;
        time[part] = isHourOf12 ? typed % 12 + time[0] / 12 * 12 : typed;
        const QString before = edit->DisplayText(), text = QString::number(typed).rightJustified(2, '0');
        Change(*edit, part, ':', text);
        ASSERT_EQ(Stored(*edit), QTime(time[0], time[1], time[2]).toString("2024-05-08 hh.mm.ss"))
            << text.toStdString() << " in part " << part << " of " << before.toStdString();
    }
}

// One or two numbers between separators, of any length or always of the same.
TEST_F(RandomPartsTest, ChangeNoOtherPartOfAMaskedText) {
    auto* edit = Add<TcxMaskEdit>({10, 10, 391, 41});
    Form->Show();
    const struct {
        const char* Mask;
        QChar Separator;
        int Parts, Least, Most; // digits
    } masks[] = {{"\\d{1,3}(\\.\\d{1,3}){3}", '.', 4, 1, 3},
                 {"\\d+\\.\\d+(\\.\\d+)?", '.', 3, 1, 4},
                 {"\\d\\d:\\d\\d(:\\d\\d)?", ':', 3, 2, 2}};
    for (int round = 0; round < 3000; ++round) {
        const auto& mask = masks[Any(3)];
        const auto anyNumber = [&] {
            QString number;
            for (int digits = mask.Least + Any(mask.Most - mask.Least + 1); digits > 0; --digits)
                number += QString::number(Any(10));
            return number;
        };
        QStringList parts;
        while (parts.size() < mask.Parts)
            parts += anyNumber();
        edit->Properties()->SetMaskKind(Any(2) ? emkRegExpr : emkRegExprEx);
        edit->Properties()->SetEditMask(mask.Mask);
        const QString old = parts.join(mask.Separator);
        Begin(*edit, 0);
        edit->SetEditValue(old);
        const int first = Any(mask.Parts), count = 1 + Any(std::min(2, mask.Parts - first));
        const int start = int(parts.first(first).join(mask.Separator).size()) + (first > 0);
        const int length = int(parts.sliced(first, count).join(mask.Separator).size());
        QStringList now;
        while (now.size() < count)
            now += anyNumber();
        for (int i = 0; i < count; ++i)
            parts[first + i] = now[i];
        static_cast<TCustomEdit&>(*edit->InnerControl()).Select(start, start + length);
        const int way = Any(3);
        if (way == 0)
            desktop.Key(Any(2) ? VK_DELETE : VK_BACK);
        if (way == 1) {
            desktop.ClipboardContent.Text = now.join(mask.Separator);
            desktop.Key('V', ssCtrl);
        } else {
            desktop.Type(now.join(mask.Separator));
        }
        ASSERT_EQ(edit->DisplayText(), parts.join(mask.Separator))
            << mask.Mask << ": " << now.join('|').toStdString() << " over " << start << '+' << length
            << " of " << old.toStdString() << ", way " << way << ", kind " << edit->Properties()->MaskKind();
        edit->SetModified(false);
    }
}

} // namespace
