#pragma once

#include "Forms.h"
#include "Htmlview.h"
#include "Input.h"
#include "ScriptDesktop.h"

#include <gtest/gtest.h>

// A viewer that fills its form, 300 x 102 pixels with its border.
class TViewerForm : public TForm {
public:
    void Create(TComponent* owner) override {
        CreateNew(owner);
        SetClientWidth(300);
        SetClientHeight(102);
        Viewer = New<THTMLViewer>(this);
        Viewer->SetAlign(alClient);
        Viewer->SetParent(this);
        SetVisible(true);
    }

    THTMLViewer* Viewer = nullptr;
};

class ViewerTest : public testing::Test {
protected:
    QImage PaintedAnew() {
        for (int i = 0; i < View.ControlCount(); ++i)
            View.Controls(i)->Repaint();
        return desktop.Picture(Form->Handle());
    }

    Owned<TViewerForm> Form = NewOwned<TViewerForm>(nullptr);
    THTMLViewer& View = *Form->Viewer;
};
