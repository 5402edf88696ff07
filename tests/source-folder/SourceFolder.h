#pragma once

// The top folder of the work tree, for tests that read files from it.
extern const char* const SourceFolder;
