#pragma once

// The tests of all kinds of editors run in the program of each library that has some. This makes its kinds
// known, after those of the libraries before it, and ends them.
void InitOwnKinds();
void DoneOwnKinds();
