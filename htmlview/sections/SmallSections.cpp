#include "SmallSections.h"
