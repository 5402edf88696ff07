#include "cxPageControls.h"

#include "cxPCButtonPainters.h"
#include "cxPCFlatPainter.h"
#include "cxPCTabsPainter.h"
#include "cxPageControl.h"

void InitPageControls() {
    RegisterClasses<TcxPageControl, TcxTabSheet>();
    for (const TcxPCPainterClass* type : {&TcxPCTabsPainter::Kind, &TcxPCButtonsPainter::Kind,
                                          &TcxPCFlatButtonsPainter::Kind, &TcxPCFlatPainter::Kind})
        PaintersFactory().RegisterPCPainterClass(*type);
}

void DonePageControls() {
    PaintersFactory() = {};
}
