#include "ImageObjects.h"
