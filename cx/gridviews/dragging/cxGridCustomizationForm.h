#pragma once

#include "Forms.h"
#include "ListBoxes.h"
#include "PageControls.h"
#include "Timers.h"
#include "cxGridHitTest.h"

class TcxGridTableView;

// The captions of things that are hidden, shown as headers. Each can be dragged into the view.
class TcxCustomGridTableItemsListBox : public TCustomListBox {
    Q_OBJECT

public:
    using TCustomListBox::Create;
    void Create(TWinControl* parent, TcxGridTableView* view);

    virtual void RefreshItems();
    TRect PressedItemBounds() const { return PressedBounds_; } // on the screen: of the last drag

protected:
    TcxGridTableView& View() const { return *View_; }
    virtual void FillItems() = 0;
    virtual TcxGridHitTest MakeHitTest(int item) const = 0; // as if it had been pressed in the view

    void DrawItem(int index, const TRect& rect, TOwnerDrawState state) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(int& key, TShiftState shift) override;
    void WMCancelMode(TMessage& message) override;
    void WMNCPaint(TMessage& message) override;

private:
    void StartDrag();

    TcxGridTableView* View_ = nullptr;
    int PressedItem_ = -1;
    TPoint Press_;
    TRect PressedBounds_;
};

class TcxGridTableColumnsListBox : public TcxCustomGridTableItemsListBox {
    Q_OBJECT

protected:
    void FillItems() override;
    TcxGridHitTest MakeHitTest(int item) const override;
};

// A small window with what the user may drag into a view. It closes with the view.
class TcxGridTableCustomizationForm : public TForm {
    Q_OBJECT

public:
    using TForm::Create;
    virtual void Create(TcxGridTableView* view);

    virtual void RefreshLists();
    void ShowColumns();
    bool CanFocus() const override { return Enabled(); } // though it never counts as shown
    bool Covers(TPoint screenPoint);
    virtual TRect PressedItemBounds(TcxGridHitCode kind) const; // on the screen

protected:
    void Destroy() override;
    void Detach() override;
    void DoClose(TCloseAction& action) override;

    TcxGridTableView& View() const { return *View_; }
    virtual void CreatePages();
    TPageControl* Pages() const { return Pages_; }
    TTabSheet* AddPage(const QString& caption, bool isVisible, TcxCustomGridTableItemsListBox* list);
    void ActivatePage(TTabSheet* page); // if it has a tab

private:
    void FollowView();

    TcxGridTableView* View_ = nullptr;
    TPageControl* Pages_ = nullptr; // the parts are children
    TTabSheet* ColumnsPage_ = nullptr;
    TcxCustomGridTableItemsListBox* Columns_ = nullptr;
    Owned<TTimer> Timer_;
};
