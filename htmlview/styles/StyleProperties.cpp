#include "StyleProperties.h"
