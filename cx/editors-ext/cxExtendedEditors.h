#pragma once

// Start-up, after InitEditors: makes the kinds of this library known too. It ends before DoneEditors.
void InitExtendedEditors();
void DoneExtendedEditors();
