#pragma once

#include "Colors.h"
#include "Geometry.h"

#include <QRegion>
#include <QString>

class TCanvas;
enum HWND : quint32;

enum HTHEME : quint32 { NoTheme = 0 };
enum TThemeSize { TS_MIN, TS_TRUE, TS_DRAW };

// Draws parts of controls in the look that the user chose for the whole desktop. Answers of type int are 0
// when the call succeeded; otherwise what it should have set is untouched.
class IVisualStyles {
public:
    virtual ~IVisualStyles() = default;

    virtual bool IsThemeActive() = 0;
    virtual HTHEME OpenThemeData(HWND window, const QString& classList) = 0;
    virtual int CloseThemeData(HTHEME theme) = 0;

    virtual int DrawThemeBackground(HTHEME theme, TCanvas& canvas, int part, int state, const TRect& rect,
                                    const TRect* clip) = 0;
    virtual int DrawThemeEdge(HTHEME theme, TCanvas& canvas, int part, int state, const TRect& rect,
                              quint32 edge, quint32 flags, TRect* content) = 0;
    virtual int DrawThemeText(HTHEME theme, TCanvas& canvas, int part, int state, const QString& text,
                              quint32 textFlags, quint32 textFlags2, const TRect& rect) = 0;
    virtual int DrawThemeParentBackground(HWND window, TCanvas& canvas, const TRect* rect) = 0;

    virtual bool IsThemeBackgroundPartiallyTransparent(HTHEME theme, int part, int state) = 0;
    virtual int GetThemeBackgroundContentRect(HTHEME theme, TCanvas& canvas, int part, int state,
                                              const TRect& bounds, TRect& content) = 0;
    virtual int GetThemeBackgroundRegion(HTHEME theme, TCanvas& canvas, int part, int state,
                                         const TRect& rect, QRegion& region) = 0;
    virtual int GetThemePartSize(HTHEME theme, TCanvas& canvas, int part, int state, const TRect* rect,
                                 TThemeSize kind, TSize& size) = 0;
    virtual int GetThemeColor(HTHEME theme, int part, int state, int property, TColor& color) = 0;
};

// Null: there are none, and everything is drawn without them.
IVisualStyles* VisualStyles();
void SetVisualStyles(IVisualStyles* styles); // not owned
void SetVisualStylesListener(void (*listener)());
