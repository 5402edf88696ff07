#include "Lengths.h"
