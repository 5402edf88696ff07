#include "DocumentImages.h"
