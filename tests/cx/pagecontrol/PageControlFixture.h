#pragma once

#include "../core/ControlFixture.h"
#include "PlainPainter.h"
#include "cxPageControl.h"
#include "cxPageControls.h"

// A form with a page control, 300 x 200, that the plain painter draws as long as no other style is chosen.
// Each character is 10 pixels wide.
class PageControlTest : public ControlTest {
protected:
    PageControlTest() {
        InitPageControls();
        PaintersFactory().RegisterPCPainterClass(TPlainPainter::Kind);
        Pages = Add<TcxPageControl>({0, 0, 300, 200});
        Pages->SetName("Pages");
    }
    ~PageControlTest() override {
        Form.reset();
        DonePageControls();
    }

    TcxTabSheet* AddPage(const QString& caption) {
        TcxTabSheet* page = New<TcxTabSheet>(Form.get());
        page->SetName("Sheet" + QString::number(Form->Components().size()));
        page->SetCaption(caption);
        page->SetPageControl(Pages);
        return page;
    }
    void AddPages(const QStringList& captions) {
        for (const QString& caption : captions)
            AddPage(caption);
    }

    void ClickTab(int visibleIndex) {
        const TRect tab = Pages->Tabs()->GetVisibleTab(visibleIndex)->GetVisibleRect();
        desktop.Click(Pages->Handle(), {(tab.Left + tab.Right) / 2, (tab.Top + tab.Bottom) / 2});
    }

    // The caption of the page that shows, in brackets when its tab is not the current one.
    QString Shown() const {
        QStringList shown;
        for (int i = 0; i < Pages->PageCount(); ++i)
            if (Pages->Pages(i)->Visible())
                shown << Pages->Pages(i)->Caption();
        const TcxTabSheet* active = Pages->ActivePage();
        if (shown.join('+') != (active ? active->Caption() : QString()))
            return "shown: " + shown.join('+') + ", active: " + (active ? active->Caption() : "none");
        const int tab = Pages->TabIndex();
        const bool isCurrent = active ? tab == active->PageIndex() : tab == -1;
        return isCurrent ? shown.join('+') : '(' + shown.join('+') + ')';
    }

    TcxPageControl* Pages = nullptr;
};
