#pragma once

#include "cxFilterCriteria.h"

#include "Components.h"

// A component that holds only a filter, so that the filter can be written with its published properties.
class TFilterWrapper : public TComponent {
    Q_OBJECT
    Q_PROPERTY(TcxFilterCriteria* Filter READ Filter)

public:
    using TComponent::Create;
    void Create(TcxFilterCriteria* filter) {
        Filter_ = filter;
        TComponent::Create(nullptr);
    }

    TcxFilterCriteria* Filter() const { return Filter_; }

private:
    TcxFilterCriteria* Filter_ = nullptr;
};
