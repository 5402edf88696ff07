#pragma once

#include "VisualStyles.h"

#include <QSet>
#include <QStringList>

// Visual styles for tests: they draw nothing and write down what they are asked to draw, as
// "background Button 1/4 0,0,10,10". They are in place while the object lives.
class TRecordedStyles : public IVisualStyles {
public:
    TRecordedStyles() { SetVisualStyles(this); }
    ~TRecordedStyles() override { SetVisualStyles(nullptr); }

    QStringList Drawn;
    QSet<QString> Missing; // classes that the style does not know
    QStringList Open;      // the classes of the handles that are open
    bool Active = true;
    int ContentInset = 2;
    TSize PartSize{13, 13};
    TColor Color = clBlack;
    bool PartiallyTransparent = false;

    bool IsThemeActive() override { return Active; }
    HTHEME OpenThemeData(HWND window, const QString& classList) override;
    int CloseThemeData(HTHEME theme) override;
    int DrawThemeBackground(HTHEME theme, TCanvas& canvas, int part, int state, const TRect& rect,
                            const TRect* clip) override;
    int DrawThemeEdge(HTHEME theme, TCanvas& canvas, int part, int state, const TRect& rect, quint32 edge,
                      quint32 flags, TRect* content) override;
    int DrawThemeText(HTHEME theme, TCanvas& canvas, int part, int state, const QString& text,
                      quint32 textFlags, quint32 textFlags2, const TRect& rect) override;
    int DrawThemeParentBackground(HWND window, TCanvas& canvas, const TRect* rect) override;
    bool IsThemeBackgroundPartiallyTransparent(HTHEME theme, int part, int state) override;
    int GetThemeBackgroundContentRect(HTHEME theme, TCanvas& canvas, int part, int state, const TRect& bounds,
                                      TRect& content) override;
    int GetThemeBackgroundRegion(HTHEME theme, TCanvas& canvas, int part, int state, const TRect& rect,
                                 QRegion& region) override;
    int GetThemePartSize(HTHEME theme, TCanvas& canvas, int part, int state, const TRect* rect,
                         TThemeSize kind, TSize& size) override;
    int GetThemeColor(HTHEME theme, int part, int state, int property, TColor& color) override;

private:
    void Record(const char* what, HTHEME theme, int part, int state, const TRect& rect);

    QStringList Classes_; // by handle, from 1 on
};
