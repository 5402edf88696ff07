#pragma once

#include "cxNavigator.h"

class TcxCustomGridTableView;

// The navigator beside the horizontal scroll bar of a view of records.
class TcxGridNavigator : public IcxNavigator {
public:
    explicit TcxGridNavigator(TcxCustomGridTableView& view);

    TcxNavigatorControlButtons& Buttons() const { return *Buttons_; }
    TRect ButtonBounds(TcxNavigatorButtonIndex index) const { return Row_.ButtonBounds(index); }
    int Width() const; // with the distance to the scroll bar; 0: it isn't shown
    void Place();      // where the view's picture has it
    void Paint(TcxCanvas& canvas);
    void UpdateEnabledStates() { Row_.UpdateEnabledStates(); }

    // What happens in the view's site. A release may free the view.
    void MouseDown(TPoint point) { Row_.MouseDown(point); }
    void MouseMove(TPoint point);
    void MouseUp(TPoint point) { Row_.MouseUp(point); }
    void MouseLeave() { Row_.MouseLeave(); }

    bool IsBOF() const override;
    bool IsEOF() const override;
    bool CanInsert() const override;
    bool CanDelete() const override;
    bool CanEdit() const override;
    bool IsEditing() const override;
    bool IsBookmarkAvailable() const override;
    void DoAction(TcxNavigatorButtonIndex button) override;

private:
    void Perform(TcxNavigatorButtonIndex button);

    TcxCustomGridTableView& View_;
    Owned<TcxNavigatorControlButtons> Buttons_;
    TcxNavigator Row_;
};
