#include "FormControls.h"
