#include "RecordedStyles.h"

static QString TextOf(const TRect& rect) {
    return QStringLiteral("%1,%2,%3,%4").arg(rect.Left).arg(rect.Top).arg(rect.Right).arg(rect.Bottom);
}

void TRecordedStyles::Record(const char* what, HTHEME theme, int part, int state, const TRect& rect) {
    Drawn << QStringLiteral("%1 %2 %3/%4 %5")
                 .arg(what, Classes_.value(theme - 1))
                 .arg(part)
                 .arg(state)
                 .arg(TextOf(rect));
}

HTHEME TRecordedStyles::OpenThemeData(HWND, const QString& classList) {
    if (Missing.contains(classList))
        return NoTheme;
    Classes_ << classList;
    Open << classList;
    return HTHEME(Classes_.size());
}

int TRecordedStyles::CloseThemeData(HTHEME theme) {
    return Open.removeOne(Classes_.value(theme - 1)) ? 0 : 6;
}

int TRecordedStyles::DrawThemeBackground(HTHEME theme, TCanvas&, int part, int state, const TRect& rect,
                                         const TRect*) {
    Record("background", theme, part, state, rect);
    return 0;
}

int TRecordedStyles::DrawThemeEdge(HTHEME theme, TCanvas&, int part, int state, const TRect& rect, quint32,
                                   quint32, TRect* content) {
    Record("edge", theme, part, state, rect);
    if (content)
        *content = rect.Inflated(-ContentInset, -ContentInset);
    return 0;
}

int TRecordedStyles::DrawThemeText(HTHEME theme, TCanvas&, int part, int state, const QString& text, quint32,
                                   quint32, const TRect& rect) {
    Record("text", theme, part, state, rect);
    Drawn.back() += ' ' + text;
    return 0;
}

int TRecordedStyles::DrawThemeParentBackground(HWND, TCanvas&, const TRect* rect) {
    Drawn << QStringLiteral("parent ") + (rect ? TextOf(*rect) : QStringLiteral("all"));
    return 0;
}

bool TRecordedStyles::IsThemeBackgroundPartiallyTransparent(HTHEME, int, int) {
    return PartiallyTransparent;
}

int TRecordedStyles::GetThemeBackgroundContentRect(HTHEME, TCanvas&, int, int, const TRect& bounds,
                                                   TRect& content) {
    content = bounds.Inflated(-ContentInset, -ContentInset);
    return 0;
}

int TRecordedStyles::GetThemeBackgroundRegion(HTHEME, TCanvas&, int, int, const TRect& rect,
                                              QRegion& region) {
    region = QRect(rect);
    return 0;
}

int TRecordedStyles::GetThemePartSize(HTHEME, TCanvas&, int, int, const TRect*, TThemeSize, TSize& size) {
    size = PartSize;
    return 0;
}

int TRecordedStyles::GetThemeColor(HTHEME, int, int, int, TColor& color) {
    color = Color;
    return 0;
}
