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

    void WndProc(TMessage& message) override;
    void DragDrop(QObject* source, int x, int y) override;
    TPopupMenu* PopupMenu() const override;

protected:
    void Destroy() override;
    void Notification(TComponent* component, TOperation operation) override;

    virtual void LookAndFeelUpdated();
    virtual void MirrorScrollBars();
    virtual void PointerEntered() {}
    virtual void PointerLeft();

    TcxCanvas& ListCanvas() { return *ListCanvas_; }

private:
    std::unique_ptr<TcxCanvas> ListCanvas_;
    Owned<TcxLookAndFeel> LookAndFeel_;
    TcxScrollBar* HMirrorBar_ = nullptr;
    TcxScrollBar* VMirrorBar_ = nullptr;
    TcxContainer* Container_ = nullptr;
    bool MirroringBars_ = false;
    int MirrorLock_ = 0;
};
