#include "cxFilterLookupEdits.h"

void TcxFilterLookupComboBoxHelper::PrepareProperties(TcxCustomEditProperties& properties,
                                                      const TcxCustomEditProperties& source,
                                                      bool keepButtons) const {
    TcxFilterComboBoxHelper::PrepareProperties(properties, source, keepButtons);
    auto& lookup = static_cast<TcxLookupComboBoxProperties&>(properties);
    lookup.PopupAutoSize = true;
    lookup.SetDropDownListStyle(lsFixedList);
    lookup.SetPopupSizeable(true);
    lookup.SetIncrementalFiltering(true);
}
