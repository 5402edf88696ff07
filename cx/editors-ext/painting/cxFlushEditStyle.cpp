#include "cxFlushEditStyle.h"

#include "WinControls.h"

void TcxParentColorStyle::RevertToDefaults() {
    const DestroyGuard guard(this);
    TcxEditStyle::RevertToDefaults();
    if (guard.Fired() || HasExplicitValue(svColor))
        return;
    if (IcxStyleOwner* owner = OwnerContainer())
        owner->StyledControl().SetParentColor(true);
}
