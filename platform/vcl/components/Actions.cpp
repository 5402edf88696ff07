#include "Actions.h"

#include "Screen.h"

#include <QScopedValueRollback>

#include <algorithm>

namespace {

std::vector<QPointer<TCustomAction>> AllActions;

// Asks the focused control, then its parents.
bool OfferAction(TCustomAction& action, bool (TComponent::*offer)(TCustomAction&)) {
    for (TControl* control = Screen().ActiveControl(); control; control = control->Parent())
        if ((control->*offer)(action))
            return true;
    return false;
}

} // namespace

void UpdateActions() {
    const auto actions = AllActions; // handlers may make some and free others
    for (TCustomAction* action : actions)
        if (action && !action->Links_.empty())
            action->Update();
}

bool TComponent::ExecuteAction(TCustomAction& action) {
    const bool handled = action.HandlesTarget(this);
    if (handled)
        action.ExecuteTarget(this);
    return handled;
}

bool TComponent::UpdateAction(TCustomAction& action) {
    const bool handled = action.HandlesTarget(this);
    if (handled)
        action.UpdateTarget(this);
    return handled;
}

void TCustomAction::Create(TComponent* owner) {
    TComponent::Create(owner);
    AllActions.emplace_back(this);
}

void TCustomAction::Destroy() {
    std::erase(AllActions, this);
    while (!Links_.empty())
        Links_.back()->SetAction(nullptr);
    SetParentComponent(nullptr);
    TComponent::Destroy();
}

bool TCustomAction::HandlesTarget(TComponent*) const {
    return false;
}

bool TCustomAction::Execute() {
    const DestroyGuard guard(this);
    Update();
    if (guard.Fired() || !Enabled_)
        return false;
    if (!OnExecute)
        return OfferAction(*this, &TComponent::ExecuteAction);
    OnExecute(this);
    return true;
}

bool TCustomAction::Update() {
    if (!OnUpdate)
        return OfferAction(*this, &TComponent::UpdateAction);
    OnUpdate(this);
    return true;
}

bool TCustomAction::TellLinks(const char* property, const QVariant& value) {
    const DestroyGuard guard(this);
    for (TActionLink* link : std::vector(Links_)) {
        if (std::ranges::find(Links_, link) != Links_.end()) // setters may free some
            link->Follow(property, value);
        if (guard.Fired())
            return false;
    }
    return true;
}

TComponent* TCustomAction::GetParentComponent() const {
    return ActionList_;
}

void TCustomAction::SetParentComponent(TComponent* parent) {
    if (ActionList_)
        std::erase(ActionList_->Actions_, this);
    ActionList_ = qobject_cast<TActionList*>(parent);
    if (ActionList_)
        ActionList_->Actions_.push_back(this);
}

void TActionList::Destroy() {
    while (!Actions_.empty())
        Free(Actions_.back());
    TComponent::Destroy();
}

void TActionList::GetChildren(const std::function<void(TComponent*)>& visit, TComponent*) const {
    for (TCustomAction* action : Actions_)
        visit(action);
}

namespace {

// What actions share with their clients, and the values that count as none.
const std::pair<const char*, QVariant> SharedProperties[] = {
    {"Caption", QString()}, {"Checked", false}, {"Enabled", true},       {"HelpContext", 0},
    {"Hint", QString()},    {"ImageIndex", -1}, {"ShortCut", QString()}, {"Visible", true},
};

} // namespace

void TActionLink::SetAction(TCustomAction* action) {
    if (Action_)
        std::erase(Action_->Links_, this);
    Action_ = action;
    if (Action_)
        Action_->Links_.push_back(this);
}

void TActionLink::TakeValues(bool keepOwn) {
    const std::weak_ptr<bool> living = Following_;
    for (const auto& [name, none] : SharedProperties) {
        const QMetaProperty property = ClientProperty(name);
        if (!property.isValid())
            continue;
        const QVariant own = property.read(&Client_);
        if (!keepOwn || own == none || own == Client_.Name())
            SetValue(name, Action_->property(name));
        if (living.expired() || !Action_)
            return;
    }
}

QMetaProperty TActionLink::ClientProperty(QByteArray name) const {
    const QMetaObject* client = Client_.metaObject();
    if (name == "Checked" && client->indexOfProperty(name) < 0)
        name = "Down"; // of a button that stays pressed
    return client->property(client->indexOfProperty(name));
}

void TActionLink::Follow(const QByteArray& property, const QVariant& value) {
    if (ClientProperty(property).isValid() && IsLinked(property))
        SetValue(property, value);
}

bool TActionLink::IsLinked(const QByteArray& property) const {
    return ClientProperty(property).read(&Client_) == Action_->property(property);
}

void TActionLink::SetValue(const QByteArray& property, const QVariant& value) {
    const std::shared_ptr<bool> state = Following_;
    const QScopedValueRollback following(*state, true);
    ClientProperty(property).write(&Client_, value);
}
