#include "FontRuns.h"
