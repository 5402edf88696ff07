#include "Resources.h"

#include <QtGlobal>

void InitResources() {
    Q_INIT_RESOURCE(tovrin);
}
