#include "cxTrackBarProperties.h"

#include "cxFormReading.h"
#include "cxWholeNumbers.h"

void TcxCustomTrackBarProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomTrackBarProperties*>(&source);
    if (!other)
        return;
    Settings_ = other->Settings_;
    PageSize_ = other->PageSize_;
    ThumbStep = other->ThumbStep;
    OnGetThumbRect = other->OnGetThumbRect;
    OnDrawThumb = other->OnDrawThumb;
}

void TcxCustomTrackBarProperties::SetMin(int min) {
    if (min == Settings_.Min)
        return;
    Settings_.Min = min;
    Settings_.Max = std::max(Settings_.Max, min);
    NotifyChanged();
}

void TcxCustomTrackBarProperties::SetMax(int max) {
    if (max > Settings_.Min || (max == Settings_.Min && IsBeingRead(this)))
        Store(Settings_.Max, max);
}

void TcxCustomTrackBarProperties::PutSelection(int start, int end) {
    Settings_.SelectionStart = start;
    Settings_.SelectionEnd = end;
}

int TcxCustomTrackBarProperties::PositionOf(const TVariant& editValue) const {
    if (IsVarInteger(editValue))
        return int(std::clamp<qint64>(editValue.ToInt64(), INT_MIN, INT_MAX));
    return VarIsStr(editValue) ? IntegerOfText(editValue.ToText()).value_or(Min()) : Min();
}

TVariant TcxCustomTrackBarProperties::MakeDisplayValue(const TVariant& editValue, bool) const {
    return ClampPosition(PositionOf(editValue));
}

QString TcxCustomTrackBarProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    return VarToStr(MakeDisplayValue(editValue, /*isEditing*/ false));
}
