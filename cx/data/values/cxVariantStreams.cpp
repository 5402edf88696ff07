#include "cxVariantStreams.h"
