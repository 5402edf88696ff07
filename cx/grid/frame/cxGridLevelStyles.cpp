#include "cxGridLevelStyles.h"

#include "cxGrid.h"

TcxGridLevel* TcxGridLevelStyles::Level() const {
    return qobject_cast<TcxGridLevel*>(Owner());
}

void TcxGridLevelStyles::Assign(const TPersistent* source) {
    TcxStyles::Assign(source);
    if (const auto* styles = qobject_cast<const TcxGridLevelStyles*>(source)) {
        SetTab(styles->Tab());
        SetTabsBackground(styles->TabsBackground());
        OnGetTabStyle = styles->OnGetTabStyle;
    }
}

void TcxGridLevelStyles::StyleChanged(int) {
    Level()->PostGridChange();
}

TcxViewParams TcxGridLevelStyles::TabParams(TcxGridLevel* tabLevel) const {
    const DestroyGuard guard(this);
    TcxStyle* style = nullptr;
    OnGetTabStyle(Level(), tabLevel, style);
    return guard.Fired() ? TcxViewParams() : GatherStyleAttributes(lsTab, style);
}

TcxViewParams TcxGridLevelStyles::DefaultAttributes(int index, const TcxStyleSubject* subject) const {
    TcxViewParams params = TcxStyles::DefaultAttributes(index, subject);
    const TcxCustomGrid* grid = Level()->Grid();
    if (!grid)
        return params;
    const TcxPainter painter = grid->PainterClass();
    params.Font = grid->Font();
    params.Color = index == lsTab ? painter->StdTabColor() : painter->StdTabsBackgroundColor();
    params.TextColor = painter->StdTabTextColor();
    return params;
}
