#include "Readhtml.h"
