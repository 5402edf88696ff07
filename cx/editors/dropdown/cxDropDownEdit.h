#pragma once

#include "cxDropDownEditProperties.h"
#include "cxDropDownEditWindow.h"
#include "cxMaskEdit.h"

// The look of what an edit drops down, which is that of the edit's buttons.
class TcxEditPopupControlLookAndFeel : public TcxLookAndFeel {
    Q_OBJECT

public:
    using TcxLookAndFeel::Create;
    virtual void Create(TcxCustomDropDownEdit* edit);
    void Refresh(); // after a change of the edit's look

protected:
    TcxLookAndFeelKind ResolveKind() const override;
    bool ResolveNativeStyle() const override;

private:
    TcxCustomDropDownEdit* Edit_ = nullptr;
};

// What a host keeps for a cell: the size that the user gave the window.
class TcxCustomDropDownEditData : public TcxCustomEditData {
public:
    std::optional<TSize> Size;
};

// The control of all editors that drop a window down. It opens the window, routes keys to it, and takes what
// was chosen there.
class TcxCustomDropDownEdit : public TcxCustomMaskEdit {
    Q_OBJECT

public:
    void Create(TComponent* owner) override;
    using TcxCustomMaskEdit::Create;

    TcxCustomDropDownEditProperties* CurrentDropDownProperties() const {
        return static_cast<TcxCustomDropDownEditProperties*>(CurrentProperties());
    }
    TcxCustomEditPopupWindow* PopupWindow() const { return PopupWindow_.get(); } // null in the designer
    TcxLookAndFeel* PopupLookAndFeel() const { return PopupLookAndFeel_.get(); }

    virtual void ShowPopup(); // opens after the current message
    virtual void ClosePopup(bool accept);
    void CancelPopup(); // by Esc, which restores the value and text from before
    bool PopupShown() const override;
    void SetPopupShown(bool shown) { shown ? ShowPopup() : ClosePopup(/*accept*/ false); }
    bool CanBeUsed() const { return Showing() && CanFocus(); } // else nothing drops down

    bool Focused() const override { return PopupShown() || TcxCustomMaskEdit::Focused(); }
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void ActivateInplace(std::shared_ptr<TcxCustomEditData>& editData) override;
    void ActivateInplaceByMouse(TShiftState shift, TPoint point,
                                std::shared_ptr<TcxCustomEditData>& editData) override;
    bool DeactivateInplace() override;
    void PasteSelection() override;
    TcxContainerStyleValues UnstoredStyleValues() const override { return 0; }

protected:
    friend class TcxCustomEditPopupWindow;

    void BeforeDestruction() override;
    void Destroy() override;

    // What a kind decides
    virtual Owned<TcxCustomEditPopupWindow> CreatePopupWindow() = 0;
    virtual bool CanDropDown() = 0;
    virtual void PreparePopup(); // fires OnInitPopup
    virtual void DisplayPopup(); // fills the window and gives it its settings
    virtual TSize PopupContentSize() = 0;
    virtual TSize AdjustedPopupContent(TSize size) { return size; } // `size`: as the user drags it
    virtual TWinControl* PopupFocusControl() { return InnerOrSelf(); }
    virtual void ReleasePopupContent() {} // what DisplayPopup has put there
    virtual void HandlePopupShown();
    virtual void HandlePopupClosed();

    std::shared_ptr<TcxCustomDropDownEditData> CellData_; // in place

    void ButtonPressed(int index) override;
    void HandlePropertiesChange() override;
    void HandleKeyDown(int& key, TShiftState shift) override;
    void HandleKeyPress(QChar& key) override;
    bool KeepsKey(int key, TShiftState shift) const override;
    bool UsesArrowKeysForLookup(bool forWheel) const override;
    void PrepareViewData(TcxCustomEditViewData& data) const override;
    void RepaintDisplayText() override;
    bool RecalcAndRepaint(TPoint mouse, TcxContainerButton button, TShiftState shift,
                          bool isMouseEvent) override;
    void DoExit() override;
    void KeepValueForEscape() override;
    void CMHintShow(TMessage& message) override;
    void CMBiDiModeChanged(TMessage& message) override;

private:
    struct TBeforePopup {
        TVariant Value;
        TVariant Item; // its key
        QString Text;  // also what was being typed
        bool Modified = false;
    };
    TBeforePopup State() const { return {EditValue(), LookupData().CurrentKey(), DisplayText(), Modified()}; }
    bool HasNewContent() const; // since it opened
    void AcceptPopup();
    void PostFromPopup();
    void CloseByUser(bool accept);
    bool CloseByKey(int key);
    void KeepPopupSize();

    Owned<TcxCustomEditPopupWindow> PopupWindow_;
    Owned<TcxEditPopupControlLookAndFeel> PopupLookAndFeel_;
    TBeforePopup BeforePopup_; // before it opened last
    bool ActivatingByMouse_ = false;
};
