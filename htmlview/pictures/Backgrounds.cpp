#include "Backgrounds.h"
