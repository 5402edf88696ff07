#pragma once

#include "Desktop.h"

#include <QWidget>

#include <functional>

// Makes the actions of a menu or a menu bar fit the items. An open menu stays open.
void FillMenu(QWidget& menu, const std::vector<TMenuEntry>& items, const std::function<void(int)>& choose);
