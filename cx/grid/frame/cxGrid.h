#pragma once

#include "cxControls.h"
#include "cxGridLevel.h"

class TcxCustomGridView;

// Shows views of records, each in a level.
//
// Whoever changes something that is seen leaves a note at the view. The first note posts one message; the
// grid then lays out, from the top down, all views that have notes. Posted messages come before input and
// painting, so nobody sees or hits what is out of date.
class TcxCustomGrid : public TcxControl {
    Q_OBJECT
    Q_PROPERTY(TcxLookAndFeel* LookAndFeel READ LookAndFeel WRITE SetLookAndFeel)

public:
    void Create(TComponent* owner) override;
    void Loaded() override;

    const std::vector<TcxCustomGridView*>& Views() const { return Views_; }
    void AttachChildComponent(TcxControlChildComponent* component) override;
    void DetachChildComponent(TcxControlChildComponent* component) override;
    void GetChildren(const std::function<void(TComponent*)>& visit, TComponent* root) const override;

    TcxGridLevel* RootLevel() const { return RootLevel_.get(); }
    TcxGridLevel* ActiveLevel() const { return ActiveLevel_; }
    void SetActiveLevel(TcxGridLevel* level);
    TcxCustomGridView* ActiveView() const;
    TcxCustomGridView* FocusedView() const { return FocusedView_; }
    void MoveFocusToView(TcxCustomGridView* view) { FocusedView_ = view; }

    // Changes
    void LockChanges() { ++ChangeLockCount_; } // holds the pass back
    void UnlockApplyingChanges();
    void RequestPass();
    void RunPass();
    void PostGridLayoutChange();

    bool AcceptsFocus() const override { return false; } // its views do
    void GeometryChanged() override;
    void WndProc(TMessage& message) override;

protected:
    void CreateWnd() override;
    void BeforeDestruction() override;
    void Destroy() override;
    void Paint() override;

private:
    void PlaceActiveView();

    std::vector<TcxCustomGridView*> Views_;
    Owned<TcxGridLevel> RootLevel_;
    QPointer<TcxGridLevel> ActiveLevel_;
    QPointer<TcxCustomGridView> FocusedView_;
    int ChangeLockCount_ = 0;
    bool LayoutChanged_ = true;
    bool PassPosted_ = false;
    bool InPass_ = false;
};

class TcxGrid : public TcxCustomGrid {
    Q_OBJECT

public:
    Q_INVOKABLE TcxGrid() = default;
};
