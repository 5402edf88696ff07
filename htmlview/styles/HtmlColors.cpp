#include "HtmlColors.h"
