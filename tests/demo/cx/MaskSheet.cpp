#include "MaskSheet.h"

#include "Labels.h"
#include "cxFormatController.h"
#include "cxMaskEdit.h"
#include "cxVariants.h"

void TMaskSheet::Create(TComponent* owner) {
    TCustomControl::Create(owner);
    SetColor(clBtnFace);
    const TcxFormatController& formats = FormatControllerInstance();
    const struct {
        const char* Name;
        TcxEditMaskKind Kind;
        QString Mask;
        TcxEditEchoMode Echo = eemNormal;
        TEditCharCase Case = ecNormal;
        TAlignment Alignment = taLeftJustify;
    } samples[] = {
        {"Phone", emkStandard, "+1 (000) 000-0000;0;_"},
        {"Phone, completed", emkRegExprEx, "'+1-'\\d\\d\\d'-'\\d\\d\\d\\d"},
        {"Date", emkStandard, formats.StandardDateEditMask()},
        {"Date or word", emkRegExpr, formats.RegExprDateEditMask()},
        {"Date, completed", emkRegExprEx, formats.RegExprDateEditMask()},
        {"PIN", emkStandard, "0000;1;_", eemPassword},
        {"Password", emkStandard, "", eemPassword},
        {"Upper case", emkStandard, "", eemNormal, ecUpperCase},
        {"Licence", emkRegExpr, "\\w\\w-\\d{1,4}", eemNormal, ecUpperCase},
        {"Amount, right", emkRegExpr, "\\d{1,6}(\\.\\d\\d?)?", eemNormal, ecNormal, taRightJustify},
    };
    int top = 12;
    const auto addLabel = [&](int left, const QString& text) {
        auto* label = New<TLabel>(this);
        label->SetBounds(left, top + 3, 150, 17);
        label->SetText(text);
        label->SetParent(this);
        return label;
    };
    for (const auto& sample : samples) {
        addLabel(12, sample.Name);
        TLabel* value = addLabel(340, "");
        auto* edit = New<TcxMaskEdit>(this);
        edit->SetBounds(170, top, 150, 21);
        edit->SetParent(this);
        TcxMaskEditProperties& properties = *edit->Properties();
        properties.SetMaskKind(sample.Kind);
        properties.SetEditMask(sample.Mask);
        properties.SetEchoMode(sample.Echo);
        properties.SetCharCase(sample.Case);
        properties.Alignment()->SetHorz(sample.Alignment);
        properties.BeepOnError = true;
        properties.OnEditValueChanged = [edit, value](QObject*) {
            value->SetText('"' + VarToStr(edit->EditValue()) + '"');
        };
        top += 30;
    }
    SetBounds(0, 0, 520, top);
}
