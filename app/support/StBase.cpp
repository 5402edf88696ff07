#include "StBase.h"

#include "StConst.h"

EStException::EStException(int code) : Exception(StMessage(code)), Code_(code) {}
