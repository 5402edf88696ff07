#include "cxSavingEdits.h"

#include "Guards.h"
#include "cxCustomDataController.h"

// Takes the editor's value first: after a failed attempt to save, only the editor has what was typed since.
bool SaveEdited(TcxCustomDataController& controller) {
    return controller.IsGoing() || controller.OnlyReads() ||
           WhileAlive(
               &controller, [&] { controller.UpdateEditData(); }, [&] { controller.EnsureBrowseMode(); },
               [&] { controller.Editing().PostEditing(); });
}
