#include "DocumentForms.h"
