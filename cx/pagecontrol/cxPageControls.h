#pragma once

// Start-up, after the library's core: makes page controls known to forms, and their painters to them.
void InitPageControls();
void DonePageControls();
