#include "VisitedLinks.h"
