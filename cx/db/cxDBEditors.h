#pragma once

// Makes the editors that work on datasets known, and those that fields get when nobody has chosen others.
// After InitExtendedEditors.
void InitDBEditors();
void DoneDBEditors();
