#include "f_debug.h"

TfrmDebug* frmDebug = nullptr;
