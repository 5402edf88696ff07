#include "cxMaskEditProperties.h"

#include <QScopeGuard>

void TcxCustomMaskEditProperties::Create(TPersistent* owner) {
    TcxCustomTextEditProperties::Create(owner);
    ValidateOnEnter = true;
}

void TcxCustomMaskEditProperties::Destroy() {
    TcxCustomTextEditProperties::Destroy();
}

void TcxCustomMaskEditProperties::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxCustomMaskEditProperties*>(source);
    if (!other || other == this)
        return TcxCustomTextEditProperties::Assign(source);
    const DestroyGuard guard(this);
    BeginChangeBatch();
    const auto done = qScopeGuard([&] {
        if (!guard.Fired())
            EndChangeBatch();
    });
    TcxCustomTextEditProperties::Assign(source);
    SetMaskKind(other->MaskKind_);
    SetEditMask(other->EditMask_);
    CaseInsensitive_ = other->CaseInsensitive_;
    IgnoreMaskBlank = other->IgnoreMaskBlank;
    AlwaysShowBlanksAndLiterals_ = other->AlwaysShowBlanksAndLiterals_;
}

bool TcxCustomMaskEditProperties::StoresProperty(const QByteArray& name) const {
    return name == "EditMask" ? !EditMask_.isEmpty() : TcxCustomTextEditProperties::StoresProperty(name);
}

// In one case only, no letter can be refused for its case.
bool TcxCustomMaskEditProperties::CaseInsensitive() const {
    return CaseInsensitive_ || CharCase() != ecNormal;
}

void TcxCustomMaskEditProperties::SetCaseInsensitive(bool caseInsensitive) {
    Store(CaseInsensitive_, caseInsensitive);
}

void TcxCustomMaskEditProperties::SetMaskKind(TcxEditMaskKind kind) {
    Store(MaskKind_, kind);
}

QString TcxCustomMaskEditProperties::EditMask() const {
    const bool isBlank = EditMask_.trimmed().isEmpty();
    const auto* data = DefaultValuesProvider();
    return MaskKind_ != emkStandard || !isBlank ? EditMask_ : data ? data->DataEditMask() : QString();
}

void TcxCustomMaskEditProperties::SetEditMask(const QString& mask) {
    Store(EditMask_, mask);
}

bool TcxCustomMaskEditProperties::MaskIsSet() const {
    return !EditMask().trimmed().isEmpty();
}

QString TcxCustomMaskEditProperties::EmptyMaskText() const {
    return {};
}
