#pragma once

#include "cxButtonGroupViews.h"

// A group box with a button for each item of its properties. The buttons are controls of their own. One of
// them has the focus for the group, and arrow keys move it. One is the group's tab stop.
class TcxCustomButtonGroup : public TcxCustomGroupBox {
    Q_OBJECT

public:
    using TcxCustomGroupBox::Create;
    void Create(TComponent* owner) override;

    int ButtonIndexAt(TPoint point) const { return EditViewInfo().ButtonAt(point); } // -1: none
    int FocusedButtonIndex() const;
    int IndexOfButton(const TComponent* button) const;

    bool Focused() const override;
    void GetTabOrderList(std::vector<TWinControl*>& list) const override;
    void GetChildren(const std::function<void(TComponent*)>&, TComponent*) const override {} // not for a form
    void SetDragMode(TDragMode mode) override;
    void ActivateInplaceByMouse(TShiftState shift, TPoint point,
                                std::shared_ptr<TcxCustomEditData>& editData) override;

protected:
    virtual TWinControl* CreateButton() = 0;        // owned by the group
    virtual void UpdateButtons();                   // after a change of the items, or of what they all share
    virtual int ChosenButton() const { return -1; } // the focus comes to it first; -1: none
    virtual void ButtonReached(int) {}              // by an arrow key
    void UpdateTabStop();
    void ButtonFocusSwitched(HWND other); // the window that had the focus, or gets it now

    TcxCustomButtonGroupProperties& GroupProperties() const {
        return *static_cast<TcxCustomButtonGroupProperties*>(CurrentProperties());
    }
    const std::vector<TWinControl*>& Buttons() const { return Buttons_; }

    void Notification(TComponent* component, TOperation operation) override;
    bool OwnsInnerControl(const TControl* control) const override;
    void HandlePropertiesChange() override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    bool RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                          bool isMouseEvent) override;
    void AfterEnabledChange() override;
    void AfterCursorChange() override;
    void ParentBackgroundToggled() override;
    void WMSetFocus(TMessage& message) override;

private:
    int TabStopButton() const;
    void InitButton(TWinControl& button);
    void ForgetButton(int index);
    void MatchButtons();
    void PlaceButtons();
    bool MoveFocusByKey(int key);

    std::vector<TWinControl*> Buttons_;                     // by item
    std::vector<const TcxButtonGroupItem*> ItemsOfButtons_; // only for comparing: they may be freed
};
