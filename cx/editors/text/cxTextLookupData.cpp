#include "cxTextLookupData.h"

#include "Text.h"
#include "cxTextEdit.h"

int TcxCustomTextEditLookupData::ItemCount() const {
    return Edit_.CurrentTextProperties()->LookupItems()->Count();
}

QString TcxCustomTextEditLookupData::ItemText(int index) const {
    return Edit_.CurrentTextProperties()->LookupItems()->Get(index);
}

QString TcxCustomTextEditLookupData::ItemTextAtKey(const TVariant& key) const {
    const int index = key.ToInteger();
    return index >= 0 && index < ItemCount() ? ItemText(index) : QString();
}

// The current item

void TcxCustomTextEditLookupData::SetListItemIndex(int index) {
    if (index < -1 || index >= ItemCount())
        return;
    ListItemIndex_ = index;
    if (!ListBox_)
        return;
    if (index < 0)
        ListBox_->SetTopIndex(0);
    if (ListBox_->ItemIndex() != index)
        ListBox_->SetItemIndex(index);
}

void TcxCustomTextEditLookupData::SetCurrentIndex(int index) {
    if (index < -1 || index >= ItemCount())
        return;
    CurrentIndex_ = index;
    SetListItemIndex(index);
}

void TcxCustomTextEditLookupData::SelectKey(const TVariant& key) {
    const int old = CurrentIndex_;
    SetCurrentIndex(key.ToInteger());
    if (CurrentIndex_ != old || (CurrentIndex_ >= 0 && ItemText(CurrentIndex_) != Edit_.Text()))
        OnSelectItem();
}

// The handler that is asked may close the list, or fill it anew.
void TcxCustomTextEditLookupData::AcceptListSelection() {
    int chosen = ListItemIndex_;
    const QString text = ItemTextAtKey(chosen);
    if (chosen < 0 || !WhileAlive(&Edit_, [&] { return Edit_.RequestEditing(); }))
        return;
    if (ItemTextAtKey(chosen) != text)
        chosen = IndexOfText(text);
    if (chosen < 0)
        return;
    SetCurrentIndex(chosen);
    OnSelectItem(); // also for the item that was current already
}

// Searching

bool TcxCustomTextEditLookupData::HasItemText(const QString& text) const {
    const int index = IndexOfText(text);
    return index >= 0 && ItemText(index) == text;
}

// Prefers an item with the same case.
int TcxCustomTextEditLookupData::IndexOfText(const QString& text) const {
    int found = -1;
    for (int i = 0; i < ItemCount(); ++i) {
        const QString item = ItemText(i);
        if (item == text)
            return i;
        if (found < 0 && SameText(item, text))
            found = i;
    }
    return found;
}

// An empty text finds nothing, though every item begins with it.
int TcxCustomTextEditLookupData::IndexOfBeginning(const QString& text) const {
    for (int i = 0; i < ItemCount() && !text.isEmpty(); ++i)
        if (BeginsWithText(ItemText(i), text))
            return i;
    return -1;
}

// A free text may differ from an item only by case. Then the list selects no item, which would else replace
// the text.
bool TcxCustomTextEditLookupData::IsSpelledAnew(int index, const QString& text) const {
    return index >= 0 && Edit_.CurrentTextProperties()->TextEditingMode() == temFree &&
           ItemText(index) != text;
}

std::optional<QString> TcxCustomTextEditLookupData::Locate(const QString& text) {
    const TcxTextEditingMode mode = Edit_.CurrentTextProperties()->TextEditingMode();
    const int whole = mode == temItem && text.isEmpty() ? -1 : IndexOfText(text);
    const int found = whole >= 0 ? whole : IndexOfBeginning(text);
    if (found >= 0 || !TakesOnlyItems(mode) || (mode == temItemText && text.isEmpty()))
        SetCurrentIndex(found);
    if (found < 0)
        return std::nullopt;
    if (text == LowerCase(text) || !IsSpelledAnew(whole, text)) // capitals are typed on purpose
        return ItemText(found);
    SetListItemIndex(-1);
    return text;
}

void TcxCustomTextEditLookupData::SyncCurrentWithText() {
    const QString text = Edit_.Text();
    if (ItemTextAtKey(CurrentIndex_) != text) // else it stays, though others may have the same text
        CurrentIndex_ = IndexOfText(text);
    SetListItemIndex(IsSpelledAnew(CurrentIndex_, text) ? -1 : CurrentIndex_);
}

// The list

TcxCustomTextEditLookupData::~TcxCustomTextEditLookupData() {
    if (!ListBox_)
        return;
    ListBox_->OnData = nullptr;
    ListBox_->OnSelectionChanged = nullptr;
}

TcxCustomEditListBox* TcxCustomTextEditLookupData::CreateListBox(TComponent* owner) const {
    return New<TcxCustomEditListBox>(owner);
}

void TcxCustomTextEditLookupData::OpenList(TWinControl* window) {
    if (!ListBox_) {
        ListBox_ = CreateListBox(window);
        ListBox_->SetParent(window);
        ListBox_->OnData = [this](QObject*, int index, QString& text) { text = ItemText(index); };
        ListBox_->OnSelectionChanged = [this] { ListItemIndex_ = ListBox_->ItemIndex(); };
    }
    ListBox_->SetColor(Edit_.Style()->Color());
    ListBox_->SetFont(Edit_.Style()->Font());
    ItemsChanged();
    SyncCurrentWithText();
    SetListItemIndex(ListItemIndex_);
}

void TcxCustomTextEditLookupData::ItemsChanged() {
    const int count = ItemCount();
    if (CurrentIndex_ >= count)
        CurrentIndex_ = -1;
    if (ListItemIndex_ >= count)
        ListItemIndex_ = -1;
    if (!ListBox_)
        return;
    if (ListBox_->Count() != count)
        ListBox_->SetCount(count);
    ListBox_->Invalidate();
}

// Stepping

int TcxCustomTextEditLookupData::Target(TcxLookupStep step, bool wrap) const {
    const int last = ItemCount() - 1;
    const int from = ListItemIndex_ >= 0 ? ListItemIndex_ : CurrentIndex_;
    const int page = Edit_.CurrentTextProperties()->DropDownRowCount() - 1;
    switch (step) {
    case TcxLookupStep::Last:
        return last;
    case TcxLookupStep::Next:
        return from < last ? from + 1 : wrap ? 0 : last;
    case TcxLookupStep::Previous:
        return from > 0 ? from - 1 : wrap ? last : std::min(from, 0);
    case TcxLookupStep::PageUp:
        if (from <= 0 && wrap)
            return last;
        return from < 0 ? -1 : std::max(from - page, 0);
    case TcxLookupStep::PageDown:
        if (from == last && wrap)
            return 0;
        return std::min(std::max(from, 0) + page, last);
    case TcxLookupStep::First:
        break;
    }
    return 0;
}

bool TcxCustomTextEditLookupData::StepsChoose() const {
    return !IsListVisible() || Edit_.CurrentTextProperties()->ImmediateUpdateText;
}

void TcxCustomTextEditLookupData::SelectItem(TcxLookupStep step, bool wrap) {
    if (IsEmpty())
        return;
    const int target = Target(step, wrap);
    StepsChoose() ? SelectKey(target) : SetListItemIndex(target);
}
