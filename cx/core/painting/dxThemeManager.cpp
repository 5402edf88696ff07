#include "dxThemeManager.h"

#include "MessageQueue.h"
#include "cxCore.h"
#include "cxGraphics.h"

static constexpr const char* DefaultClassNames[ThemeObjectCount] = {
    "Button",   "Clock",    "ComboBox", "Edit",      "ExplorerBar", "Header",     "ListView", "Menu",
    "Page",     "Progress", "Rebar",    "ScrollBar", "Spin",        "StartPanel", "Status",   "Tab",
    "TaskBand", "TaskBar",  "ToolBar",  "ToolTip",   "TrackBar",    "TrayNotify", "TreeView", "Window"};

static TdxThemeManager* Manager() {
    return TcxCore::Exists() ? TcxCore::Current().Themes.get() : nullptr;
}

// The manager

TdxThemeManager::TdxThemeManager() : Active_(VisualStyles() && VisualStyles()->IsThemeActive()) {
    CreateWindow(Window_, {}, *this);
}

TdxThemeManager::~TdxThemeManager() {
    Active_ = false;
    DestroyWindow(Window_);
    CloseAll();
}

void TdxThemeManager::CloseAll() {
    for (TThemeData& theme : Themes_)
        if (const HTHEME handle = std::exchange(theme.Handle, NoTheme); handle && VisualStyles())
            VisualStyles()->CloseThemeData(handle);
}

void TdxThemeManager::WndProc(TMessage& message) {
    if (message.Msg != WM_THEMECHANGED) {
        DefaultWindowProc(Window_, message);
        return;
    }
    CloseAll();
    Active_ = VisualStyles() && VisualStyles()->IsThemeActive();
    message.Result = 0;
    Notificators_.Tell([](TdxThemeChangedNotificator& notificator) {
        if (notificator.OnThemeChanged)
            DespiteErrors(notificator.OnThemeChanged);
    });
}

TdxThemeChangedNotificator::TdxThemeChangedNotificator(std::function<void()> onThemeChanged)
    : OnThemeChanged(std::move(onThemeChanged)) {
    if (TdxThemeManager* manager = Manager())
        manager->Notificators_.Add(this);
}

TdxThemeChangedNotificator::~TdxThemeChangedNotificator() {
    if (TdxThemeManager* manager = Manager())
        manager->Notificators_.Remove(this);
}

// Handles

bool ThemesUsable(TdxThemeObjects objects) {
    const TdxThemeManager* manager = Manager();
    if (!manager || !manager->Active_ || !VisualStyles())
        return false;
    for (int object = 0; object < ThemeObjectCount; ++object)
        if (objects & ThemeObjectBit(TdxThemeObject(object)) && !AcquireThemeHandle(TdxThemeObject(object)))
            return false;
    return true;
}

HTHEME AcquireThemeHandle(TdxThemeObject object, const QString& classList) {
    if (!ThemesUsable())
        return NoTheme;
    TdxThemeManager::TThemeData& theme = Manager()->Themes_[object];
    if (theme.Handle) {
        if (classList.isEmpty() || classList.compare(theme.ClassList, Qt::CaseInsensitive) == 0)
            return theme.Handle;
        ReleaseThemeHandle(object);
    }
    if (!classList.isEmpty())
        theme.ClassList = classList;
    else if (theme.ClassList.isEmpty())
        theme.ClassList = QString::fromLatin1(DefaultClassNames[object]);
    theme.Handle = VisualStyles()->OpenThemeData(NoWindow, theme.ClassList);
    if (!theme.Handle)
        theme.ClassList.clear();
    return theme.Handle;
}

int ReleaseThemeHandle(TdxThemeObject object) {
    if (!ThemesUsable())
        return 1;
    TdxThemeManager::TThemeData& theme = Manager()->Themes_[object];
    return theme.Handle ? VisualStyles()->CloseThemeData(std::exchange(theme, {}).Handle) : 0;
}

// Drawing

void CallDrawThemeBackground(const TdxThemePart& part, TcxCanvas& canvas, const TRect& rect,
                             const TRect* clip) {
    if (IVisualStyles* styles = VisualStyles())
        styles->DrawThemeBackground(part.Theme, canvas.Wrapped(), part.Part, part.State, rect, clip);
}

void CallDrawThemeEdge(const TdxThemePart& part, TcxCanvas& canvas, const TRect& rect, quint32 edge,
                       quint32 flags) {
    if (IVisualStyles* styles = VisualStyles())
        styles->DrawThemeEdge(part.Theme, canvas.Wrapped(), part.Part, part.State, rect, edge, flags,
                              nullptr);
}

void CallDrawThemeText(const TdxThemePart& part, TcxCanvas& canvas, const QString& text, quint32 flags,
                       const TRect& rect) {
    if (IVisualStyles* styles = VisualStyles())
        styles->DrawThemeText(part.Theme, canvas.Wrapped(), part.Part, part.State, text, flags, 0, rect);
}

void CallDrawThemeParentBackground(HWND window, TcxCanvas& canvas, const TRect* rect) {
    if (IVisualStyles* styles = VisualStyles())
        styles->DrawThemeParentBackground(window, canvas.Wrapped(), rect);
}

// Questions

bool CallIsThemeBackgroundPartiallyTransparent(const TdxThemePart& part) {
    IVisualStyles* styles = VisualStyles();
    return styles && styles->IsThemeBackgroundPartiallyTransparent(part.Theme, part.Part, part.State);
}

TRect CallGetThemeBackgroundContentRect(const TdxThemePart& part, TcxCanvas& canvas, const TRect& bounds,
                                        const TRect& fallback) {
    TRect content;
    IVisualStyles* styles = VisualStyles();
    const bool known =
        styles && styles->GetThemeBackgroundContentRect(part.Theme, canvas.Wrapped(), part.Part, part.State,
                                                        bounds, content) == 0;
    return known ? content : fallback;
}

QRegion CallGetThemeBackgroundRegion(const TdxThemePart& part, TcxCanvas& canvas, const TRect& rect) {
    QRegion region;
    IVisualStyles* styles = VisualStyles();
    const bool known = styles && styles->GetThemeBackgroundRegion(part.Theme, canvas.Wrapped(), part.Part,
                                                                  part.State, rect, region) == 0;
    return known ? region : QRegion(rect);
}

TSize CallGetThemePartSize(const TdxThemePart& part, TcxCanvas& canvas, TThemeSize kind, TSize fallback) {
    TSize size;
    IVisualStyles* styles = VisualStyles();
    const bool known = styles && styles->GetThemePartSize(part.Theme, canvas.Wrapped(), part.Part, part.State,
                                                          nullptr, kind, size) == 0;
    return known ? size : fallback;
}

TColor CallGetThemeColor(const TdxThemePart& part, int property, TColor fallback) {
    TColor color = clDefault;
    IVisualStyles* styles = VisualStyles();
    const bool known =
        styles && styles->GetThemeColor(part.Theme, part.Part, part.State, property, color) == 0;
    return known ? color : fallback;
}
