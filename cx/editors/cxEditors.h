#pragma once

// Call InitEditors once the library's core is there: it registers the editors for hosts and forms.
// DoneEditors frees what they share.
void InitEditors();
void DoneEditors();
