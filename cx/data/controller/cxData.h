#pragma once

#include "cxCustomDataController.h"

// The data controller that keeps its records itself and works from the start.
class TcxDataController : public TcxCustomDataController {
    Q_OBJECT

public:
    using TcxCustomDataController::Create;
    void Create(TComponent* owner) override;
};
