#include "Objects.h"

#include "Asking.h"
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

namespace {

std::vector<const TPersistent*>& Asking() {
    static std::vector<const TPersistent*> objects;
    return objects;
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
    if (std::ranges::find(Asking(), object) != Asking().end())
        return ReleaseLater(object);
    object->Dying_ = true;
    object->BeforeDestruction();
    if (object->Gone_)
        *object->Gone_ = true;
    object->Destroy();
    delete object;
}

DestroyGuard::DestroyGuard(const TPersistent* object) {
    if (!object->Gone_)
        object->Gone_ = std::make_shared<bool>(object->Dying_);
    Gone_ = object->Gone_;
}

namespace {

using TWaitingObjects = std::vector<QPointer<TPersistent>>;

// One list for each message being handled, the innermost last; the first is for calls outside of any message.
std::vector<TWaitingObjects>& Waiting() {
    static std::vector<TWaitingObjects> lists(1);
    return lists;
}

// Freeing one may release others.
void FreeInnermost() {
    while (!Waiting().back().empty()) {
        for (const auto& object : std::exchange(Waiting().back(), {}))
            Free(object);
    }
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
    Waiting().pop_back();
    if (Waiting().size() == 1)
        FreeInnermost();
}
