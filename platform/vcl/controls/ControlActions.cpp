#include "Actions.h"
#include "Controls.h"

TCustomAction* TControl::Action() const {
    return ActionLink_ ? ActionLink_->Action() : nullptr;
}

void TControl::SetAction(TCustomAction* action) {
    if (!action) {
        ActionLink_.reset();
        return;
    }
    if (!ActionLink_)
        ActionLink_ = CreateActionLink();
    ActionLink_->SetAction(action);
    ActionChange(*action, /*keepOwn*/ action->IsLoading());
}

std::unique_ptr<TActionLink> TControl::CreateActionLink() {
    return std::make_unique<TActionLink>(*this);
}

void TControl::ActionChange(TCustomAction&, bool keepOwn) {
    ActionLink_->TakeValues(keepOwn);
}
