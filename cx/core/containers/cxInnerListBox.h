#pragma once

#include "ListBoxes.h"
#include "cxContainer.h"

// A list box inside a container: the container gets its keys, mouse and drags, and its system scroll bars lie
// under ones that the look-and-feel draws.
class TcxCustomInnerListBox : public TListBox {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;

    TcxContainer* Container() const { return Container_; }
    void SetContainer(TcxContainer* container) { Container_ = container; }
    TcxLookAndFeel* LookAndFeel() const { return LookAndFeel_.get(); }
    TcxScrollBar* HMirrorBar() const { return HMirrorBar_; }
    TcxScrollBar* VMirrorBar() const { return VMirrorBar_; }

    void DragDrop(QObject* source, int x, int y) override;

protected:
    void Destroy() override;
    void Notification(TComponent* component, TOperation operation) override;

    virtual void LookAndFeelUpdated() { Invalidate(); }
    virtual void MirrorScrollBars();

    TcxCanvas& ListCanvas() { return *ListCanvas_; }

    void Click() override;
    void DblClick() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void MouseMove(TShiftState shift, int x, int y) override;
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void BeginAutoDrag() override {} // the container is dragged
    void DragOver(QObject* source, int x, int y, TDragState state, bool& accept) override;
    void KeyDown(int& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void KeyUp(int& key, TShiftState shift) override;
    void ViewChanged() override;
    void WndProc(TMessage& message) override;
    void CMEnabledChanged(TMessage& message) override;
    void CMVisibleChanged(TMessage& message) override;
    void WMContextMenu(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;
    void WMLButtonDown(TMessage& message) override;
    void WMSetFocus(TMessage& message) override;
    void WMWindowPosChanged(TMessage& message) override;

private:
    TcxScrollBar* MakeBar(TScrollBarKind kind);

    std::unique_ptr<TcxCanvas> ListCanvas_;
    Owned<TcxLookAndFeel> LookAndFeel_;
    TcxScrollBar* HMirrorBar_ = nullptr;
    TcxScrollBar* VMirrorBar_ = nullptr;
    TcxContainer* Container_ = nullptr;
    bool MirroringBars_ = false;
};
