#include "cxLabelProperties.h"

void TcxCustomLabelProperties::Create(TPersistent* owner) {
    TcxCustomEditProperties::Create(owner);
    Glyph_ = NewOwned<TBitmap>();
    Glyph_->OnChange = [this](QObject*) { NotifyChanged(); };
}

void TcxCustomLabelProperties::Destroy() {
    Glyph_.reset();
    TcxCustomEditProperties::Destroy();
}

void TcxCustomLabelProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomLabelProperties*>(&source);
    if (!other)
        return;
    const bool showEndEllipsis = Settings_.ShowEndEllipsis; // is no stored setting: each label has its own
    Settings_ = other->Settings_;
    Settings_.ShowEndEllipsis = showEndEllipsis;
    Transparent_ = other->Transparent_;
    SetGlyph(other->Glyph());
}

TVariant TcxCustomLabelProperties::MakeDisplayValue(const TVariant& editValue, bool) const {
    return VarToStr(editValue);
}

QString TcxCustomLabelProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    return VarToStr(editValue);
}
