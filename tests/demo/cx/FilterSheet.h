#pragma once

#include "GuestSheet.h"
#include "cxCustomFilterControl.h"

// Shows a table of guests beside the filter builder that chooses among them.
class TFilterSheet : public TGuestSheet {
    Q_OBJECT

public:
    Q_INVOKABLE TFilterSheet() = default;
    void Create(TComponent* owner) override;
    void Dress(TcxLookAndFeelKind kind, bool native);

private:
    TcxFilterControl* Builder_ = nullptr;
};
