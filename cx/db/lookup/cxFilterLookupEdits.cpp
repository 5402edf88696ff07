#include "cxFilterLookupEdits.h"

void TcxFilterLookupComboBoxHelper::PrepareProperties(TcxCustomEditProperties& properties,
                                                      const TcxCustomEditProperties& source,
                                                      bool keepButtons) const {
    TcxFilterComboBoxHelper::PrepareProperties(properties, source, keepButtons);
    auto& lookup = static_cast<TcxLookupComboBoxProperties&>(properties);
    if (static_cast<const TcxLookupComboBoxProperties&>(source).IsDefinedByField()) {
        lookup.AttachDefaultValuesProvider(source.DefaultValuesProvider()); // which knows the list
        lookup.NotifyChanged();
    }
    lookup.PopupAutoSize = true;
    lookup.SetDropDownListStyle(lsFixedList);
    lookup.SetPopupSizeable(true);
    lookup.SetIncrementalFiltering(true);
}
