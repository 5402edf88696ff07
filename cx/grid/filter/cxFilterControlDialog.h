#pragma once

#include "cxCustomFilterControl.h"
#include "cxFormOfText.h"

#include "Dialogs.h"
#include "Published.h"

struct TcxFilterBuilderSettings {
    TComponent* Link = nullptr; // whose items are filtered by
    TcxLookAndFeel* LookAndFeel = nullptr;
    TColor Color = clDefault; // the control's
    QString InitialDir = {};  // for files
    TNotifyEvent OnApplyFilter = {};
    TNotifyEvent OnShow = {};
    ClassOf<TcxCustomFilterControl> ControlClass = ClassOf<TcxCustomFilterControl>::Of<TcxFilterControl>();
};

// A filter builder with buttons that apply its filter, and keep it in files.
class TfmFilterControlDialog : public TcxFormOfText {
    Q_OBJECT
    PUBLISHED(TOpenDialog*, OpenDialog);
    PUBLISHED(TSaveDialog*, SaveDialog);

public:
    using TcxFormOfText::Create;
    void Create(const TcxFilterBuilderSettings& settings);

    TcxCustomFilterControl* Control() const { return Control_; }

    Q_INVOKABLE void FormClose(QObject* sender, Forms::TCloseAction& action);
    Q_INVOKABLE void btApplyClick(QObject*) { Control_->ApplyFilter(); } // an error keeps the dialog open
    Q_INVOKABLE void btOpenClick(QObject* sender);
    Q_INVOKABLE void btSaveClick(QObject* sender);

private:
    void Place();
    void SetFileName(const QString& fileName);

    TcxCustomFilterControl* Control_ = nullptr;
};

// Answers whether the user has left it with OK.
bool ShowFilterBuilderDialog(const TcxFilterBuilderSettings& settings);
