#pragma once

// Makes the standard controls, actions, menus, timers and dialogs known to the form reader.
void RegisterStandardControls();
