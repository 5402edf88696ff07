#include "Collections.h"

#include "Guards.h"

#include <algorithm>

void TCollectionItem::Create(TCollection* collection) {
    TPersistent::Create();
    Collection_ = collection;
    collection->Items_.push_back(this);
    Changed(true);
}

void TCollectionItem::Destroy() {
    if (TCollection* collection = std::exchange(Collection_, nullptr)) {
        std::erase(collection->Items_, this);
        collection->Changed();
    }
    TPersistent::Destroy();
}

TPersistent* TCollectionItem::GetOwner() const {
    return Collection_;
}

int TCollectionItem::Index() const {
    const auto& items = Collection_->Items_;
    return int(std::ranges::find(items, this) - items.begin());
}

void TCollectionItem::SetIndex(int index) {
    const int old = Index();
    if (index == old)
        return;
    Collection_->Items(index); // raises when there is no such place
    const auto first = Collection_->Items_.begin();
    if (index > old)
        std::rotate(first + old, first + old + 1, first + index + 1);
    else
        std::rotate(first + index, first + old, first + old + 1);
    Changed(true);
}

void TCollectionItem::Changed(bool allItems) {
    if (Collection_)
        Collection_->Changed(allItems ? nullptr : this);
}

void TCollection::Create(ClassOf<TCollectionItem> itemClass) {
    TPersistent::Create();
    ItemClass_ = itemClass;
}

void TCollection::Destroy() {
    BeginUpdate(); // so that Update isn't called any more
    Clear();
    TPersistent::Destroy();
}

void TCollection::Assign(const TPersistent* source) {
    const auto* other = dynamic_cast<const TCollection*>(source);
    if (!other)
        return TPersistent::Assign(source);
    if (other == this)
        return;
    BeginUpdate();
    InAnyCase(
        [&] {
            Clear();
            for (const TCollectionItem* item : other->Items_)
                Add()->Assign(item);
        },
        [this] { EndUpdate(); });
}

TCollectionItem* TCollection::Items(int index) const {
    if (index < 0 || index >= Count())
        throw EListError(index);
    return Items_[index];
}

TCollectionItem* TCollection::Add() {
    return ItemClass_.New(this);
}

TCollectionItem* TCollection::Insert(int index) {
    if (index < 0 || index > Count())
        throw EListError(index);
    TCollectionItem* item = Add();
    item->SetIndex(index);
    return item;
}

void TCollection::Delete(int index) {
    Free(Items(index));
}

void TCollection::Clear() {
    if (Items_.empty())
        return;
    BeginUpdate();
    while (!Items_.empty())
        Free(Items_.back());
    EndUpdate();
}

void TCollection::EndUpdate() {
    --UpdateCount_;
    Changed();
}

void TCollection::Changed(TCollectionItem* item) {
    if (UpdateCount_ == 0)
        Update(item);
}

void TOwnedCollection::Create(TPersistent* owner, ClassOf<TCollectionItem> itemClass) {
    TCollection::Create(itemClass);
    Owner_ = owner;
}
