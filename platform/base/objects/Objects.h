#pragma once

#include <QObject>

#include <memory>
#include <optional>
#include <utility>
#include <vector>

class TFormFiler;

// Whether an object has gone, known to it and to its guards. With one thread a plain count will do, which
// costs a fraction of a std::shared_ptr's where a guard is taken for each of a million records.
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

    bool IsShared() const { return State_; } // else nobody has asked yet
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
// object and calls Create(), where virtual functions already answer for the real class. Free() is the way
// back.
class TPersistent : public QObject {
    Q_OBJECT

public:
    TPersistent() = default;

    void Create() {} // for those that need no second step

    // Whose part it is; null: nobody's, or that isn't known.
    virtual TPersistent* GetOwner() const { return nullptr; }

    bool IsBeingFreed() const { return Dying_ || Leaving_; } // or still takes its leave
    // The same, or what it is a part of: it accepts nothing any more, and discards what it was given.
    virtual bool IsGoing() const;
    // What stays whole while one of its parts calls out, as a grid with all that is in it; null: nothing.
    virtual const TPersistent* Whole() const;
    virtual bool GoesAfterHandlers() const { return false; } // of its whole

    // Copies what the source publishes, or raises EConvertError when the two do not go together.
    virtual void Assign(const TPersistent* source);

    // Whether a form's text shall hold the property now; values like a new object's are left out anyway.
    virtual bool StoresProperty(const QByteArray& name) const;
    // Whether a value that may also come from elsewhere was set here: only then it is stored, whatever it is.
    virtual std::optional<bool> IsPropertySet(const QByteArray& name) const;

    // Names under which a form's text holds more than the properties.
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
    bool Leaving_ = false; // freed, and waits until nobody works with it any more
};

// At once, but for what is being worked with: see TAsking.
void Free(TPersistent* object);

// For what goes while others are in the midst of a change: it is gone for all who ask, and freed when the
// message that is being handled has been handled.
void FreeLater(TPersistent* object);

// The children of a list, each taken out of it first: what dies may look at the others.
template <class T>
void FreeAll(std::vector<T*>& list) {
    while (!list.empty()) {
        T* object = list.back();
        list.pop_back();
        Free(object);
    }
}

// The second step to life. What cannot take it is destroyed.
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

// Sole owner of an object that has no other.
template <class T>
using Owned = std::unique_ptr<T, TFreeObject>;

template <class T, class... Args>
Owned<T> NewOwned(Args&&... args) {
    return Owned<T>(New<T>(std::forward<Args>(args)...));
}

// Tells code that called out whether the object still lives. It fires before the object is taken apart.
class DestroyGuard {
public:
    explicit DestroyGuard(const TPersistent* object);

    bool Fired() const { return Gone_.IsSet(); }

private:
    TGoneFlag Gone_;
};

// Hides and detaches the object at once and frees it when the message that is being handled has been handled,
// never inside a loop nested in it.
void ReleaseLater(TPersistent* object);

// The handling of one message: what was given to ReleaseLater meanwhile is freed when it ends.
class TReleaseScope {
public:
    TReleaseScope();
    ~TReleaseScope();
    TReleaseScope(const TReleaseScope&) = delete;
    TReleaseScope& operator=(const TReleaseScope&) = delete;
};
