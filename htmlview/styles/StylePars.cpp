#include "StylePars.h"
