#pragma once

#include "Exceptions.h"
#include "Objects.h"

#include <QMetaType>

#include <type_traits>

// A class as a value: it can be stored, compared, asked for its name and ancestors, and makes objects.
// Classes that are made this way have an invokable constructor without arguments.
template <class T>
class ClassOf {
public:
    ClassOf() = default;
    ClassOf(std::nullptr_t) {}

    template <class U>
    requires std::is_base_of_v<T, U> ClassOf(ClassOf<U> other) : Class_(other.MetaObject()) {}

    template <class U = T>
    static ClassOf Of() {
        static_assert(std::is_base_of_v<T, U>);
        return FromMetaObject(&U::staticMetaObject);
    }
    static ClassOf Of(const T* object) { return object ? FromMetaObject(object->metaObject()) : ClassOf(); }

    // Empty when the class is not a T.
    static ClassOf FromMetaObject(const QMetaObject* metaObject) {
        ClassOf result;
        if (metaObject && metaObject->inherits(&T::staticMetaObject))
            result.Class_ = metaObject;
        return result;
    }

    explicit operator bool() const { return Class_ != nullptr; }
    bool operator==(const ClassOf& other) const = default;

    const QMetaObject* MetaObject() const { return Class_; }
    QString Name() const { return QString::fromLatin1(Class_->className()); }

    template <class... Args>
    T* New(Args&&... args) const {
        T* object = qobject_cast<T*>(Class_->newInstance());
        if (!object)
            throw EInvalidOperation(QStringLiteral("Cannot make a %1").arg(Name()));
        return Created(object, std::forward<Args>(args)...);
    }

private:
    const QMetaObject* Class_ = nullptr;
};

// Makes classes known by name to the form reader. Qt's register of types keeps them, each by the type of its
// pointer.
template <class... Classes>
void RegisterClasses() {
    (qRegisterMetaType<Classes*>(), ...);
}

// Null when no class of this name has been registered.
inline const QMetaObject* FindClass(const QString& name) {
    return QMetaType::fromName(name.toLatin1() + '*').metaObject();
}
