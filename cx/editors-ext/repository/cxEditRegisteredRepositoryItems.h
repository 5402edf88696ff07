#pragma once

#include "cxEditRepository.h"

#include <map>

class TcxValueType;

// An item of the program's own repository.
template <class TItem>
TItem* NewSharedItem() {
    return static_cast<TItem*>(
        EditRepositoryInstance()->CreateItem(ClassOf<TcxEditRepositoryItem>::Of<TItem>()));
}

// The default editors for kinds of values. A repository owns the items; one that is freed is no longer
// offered.
template <class TKey>
class TcxEditRegisteredRepositoryItems {
public:
    TcxEditRepositoryItem* DefaultItem() const { return Living(DefaultItem_); } // null: none
    void SetDefaultItem(TcxEditRepositoryItem* item) { DefaultItem_ = item; }

    TcxEditRepositoryItem* ItemFor(const TKey& key) const { // the default one for a key without its own
        const auto found = Items_.find(key);
        return found == Items_.end() ? DefaultItem() : LivingOrDefault(found->second);
    }
    void AddItem(const TKey& key, TcxEditRepositoryItem* item) { // the first one for a key stays
        QPointer<TcxEditRepositoryItem>& place = Items_[key];
        if (!Living(place))
            place = item;
    }
    void RemoveItem(const TKey& key) { Items_.erase(key); }

protected:
    TcxEditRepositoryItem* LivingOrDefault(const QPointer<TcxEditRepositoryItem>& item) const {
        TcxEditRepositoryItem* living = Living(item);
        return living ? living : DefaultItem();
    }

private:
    // Null for an item that is being freed, as its listeners ask for another one then.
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
