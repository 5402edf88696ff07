#pragma once

#include "GuestSheet.h"

class TcxGridCardView;

// Shows guests on cards with their portraits: down columns, along rows, and by their names alone.
class TCardSheet : public TGuestSheet {
    Q_OBJECT

public:
    Q_INVOKABLE TCardSheet() = default;
    void Create(TComponent* owner) override;

private:
    TcxGridCardView* AddCards(int quarter, int count);
};
