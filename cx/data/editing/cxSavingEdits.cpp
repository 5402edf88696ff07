#include "cxSavingEdits.h"

#include "Guards.h"
#include "cxCustomDataController.h"

// The editor is asked first: what was typed after an attempt to save is known only there.
bool SaveEdited(TcxCustomDataController& controller) {
    return controller.IsGoing() || controller.OnlyReads() ||
           WhileAlive(
               &controller, [&] { controller.UpdateEditData(); }, [&] { controller.EnsureBrowseMode(); },
               [&] { controller.Editing().PostEditing(); });
}
