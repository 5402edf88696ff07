#include "cxVariants.h"
