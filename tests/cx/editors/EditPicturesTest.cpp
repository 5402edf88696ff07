#include "Dice.h"
#include "EditorKinds.h"

// Editors repaint only what has changed. Whatever happens to them, the screen shows what it would when all
// of it were painted anew.

namespace {

class EditPicturesTest : public EditorKindsTest {
protected:
    EditPicturesTest() {
        int i = 0;
        for (const auto kind : Kinds()) {
            Edits.push_back(AddEdit(kind, {10 + i % 3 * 130, 10 + i / 3 * 40}));
            ++i;
        }
        Form->Show();
    }

    void ChangeOne() {
        const int which = Any(int(Edits.size()));
        const int change = Any(25);
        LastChange = QString("change %1 of %2").arg(change).arg(Edits[which]->metaObject()->className());
        TcxCustomEdit& edit = *Edits[which];
        TcxCustomEditProperties& properties = *edit.OwnProperties();
        TcxEditStyle& style = *edit.Style();
        const auto anyPlace = [&] { return TPoint{edit.Left() + Any(125) - 2, edit.Top() + Any(30) - 2}; };
        switch (change) {
        case 0:
            return edit.SetEnabled(!edit.Enabled());
        case 1:
            return edit.SetVisible(!edit.Visible());
        case 2:
            if (edit.CanFocus())
                edit.SetFocus();
            return;
        case 3:
            return edit.SetEditValue(QString::number(Any(1000)));
        case 4:
            return style.SetBorderStyle(TcxContainerBorderStyle(Any(6)));
        case 5:
            return style.SetHotTrack(!style.HotTrack());
        case 6:
            return style.SetShadow(!style.Shadow());
        case 7:
            return style.SetTransparentBorder(!style.TransparentBorder());
        case 8:
            return style.SetEdges(TcxBorders(Any(16)));
        case 9:
            return style.SetColor(Any(2) ? clWindow : clYellow);
        case 10:
            return style.SetButtonStyle(TcxEditButtonStyle(Any(6)));
        case 11:
            return style.SetButtonTransparency(TcxEditButtonTransparency(Any(5)));
        case 12:
            return properties.Alignment()->SetHorz(TAlignment(Any(3)));
        case 13:
            return properties.SetReadOnly(!properties.ReadOnly());
        case 14: {
            if (properties.Buttons()->Count() > 2)
                return properties.Buttons()->Delete(0);
            auto* button = static_cast<TcxEditButton*>(properties.Buttons()->Add());
            button->SetKind(Any(2) ? bkDown : bkEllipsis);
            button->SetLeftAlignment(Any(3) == 0);
            return;
        }
        case 15:
            return properties.Buttons()->Clear();
        case 16:
            return edit.Font()->SetColor(Any(2) ? clRed : clWindowText);
        case 17:
            return edit.SetWidth(60 + Any(70));
        case 18:
            return style.SetBorderColor(Any(2) ? clBlue : clWindowFrame);
        case 19:
            return desktop.Type("1");
        case 24:
            return edit.SetBiDiMode(TBiDiMode(Any(4)));
        case 20:
            return desktop.Press(Form->Handle(), anyPlace());
        case 21:
            return desktop.Release(Form->Handle(), anyPlace());
        default:
            return desktop.MoveTo(Form->Handle(), anyPlace());
        }
    }

    QImage PaintedAnew() {
        const std::function<void(TWinControl&)> invalidate = [&](TWinControl& control) {
            control.Invalidate();
            for (int i = 0; i < control.ControlCount(); ++i)
                if (auto* child = qobject_cast<TWinControl*>(control.Controls(i)))
                    invalidate(*child);
        };
        invalidate(*Form);
        desktop.Process();
        return desktop.Picture(Form->Handle());
    }

    TDice Any{3};
    std::vector<TcxCustomEdit*> Edits;
    QString LastChange;
};

TEST_F(EditPicturesTest, ShowWhatHasChanged) {
    for (int step = 0; step < 600; ++step) {
        ChangeOne();
        desktop.Process();
        const QImage shown = desktop.Picture(Form->Handle());
        const QImage anew = PaintedAnew();
        if (shown == anew)
            continue;
        if (qEnvironmentVariableIsSet("SAVE_PICTURES")) {
            shown.save(qEnvironmentVariable("SAVE_PICTURES") + "-shown.png");
            anew.save(qEnvironmentVariable("SAVE_PICTURES") + "-anew.png");
        }
        FAIL() << "step " << step << ": " << LastChange.toStdString();
    }
}

} // namespace
