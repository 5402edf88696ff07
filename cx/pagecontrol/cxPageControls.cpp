#include "cxPageControls.h"

#include "cxPCPaintersFactory.h"
#include "cxPageControl.h"

void InitPageControls() {
    RegisterClasses<TcxPageControl, TcxTabSheet>();
}

void DonePageControls() {
    PaintersFactory() = {};
}
