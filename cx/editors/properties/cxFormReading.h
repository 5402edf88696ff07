#pragma once

#include "Components.h"

// The component that an object is a part of, or is itself.
const TComponent* NearestComponent(const TPersistent* object);

// Whether that component is being read from a form. Its settings then come one by one, so none is refused for
// the sake of another.
bool IsBeingRead(const TPersistent* object);
