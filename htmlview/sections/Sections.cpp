#include "Sections.h"
