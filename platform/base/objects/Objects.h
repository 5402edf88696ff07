#pragma once

#include <QObject>

#include <memory>
#include <optional>
#include <utility>

class TFormFiler;

// The root of all objects whose properties can be published. Constructors only set fields: New() makes the
// object and calls Create(), where virtual functions already answer for the real class. Free() is the way
// back.
class TPersistent : public QObject {
    Q_OBJECT

public:
    TPersistent() = default;

    virtual void Create() {}

    // Whose part it is; null: nobody's, or that isn't known.
    virtual TPersistent* GetOwner() const { return nullptr; }

    bool IsBeingFreed() const { return Dying_; } // or still takes its leave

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
    friend void ReleaseLater(TPersistent* object);

    mutable std::shared_ptr<bool> Gone_; // made by the first guard
    bool Dying_ = false;
};

void Free(TPersistent* object);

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

    bool Fired() const { return *Gone_; }

private:
    std::shared_ptr<const bool> Gone_;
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
