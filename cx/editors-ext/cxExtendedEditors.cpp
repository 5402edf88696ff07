#include "cxExtendedEditors.h"

void InitExtendedEditors() {}

void DoneExtendedEditors() {}
