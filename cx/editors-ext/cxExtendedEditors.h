#pragma once

// InitExtendedEditors registers the editors of this library, after InitEditors. Call DoneExtendedEditors
// before DoneEditors.
void InitExtendedEditors();
void DoneExtendedEditors();
