#include "cxGrids.h"

#include "cxCustomFilterControl.h"
#include "cxFilterEditKinds.h"
#include "cxGrid.h"
#include "cxGridCustomView.h"

void InitGrids() {
    RegisterClasses<TcxGrid, TcxGridLevel, TcxStyle, TcxStyleRepository, TcxFilterControl>();
    RegisterFilterEditHelpers();
}

void DoneGrids() {
    GlobalFilterEditHelpers() = {};
}
