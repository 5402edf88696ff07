#pragma once

#include "ScriptDesktop.h"
#include "f_main.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

// The program's windows as it has them after its start, with a folder of its own for its settings.
class TMainWindowTest : public testing::Test {
protected:
    ~TMainWindowTest() override { CloseForms(); }

    void Open(const QByteArray& settings = {}, const QStringList& arguments = {});
    void CloseForms();
    QString FileName(const QString& name) const { return Folder_.filePath(name); }

    template <class T>
    T* Find(const char* name) const {
        return qobject_cast<T*>(frmMain->FindComponent(name));
    }
    TSpeedButton* Button(const char* name) const { return Find<TSpeedButton>(name); }
    void Click(const char* name);
    QString TextAt(int x, int y) const; // of a label on the table; empty when it is hidden
    QImage CardAt(int x, int y) const;

    const TPoker& Poker() const { return frmMain->Poker(); }
    bool HumansTurn() const { return Button("cmdFoldHand")->Enabled(); }

    TCardTable Table;

private:
    QTemporaryDir Folder_;
};
