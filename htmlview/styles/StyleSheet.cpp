#include "StyleSheet.h"
