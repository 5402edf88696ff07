#include "FloatingObjects.h"

void TFloatingObj::TakeAlign(const QString& name) {
    static constexpr std::pair<const char*, TAlignCode> codes[] = {
        {"top", acTop}, {"middle", acMiddle}, {"absmiddle", acMiddle}, {"left", acLeft}, {"right", acRight}};
    for (const auto& [known, code] : codes)
        if (name.trimmed().compare(QLatin1String(known), Qt::CaseInsensitive) == 0)
            ObjAlign = code;
}
