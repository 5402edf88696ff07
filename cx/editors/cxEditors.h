#pragma once

// Start-up, after the library's core: makes the kinds of editors known, to hosts and to forms, and lets the
// texts of filters be replaced as all others are. The end frees what belongs to the program.
void InitEditors();
void DoneEditors();
