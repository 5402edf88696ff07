#pragma once

#include "cxEdit.h"

// The edits of a host that shows many values and edits one at a time: one for each properties object.
class TcxInplaceEditList {
public:
    TcxCustomEdit* EditForProperties(TcxCustomEditProperties* properties); // made at need, hidden
    TcxCustomEdit* EditForPropertiesClass(ClassOf<TcxCustomEditProperties> propertiesClass); // any of them
    void ReturnListItems(const TcxCustomEdit& edit); // that `edit` has added, to the host's properties
    void DiscardEdit(const TcxCustomEditProperties* properties); // which are about to go

private:
    struct TItem {
        QPointer<TcxCustomEditProperties> Properties;
        Owned<TcxCustomEdit> Edit;
    };
    std::vector<TItem> Items_;
};

// Unless another control is about to get the focus.
void ReturnFocusToHost(const TcxCustomEdit& edit, TWinControl* host);
