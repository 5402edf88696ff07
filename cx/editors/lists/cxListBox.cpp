#include "cxListBox.h"

#include "Asking.h"
#include "Captions.h"
#include "Guards.h"
#include "Input.h"
#include "cxControlRoutines.h"

namespace {

class TcxInnerListBox : public TcxCustomInnerListBox {
public:
    TcxListBox& List() const { return static_cast<TcxListBox&>(*Container()); }
    bool CanModify() const { return List().DataBinding().CanModifyValue(); }

    bool ExecuteAction(TCustomAction& action) override {
        return TcxCustomInnerListBox::ExecuteAction(action) ||
               List().DataBinding().HandleActionExecute(action);
    }
    bool UpdateAction(TCustomAction& action) override {
        return TcxCustomInnerListBox::UpdateAction(action) || List().DataBinding().HandleActionUpdate(action);
    }

protected:
    bool DrawItemByEvent(int index, const TRect& rect, TOwnerDrawState state) override {
        return List().DrawItemByEvent(ListCanvas(), index, rect, state);
    }
    void DrawItem(int index, const TRect& rect, TOwnerDrawState state) override {
        if (List().TabWidth() > 0)
            DrawColumns(Items()->Get(index), rect);
        else
            TcxCustomInnerListBox::DrawItem(index, rect, state);
    }
    void MeasureItem(int index, int& height) override { List().MeasureItem(index, height); }

    void Click() override {
        if (CanModify())
            TcxCustomInnerListBox::Click();
    }
    void WMLButtonDown(TMessage& message) override {
        CanModify() ? TcxCustomInnerListBox::WMLButtonDown(message) : PressOnly(message, {});
    }
    void WMLButtonDblClk(TMessage& message) override {
        if (CanModify())
            return TcxCustomInnerListBox::WMLButtonDblClk(message);
        WhileAlive(
            this, [&] { DblClick(); }, [&] { PressOnly(message, ssDouble); });
    }

private:
    // Selects nothing.
    void PressOnly(const TMessage& message, TShiftState clicks) {
        const TPoint place = message.Point + BoundsRect().TopLeft();
        WhileAlive(
            this, [&] { SetFocus(); },
            [&] { List().MouseDown(mbLeft, message.Shift | clicks, place.X, place.Y); });
    }
    // Each tab goes on to the next stop.
    void DrawColumns(const QString& text, const TRect& rect) {
        constexpr int indent = 2;
        const int stop = std::max(List().TabWidth() * Canvas().TextWidth(u"x") / 4, 1);
        int x = 0;
        for (const QString& column : text.split('\t')) {
            const TRect rest =
                TextDirection().Placed({rect.Left + x, rect.Top, rect.Right, rect.Bottom}, rect);
            DrawRow(Canvas(), column, rest, rect.Top, indent, TextDirection());
            x = ((x + Canvas().TextWidth(column)) / stop + 1) * stop;
        }
    }
};

} // namespace

void TcxListBox::Create(TComponent* owner) {
    TcxContainer::Create(owner);
    DataBinding_ = CreateDataBinding();
    DataBinding_->DataChange = [this] { BoundDataChanged(); };
    DataBinding_->StateChange = [this] { BoundDataSetChanged(); };
    DataBinding_->UpdateData = [this] { StoreBoundValue(); };
    TcxCustomInnerListBox* list = CreateInnerListBox();
    list->SetContainer(this);
    list->SetTabStop(false);
    list->LookAndFeel()->AttachMaster(Style()->LookAndFeel());
    list->SetParent(this);
    SetInnerControl(list);
    SetBounds(Left(), Top(), 121, 97);
}

void TcxListBox::Destroy() {
    TcxContainer::Destroy();
    DataBinding_.reset();
}

TcxCustomInnerListBox* TcxListBox::CreateInnerListBox() {
    return New<TcxInnerListBox>(this);
}

Owned<TcxCustomDataBinding> TcxListBox::CreateDataBinding() {
    return NewOwned<TcxCustomDataBinding>(this, 0);
}

void TcxListBox::SetItems(const TStrings* items) {
    WhileAlive(
        this, [&] { Items()->Assign(items); }, [&] { DataBinding_->SignalDataChange(); });
}

// A virtual list has none: it asks for what it shows.
bool TcxListBox::StoresProperty(const QByteArray& name) const {
    const bool isVirtual = ListStyle() == lbVirtual || ListStyle() == lbVirtualOwnerDraw;
    return !(name == "Items" && isVirtual) && TcxContainer::StoresProperty(name);
}

void TcxListBox::SetTabWidth(int width) {
    TabWidth_ = std::max(width, 0);
    InnerListBox()->Invalidate();
}

int TcxListBox::ItemAtPoint(TPoint point, bool existing) const {
    return InnerListBox()->ItemAtPos(point - InnerListBox()->BoundsRect().TopLeft(), existing);
}

bool TcxListBox::DrawItemByEvent(TcxCanvas& canvas, int index, const TRect& rect, TOwnerDrawState state) {
    if (!OnDrawItem || ListStyle() == lbStandard || ListStyle() == lbVirtual)
        return false;
    OnDrawItem(this, canvas, index, rect, state);
    return true;
}

bool TcxListBox::OwnsInnerControl(const TControl* control) const {
    const TcxCustomInnerListBox* list = InnerListBox();
    return !list || (control && (control == list->HMirrorBar() || control == list->VMirrorBar())) ||
           TcxContainer::OwnsInnerControl(control);
}

// The stored value

void TcxListBox::BoundDataChanged() {
    const bool readable = DataBinding_->CanReadValue();
    SelectIndex(readable ? Items()->IndexOf(VarToStr(DataBinding_->ReadStoredValue(1, Focused()))) : -1);
}

void TcxListBox::StoreBoundValue() {
    DataBinding_->WriteStoredValue(1, ItemIndex() < 0 ? QString() : Items()->Get(ItemIndex()));
}

void TcxListBox::KeyDown(int& key, TShiftState shift) {
    const DestroyGuard guard(this);
    TcxContainer::KeyDown(key, shift);
    const bool chooses = key >= VK_SPACE && key <= VK_DOWN;
    if (!guard.Fired() && chooses && !DataBinding_->CanModifyValue())
        key = 0;
}

void TcxListBox::KeyPress(QChar& key) {
    const DestroyGuard guard(this);
    TcxContainer::KeyPress(key);
    if (guard.Fired())
        return;
    if (key == CharOf(VK_ESCAPE))
        DataBinding_->ResetValue();
    else if (key >= ' ' && !DataBinding_->CanModifyValue())
        key = QChar();
}

// What can't be stored keeps the focus here.
void TcxListBox::DoExit() {
    if (IsContainerDestroying() || Leaving_)
        return;
    const DestroyGuard guard(this);
    const TcxHeldValue<bool> leaving(this, Leaving_, true);
    try {
        DataBinding_->UpdateOnExit();
    } catch (...) {
        if (!guard.Fired())
            SetFocus();
        throw;
    }
    if (!guard.Fired())
        TcxContainer::DoExit();
}

// Height

void TcxListBox::MeasureItem(int index, int& height) const {
    const TAsking asking(this);
    OnMeasureItem(const_cast<TcxListBox*>(this), index, height);
}

// The most whole items that fit, but at least one.
int TcxListBox::AdjustIntegralHeight(int height) const {
    const TInsets border = BorderOutsets();
    const TSize bars = GetSystemScrollBarSize();
    const int scrollWidth = ScrollWidth() > 0 ? ScrollWidth() + 4 : 0;
    const int width = Width() - border.Left - border.Right;
    int fitting = 0;
    for (int i = 0, items = 0;; ++i) {
        items += i < Count() ? InnerListBox()->HeightOf(i) : std::max(ItemHeight(), 1);
        const bool moreFollow = i + 1 < Count();
        const bool hasBarBelow = width - (moreFollow ? bars.Width : 0) < scrollWidth;
        const int total = border.Top + border.Bottom + items + (hasBarBelow ? bars.Height : 0);
        if (total > height && i > 0)
            return fitting;
        if (total >= height)
            return total;
        fitting = total;
    }
}

bool TcxListBox::CanResize(int& width, int& height) {
    const DestroyGuard guard(this);
    const bool accepted = TcxContainer::CanResize(width, height);
    if (guard.Fired() || !accepted)
        return accepted;
    if (FitsWholeItems())
        height = AdjustIntegralHeight(height);
    return true;
}

bool TcxListBox::FitsWholeItems() const {
    const bool free = Align() != alLeft && Align() != alRight && Align() != alClient;
    return IntegralHeight_ && free && !IsLoading();
}

// The frame or the items may have another size now.
void TcxListBox::PlaceInnerControl() {
    const auto fitHeight = [this] {
        if (FitsWholeItems())
            SetHeight(AdjustIntegralHeight(Height()));
    };
    WhileAlive(this, fitHeight, [this] { TcxContainer::PlaceInnerControl(); });
}

// The items get the font last.
void TcxListBox::AfterFontChange() {
    WhileAlive(
        this, [this] { TcxContainer::AfterFontChange(); }, [this] { PlaceInnerControl(); });
}

void TcxListBox::SetIntegralHeight(bool integralHeight) {
    IntegralHeight_ = integralHeight;
    PlaceInnerControl();
}

void TcxListBox::SetItemHeight(int height) {
    WhileAlive(
        this, [&] { InnerListBox()->SetItemHeight(height); }, [&] { PlaceInnerControl(); });
}

void TcxListBox::SetListStyle(TListBoxStyle style) {
    WhileAlive(
        this, [&] { InnerListBox()->SetStyle(style); }, [&] { PlaceInnerControl(); });
}

void TcxListBox::SetScrollWidth(int width) {
    WhileAlive(
        this, [&] { InnerListBox()->SetScrollWidth(width); }, [&] { PlaceInnerControl(); });
}

void TcxListBox::Loaded() {
    WhileAlive(
        this, [&] { TcxContainer::Loaded(); }, [&] { PlaceInnerControl(); });
}
