#include "cxCore.h"

#include "cxDropDownWindow.h"
#include "cxInnerListBox.h"
