#include "BlockKinds.h"
