#include "TextSection.h"
