#include "cxGrids.h"

#include "cxFilterEditKinds.h"
#include "cxGrid.h"
#include "cxGridCustomView.h"

void InitGrids() {
    RegisterClasses<TcxGrid, TcxGridLevel, TcxStyle, TcxStyleRepository>();
    RegisterFilterEditHelpers();
}

void DoneGrids() {
    GlobalFilterEditHelpers() = {};
}
