#pragma once

#include "Variant.h"

#include <QStringList>

// What can keep its settings in a stored layout: each property has a name and a value, and so have the
// objects within.
class IcxStoredObject {
public:
    virtual QString StoredObjectName() const { return {}; }
    virtual QStringList ListStoredProperties() const { return {}; }
    virtual TVariant ReadStoredProperty(const QString& name) const = 0; // Null: there is none of this name
    virtual void WriteStoredProperty(const QString& name, const TVariant& value) = 0;

protected:
    ~IcxStoredObject() = default;
};
