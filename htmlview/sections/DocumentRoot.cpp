#include "DocumentRoot.h"
