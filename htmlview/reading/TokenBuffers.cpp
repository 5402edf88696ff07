#include "TokenBuffers.h"
