#include "cxDataBinding.h"

void TcxCustomDataBinding::Create(TPersistent* owner, int kind) {
    TPersistent::Create();
    Owner_ = owner;
    Kind_ = kind;
}

// Calls a copy: the handler may free the binding, and itself with it.
static void Call(const std::function<void()>& handler) {
    if (const auto called = handler)
        called();
}

void TcxCustomDataBinding::SignalDataChange() {
    Call(DataChange);
}

void TcxCustomDataBinding::SignalStateChange() {
    Call(StateChange);
}

void TcxCustomDataBinding::SignalUpdateData() {
    Call(UpdateData);
}

bool TcxCustomDataBinding::HandleActionExecute(TCustomAction&) {
    return false;
}

bool TcxCustomDataBinding::HandleActionUpdate(TCustomAction&) {
    return false;
}

TVariant TcxCustomDataBinding::ReadStoredValue(int, bool) const {
    return TVariant::Null();
}

void TcxCustomDataBinding::WriteStoredValue(int, const TVariant&) {}
