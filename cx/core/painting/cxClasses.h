#pragma once

#include "ClassOf.h"
#include "Components.h"
#include "Geometry.h"
#include "Guards.h"
#include "ListItems.h"
#include "ResourceStrings.h"

#include <memory>
#include <unordered_map>
#include <vector>

// A settings object that belongs to another.
class TcxInterfacedPersistent : public TPersistent {
    Q_OBJECT

public:
    virtual void Create(TPersistent* owner) { Owner_ = owner; }

    TPersistent* Owner() const { return Owner_; }

private:
    TPersistent* Owner_ = nullptr;
};

// A component without a window that other components may be linked to.
class TcxComponent : public TComponent {
    Q_OBJECT

protected:
    void DefineProperties(TFormFiler& filer) override;
};

// Listeners that are called one after the other. Meanwhile some may be added or removed, and the list itself
// may die: a removed listener is not called any more, and a new one not yet.
template <class T>
class TcxListenerList {
public:
    TcxListenerList() = default;
    ~TcxListenerList() { std::fill(Items().begin(), Items().end(), nullptr); }
    TcxListenerList(const TcxListenerList&) = delete;
    TcxListenerList& operator=(const TcxListenerList&) = delete;

    const std::vector<T*>& Listeners() const { return State_->Listeners; } // null: removed
    bool Contains(const T* listener) const { return State_->Places.contains(listener); }
    void Add(T* listener) {
        if (listener && State_->Places.try_emplace(listener, Items().size()).second)
            Items().push_back(listener);
    }
    void Remove(T* listener) {
        const auto place = State_->Places.find(listener);
        if (place == State_->Places.end())
            return;
        Items()[place->second] = nullptr;
        State_->Places.erase(place);
        State_->Tidy();
    }

    template <class F>
    void Tell(F tell) {
        const std::shared_ptr<TState> state = State_; // outlives the list
        const TTelling telling(*state);
        const size_t count = state->Listeners.size();
        for (size_t i = 0; i < count; ++i)
            if (T* listener = state->Listeners[i])
                tell(*listener);
    }

private:
    struct TState {
        std::vector<T*> Listeners;
        std::unordered_map<const T*, size_t> Places; // of the present listeners
        int Telling = 0;

        // Closes the gaps only when half of the listeners have been removed, so that removing many is quick.
        void Tidy() {
            if (Telling > 0 || Listeners.size() <= 2 * Places.size())
                return;
            std::erase(Listeners, nullptr);
            for (size_t i = 0; i < Listeners.size(); ++i)
                Places[Listeners[i]] = i;
        }
    };
    struct TTelling {
        explicit TTelling(TState& state) : State(state) { ++State.Telling; }
        ~TTelling() {
            --State.Telling;
            State.Tidy();
        }
        TState& State;
    };

    std::vector<T*>& Items() const { return State_->Listeners; }

    std::shared_ptr<TState> State_ = std::make_shared<TState>();
};

// Classes with descriptions for the user, in the order in which they came.
template <class T>
class TcxRegisteredClasses {
public:
    void AddClass(ClassOf<T> type, const QString& description) {
        if (IndexOfClass(type) < 0)
            Items_.push_back({type, description});
    }
    void DropClass(ClassOf<T> type) {
        std::erase_if(Items_, [&](const TItem& item) { return item.Class == type; });
    }
    ClassOf<T> ClassNamed(const QString& name) const { // empty when there is none; case counts
        for (const TItem& item : Items_)
            if (item.Class.Name() == name)
                return item.Class;
        return {};
    }
    int Count() const { return int(Items_.size()); }
    ClassOf<T> ClassAt(int index) const { return ListItem(Items_, index).Class; }
    const QString& DescriptionAt(int index) const { return ListItem(Items_, index).Description; }
    int IndexOfClass(ClassOf<T> type) const {
        for (int i = 0; i < Count(); ++i)
            if (Items_[i].Class == type)
                return i;
        return -1;
    }

private:
    struct TItem {
        ClassOf<T> Class;
        QString Description;
    };
    std::vector<TItem> Items_;
};

// Finds for a class what was registered for it or for its nearest registered ancestor, the latest one first.
template <class T>
class TcxRegisteredClassList {
public:
    void AddMapping(const QMetaObject* key, T* registered) {
        Items_.insert(Items_.begin() + PlaceFor(key), {key, registered});
    }
    void RemoveMapping(const QMetaObject* key, T* registered) {
        std::erase_if(Items_,
                      [&](const TPair& pair) { return pair.Key == key && pair.Registered == registered; });
    }
    T* ClassFor(const QMetaObject* key) const { // null when there is none
        const auto found = std::find_if(Items_.rbegin(), Items_.rend(),
                                        [&](const TPair& pair) { return key->inherits(pair.Key); });
        return found == Items_.rend() ? nullptr : found->Registered;
    }

private:
    struct TPair {
        const QMetaObject* Key;
        T* Registered;
    };
    size_t PlaceFor(const QMetaObject* key) const { // behind its ancestors, else before its descendants
        size_t place = Items_.size();
        for (size_t i = Items_.size(); i-- > 0;) {
            if (key->inherits(Items_[i].Key))
                return i + 1;
            if (Items_[i].Key->inherits(key))
                place = i;
        }
        return place;
    }

    std::vector<TPair> Items_; // an ancestor stands before its descendants
};

struct TcxAutoWidthItem {
    int MinimumWidth = 0;
    int PreferredWidth = 0;
    bool IsFixed = false;
    int FittedWidth = -1; // until it is decided
};

// Fits columns into a width: fixed ones keep theirs, the others share the rest in proportion.
class TcxAutoWidthObject {
public:
    int TargetWidth = 0;

    TcxAutoWidthItem& NewItem(int minimumWidth, int preferredWidth, bool isFixed);
    const TcxAutoWidthItem& ItemAt(int index) const { return ListItem(Items_, index); }
    int Count() const { return int(Items_.size()); }
    int TotalWidth() const;
    void DistributeWidths();

private:
    std::vector<TcxAutoWidthItem> Items_;
};
