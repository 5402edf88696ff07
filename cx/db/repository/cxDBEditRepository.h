#pragma once

#include "cxDBLookupComboBox.h"
#include "cxEditRepositoryItems.h"

class TcxEditRepositoryLookupComboBoxItem : public TcxEditRepositoryItemOf<TcxLookupComboBoxProperties> {
    Q_OBJECT

public:
    Q_INVOKABLE TcxEditRepositoryLookupComboBoxItem() = default;
    void Loaded() override;
};
