#pragma once

#include "cxStyles.h"

class TcxGridLevel;

using TcxGridLevelGetTabStyleEvent = TEvent<TcxGridLevel*, TcxGridLevel* /*of the tab*/, TcxStyle*&>;

// The styles of the tabs of a level's children.
class TcxGridLevelStyles : public TcxStyles {
    Q_OBJECT
    Q_PROPERTY(TcxStyle* Tab READ Tab WRITE SetTab)
    Q_PROPERTY(TcxStyle* TabsBackground READ TabsBackground WRITE SetTabsBackground)
    Q_PROPERTY(TcxGridLevelGetTabStyleEvent OnGetTabStyle MEMBER OnGetTabStyle)

public:
    enum { lsTab, lsTabsBackground };

    void Assign(const TPersistent* source) override;

    TcxStyle* Tab() const { return StyleAtIndex(lsTab); }
    void SetTab(TcxStyle* style) { SetStyleAtIndex(lsTab, style); }
    TcxStyle* TabsBackground() const { return StyleAtIndex(lsTabsBackground); }
    void SetTabsBackground(TcxStyle* style) { SetStyleAtIndex(lsTabsBackground, style); }

    TcxViewParams TabParams(TcxGridLevel* tabLevel) const;
    TcxViewParams TabsBackgroundParams() const { return GatherStyleAttributes(lsTabsBackground); }

    TcxGridLevelGetTabStyleEvent OnGetTabStyle;

protected:
    void StyleChanged(int index) override;
    TcxViewParams DefaultAttributes(int index, const TcxStyleSubject* subject) const override;

private:
    TcxGridLevel* Level() const;
};
