#pragma once

#include "VisualStyles.h"

// Visual styles of our own, for desktops that have none to offer: quiet greys, thin lines, and the colour of
// selections where something is active. All is mixed from the system colours of the moment.
//
// SetVisualStyles puts them into place before the library starts.
class TcxPlainStyles : public IVisualStyles {
public:
    bool IsThemeActive() override { return true; }
    HTHEME OpenThemeData(HWND window, const QString& classList) override;
    int CloseThemeData(HTHEME) override { return 0; }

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
};
