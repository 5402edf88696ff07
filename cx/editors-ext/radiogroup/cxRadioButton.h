#pragma once

#include "Buttons.h"
#include "cxDrawnButton.h"
#include "cxRadioPainting.h"

// A radio button in the look of this library. It is checked as soon as it has the focus.
class TcxRadioButton : public TcxDrawnButton<TRadioButton> {
    Q_OBJECT
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)
    Q_PROPERTY(bool ParentBackground READ ParentBackground WRITE SetParentBackground)
    Q_PROPERTY(TComponent* PopupMenu READ ContextMenu WRITE SetContextMenu)

public:
    Q_INVOKABLE TcxRadioButton() = default;
    void Create(TComponent* owner) override;

protected:
    virtual TcxPainter ActivePainter() const {
        return LookAndFeel()->ActivePainterClassFor(ThemeObjectBit(totButton));
    }
    virtual bool IsInplaceButton() const { return false; }
    virtual bool EngravesCaption() const { return !Enabled(); }

    void PaintItem(TCanvas& canvas, const TButtonState& state) override;
    void DoEnter() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void WMCaptureChanged(TMessage& message) override;

private:
    TcxButtonState StateToPaint(const TButtonState& state) const;
};
