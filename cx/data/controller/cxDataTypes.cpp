#include "cxDataTypes.h"

#include "ResourceStrings.h"

void RaiseDataControllerError(const char* message) {
    throw EcxInvalidDataControllerOperation(ResolveResourceString(QString::fromLatin1(message)));
}
