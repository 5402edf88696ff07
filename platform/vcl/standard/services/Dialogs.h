#pragma once

#include "Colors.h"
#include "Components.h"
#include "Desktop.h"

#include <QStringList>

namespace Dialogs {
Q_NAMESPACE

enum TOpenOption {
    ofOverwritePrompt = 1,
    ofHideReadOnly = 2,
    ofPathMustExist = 4,
    ofFileMustExist = 8,
    ofEnableSizing = 16,
    ofAllowMultiSelect = 32,
};
Q_DECLARE_FLAGS(TOpenOptions, TOpenOption)
Q_FLAG_NS(TOpenOptions)
Q_DECLARE_OPERATORS_FOR_FLAGS(TOpenOptions)
} // namespace Dialogs
using namespace Dialogs;

// Asks for the name of a file to open.
class TOpenDialog : public TComponent {
    Q_OBJECT
    Q_PROPERTY(QString DefaultExt MEMBER DefaultExt)
    Q_PROPERTY(QString FileName MEMBER FileName)
    Q_PROPERTY(QString Filter MEMBER Filter)
    Q_PROPERTY(int FilterIndex MEMBER FilterIndex)
    Q_PROPERTY(QString InitialDir MEMBER InitialDir)
    Q_PROPERTY(Dialogs::TOpenOptions Options MEMBER Options)
    Q_PROPERTY(QString Title MEMBER Title)

public:
    Q_INVOKABLE TOpenDialog() = default;

    bool Execute(); // false: cancelled
    const QStringList& Files() const { return Files_; }

    QString DefaultExt;
    QString FileName;
    QString Filter;      // "text|*.ext|text|*.one;*.two"
    int FilterIndex = 1; // after Execute the type that was chosen
    QString InitialDir;
    TOpenOptions Options = ofHideReadOnly | ofEnableSizing;
    QString Title;

protected:
    virtual TFileDialogRequest::TKind Kind() const { return TFileDialogRequest::TKind::Open; }

private:
    QStringList Files_;
};

class TSaveDialog : public TOpenDialog {
    Q_OBJECT

public:
    Q_INVOKABLE TSaveDialog() = default;

protected:
    TFileDialogRequest::TKind Kind() const override { return TFileDialogRequest::TKind::Save; }
};

class TOpenPictureDialog : public TOpenDialog {
    Q_OBJECT

public:
    Q_INVOKABLE TOpenPictureDialog() = default;

protected:
    TFileDialogRequest::TKind Kind() const override { return TFileDialogRequest::TKind::OpenPicture; }
};

class TSavePictureDialog : public TSaveDialog {
    Q_OBJECT

public:
    Q_INVOKABLE TSavePictureDialog() = default;

protected:
    TFileDialogRequest::TKind Kind() const override { return TFileDialogRequest::TKind::SavePicture; }
};

class TColorDialog : public TComponent {
    Q_OBJECT
    Q_PROPERTY(Colors::TColor Color MEMBER Color)

public:
    Q_INVOKABLE TColorDialog() = default;

    bool Execute();

    TColor Color = clBlack;
};
