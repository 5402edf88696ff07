#include "DocumentPanels.h"
