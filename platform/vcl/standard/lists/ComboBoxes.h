#pragma once

#include "ListBoxes.h"

class TDropDownList;

// Shows the chosen item of a list that drops down. Choosing another one is a click.
class TComboBox : public TBorderedControl {
    Q_OBJECT
    Q_PROPERTY(int DropDownCount MEMBER DropDownCount)
    Q_PROPERTY(bool Sorted READ Sorted WRITE SetSorted)
    Q_PROPERTY(TStrings* Items READ Items WRITE SetItems)
    Q_PROPERTY(int ItemIndex READ ItemIndex WRITE SetItemIndex)

public:
    Q_INVOKABLE TComboBox() = default;
    void Create(TComponent* owner) override;

    TStrings* Items() const { return List_->Items(); }
    void SetItems(const TStrings* items) { List_->SetItems(items); }
    int ItemIndex() const { return List_->ItemIndex(); } // -1: none
    void SetItemIndex(int index) { List_->SetItemIndex(index); }
    QString Text() const override; // of the chosen item
    void SetText(const QString& text) override { SetItemIndex(Items()->IndexOf(text)); }
    bool Sorted() const { return List_->Sorted(); }
    void SetSorted(bool sorted) { List_->SetSorted(sorted); }

    bool DroppedDown() const { return Hook_ != 0; }
    void DropDown();
    void CloseUp(bool accept); // false: the item chosen before comes back
    int DropDownCount = 8;     // items that the list shows at once

protected:
    void Destroy() override;
    void Paint() override;
    bool ScrollRows(int rows) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void WMKeyDown(TMessage& message) override;
    void WMChar(TMessage& message) override;
    void WMGetDlgCode(TMessage& message) override;
    void WMImeRequest(TMessage& message) override { message.Result = 1; } // typing finds items
    void WMSetFocus(TMessage& message) override;
    void WMKillFocus(TMessage& message) override;
    void CNKeyDown(TMessage& message) override;

private:
    friend class TDropDownList;

    TRect DropDownRect() const;
    TDropDownList& List() const;
    void ClickIfChanged(int before);

    Owned<TCustomListBox> List_;
    int Chosen_ = -1; // the ItemIndex when the list dropped down
    int Hook_ = 0;    // sees presses elsewhere while the list is dropped down
};
