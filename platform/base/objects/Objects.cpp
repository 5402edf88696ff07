#include "Objects.h"

#include "Events.h"
#include "Exceptions.h"

#include <QPointer>

#include <algorithm>
#include <vector>

void TPersistent::Assign(const TPersistent* source) {
    if (source) {
        source->AssignTo(this);
        return;
    }
    throw EConvertError(
        QStringLiteral("Cannot assign a %1 to a %2.").arg(QLatin1String("nil"), metaObject()->className()));
}

void TPersistent::AssignTo(TPersistent* target) const {
    throw EConvertError(QStringLiteral("Cannot assign a %1 to a %2.")
                            .arg(metaObject()->className(), target->metaObject()->className()));
}

std::optional<bool> TPersistent::IsPropertySet(const QByteArray&) const {
    return {};
}

bool TPersistent::StoresProperty(const QByteArray& name) const {
    return IsPropertySet(name).value_or(true);
}

bool TPersistent::IsGoing() const {
    const TPersistent* owner = GetOwner();
    return IsBeingFreed() || (owner && owner->IsGoing());
}

const TPersistent* TPersistent::Whole() const {
    const TPersistent* owner = GetOwner();
    return owner ? owner->Whole() : nullptr;
}

namespace {

std::vector<const TPersistent*>& Asking() {
    static std::vector<const TPersistent*> objects;
    return objects;
}

bool IsAsking(const TPersistent* object) {
    const auto asks = [](const TPersistent* other) {
        return other && std::ranges::find(Asking(), other) != Asking().end();
    };
    return asks(object) || (object->GoesAfterHandlers() && asks(object->Whole()));
}

} // namespace

TAsking::TAsking(const TPersistent* object) {
    Asking().push_back(object);
}

TAsking::~TAsking() {
    Asking().pop_back();
}

void Free(TPersistent* object) {
    if (!object || object->Dying_)
        return;
    if (IsAsking(object))
        return FreeLater(object);
    object->Dying_ = true;
    object->BeforeDestruction();
    object->Gone_.Set();
    object->Destroy();
    delete object;
}

void FreeLater(TPersistent* object) {
    if (!object || object->IsBeingFreed())
        return;
    object->Leaving_ = true;
    object->Gone_.Set();
    ReleaseLater(object);
}

DestroyGuard::DestroyGuard(const TPersistent* object) {
    if (!object->Gone_.IsShared())
        object->Gone_ = TGoneFlag(object->IsBeingFreed());
    Gone_ = object->Gone_;
}

TTelling::TTelling(const QObject* sender)
    : Sender_(qobject_cast<const TPersistent*>(sender)), Whole_(Sender_ ? Sender_->Whole() : nullptr) {}

namespace {

using TWaitingObjects = std::vector<QPointer<TPersistent>>;

// One list for each message being handled, the innermost last; the first is for calls outside of any message.
std::vector<TWaitingObjects>& Waiting() {
    static std::vector<TWaitingObjects> lists(1);
    return lists;
}

// Freeing an object may add others to the list. One whose handler still runs (see TAsking) goes on waiting.
void FreeInnermost() {
    TWaitingObjects kept;
    while (!Waiting().back().empty()) {
        for (const auto& object : std::exchange(Waiting().back(), {}))
            if (object && IsAsking(object))
                kept.push_back(object);
            else
                Free(object);
    }
    Waiting().back() = std::move(kept);
}

} // namespace

void ReleaseLater(TPersistent* object) {
    if (!object || object->Dying_)
        return;
    Waiting().back().emplace_back(object);
    object->Detach();
}

TReleaseScope::TReleaseScope() {
    Waiting().emplace_back();
}

TReleaseScope::~TReleaseScope() {
    FreeInnermost();
    const TWaitingObjects kept = std::move(Waiting().back());
    Waiting().pop_back();
    Waiting().back().insert(Waiting().back().end(), kept.begin(), kept.end());
    if (Waiting().size() == 1)
        FreeInnermost();
}
