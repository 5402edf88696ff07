#include "Components.h"
