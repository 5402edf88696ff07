#pragma once

// What a form tells all controls on it before it closes: what is being edited there is saved now. Who can't
// raises, and the form stays.
inline constexpr int CM_FORMCLOSING = 0xB101;

// The same for all forms, before the program ends. Dialogs are cancelled.
void SaveInputOfForms();
