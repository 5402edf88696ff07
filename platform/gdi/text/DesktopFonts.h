#pragma once

#include "Fonts.h"

#include <QFont>

QFont ToQFont(const TFont& font); // for what the desktop draws itself, such as menus
