#include "HtmlGif1.h"
