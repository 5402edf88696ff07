#pragma once

#include "Asking.h"

#include <QMetaMethod>
#include <QObject>
#include <QPointer>

#include <functional>
#include <memory>
#include <type_traits>

// An event without the types of its arguments, for the form reader.
class TEventBase {
public:
    virtual ~TEventBase() = default;

    // False when the method's parameters are not exactly the event's arguments.
    virtual bool Bind(QObject* object, const QMetaMethod& method) = 0;

    bool Assigned() const { return Lambda_ || Object_; }
    explicit operator bool() const { return Assigned(); }

    QObject* Object() const { return Object_; }
    QMetaMethod Method() const {
        return Object_ ? Object_->metaObject()->method(MethodIndex_) : QMetaMethod();
    }

protected:
    TEventBase() = default;
    TEventBase(const TEventBase&) = default;
    TEventBase& operator=(const TEventBase&) = default;

    bool SameHandler(const TEventBase& other) const {
        return Lambda_ == other.Lambda_ && Object_ == other.Object_ && MethodIndex_ == other.MethodIndex_;
    }

    std::shared_ptr<const void> Lambda_;
    QPointer<QObject> Object_;
    int MethodIndex_ = -1;
};

// Keeps the sender's Whole() from being deleted while a handler runs, see TAsking. IsHeard() is false for a
// part that is being freed: its events call no handlers any more.
class TTelling {
public:
    explicit TTelling(const QObject* sender);

    bool IsHeard() const { return !Whole_ || !Sender_->IsGoing(); }

private:
    const TPersistent* const Sender_;
    const TPersistent* const Whole_;
    const TAsking Asking_{Whole_};
};

// A place for one handler: a lambda, or an object with one of its invokable methods. Handlers answer through
// arguments by reference. A call does nothing when there is no handler, or its object has been freed.
template <class... Args>
class TEvent : public TEventBase {
public:
    using TFunction = std::function<void(Args...)>;

    TEvent() = default;
    TEvent(std::nullptr_t) {}

    template <class F>
    requires(std::is_invocable_v<F, Args...> && !std::is_base_of_v<TEventBase, std::decay_t<F>>)
        TEvent(F&& function) {
        Lambda_ = std::make_shared<const TFunction>(std::forward<F>(function));
    }

    // The method's name without its parameters. Empty when the object has no such method that fits.
    TEvent(QObject* object, const char* methodName) {
        const QMetaObject* metaObject = object->metaObject();
        for (int i = metaObject->methodCount() - 1; i >= 0; --i)
            if (metaObject->method(i).name() == methodName && Bind(object, metaObject->method(i)))
                return;
    }

    bool Bind(QObject* object, const QMetaMethod& method) override {
        if (!Fits(method))
            return false;
        Lambda_.reset();
        Object_ = object;
        MethodIndex_ = method.methodIndex();
        return true;
    }

    bool operator==(const TEvent& other) const { return SameHandler(other); }

    void operator()(Args... args) const {
        if (!Assigned())
            return;
        const TTelling telling(SenderOf(args...));
        if (!telling.IsHeard())
            return;
        if (Lambda_) {
            const auto function =
                std::static_pointer_cast<const TFunction>(Lambda_); // outlives a reassignment
            (*function)(std::forward<Args>(args)...);
        } else if (QObject* object = Object_) {
            void* arguments[] = {nullptr,
                                 const_cast<void*>(static_cast<const void*>(std::addressof(args)))...};
            QMetaObject::metacall(object, QMetaObject::InvokeMetaMethod, MethodIndex_, arguments);
        }
    }

private:
    template <class First, class... Others>
    static const QObject* SenderOf(const First& first, const Others&...) {
        if constexpr (std::is_convertible_v<First, const QObject*>)
            return first;
        else
            return nullptr;
    }
    static const QObject* SenderOf() { return nullptr; }

    static bool Fits(const QMetaMethod& method) {
        if (method.parameterCount() != sizeof...(Args) ||
            method.returnMetaType() != QMetaType::fromType<void>())
            return false;
        [[maybe_unused]] int index = 0;
        return (FitsParameter<Args>(method, index++) && ...);
    }

    template <class Arg>
    static bool FitsParameter(const QMetaMethod& method, int index) {
        constexpr QMetaType type = QMetaType::fromType<std::remove_cvref_t<Arg>>();
        if constexpr (std::is_lvalue_reference_v<Arg> && !std::is_const_v<std::remove_reference_t<Arg>>)
            return method.parameterTypes().at(index) ==
                   QByteArray(type.name()) + '&'; // Qt knows references by name only
        else
            return method.parameterMetaType(index) == type;
    }
};

// The event of most controls: its only argument is the sender.
using TNotifyEvent = TEvent<QObject*>;
