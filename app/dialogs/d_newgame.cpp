#include "d_newgame.h"

TdlgNewGame* dlgNewGame = nullptr;
