#pragma once

#include "Desktop.h"

#include <QDialog>

#include <functional>

// Runs Qt's loop for a menu or a dialog. Our painting, timers and messages go on meanwhile. The loop ends
// early when the program is asked to end, or when one of them raises: that is rethrown here.
void RunNative(QWidget& menuOrDialog, const std::function<void()>& loop);

// `owner` is the window in front of which they appear, or null.
int ShowMessageBox(QWidget* owner, const QString& text, const QString& caption, quint32 flags);
TFileDialogAnswer AskForFiles(QWidget* owner, const TFileDialogRequest& request);
std::optional<quint32> AskForColor(QWidget* owner, quint32 color);
