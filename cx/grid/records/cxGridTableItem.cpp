#include "cxGridTableItem.h"

#include "cxGridCustomTableView.h"
#include "cxTextEditProperties.h"

void TcxCustomGridTableItem::Create(TComponent* owner) {
    TComponent::Create(owner);
    Styles_ = MakeStyles();
    SetPropertiesClass(ClassOf<TcxTextEditProperties>::Of());
}

Owned<TcxCustomGridTableItemStyles> TcxCustomGridTableItem::MakeStyles() {
    return NewOwned<TcxCustomGridTableItemStyles>(this);
}

void TcxCustomGridTableItem::Destroy() {
    if (View_)
        View_->DiscardItem(this);
    TComponent::Destroy();
}

TComponent* TcxCustomGridTableItem::GetParentComponent() const {
    return View_;
}

void TcxCustomGridTableItem::SetParentComponent(TComponent* parent) {
    if (auto* view = qobject_cast<TcxCustomGridTableView*>(parent))
        view->AdoptItem(this);
}

int TcxCustomGridTableItem::Index() const {
    if (!View_)
        return -1;
    const auto& items = View_->Items();
    return int(std::find(items.begin(), items.end(), this) - items.begin());
}

void TcxCustomGridTableItem::NoteSizeChange() {
    if (View_)
        View_->PostSizeChange();
}

void TcxCustomGridTableItem::SetCaption(const QString& caption) {
    if (std::exchange(Caption_, caption) != caption)
        NoteSizeChange();
}

void TcxCustomGridTableItem::SetVisible(bool visible) {
    if (std::exchange(Visible_, visible) != visible)
        NoteSizeChange();
}

void TcxCustomGridTableItem::SetWidth(int width) {
    if (std::exchange(Width_, width) != width)
        NoteSizeChange();
}

void TcxCustomGridTableItem::SetProperties(const TcxCustomEditProperties* properties) {
    if (Properties_ && properties)
        Properties_->Assign(properties);
}

void TcxCustomGridTableItem::SetPropertiesClass(ClassOf<TcxCustomEditProperties> propertiesClass) {
    Properties_.reset(propertiesClass.New(this));
    Properties_->OnPropertiesChanged = [this](QObject*) { NoteSizeChange(); };
    NoteSizeChange();
}

TcxCustomEditProperties* TcxCustomGridTableItem::EffectiveProperties() const {
    return Properties_.get();
}
