#include "VisualStyles.h"

static IVisualStyles* currentStyles = nullptr;

IVisualStyles* VisualStyles() {
    return currentStyles;
}

void SetVisualStyles(IVisualStyles* styles) {
    currentStyles = styles;
}
