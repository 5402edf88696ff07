#include "cxSavingEdits.h"

#include "Guards.h"
#include "cxCustomDataController.h"

bool SaveEdited(TcxCustomDataController& controller) {
    return WhileAlive(
        &controller, [&] { controller.EnsureBrowseMode(); }, [&] { controller.Editing().PostEditing(); });
}
