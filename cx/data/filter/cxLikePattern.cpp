#include "cxLikePattern.h"
