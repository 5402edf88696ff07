#include "cxGrids.h"

#include "cxCustomFilterControl.h"
#include "cxFilterEditKinds.h"
#include "cxGrid.h"
#include "cxGridCustomView.h"

#include "StandardControls.h"

void InitGrids() {
    RegisterClasses<TcxGrid, TcxGridLevel, TcxStyle, TcxStyleRepository, TcxFilterControl>();
    RegisterStandardControls(); // of which the filter dialogs are made
    RegisterFilterEditHelpers();
}

void DoneGrids() {
    GlobalFilterEditHelpers() = {};
}
