#pragma once

#include "cxClasses.h"
#include "cxConditionOperators.h"
#include "cxEdit.h"

class TcxValueType;

struct TcxFilterEditValue {
    TVariant Value = TVariant::Null();
    QString DisplayText;
};

// How a value to filter by is entered, where the column is edited by some kind of properties: in which edit,
// and by which operators it may be compared. There is one object for each kind, without any state.
// "Source" are the column's properties.
class TcxCustomFilterEditHelper {
public:
    virtual ~TcxCustomFilterEditHelper() = default;

    virtual ClassOf<TcxCustomEdit> FilterEditClass() const = 0;
    virtual TcxConditionOperatorSet SupportedOperators(const TcxCustomEditProperties& source,
                                                       bool extended) const; // also those for several values
    virtual bool ValueFitsType(const TcxValueType& type,
                               TVariant& value) const;          // may convert it
    virtual bool FiltersByDisplayText() const { return false; } // the edit shows the text, not the value

    // Properties of the edit's kind
    virtual void PrepareProperties(TcxCustomEditProperties& properties, const TcxCustomEditProperties& source,
                                   bool keepButtons) const;
    virtual bool KeepsEditButtons(const TcxCustomEditProperties& properties) const;

    // The edit
    virtual void InitializeFilterEdit(TcxCustomEdit& edit, const TcxCustomEditProperties& source) const;
    virtual TcxFilterEditValue ReadEditValue(const TcxCustomEdit& edit,
                                             const TcxCustomEditProperties& source) const;
    virtual void PutEditValue(TcxCustomEdit& edit, const TcxCustomEditProperties& source,
                              const TVariant& value) const = 0;

protected:
    static void ClearPropertiesEvents(TcxCustomEditProperties& properties);
};

template <class T>
const T& FilterEditHelper() {
    static const T helper;
    return helper;
}

// Which helper serves which properties, and all that derive from them.
class TcxFilterEditsController {
public:
    template <class TProperties, class THelper>
    void Register() {
        Helpers_.AddMapping(&TProperties::staticMetaObject, &FilterEditHelper<THelper>());
    }
    template <class TProperties, class THelper>
    void Unregister() {
        Helpers_.RemoveMapping(&TProperties::staticMetaObject, &FilterEditHelper<THelper>());
    }
    const TcxCustomFilterEditHelper* HelperFor(const TcxCustomEditProperties& properties) const { // or null
        return Helpers_.ClassFor(properties.metaObject());
    }

private:
    TcxRegisteredClassList<const TcxCustomFilterEditHelper> Helpers_;
};
TcxFilterEditsController& GlobalFilterEditHelpers();

// An edit that stands alone.
Owned<TcxCustomEdit> CreateFilterEdit(const TcxCustomFilterEditHelper& helper,
                                      const TcxCustomEditProperties& source);

// The value with which an edit is opened. It stays until the user enters another one, though the edit may be
// unable to show it.
class TcxFilterOldValue {
public:
    void PutInto(TcxCustomEdit& edit, const TcxCustomEditProperties& source,
                 const TcxCustomFilterEditHelper& helper, const TcxFilterEditValue& value);
    TcxFilterEditValue ReadFrom(const TcxCustomEdit& edit, const TcxCustomEditProperties& source,
                                const TcxCustomFilterEditHelper& helper) const;

private:
    TcxFilterEditValue Value_;
    TVariant Shown_; // what the edit has made of it
};

class EcxFilterControlError : public Exception {
public:
    using Exception::Exception;
};

// Makes a value that was read from the edit ready for a column of the type. One that doesn't fit puts the
// focus into the edit and raises EcxFilterControlError. Without a type everything fits.
void CheckFilterValue(TcxCustomEdit& edit, TVariant& value, TcxConditionOperator op, const TcxValueType* type,
                      const TcxCustomFilterEditHelper& helper);
