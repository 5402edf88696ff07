#pragma once

#include "Buttons.h"
#include "Forms.h"
#include "Images.h"
#include "Labels.h"
#include "Published.h"
#include "StVInfo.h"

// Shown while the program starts, and as its about box.
class TdlgSplash : public TForm {
    Q_OBJECT
    PUBLISHED(TLabel*, lbVersion);
    PUBLISHED(TButton*, cmdClose);
    PUBLISHED(TStVersionInfo*, verinfo);

public:
    int ShowAsAboutBox(); // modally, with its Close button

    Q_INVOKABLE void FormCreate(QObject* sender);
    Q_INVOKABLE void Image1Click(QObject* sender);
    Q_INVOKABLE void cmdCloseClick(QObject* sender);
};
