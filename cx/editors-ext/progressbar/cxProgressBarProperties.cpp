#include "cxProgressBarProperties.h"

#include "Numbers.h"
#include "cxFormReading.h"

void TcxCustomProgressBarProperties::Create(TPersistent* owner) {
    TcxCustomEditProperties::Create(owner);
    ForegroundImage_ = NewOwned<TBitmap>();
    ForegroundImage_->OnChange = [this](QObject*) { NotifyChanged(); };
}

void TcxCustomProgressBarProperties::Destroy() {
    ForegroundImage_.reset();
    TcxCustomEditProperties::Destroy();
}

void TcxCustomProgressBarProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomProgressBarProperties*>(&source);
    if (!other)
        return;
    Settings_ = other->Settings_;
    Range_ = other->Range_;
    TransparentImage_ = other->TransparentImage_;
    Transparent_ = other->Transparent_;
    SetForegroundImage(other->ForegroundImage());
}

void TcxCustomProgressBarProperties::SetMin(double min) {
    TcxProgressBarRange range = Range_;
    range.SetMin(min);
    Store(Range_, range);
}

void TcxCustomProgressBarProperties::SetMax(double max) {
    if (max == Range_.Min && !IsBeingRead(this))
        return;
    TcxProgressBarRange range = Range_;
    range.SetMax(max);
    Store(Range_, range);
}

TVariant TcxCustomProgressBarProperties::MakeDisplayValue(const TVariant& editValue, bool) const {
    double value = 0;
    if (VarIsStr(editValue))
        return TextToFloat(editValue.ToText(), value) ? value : 0.0;
    return VarIsNumeric(editValue) ? editValue.ToDouble() : 0.0;
}

double TcxCustomProgressBarProperties::PositionOf(const TVariant& editValue) const {
    return Range_.Clamp(MakeDisplayValue(editValue, /*isEditing*/ false).ToDouble());
}

QString TcxCustomProgressBarProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    const QString text = VarToStr(MakeDisplayValue(editValue, /*isEditing*/ false));
    return Settings_.TextStyle == cxtsPercent ? text + " %" : text;
}
