#include "cxGrids.h"

#include "cxGrid.h"
#include "cxGridCustomView.h"

void InitGrids() {
    RegisterClasses<TcxGrid, TcxGridLevel, TcxStyle, TcxStyleRepository>();
}
