#pragma once

#include <QObject>

#include <memory>
#include <optional>
#include <utility>
#include <vector>

class TFormFiler;

// Whether an object has been freed, shared by the object and its guards. With one thread a plain count will
// do, which costs a fraction of a std::shared_ptr's where a guard is taken for each of a million records.
class TGoneFlag {
public:
    TGoneFlag() = default;
    explicit TGoneFlag(bool gone) : State_(new TState{gone}) {}
    TGoneFlag(const TGoneFlag& other) : State_(other.State_) {
        if (State_)
            ++State_->Holders;
    }
    TGoneFlag& operator=(TGoneFlag other) {
        std::swap(State_, other.State_);
        return *this;
    }
    ~TGoneFlag() {
        if (State_ && --State_->Holders == 0)
            delete State_;
    }

    bool IsShared() const { return State_; } // false until the first guard is made
    bool IsSet() const { return State_->Gone; }
    void Set() {
        if (State_)
            State_->Gone = true;
    }

private:
    struct TState {
        bool Gone;
        int Holders = 1;
    };
    TState* State_ = nullptr;
};

// The root of all objects whose properties can be published. Constructors only set fields: New() makes the
// object and calls Create(), where virtual functions already answer for the real class. Free() calls
// Destroy() and deletes it.
class TPersistent : public QObject {
    Q_OBJECT

public:
    TPersistent() = default;

    void Create() {} // for classes that need no second step

    // The object that this one is a part of. Null: it is no part, or that isn't known.
    virtual TPersistent* GetOwner() const { return nullptr; }

    bool IsBeingFreed() const { return Dying_ || Leaving_; } // also while FreeLater() waits
    // Whether this object, or one that it is a part of, is being freed: it then accepts nothing any more, and
    // discards what was typed.
    virtual bool IsGoing() const;
    // The object, such as a grid, that isn't taken apart while this part of it calls a handler. Null: none.
    virtual const TPersistent* Whole() const;
    // Whether Free() waits for the end of the message while any part of its Whole() calls a handler.
    virtual bool GoesAfterHandlers() const { return false; }

    // Copies what the source publishes, or raises EConvertError when the two do not go together.
    virtual void Assign(const TPersistent* source);

    // Whether a form's text shall hold the property now; default values are left out anyway.
    virtual bool StoresProperty(const QByteArray& name) const;
    // For a property whose value may also come from elsewhere: whether it was set here. Only then a form's
    // text holds it, also when it is the default.
    virtual std::optional<bool> IsPropertySet(const QByteArray& name) const;

    // Defines what a form's text holds besides the properties.
    virtual void DefineProperties(TFormFiler& filer) { Q_UNUSED(filer) }

protected:
    virtual void AssignTo(TPersistent* target) const;

    virtual void BeforeDestruction() {}
    virtual void Destroy() {} // the own part first, then the base's
    virtual void Detach() {}  // what ReleaseLater does at once: hide and leave the parent

private:
    friend class DestroyGuard;
    friend void Free(TPersistent* object);
    friend void FreeLater(TPersistent* object);
    friend void ReleaseLater(TPersistent* object);

    mutable TGoneFlag Gone_; // made by the first guard
    bool Dying_ = false;
    bool Leaving_ = false; // given to FreeLater()
};

// Frees the object at once, or at the end of the message while a TAsking holds it.
void Free(TPersistent* object);

// For an object that other code may still be working with: its guards fire at once, and it is deleted at the
// end of the message that is being handled.
void FreeLater(TPersistent* object);

// Frees all objects of a list. Each leaves the list first, as its Destroy() may look at the others.
template <class T>
void FreeAll(std::vector<T*>& list) {
    while (!list.empty()) {
        T* object = list.back();
        list.pop_back();
        Free(object);
    }
}

// Calls Create() on a new object, and frees the object when that raises.
template <class T, class... Args>
T* Created(T* object, Args&&... args) {
    try {
        object->Create(std::forward<Args>(args)...);
    } catch (...) {
        Free(object);
        throw;
    }
    return object;
}

template <class T, class... Args>
T* New(Args&&... args) {
    return Created(new T, std::forward<Args>(args)...);
}

struct TFreeObject {
    void operator()(TPersistent* object) const { Free(object); }
};

// The only owner of an object, which it frees with Free().
template <class T>
using Owned = std::unique_ptr<T, TFreeObject>;

template <class T, class... Args>
Owned<T> NewOwned(Args&&... args) {
    return Owned<T>(New<T>(std::forward<Args>(args)...));
}

// Tells code that has called a handler whether the object still lives. It fires before Destroy() is called.
class DestroyGuard {
public:
    explicit DestroyGuard(const TPersistent* object);

    bool Fired() const { return Gone_.IsSet(); }

private:
    TGoneFlag Gone_;
};

// Hides and detaches the object at once, and frees it when the message that is being handled has been
// handled: not earlier, in a message loop nested in it.
void ReleaseLater(TPersistent* object);

// The handling of one message: what was given to ReleaseLater meanwhile is freed when it ends.
class TReleaseScope {
public:
    TReleaseScope();
    ~TReleaseScope();
    TReleaseScope(const TReleaseScope&) = delete;
    TReleaseScope& operator=(const TReleaseScope&) = delete;
};
