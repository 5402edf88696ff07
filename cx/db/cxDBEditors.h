#pragma once

// Registers the editors that work on datasets, and the default editors of fields. Call it after
// InitExtendedEditors.
void InitDBEditors();
void DoneDBEditors();
