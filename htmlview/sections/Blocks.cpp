#include "Blocks.h"
