#include "ComboBoxes.h"

#include "Captions.h"
#include "Edges.h"
#include "Hooks.h"
#include "Input.h"
#include "Metrics.h"

// The list of a combo box. It holds the items all the time and has a window of its own while it is dropped
// down. The focus stays with the combo box.
class TDropDownList : public TCustomListBox {
    Q_OBJECT

public:
    using TCustomListBox::Create;
    void Create(TComboBox* combo) {
        Combo_ = combo;
        TCustomListBox::Create(nullptr);
    }
    void Close() { DestroyWnd(); }
    using TCustomListBox::ChooseByKey;
    using TCustomListBox::ChooseByTyping;
    using TCustomListBox::ScrollRows;

protected:
    void CreateParams(TWindowParams& params) override {
        TCustomListBox::CreateParams(params);
        params.Owner = TopLevelWindow(Combo_->Handle());
        params.StayOnTop = true;
        params.NoActivate = true;
        params.DropsDown = true;
    }
    bool ShowsOnDesktop() const override { return true; }
    void ViewChanged() override {
        TCustomListBox::ViewChanged();
        Combo_->Invalidate();
    }
    void MouseMove(TShiftState shift, int x, int y) override {
        FollowMouse({x, y});
        TCustomListBox::MouseMove(shift, x, y);
    }
    void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override {
        const DestroyGuard guard(this);
        TCustomListBox::MouseUp(button, shift, x, y);
        if (!guard.Fired() && button == mbLeft && ItemAtPos({x, y}, /*existing*/ true) >= 0)
            Combo_->CloseUp(/*accept*/ true);
    }

private:
    TComboBox* Combo_ = nullptr;
};

void TComboBox::Create(TComponent* owner) {
    List_ = NewOwned<TDropDownList>(this);
    TBorderedControl::Create(owner);
    SetControlStyle(ControlStyle() & ~TControlStyle(csClickEvents));
    SetBounds(0, 0, 145, 21);
}

void TComboBox::Destroy() {
    CloseUp(/*accept*/ false);
    TBorderedControl::Destroy();
}

TDropDownList& TComboBox::List() const {
    return static_cast<TDropDownList&>(*List_);
}

QString TComboBox::Text() const {
    return ItemIndex() < 0 ? QString() : Items()->Get(ItemIndex());
}

// The list

TRect TComboBox::DropDownRect() const {
    const int border = BorderWidth(*this, BorderStyle());
    const TPoint corner = ClientOrigin() - TPoint{border, border};
    const int borders = 2 * BorderWidth(*List_, List_->BorderStyle());
    const int rowHeight = List_->ItemHeight();
    const int wanted = std::clamp(List_->Count(), 1, std::max(DropDownCount, 1));

    const TRect& area = MonitorFromPoint(corner).WorkArea;
    const int above = corner.Y - area.Top;
    const int below = area.Bottom - corner.Y - Height();
    const bool opensUp = wanted * rowHeight + borders > below && above > below;
    const int fitting = ((opensUp ? above : below) - borders) / rowHeight;
    const int height = std::clamp(fitting, 1, wanted) * rowHeight + borders;
    return TRect::Bounds(corner.X, opensUp ? corner.Y - height : corner.Y + Height(), Width(), height);
}

void TComboBox::DropDown() {
    if (DroppedDown())
        return;
    Chosen_ = ItemIndex();
    List_->SetFont(&CurrentFont());
    List_->SetColor(Color());
    List_->SetBiDiMode(BiDiMode());
    List_->SetBoundsRect(DropDownRect());
    List_->HandleNeeded();
    List_->SetItemIndex(Chosen_); // scrolls to it
    Hook_ = SetHook(THookPoint::BeforeMouse, [this](HWND, const TMessage& message) {
        if (!IsMousePress(message.Msg) || List_->BoundsRect().Contains(GetCursorPos()))
            return false;
        CloseUp(/*accept*/ false);
        return true;
    });
}

void TComboBox::CloseUp(bool accept) {
    if (!DroppedDown())
        return;
    RemoveHook(std::exchange(Hook_, 0));
    List().Close();
    if (!accept)
        SetItemIndex(Chosen_);
    Invalidate();
    if (accept)
        ClickIfChanged(Chosen_);
}

// Keys and mouse

void TComboBox::WMGetDlgCode(TMessage& message) {
    message.Result = DLGC_WANTARROWS | DLGC_WANTCHARS;
    if (DroppedDown() && message.Key != VK_TAB)
        message.Result |= DLGC_WANTALLKEYS;
}

void TComboBox::CNKeyDown(TMessage& message) {
    const DestroyGuard guard(this);
    if (message.Key == VK_TAB)
        CloseUp(/*accept*/ true);
    if (!guard.Fired())
        TBorderedControl::CNKeyDown(message);
}

void TComboBox::WMKeyDown(TMessage& message) {
    const DestroyGuard guard(this);
    TBorderedControl::WMKeyDown(message);
    if (guard.Fired() || message.Key == 0)
        return;
    const bool arrow = message.Key == VK_UP || message.Key == VK_DOWN;
    if (message.Key == VK_F4 || (arrow && message.Shift.testFlag(ssAlt)))
        return DroppedDown() ? CloseUp(/*accept*/ true) : DropDown();
    if (message.Key == VK_RETURN || message.Key == VK_ESCAPE)
        return CloseUp(message.Key == VK_RETURN);
    if (message.Msg != WM_KEYDOWN)
        return;
    const int before = ItemIndex();
    List().ChooseByKey(message.Key, message.Shift);
    ClickIfChanged(before);
}

void TComboBox::WMChar(TMessage& message) {
    const DestroyGuard guard(this);
    TBorderedControl::WMChar(message);
    if (guard.Fired())
        return;
    const int before = ItemIndex();
    List().ChooseByTyping(message.Char);
    ClickIfChanged(before);
}

// While the list shows, nothing is chosen yet.
void TComboBox::ClickIfChanged(int before) {
    if (!DroppedDown() && ItemIndex() != before)
        Click();
}

bool TComboBox::ScrollRows(int rows) {
    if (DroppedDown())
        List().ScrollRows(rows);
    return DroppedDown();
}

void TComboBox::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TBorderedControl::MouseDown(button, shift, x, y);
    if (guard.Fired() || button != mbLeft || !ControlState().testFlag(csLButtonDown))
        return;
    SetMouseCapture(false); // the list may take the release
    DropDown();
}

void TComboBox::WMSetFocus(TMessage& message) {
    Invalidate();
    TBorderedControl::WMSetFocus(message);
}

void TComboBox::WMKillFocus(TMessage& message) {
    Invalidate();
    CloseUp(/*accept*/ false);
    TBorderedControl::WMKillFocus(message);
}

void TComboBox::Paint() {
    TCanvas& canvas = Canvas();
    TRect button = ClientRect();
    button.Left = std::max(button.Right - Metrics().ScrollBarSize, 0);
    const TRect item = TRect{0, 0, button.Left, button.Bottom}.Inflated(-1, -1);
    const bool highlighted = Focused() && !DroppedDown();
    if (highlighted) {
        canvas.Brush.SetColor(clHighlight);
        canvas.Font().SetColor(clHighlightText);
    } else if (!Enabled()) {
        canvas.Font().SetColor(clGrayText);
    }
    DrawRow(canvas, Text(), item, (item.Top + item.Bottom - canvas.TextMetrics().Height) / 2, /*indent*/ 1,
            TextDirection());
    if (highlighted)
        canvas.DrawFocusRect(item);
    DrawFrameControl(canvas, button, TFrameControl::ComboBox,
                     {.Pushed = DroppedDown(), .Inactive = !Enabled()});
}

#include "ComboBoxes.moc"
