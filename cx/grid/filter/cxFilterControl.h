#pragma once

#include "cxFilterCriteria.h"

class TComponent;
class TcxCustomEditProperties;
class TcxValueType;

// A component whose items the user may filter by.
class IcxFilterControl {
public:
    virtual TcxFilterCriteria* GetCriteria() = 0; // null: filters can't be applied

    virtual int GetItemCount() const = 0;
    virtual QString GetItemCaption(int index) const = 0;
    virtual QString GetItemFieldName(int index) const = 0;
    virtual TcxFilterItemLink GetItemLink(int index) const = 0; // its number in a filter's file
    virtual TcxCustomEditProperties* GetItemProperties(int index) const = 0;
    virtual const TcxValueType* GetItemValueTypeClass(int index) const = 0;

protected:
    ~IcxFilterControl() = default;
};

// A filter builder that can be given the component to filter.
class IcxFilterLinkAcceptor {
public:
    virtual void AcceptLink(TComponent* component) = 0;

protected:
    ~IcxFilterLinkAcceptor() = default;
};
