#pragma once

#include "Canvas.h"
#include "VisualStyles.h"
#include "WindowTree.h"
#include "cxClasses.h"

#include <array>
#include <functional>

class TcxCanvas;

// The kinds of control parts that visual styles can draw.
enum TdxThemeObject {
    totButton,
    totClock,
    totComboBox,
    totEdit,
    totExplorerBar,
    totHeader,
    totListView,
    totMenu,
    totPage,
    totProgress,
    totRebar,
    totScrollBar,
    totSpin,
    totStartPanel,
    totStatus,
    totTab,
    totTaskBand,
    totTaskBar,
    totToolBar,
    totToolTip,
    totTrackBar,
    totTrayNotify,
    totTreeView,
    totWindow,
    ThemeObjectCount
};
using TdxThemeObjects = quint32; // bit n: object n
constexpr TdxThemeObjects ThemeObjectBit(TdxThemeObject object) {
    return 1u << object;
}

// Calls its event when the visual styles have changed.
class TdxThemeChangedNotificator {
public:
    explicit TdxThemeChangedNotificator(std::function<void()> onThemeChanged);
    ~TdxThemeChangedNotificator();
    TdxThemeChangedNotificator(const TdxThemeChangedNotificator&) = delete;
    TdxThemeChangedNotificator& operator=(const TdxThemeChangedNotificator&) = delete;

    std::function<void()> OnThemeChanged;
};

// Whether there are visual styles now and they know all these objects.
bool ThemesUsable(TdxThemeObjects objects = 0);

// NoTheme when visual styles can't draw the object: the caller then draws without them. An empty class list
// means the one used last.
HTHEME AcquireThemeHandle(TdxThemeObject object, const QString& classList = {});
int ReleaseThemeHandle(TdxThemeObject object);

// A part in one of its states, of a theme that is not NoTheme. The calls do nothing without visual styles.
struct TdxThemePart {
    HTHEME Theme = NoTheme;
    int Part = 0;
    int State = 0;
};
void CallDrawThemeBackground(const TdxThemePart& part, TcxCanvas& canvas, const TRect& rect,
                             const TRect* clip = nullptr);
void CallDrawThemeEdge(const TdxThemePart& part, TcxCanvas& canvas, const TRect& rect, quint32 edge,
                       quint32 flags);
void CallDrawThemeText(const TdxThemePart& part, TcxCanvas& canvas, const QString& text, quint32 flags,
                       const TRect& rect);
void CallDrawThemeParentBackground(HWND window, TcxCanvas& canvas, const TRect* rect = nullptr);
bool CallIsThemeBackgroundPartiallyTransparent(const TdxThemePart& part);
// These answer the fallback when the theme refuses.
TRect CallGetThemeBackgroundContentRect(const TdxThemePart& part, TcxCanvas& canvas, const TRect& bounds,
                                        const TRect& fallback);
QRegion CallGetThemeBackgroundRegion(const TdxThemePart& part, TcxCanvas& canvas, const TRect& rect);
TSize CallGetThemePartSize(const TdxThemePart& part, TcxCanvas& canvas, TThemeSize kind, TSize fallback);
TColor CallGetThemeColor(const TdxThemePart& part, int property, TColor fallback);

// The open themes, and the notificators to call when they change. One object of the library, see cxCore.h.
class TdxThemeManager : public IMessageHandler {
public:
    TdxThemeManager();
    virtual ~TdxThemeManager();

    void WndProc(TMessage& message) override; // of an own window, for WM_THEMECHANGED

private:
    friend class TdxThemeChangedNotificator;
    friend bool ThemesUsable(TdxThemeObjects objects);
    friend HTHEME AcquireThemeHandle(TdxThemeObject object, const QString& classList);
    friend int ReleaseThemeHandle(TdxThemeObject object);

    void CloseAll();

    struct TThemeData {
        HTHEME Handle = NoTheme;
        QString ClassList;
    };
    std::array<TThemeData, ThemeObjectCount> Themes_;
    TcxListenerList<TdxThemeChangedNotificator> Notificators_;
    HWND Window_ = NoWindow;
    bool Active_ = false;
};
