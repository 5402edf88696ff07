#include "StRandom.h"

#include <gtest/gtest.h>
