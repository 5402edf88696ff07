#include "StRandom.h"
