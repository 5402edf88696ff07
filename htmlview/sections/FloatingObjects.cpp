#include "FloatingObjects.h"
