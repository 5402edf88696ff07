#pragma once

#include "DocumentRoot.h"

#include <QStringList>

// What a reader of a laid out document would miss: text and pictures that are cut by the edge of their cell,
// can't be scrolled to, or lie on each other. One line for each.
QStringList LayoutFaults(const TSectionList& document, TExtent size);
