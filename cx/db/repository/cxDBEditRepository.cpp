#include "cxDBEditRepository.h"

void TcxEditRepositoryLookupComboBoxItem::Loaded() {
    WhileAlive(
        this, [this] { TcxEditRepositoryItemOf::Loaded(); }, [this] { Properties()->ClampListFieldIndex(); });
}
