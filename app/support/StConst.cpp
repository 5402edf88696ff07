#include "StConst.h"

QString StMessage(int code) {
    switch (code) {
    case stscFileOpen:
        return QStringLiteral("Error opening file");
    case stscNoVerInfo:
        return QStringLiteral("File does not contain version info");
    case stscVerInfoFail:
        return QStringLiteral("Unable to read version info");
    case stscBadVerInfoKey:
        return QStringLiteral("The specified key cannnot be found in version info");
    default:
        return {};
    }
}
