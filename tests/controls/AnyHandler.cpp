#include "AnyHandler.h"

#include "Collections.h"
#include "Components.h"
#include "FormValues.h"

#include <QMetaProperty>

namespace {

struct TBoundToAny : TEventBase { // Handle() fits each event
    static void Attach(TEventBase& event, QObject* handler) {
        (event.*&TBoundToAny::Lambda_).reset();
        event.*& TBoundToAny::Object_ = handler;
        event.*& TBoundToAny::MethodIndex_ = handler->metaObject()->indexOfMethod("Handle()");
    }
};

} // namespace

void TAnyHandler::Handle() {
    if (Act_)
        Act_();
}

void TAnyHandler::Hear(TEventBase& event) {
    TBoundToAny::Attach(event, this);
}

void TAnyHandler::HearAllOf(TPersistent& object) {
    const QMetaObject* metaObject = object.metaObject();
    for (int i = 0; i < metaObject->propertyCount(); ++i) {
        const QMetaProperty property = metaObject->property(i);
        QVariant value = property.read(&object);
        if (IsEvent(value.metaType())) {
            Hear(*static_cast<TEventBase*>(value.data()));
            property.write(&object, value);
        } else if (auto* part = qobject_cast<TPersistent*>(value.value<QObject*>());
                   part && !qobject_cast<TComponent*>(part)) {
            HearAllOf(*part);
        }
    }
    if (const auto* items = qobject_cast<TCollection*>(&object))
        for (int i = 0; i < items->Count(); ++i)
            HearAllOf(*items->Items(i));
}
