#pragma once

#include "Forms.h"

// Made at the start and not shown by any command yet.
class TdlgNewGame : public TForm {
    Q_OBJECT

public:
    Q_INVOKABLE void cmdCancelClick(QObject*) { ModalResult = mrCancel; }
};

extern TdlgNewGame* dlgNewGame;
