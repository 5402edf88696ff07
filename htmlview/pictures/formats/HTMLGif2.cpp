#include "HTMLGif2.h"
