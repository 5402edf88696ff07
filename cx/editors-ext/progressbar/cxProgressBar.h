#pragma once

#include "cxEdit.h"
#include "cxEditOf.h"
#include "cxFlushEditStyle.h"
#include "cxProgressBarViews.h"

// Shows how far something has come. Only code moves it; on a form it never has the focus.
class TcxCustomProgressBar : public TcxCustomEdit {
    Q_OBJECT

public:
    using TcxCustomEdit::Create;
    void Create(TComponent* owner) override;

    double Position() const { return CurrentBarProperties()->PositionOf(EditValue()); }
    void SetPosition(double position);
    const TcxCustomProgressBarViewInfo& BarInfo() const {
        return static_cast<TcxCustomProgressBarViewInfo&>(EditViewInfo());
    }

    bool CanFocus() const override { return IsInplace() && TcxCustomEdit::CanFocus(); }
    void SyncDisplayWithEditValue() override { RefreshState(); }

protected:
    TcxCustomProgressBarProperties* CurrentBarProperties() const {
        return static_cast<TcxCustomProgressBarProperties*>(CurrentProperties());
    }
    Owned<TcxContainerStyle> CreateStyle() override { return NewOwned<TcxParentColorStyle>(this); }
    void HandlePropertiesChange() override;
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    bool TakesFocusOnClick() const override { return IsInplace(); }
    void Paint() override;
};

class TcxProgressBar : public TcxEditOf<TcxCustomProgressBar, TcxProgressBarProperties> {
    Q_OBJECT
    Q_PROPERTY(TcxProgressBarProperties* Properties READ PublishedProperties WRITE SetProperties)
    Q_PROPERTY(double Position READ Position WRITE SetPosition)

public:
    Q_INVOKABLE TcxProgressBar() = default;
};
