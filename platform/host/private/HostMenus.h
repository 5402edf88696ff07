#pragma once

#include "Desktop.h"
#include "Input.h"

#include <QWidget>

#include <functional>

// Makes the actions of a menu or a menu bar fit the items. An open menu stays open.
void FillMenu(QWidget& menu, const std::vector<TMenuEntry>& items, const std::function<void(int)>& choose);

// Sends the open menu the keys typed since the user opened it. Answers those that came after his choice.
std::vector<TKeyInput> TypeIntoMenu(std::vector<TKeyInput> keys);
