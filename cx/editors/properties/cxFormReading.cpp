#include "cxFormReading.h"

const TComponent* NearestComponent(const TPersistent* object) {
    while (object && !qobject_cast<const TComponent*>(object))
        object = object->GetOwner();
    return static_cast<const TComponent*>(object);
}

bool IsBeingRead(const TPersistent* object) {
    const TComponent* component = NearestComponent(object);
    return component && component->IsLoading();
}
