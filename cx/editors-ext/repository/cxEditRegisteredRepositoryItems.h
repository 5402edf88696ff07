#pragma once

#include "cxEditRepository.h"

#include <map>

class TcxValueType;

// Which shared settings edit values of a kind, where nobody has chosen others. The items stay their
// repository's; one that goes is no longer offered.
template <class TKey>
class TcxEditRegisteredRepositoryItems {
public:
    TcxEditRepositoryItem* DefaultItem() const { return Living(DefaultItem_); } // null: none
    void SetDefaultItem(TcxEditRepositoryItem* item) { DefaultItem_ = item; }

    TcxEditRepositoryItem* ItemFor(const TKey& key) const { // the default one for a key without its own
        const auto found = Items_.find(key);
        TcxEditRepositoryItem* item = found == Items_.end() ? nullptr : Living(found->second);
        return item ? item : DefaultItem();
    }
    void AddItem(const TKey& key, TcxEditRepositoryItem* item) { // the first one for a key stays
        QPointer<TcxEditRepositoryItem>& place = Items_[key];
        if (!Living(place))
            place = item;
    }
    void RemoveItem(const TKey& key) { Items_.erase(key); }

private:
    // Those who follow an item ask for another while it is going.
    static TcxEditRepositoryItem* Living(const QPointer<TcxEditRepositoryItem>& item) {
        return item && !item->IsDestroying() ? item.data() : nullptr;
    }

    QPointer<TcxEditRepositoryItem> DefaultItem_;
    std::map<TKey, QPointer<TcxEditRepositoryItem>> Items_;
};

// By the type of values in a data controller
using TcxEditDataRegisteredRepositoryItems = TcxEditRegisteredRepositoryItems<const TcxValueType*>;
TcxEditDataRegisteredRepositoryItems& DataRepositoryItemsInstance();

void RegisterValueTypeDefaults();
void UnregisterValueTypeDefaults();
