#include "StyleValues.h"
