#include "StyleValues.h"

#include <QHash>

TAlignCode AlignmentFromName(const QString& name) {
    static const QHash<QString, TAlignCode> codes{
        {"top", acTop},       {"middle", acMiddle},     {"absmiddle", acMiddle},
        {"center", acMiddle}, {"baseline", acBaseline}, {"bottom", acBottom},
        {"left", acLeft},     {"right", acRight},       {"justify", acJustify}};
    return codes.value(name.toLower(), acNone);
}
