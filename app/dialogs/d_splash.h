#pragma once

#include "Buttons.h"
#include "Forms.h"
#include "Images.h"
#include "Labels.h"
#include "StVInfo.h"

// Shown while the program starts, and as its about box.
class TdlgSplash : public TForm {
    Q_OBJECT
    Q_PROPERTY(TLabel* lbVersion MEMBER lbVersion STORED false)
    Q_PROPERTY(TButton* cmdClose MEMBER cmdClose STORED false)
    Q_PROPERTY(TStVersionInfo* verinfo MEMBER verinfo STORED false)

public:
    int ShowAsAboutBox(); // modally, with its Close button

    Q_INVOKABLE void FormCreate(QObject* sender);
    Q_INVOKABLE void Image1Click(QObject* sender);
    Q_INVOKABLE void cmdCloseClick(QObject* sender);

    TLabel* lbVersion = nullptr;
    TButton* cmdClose = nullptr;
    TStVersionInfo* verinfo = nullptr;
};
