#pragma once

// Makes the standard controls, menus, timers and dialogs known to the form reader.
void RegisterStandardControls();
