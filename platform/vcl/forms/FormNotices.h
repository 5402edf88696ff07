#pragma once

// Sent to all controls on a form before it closes, so that they save what is being edited. A control that
// can't save raises, and the form stays open.
inline constexpr int CM_FORMCLOSING = 0xB101;

// Sends CM_FORMCLOSING to all forms before the program ends, except modal dialogs: these are cancelled.
void SaveInputOfForms();
