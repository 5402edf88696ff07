#pragma once

#include "Desktop.h"
#include "Input.h"

#include <QWidget>

#include <functional>

// Makes the actions of a menu or a menu bar fit the items. An open menu stays open.
void FillMenu(QWidget& menu, const std::vector<TMenuEntry>& items, const std::function<void(int)>& choose);

// What the user has typed since he opened the menu chooses from it, however busy the program was. Answers the
// keys that came after his choice.
std::vector<TKeyInput> TypeIntoMenu(std::vector<TKeyInput> keys);
