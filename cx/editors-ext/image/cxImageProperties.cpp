#include "cxImageProperties.h"

#include "cxImage.h"

void TcxPopupMenuLayout::Assign(const TPersistent* source) {
    const auto* other = qobject_cast<const TcxPopupMenuLayout*>(source);
    if (!other)
        return TPersistent::Assign(source);
    MenuItems = other->MenuItems;
    CustomMenuItemCaption = other->CustomMenuItemCaption;
    SetCustomMenuItemGlyph(other->CustomMenuItemGlyph());
}

void TcxCustomImageProperties::Create(TPersistent* owner) {
    TcxCustomEditProperties::Create(owner);
    PopupMenuLayout_ = NewOwned<TcxPopupMenuLayout>(this);
}

void TcxCustomImageProperties::Destroy() {
    PopupMenuLayout_.reset();
    TcxCustomEditProperties::Destroy();
}

void TcxCustomImageProperties::AssignSettings(const TcxCustomEditProperties& source) {
    TcxCustomEditProperties::AssignSettings(source);
    const auto* other = qobject_cast<const TcxCustomImageProperties*>(&source);
    if (!other)
        return;
    Caption_ = other->Caption_;
    Center_ = other->Center_;
    CustomFilter = other->CustomFilter;
    GraphicClass_ = other->GraphicClass_;
    GraphicTransparency_ = other->GraphicTransparency_;
    SetPopupMenuLayout(other->PopupMenuLayout());
    ShowFocusRect_ = other->ShowFocusRect_;
    Stretch_ = other->Stretch_;
    OnAssignPicture = other->OnAssignPicture;
    OnCustomClick = other->OnCustomClick;
}

// Forms

bool TcxCustomImageProperties::StoresProperty(const QByteArray& name) const {
    return (name != "GraphicClassName" || GraphicClass()) && TcxCustomEditProperties::StoresProperty(name);
}

void TcxCustomImageProperties::DefineProperties(TFormFiler& filer) {
    TcxCustomEditProperties::DefineProperties(filer);
    GraphicClass_.DefineEmptyName(filer, QStringLiteral("IsGraphicClassNameEmpty"),
                                  [this] { SetGraphicClass({}); });
}

void TcxCustomImageProperties::SetGraphicClassName(const QString& name) {
    if (GraphicClass_.SetName(name))
        NotifyChanged();
}

// Values

std::shared_ptr<const TPicture> TcxCustomImageProperties::PictureOf(const TVariant& value) const {
    return Decoded_.PictureOf(value, GraphicClass(), GraphicTransparency_);
}

QString TcxCustomImageProperties::DisplayTextOf(const TVariant& editValue, bool) const {
    return VarIsNull(editValue) ? QString() : Caption_;
}

TcxEditFeatures TcxCustomImageProperties::SupportedFeatures() const {
    return TcxCustomEditProperties::SupportedFeatures() | efWordWrap;
}

void TcxCustomImageProperties::CheckDisplayValue(TVariant&, QString&, bool&, TcxCustomEdit& edit) const {
    static_cast<TcxCustomImage&>(edit).ConfirmPicture();
}

ClassOf<TcxCustomEdit> TcxCustomImageProperties::EditControlClass() const {
    return ClassOf<TcxCustomEdit>::Of<TcxImage>();
}
