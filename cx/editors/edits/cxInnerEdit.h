#pragma once

#include "Guards.h"
#include "Input.h"
#include "cxTextEdit.h"

// The platform's edit inside one of ours. Ours gets the keys first, and hears of the mouse and the focus.
// TBase is an edit of one row, or of many.
template <class TBase>
class TcxInnerEdit : public TBase {
public:
    void Create(TComponent* owner) override {
        Edit_ = static_cast<TcxCustomTextEdit*>(owner);
        TBase::Create(owner);
        this->SetBorderStyle(Borders::bsNone);
        this->SetTabStop(false);
        this->SetMargins(0, 1);
        this->SetControlStyle(this->ControlStyle() | csDoubleClicks);
        this->OnChange = [this](QObject*) { Edit_->InnerTextChanged(); };
    }

    TTextDirection TextDirection() const override { return Edit_->TextDirection(); }
    QString Fitting(const QString& text) const override {
        return TBase::Fitting(Edit_->CurrentTextProperties()->ApplyCase(text));
    }
    int CharFromPos(TPoint point) const override {
        const TcxSeenText* seen = Edit_->SeenText();
        return seen ? seen->PlaceAt(point.X, this->Text()) : TBase::CharFromPos(point);
    }
    void CopyToClipboard() override { Edit_->CopySelection(); }
    void CutToClipboard() override { Edit_->CutByUser(); }
    void PasteFromClipboard() override { Edit_->PasteByUser(); }
    void ClearSelection() override { Edit_->DeleteByUser(); }
    void Undo() override { Edit_->UndoByUser(); }
    void DragDrop(QObject* source, int x, int y) override {
        Edit_->DragDrop(source, x + this->Left(), y + this->Top());
    }

protected:
    void WndProc(TMessage& message) override {
        if (Edit_->LeavesInnerMessage(this, message))
            TBase::WndProc(message);
    }

    // Keys. The host gets those that change nothing here, and may move to another cell. An arrow leaves a
    // selection at its side, also with Ctrl.
    void HandleKey(int key, TShiftState shift) override {
        const auto state = [this] { return std::tuple(this->Text(), this->SelStart(), this->SelLength()); };
        const auto before = state();
        const bool leaves =
            (key == VK_LEFT || key == VK_RIGHT) && !shift.testFlag(ssShift) && this->SelLength() > 0;
        const auto use = [&] { TBase::HandleKey(key, leaves ? TShiftState() : shift); };
        if (WhileAlive(this, use) && state() == before && Edit_->LeavesKeyToHost(key, shift))
            Edit_->HandKeyToHost(key, shift);
    }
    void KeyDown(int& key, TShiftState shift) override { Edit_->KeyDown(key, shift); }
    void KeyUp(int& key, TShiftState shift) override {
        if (key != VK_TAB || Edit_->CurrentProperties()->WantsTabKey()) // else it has moved the focus here
            Edit_->KeyUp(key, shift);
    }
    void KeyPress(QChar& key) override {
        const DestroyGuard guard(this);
        const bool isNavigation = key == '\t' && !Edit_->CurrentProperties()->WantsTabKey();
        if (!isNavigation)
            Edit_->KeyPress(key);
        if (guard.Fired() || isNavigation || Edit_->DropsChar(key))
            key = QChar();
    }
    void WMGetDlgCode(TMessage& message) override {
        TBase::WMGetDlgCode(message);
        if (Edit_->KeepsDialogKey(message.Key, message.Shift))
            message.Result |= DLGC_WANTALLKEYS;
    }

    void WMSetFocus(TMessage& message) override {
        WhileAlive(
            this, [&] { TBase::WMSetFocus(message); }, [&] { Edit_->InnerFocusSwitched(message.Other); });
    }
    void WMKillFocus(TMessage& message) override {
        WhileAlive(
            this, [&] { TBase::WMKillFocus(message); }, [&] { Edit_->InnerFocusSwitched(message.Other); });
    }

    void WMLButtonDown(TMessage& message) override {
        if (!Edit_->TakeSecondClick())
            return TBase::WMLButtonDown(message);
        this->ScrollToStart(); // as at the first click: selecting all has scrolled to the end
        TBase::WMLButtonDblClk(message);
    }
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override {
        const DestroyGuard guard(this);
        if (!this->Focused())
            Edit_->NoteSeenText();
        else if (!shift.testFlag(ssDouble) && CurrentShiftState().testFlag(ssLeft)) // not handed on by a cell
            Edit_->ForgetSeenText();
        const bool hasWord = !Edit_->HasGoneAt(x + this->Left()); // that a double click selects
        TBase::MouseDown(button, hasWord ? shift : shift & ~TShiftState(ssDouble), x, y);
        if (guard.Fired())
            return;
        const TcxHeldValue<bool> through(Edit_, Edit_->ClickedThroughInner, true);
        Edit_->MouseDown(button, shift, x + this->Left(), y + this->Top());
    }
    void MouseMove(TShiftState shift, int x, int y) override {
        WhileAlive(
            this, [&] { TBase::MouseMove(shift, x, y); },
            [&] { Edit_->MouseMove(shift, x + this->Left(), y + this->Top()); });
    }
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override {
        WhileAlive(
            this, [&] { TBase::MouseUp(button, shift, x, y); },
            [&] { Edit_->MouseUp(button, shift, x + this->Left(), y + this->Top()); });
    }
    void Click() override { Edit_->Click(); }
    void DblClick() override { Edit_->DblClick(); }
    // What isn't handled here goes to the edit, as to any parent.
    bool DoMouseWheel(TShiftState, int, TPoint) override { return false; }
    void WMContextMenu(TMessage& message) override { // else the menu for texts
        if (WhileAlive(this, [&] { message.Result = Edit_->HandleContextMenu(message); }) &&
            message.Result == 0)
            TBase::WMContextMenu(message);
    }
    void BeginAutoDrag() override { Edit_->BeginDrag(/*immediate*/ false); }
    void DragOver(QObject* source, int x, int y, TDragState state, bool& accept) override {
        Edit_->DragOver(source, x + this->Left(), y + this->Top(), state, accept);
    }

    TcxCustomTextEdit* Edit() const { return Edit_; }

private:
    TcxCustomTextEdit* Edit_ = nullptr;
};
