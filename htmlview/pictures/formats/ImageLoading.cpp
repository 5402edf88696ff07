#include "ImageLoading.h"
