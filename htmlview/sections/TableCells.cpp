#include "TableCells.h"
