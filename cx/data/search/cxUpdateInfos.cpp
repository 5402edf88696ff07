#include "cxUpdateInfos.h"
