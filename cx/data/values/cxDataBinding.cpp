#include "cxDataBinding.h"
