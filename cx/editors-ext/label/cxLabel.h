#pragma once

#include "cxEdit.h"
#include "cxEditOf.h"
#include "cxFlushEditStyle.h"
#include "cxLabelViews.h"

// Shows its value as a text. On a form its accelerator focuses another control; it never has the focus
// itself.
class TcxCustomLabel : public TcxCustomEdit {
    Q_OBJECT

public:
    using TcxCustomEdit::Create;
    void Create(TComponent* owner) override;

    TWinControl* FocusControl() const { return FocusControl_; }
    void SetFocusControl(TWinControl* control);

    bool CanFocus() const override { return IsInplace() && TcxCustomEdit::CanFocus(); }
    QString DisplayText() const override { return Text(); }
    void SyncDisplayWithEditValue() override;

protected:
    TcxCustomLabelProperties* CurrentLabelProperties() const {
        return static_cast<TcxCustomLabelProperties*>(CurrentProperties());
    }
    Owned<TcxContainerStyle> CreateStyle() override { return NewOwned<TcxFlushEditStyle>(this); }
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    void HandlePropertiesChange() override;
    bool TakesFocusOnClick() const override { return IsInplace(); }
    TcxEditLimits MeasureConstraints() const override;
    bool CanAutoSize(int& width, int& height) override;
    bool BeginsAtRight() const override { return TextDirection().IsMirrored; }
    bool CanResize(int& width, int& height) override;
    void AfterTextChange() override;
    void DoSetEditValue(const TVariant& value) override;
    void Notification(TComponent* component, TOperation operation) override;
    void Paint() override;
    void Resize() override;
    void CMDialogChar(TMessage& message) override;
    void WMLButtonUp(TMessage& message) override;
    void WMWindowPosChanged(TMessage& message) override;

private:
    bool IsTransparent() const { return !IsInplace() && CurrentLabelProperties()->Transparent(); }
    void PaintWhatLiesBehind();
    void PaintThrough(const QPointer<TWinControl>& sibling);
    void ShowText();

    TWinControl* FocusControl_ = nullptr;
    bool TakingValue_ = false;
};

class TcxLabel : public TcxEditOf<TcxCustomLabel, TcxLabelProperties> {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Text WRITE SetText)
    Q_PROPERTY(TWinControl* FocusControl READ FocusControl WRITE SetFocusControl)
    Q_PROPERTY(TcxLabelProperties* Properties READ PublishedProperties WRITE SetProperties)

public:
    Q_INVOKABLE TcxLabel() = default;
};
