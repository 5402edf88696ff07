#include "ListBoxes.h"

#include "Asking.h"
#include "Exceptions.h"
#include "Guards.h"
#include "Text.h"

// What a list box holds and how it is set up.

class TListBoxItems : public TStringList {
    Q_OBJECT

public:
    void Create(TCustomListBox* list) {
        List_ = list;
        Duplicates = TDuplicates::Accept;
    }

    int Count() const override { return List_->IsVirtual() ? List_->VirtualCount_ : TStringList::Count(); }
    QString Get(int index) const override {
        if (!List_->IsVirtual())
            return TStringList::Get(index);
        QString text;
        const TAsking asking(List_);
        List_->OnData(List_, index, text);
        return text;
    }
    QObject* GetObject(int index) const override {
        if (!List_->IsVirtual())
            return TStringList::GetObject(index);
        QObject* object = nullptr;
        const TAsking asking(List_);
        List_->OnDataObject(List_, index, object);
        return object;
    }

    int IndexOf(const QString& text) const override {
        return List_->IsVirtual() ? TStrings::IndexOf(text) : TStringList::IndexOf(text);
    }

    void Put(int index, const QString& text) override {
        RequireItems();
        TStringList::Put(index, text);
        Changed();
    }
    void PutObject(int index, QObject* object) override {
        RequireItems();
        TStringList::PutObject(index, object);
    }
    void Insert(int index, const QString& text, QObject* object) override {
        RequireItems();
        TStringList::Insert(index, text, object);
        List_->ItemInserted(index);
        Changed();
    }
    int Add(const QString& text, QObject* object) override {
        RequireItems();
        const int index = TStringList::Add(text, object);
        List_->ItemInserted(index);
        Changed();
        return index;
    }
    void Delete(int index) override {
        RequireItems();
        TStringList::Delete(index);
        List_->ItemDeleted(index);
        Changed();
    }
    void Clear() override {
        if (List_->IsVirtual())
            return; // it has none
        TStringList::Clear();
        List_->ItemsReplaced();
        Changed();
    }

protected:
    void SetUpdateState(bool updating) override {
        TStringList::SetUpdateState(updating);
        if (!updating)
            Changed();
    }

private:
    void RequireItems() const {
        if (List_->IsVirtual())
            throw EListError(QStringLiteral("A virtual list keeps no items"));
    }
    void Changed() {
        if (UpdateCount() == 0)
            List_->ItemsChanged();
    }

    TCustomListBox* List_ = nullptr;
};

void TCustomListBox::Create(TComponent* owner) {
    Items_ = NewOwned<TListBoxItems>(this);
    TBorderedControl::Create(owner);
    SetBounds(0, 0, 121, 97);
}

TStrings* TCustomListBox::Items() const {
    return Items_.get();
}

void TCustomListBox::SetCount(int count) {
    VirtualCount_ = std::max(count, 0);
    for (int* index : {&ItemIndex_, &Pressed_})
        if (*index >= VirtualCount_)
            *index = -1;
    ItemsChanged();
}

void TCustomListBox::ItemInserted(int index) {
    Selected_.insert(Selected_.begin() + index, false);
    for (int* other : {&ItemIndex_, &Pressed_, &Anchor_})
        if (*other >= index)
            ++*other;
}

void TCustomListBox::ItemDeleted(int index) {
    Selected_.erase(Selected_.begin() + index);
    for (int* other : {&ItemIndex_, &Pressed_})
        if (*other == index)
            *other = -1;
    for (int* other : {&ItemIndex_, &Pressed_, &Anchor_})
        if (*other > index)
            --*other;
}

void TCustomListBox::ItemsReplaced() {
    Selected_.assign(Count(), false);
    ItemIndex_ = -1;
    Pressed_ = -1;
}

void TCustomListBox::ItemsChanged() {
    Selected_.resize(Count());
    Anchor_ = std::clamp(Anchor_, 0, std::max(Count() - 1, 0));
    SetTopIndex(TopIndex_);
}

bool TCustomListBox::StoresProperty(const QByteArray& name) const {
    return !(name == "Items" && IsVirtual()) && TBorderedControl::StoresProperty(name);
}

// Selection

void TCustomListBox::SetItemIndex(int index) {
    ItemIndex_ = index < Count() ? std::max(index, -1) : -1;
    ShowItem(ItemIndex_);
}

bool TCustomListBox::Selected(int index) const {
    return MultiSelect_ ? Selected_.at(index) : index == ItemIndex_;
}

void TCustomListBox::SetSelected(int index, bool selected) {
    if (selected == Selected(index))
        return;
    if (!MultiSelect_)
        return SetItemIndex(selected ? index : -1);
    Selected_[index] = selected;
    Invalidate();
}

void TCustomListBox::SetMultiSelect(bool multiSelect) {
    MultiSelect_ = multiSelect;
    Selected_.assign(Count(), false);
    if (ItemIndex_ >= 0)
        Selected_[ItemIndex_] = true;
    Invalidate();
}

bool TCustomListBox::Sorted() const {
    return Items_->Sorted();
}

void TCustomListBox::SetSorted(bool sorted) {
    if (sorted == Sorted())
        return;
    Items_->SetSorted(sorted);
    if (sorted)
        ItemsReplaced();
    ItemsChanged();
}

int TCustomListBox::FindItem(const QString& start, int from) const {
    if (IsVirtual() && OnDataFind) {
        int index = -1;
        const TAsking asking(this);
        OnDataFind(const_cast<TCustomListBox*>(this), start, index);
        return index;
    }
    const int count = Count();
    for (int i = 0; i < count; ++i) {
        const int index = (from + i) % count;
        if (BeginsWithText(Items()->Get(index), start))
            return index;
    }
    return -1;
}

// Looks

void TCustomListBox::SetStyle(TListBoxStyle style) {
    Style_ = style;
    ItemsReplaced();
    WhileAlive(
        this, [this] { ItemsChanged(); }, [this] { FitHeight(); });
}

void TCustomListBox::SetItemHeight(int height) {
    ItemHeight_ = std::max(height, 1);
    WhileAlive(
        this, [this] { ItemsChanged(); }, [this] { FitHeight(); });
}

void TCustomListBox::SetColumns(int columns) {
    Columns_ = std::max(columns, 0);
    ItemsChanged();
}

void TCustomListBox::SetScrollWidth(int width) {
    ScrollWidth_ = std::max(width, 0);
    ItemsChanged();
}

void TCustomListBox::SetIntegralHeight(bool integralHeight) {
    IntegralHeight_ = integralHeight;
    FitHeight();
}

#include "ListBoxes.moc"
