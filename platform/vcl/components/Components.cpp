#include "Components.h"

#include "Exceptions.h"
#include "MessageQueue.h"
#include "Text.h"

#include <QRegularExpression>

#include <algorithm>

void TComponent::Create(TComponent* owner) {
    if (owner)
        owner->InsertComponent(this);
}

void TComponent::BeforeDestruction() {
    if (State_.testFlag(csDestroying))
        return;
    State_ |= csDestroying;
    // One component's BeforeDestruction may free others.
    for (const auto& component : std::vector<QPointer<TComponent>>(Components_.begin(), Components_.end()))
        if (component)
            component->BeforeDestruction();
}

void TComponent::Destroy() {
    // Forget may take more components off the list.
    while (!Notified_.empty()) {
        TComponent* other = Notified_.back();
        RemoveFreeNotification(other);
        other->Forget(this);
    }
    while (!Components_.empty()) {
        TComponent* component = Components_.back();
        RemoveComponent(component);
        Free(component);
    }
    if (Owner_)
        Owner_->RemoveComponent(this);
}

TComponent* TComponent::FindComponent(const QString& name) const {
    if (name.isEmpty())
        return nullptr;
    const auto found = std::find_if(Components_.begin(), Components_.end(), [&](const TComponent* component) {
        return SameName(component->Name_, name);
    });
    return found == Components_.end() ? nullptr : *found;
}

void TComponent::InsertComponent(TComponent* component) {
    if (FindComponent(component->Name_))
        throw EComponentError(QStringLiteral("A component named %1 already exists").arg(component->Name_));
    Components_.push_back(component);
    component->Owner_ = this;
    component->State_.setFlag(csDesigning, IsDesigning());
    Notification(component, TOperation::Insert);
}

void TComponent::RemoveComponent(TComponent* component) {
    Forget(component);
    // From the end, as mostly new components go.
    const auto found = std::find(Components_.rbegin(), Components_.rend(), component);
    if (found != Components_.rend())
        Components_.erase(std::next(found).base());
    component->Owner_ = nullptr;
}

void TComponent::SetName(const QString& name) {
    if (name == Name_)
        return;
    static const QRegularExpression identifier("^[A-Za-z_][A-Za-z0-9_]*$");
    if (!name.isEmpty() && !identifier.match(name).hasMatch())
        throw EComponentError(QStringLiteral("'%1' is not a valid component name").arg(name));
    const TComponent* same = Owner_ ? Owner_->FindComponent(name) : nullptr;
    if (same && same != this)
        throw EComponentError(QStringLiteral("A component named %1 already exists").arg(name));
    Name_ = name;
}

void TComponent::SetDesigning(bool designing) {
    State_.setFlag(csDesigning, designing);
    for (TComponent* component : Components_)
        component->SetDesigning(designing);
}

void TComponent::FreeNotification(TComponent* component) {
    if (!component || component == this ||
        std::find(Notified_.begin(), Notified_.end(), component) != Notified_.end())
        return;
    Notified_.push_back(component);
    component->Notified_.push_back(this);
}

void TComponent::RemoveFreeNotification(TComponent* component) {
    std::erase(Notified_, component);
    std::erase(component->Notified_, this);
}

void TComponent::Notification(TComponent* component, TOperation operation) {
    if (operation == TOperation::Insert)
        return;
    RemoveFreeNotification(component);
    if (IsDestroying())
        return; // Components_ go, too; those that need the notice have called FreeNotification
    for (size_t i = 0; i < Components_.size(); ++i) // a handler may remove some
        if (Components_[i] != component)
            Components_[i]->Forget(component);
}

void TComponent::Forget(TComponent* component) {
    DespiteErrors([&] { Notification(component, TOperation::Remove); });
}

void TComponent::Loaded() {
    State_ &= ~TComponentState(csLoading);
}

void TComponent::GetChildren(const std::function<void(TComponent*)>&, TComponent*) const {}

void TComponent::SetChildOrder(TComponent*, int) {}
