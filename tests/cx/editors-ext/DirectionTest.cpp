#include "EditorKinds.h"
#include "Labels.h"
#include "Memos.h"
#include "cxButtons.h"
#include "cxCheckBox.h"
#include "cxComboBox.h"
#include "cxGroupBox.h"
#include "cxLabel.h"
#include "cxListBox.h"
#include "cxRadioButton.h"

namespace {

class DirectionTest : public ControlTest {
protected:
    template <class T>
    T* Show(const QString& text) {
        T* control = Add<T>({});
        control->SetAutoSize(false);
        const int left = 10 + Count % 3 * 130;
        const bool isMirrored = Form->BiDiMode() == bdRightToLeft;
        control->SetBounds(isMirrored ? Form->Width() - left - 120 : left, 5 + Count / 3 * 48, 120, 44);
        control->SetText(text);
        ++Count;
        return control;
    }

    // Which pixels are black when all controls show this text: those of texts and glyphs.
    QImage Written(const QString& text, TBiDiMode mode) {
        Count = 0;
        MakeForm();
        Form->Font()->SetName("Test"); // 10 x 20 pixels for each character
        Form->SetBiDiMode(mode);
        const auto glyph = NewOwned<TBitmap>();
        glyph->SetSize(10, 10);
        glyph->Canvas().Brush.SetColor(clBlack);
        glyph->Canvas().FillRect({0, 0, 10, 10});
        glyph->SetTransparentColor(clRed);

        Add<TEdit>({}); // has the focus
        Show<TLabel>(text);
        Show<TCheckBox>(text)->SetWordWrap(true);
        Show<TRadioButton>(text)->SetAlignment(taLeftJustify);
        Show<TSpeedButton>(text)->SetGlyph(glyph.get());
        Show<TEdit>(text);
        Show<TMemo>(text + "\r\n" + text + text + text + text);
        Show<TListBox>({})->Items()->Add(text);
        Show<TcxTextEdit>(text);
        Show<TcxCheckBox>(text);
        Show<TcxRadioButton>(text);
        Show<TcxLabel>(text);
        Show<TcxCustomGroupBox>(text);
        Show<TcxButton>(text)->SetGlyph(glyph.get());
        Show<TcxListBox>({})->Items()->Add(text);
        Form->Show();
        desktop.Process();

        return desktop.Picture(Form->Handle())
            .convertToFormat(QImage::Format_RGB32)
            .createMaskFromColor(QColor(Qt::black).rgb(), Qt::MaskOutColor);
    }

    int Count = 0;
};

} // namespace

TEST_F(DirectionTest, MirrorsWhatControlsSay) {
    const QImage latin = Written("abc de", bdLeftToRight);
    const QImage hebrew = Written("אבג ד!", bdRightToLeft);
    EXPECT_EQ(latin.mirrored(true, false), hebrew);
}

TEST_F(DirectionTest, HoldsForTextsThatAreTurnedOrFilled) {
    const auto shown = [this](const QString& text, TBiDiMode mode) {
        MakeForm();
        Form->Font()->SetName("Test");
        Form->SetBiDiMode(mode);
        const auto black = NewOwned<TBitmap>();
        black->SetSize(1, 1);
        black->Canvas().SetPixel(0, 0, clBlack);
        for (const int angle : {0, 90})
            for (const TBitmap* texture : {static_cast<TBitmap*>(nullptr), black.get()}) {
                auto* label = Add<TcxLabel>({});
                label->SetAutoSize(false);
                label->SetBounds(10 + angle, texture ? 100 : 0, 70, 90);
                label->Properties()->Alignment()->SetHorz(taCenter);
                label->Properties()->SetAngle(angle);
                label->Properties()->SetGlyph(texture);
                label->SetText(text);
            }
        for (const auto& [alignment, left] : {std::pair(alLeftCenter, 200), {alRightCenter, 300}}) {
            auto* box = Add<TcxCustomGroupBox>({left, 10, left + 80, 100});
            box->SetAlignment(alignment);
            box->SetText(text);
        }
        Form->Show();
        desktop.Process();
        return desktop.Picture(Form->Handle());
    };
    EXPECT_EQ(shown("אבג ד!", bdRightToLeft), shown("ab cde", bdLeftToRight));
}

// The sign behind a Hebrew text stands at its left.
TEST_F(EditorKindsTest, ReadTextsAsTheirFormDoes) {
    Form->Font()->SetName("Test");
    Form->Show();
    for (int i = 0; i < RegisteredEditProperties().Count(); ++i) {
        const auto kind = RegisteredEditProperties().ClassAt(i);
        const bool isNumberOrDate = // which are read from the left everywhere
            QStringList{"TcxSpinEditProperties", "TcxCurrencyEditProperties", "TcxCalcEditProperties",
                        "TcxDateEditProperties", "TcxTimeEditProperties"}
                .contains(kind.Name());
        if (isNumberOrDate)
            continue;
        const auto shown = [&](const QString& text, TBiDiMode mode) {
            Form->SetBiDiMode(mode);
            TcxCustomEdit* edit = AddEdit(kind);
            if (auto* items =
                    qobject_cast<TCollection*>(edit->OwnProperties()->property("Items").value<QObject*>()))
                for (const char* name : {"Caption", "Description"})
                    items->Items(0)->setProperty(name, text);
            edit->SetText(text);
            edit->SetEditValue(edit->OwnProperties()->inherits("TcxImageComboBoxProperties") ? "0" : text);
            desktop.Process();
            const QImage picture = desktop.Picture(Form->Handle()).copy();
            Free(edit);
            return picture;
        };
        EXPECT_EQ(shown("אבג ד!", bdRightToLeftReadingOnly), shown("ab cde", bdLeftToRight))
            << kind.Name().toStdString();
    }
}

TEST_F(DirectionTest, HoldsForWhatDropsDown) {
    auto* edit = Add<TcxComboBox>({10, 10, 130, 40});
    edit->Properties()->Items()->Add("א");
    Form->SetBiDiMode(bdRightToLeft);
    Form->Show();
    edit->ShowPopup();
    desktop.Process();
    const TControl& list = *edit->LookupDataOf().ListBox();
    EXPECT_EQ(list.BiDiMode(), bdRightToLeft);
    Form->SetBiDiMode(bdLeftToRight);
    EXPECT_EQ(list.BiDiMode(), bdLeftToRight);
}
