#include "cxDataTypes.h"

void RaiseDataControllerError(const char* message) {
    throw EcxInvalidDataControllerOperation(QString::fromLatin1(message));
}
