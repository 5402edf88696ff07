#include "cxMemo.h"

#include "Desktop.h"
#include "cxInnerEdit.h"
#include "cxMirrorBars.h"

namespace {

// Typing, pasting and undoing are the platform's; text that code puts in becomes the edit's value at once.
class TcxCustomInnerMemo : public TcxInnerEdit<TMemo> {
public:
    void SetText(const QString& text) override {
        const DestroyGuard guard(this);
        TcxInnerEdit::SetText(text);
        if (!guard.Fired())
            Memo()->LinesChangedByCode();
    }
    void SetSelText(const QString& text) override {
        const DestroyGuard guard(this);
        TcxInnerEdit::SetSelText(text);
        if (!guard.Fired())
            Memo()->LinesChangedByCode();
    }

    void CutToClipboard() override {
        if (ReadOnly)
            CopyToClipboard();
        else if (Memo()->RequestTyping())
            TMemo::CutToClipboard();
    }
    void PasteFromClipboard() override {
        if (Memo()->RequestTyping())
            TMemo::PasteFromClipboard();
    }
    void ClearSelection() override {
        if (Memo()->RequestTyping())
            TMemo::ClearSelection();
    }

protected:
    bool DoMouseWheel(TShiftState shift, int delta, TPoint screenPoint) override {
        const DestroyGuard guard(this);
        return Edit()->DoMouseWheel(shift, delta, screenPoint) || guard.Fired() ||
               TMemo::DoMouseWheel(shift, delta, screenPoint);
    }
    void ViewChanged() override {
        const DestroyGuard guard(this);
        TcxInnerEdit::ViewChanged();
        if (!guard.Fired())
            RefreshBars();
    }
    void WMWindowPosChanged(TMessage& message) override {
        const DestroyGuard guard(this);
        TcxInnerEdit::WMWindowPosChanged(message);
        if (!guard.Fired())
            RefreshBars();
    }

private:
    void RefreshBars() {
        if (Memo()->InnerControl()) // else it is being made
            Memo()->RefreshScrollBars();
    }
    TcxCustomMemo* Memo() const { return static_cast<TcxCustomMemo*>(Edit()); }
};

} // namespace

void TcxCustomMemo::Create(TComponent* owner) {
    TcxCustomTextEdit::Create(owner);
    SetAutoSize(false);
    SetBounds(Left(), Top(), 185, 89);
}

TWinControl* TcxCustomMemo::CreateInnerEdit() {
    return New<TcxCustomInnerMemo>(this);
}

void TcxCustomMemo::HandlePropertiesChange() {
    if (TMemo* inner = InnerMemo()) {
        const TcxCustomMemoProperties& properties = MemoProperties();
        const DestroyGuard guard(this);
        inner->WantReturns = properties.WantReturns();
        inner->WantTabs = properties.WantTabs();
        inner->SetWordWrap(properties.WordWrap());
        inner->SetScrollBars(properties.ScrollBars());
        if (guard.Fired())
            return;
    }
    TcxCustomTextEdit::HandlePropertiesChange();
}

// Text

TStrings* TcxCustomMemo::Lines() const {
    return InnerMemo()->Lines();
}

void TcxCustomMemo::LinesChangedByCode() {
    if (IsShowingValue() || !InnerMemo())
        return;
    WhileAlive(
        this, [this] { UpdateEditValueFromText(); }, [this] { SettleByCode(); });
}

void TcxCustomMemo::InsertTextAtSelection(const QString& text) {
    InnerMemo()->SetSelText(text);
}

void TcxCustomMemo::DeleteSelection() {
    if (SelLength() > 0)
        InnerMemo()->SetSelText({});
}

void TcxCustomMemo::PasteSelection() {
    InsertTextAtSelection(Desktop().ClipboardText());
}

// Keys

static bool BreaksLine(int key, TShiftState shift, const TcxCustomMemoProperties& properties) {
    return key == VK_RETURN && (properties.WantReturns() || shift.testFlag(ssCtrl));
}

// The host doesn't hear of an Enter that breaks the line.
void TcxCustomMemo::KeyDown(int& key, TShiftState shift) {
    if (IsInplace() && BreaksLine(key, shift, MemoProperties()))
        HandleKeyDown(key, shift);
    else
        TcxCustomTextEdit::KeyDown(key, shift);
}

void TcxCustomMemo::HandleKeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxCustomTextEdit::HandleKeyDown(key, shift);
    const bool selectsAll = key == 'A' && shift.testFlag(ssCtrl) && !shift.testFlag(ssAlt);
    if (guard.Fired() || !selectsAll || Text().isEmpty())
        return;
    SelectAllText();
    HandKeyToHost(key, shift);
}

bool TcxCustomMemo::IsEditingKey(int key, TShiftState shift) const {
    return TcxCustomTextEdit::IsEditingKey(key, shift) || BreaksLine(key, shift, MemoProperties()) ||
           (key == VK_TAB && MemoProperties().WantTabs());
}

bool TcxCustomMemo::LeavesKeyToHost(int key, TShiftState shift) const {
    return key != VK_UP && key != VK_DOWN && !IsEditingKey(key, shift);
}

bool TcxCustomMemo::DropsChar(QChar character) const {
    return character != '\r' && TcxCustomTextEdit::DropsChar(character);
}

// Looks

void TcxCustomMemo::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomTextEdit::PrepareViewData(data);
    data.HScrollBarHeight = data.VScrollBarWidth = 0; // they lie over the inner memo
}

void TcxCustomMemo::PlaceInnerControl() {
    if (!InnerMemo() || !HandleAllocated())
        return;
    const TRect inside = EditViewInfo().InnerRect.Inflated(-1, -1);
    if (InnerMemo()->BoundsRect() != inside)
        InnerMemo()->SetBoundsRect(inside);
}

void TcxCustomMemo::ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
    ScrollAsSystemBar(*InnerMemo(), kind, code, position);
}
