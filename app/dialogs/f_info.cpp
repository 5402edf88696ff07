#include "f_info.h"

TfrmInfo* frmInfo = nullptr;
