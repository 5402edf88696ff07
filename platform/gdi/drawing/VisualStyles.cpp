#include "VisualStyles.h"

#include <utility>

static IVisualStyles* currentStyles = nullptr;
static void (*listener)() = nullptr;

IVisualStyles* VisualStyles() {
    return currentStyles;
}

void SetVisualStyles(IVisualStyles* styles) {
    if (std::exchange(currentStyles, styles) != styles && listener)
        listener();
}

void SetVisualStylesListener(void (*newListener)()) {
    listener = newListener;
}
