#include "Startup.h"

#include "Program.h"
#include "Resources.h"
#include "StandardControls.h"

#include <QVersionNumber>

namespace {

TVersionBlock ProgramVersion() {
    const QString text = QStringLiteral(PROGRAM_VERSION);
    quint64 number = 0;
    for (const int segment : QVersionNumber::fromString(text).segments())
        number = number << 16 | quint16(segment);

    TVersionBlock block;
    block.FileVersion = number;
    block.ProductVersion = number;
    block.Texts = {{"FileDescription", "Vadov Iver'id"},
                   {"FileVersion", text},
                   {"InternalName", "tovrin"},
                   {"ProductName", "Vantrel Vadov Iver'id"},
                   {"ProductVersion", text}};
    return block;
}

} // namespace

void InitApp() {
    InitResources();
    SetVersionBlock(ProgramVersion());
    RegisterStandardControls();
}
