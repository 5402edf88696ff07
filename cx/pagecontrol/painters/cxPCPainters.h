#pragma once

#include "cxGraphics.h"
#include "cxPCPaintersFactory.h"
#include "cxTabControl.h"

// What painters see of their control. It is read anew each time.
class TcxPCPainterParentInfo {
public:
    explicit TcxPCPainterParentInfo(TcxCustomTabControl& control) : Parent_(control) {}

    TcxCanvas& Canvas() const { return Parent_.DrawingCanvas(); }
    TColor Color() const { return Parent_.Color(); }
    TColor TextColor() const { return Parent_.CurrentFont().Color(); }
    TColor HotTrackColor() const { return clHotLight; }
    int Width() const { return Parent_.Width(); }
    int Height() const { return Parent_.Height(); }
    TRect ClientRect() const { return {0, 0, Width(), Height()}; }
    bool Focused() const { return Parent_.IsFocusedNow(); }

    // Settings
    const TcxPCArrangement& Arrangement() const { return Parent_.Arrangement(); }
    TcxTabPosition TabPosition() const { return Parent_.TabPosition(); }
    TcxPCAxis Along() const { return TcxPCAxis::Along(TabPosition()); }
    TcxPCAxis Across() const { return TcxPCAxis::Across(TabPosition()); }
    TcxPCNavigatorPosition NavigatorPosition() const { return Parent_.NavigatorPosition(); }
    bool HideTabs() const { return Parent_.HideTabs(); }
    bool HotTrack() const { return Parent_.HotTrack(); }
    bool MultiLine() const { return Parent_.MultiLine(); }
    bool Rotate() const { return Parent_.Rotate(); }
    bool ShowFrame() const { return Parent_.ShowFrame(); }
    int ImageBorder() const { return Parent_.ImageBorder(); }
    int TabHeight() const { return Parent_.TabHeight(); }
    int TabWidth() const { return Parent_.TabWidth(); }
    int MaxRotatedTabWidth() const { return Parent_.MaxRotatedTabWidth(); }

    // The layout of the moment
    const TcxPCLayout& Layout() const { return Parent_.Layout(); }
    TRect TopLeftTabsArea() const { return Layout().TopLeftTabsArea; }
    TRect BottomRightTabsArea() const { return Layout().BottomRightTabsArea; }
    int RowCount() const { return Layout().RowCount; }
    int NearSideRowCount() const { return Layout().NearSideRowCount; }
    TcxPCNavigatorButtons NavButtons() const { return Layout().NavButtons; }
    TcxPCNavigatorButtonState NavButtonState(TcxPCNavigatorButton button) const {
        return Parent_.NavButtonState(button);
    }
    TcxTab& VisibleTab(int visibleIndex) const { return *Parent_.Tabs()->GetVisibleTab(visibleIndex); }

private:
    TcxCustomTabControl& Parent_;
};

// Draws tabs, navigator buttons and the frame of the page, and answers for all their sizes. It keeps nothing
// between two calls: the layout lies in the control. Tabs are named by their visible index.
class TcxPCCustomPainter {
public:
    TcxPCCustomPainter(TcxCustomTabControl& control, const TcxPCPainterClass& type)
        : Class_(type), Control_(control), Gone_(&control), ParentInfo_(control) {}
    virtual ~TcxPCCustomPainter() = default;
    TcxPCCustomPainter(const TcxPCCustomPainter&) = delete;
    TcxPCCustomPainter& operator=(const TcxPCCustomPainter&) = delete;

    const TcxPCPainterClass& PainterClass() const { return Class_; }
    virtual bool IsNativePainting() const { return false; }

    // Asked when the control is laid out.
    virtual int CalculateTabNormalHeight() const = 0;
    virtual int CalculateTabNormalWidth(const TcxTab& tab) const = 0;
    virtual int GetMinRotatedTabWidth() const = 0;
    virtual TPoint GetTabsSpacing() const { return {}; } // along a row and between rows
    virtual TPoint GetTabMinVisibleExtent() const = 0;
    virtual TcxPCTabsLayoutData CalculateLayoutData(TcxPCNavigatorButtons buttons) const = 0;

    // Asked of a control that has been laid out.
    virtual TInsets GetTabRectCorrection(int) const { return {}; } // added to the tab's normal rectangle
    virtual TRect GetPageClientRect() const = 0;                   // for the pages
    virtual TRect GetPageFrameRect() const = 0;                    // inside the frame around them
    virtual TRect GetGoDialogButtonBounds() const = 0;             // empty without one
    virtual TPoint GetGoDialogPosition(TSize size) const;          // of a popup of that size at the button
    virtual TcxPCNavigatorButton GetButtonAt(TPoint point) const = 0;
    virtual bool IsPointInTab(int, TPoint) const { return true; } // of its full rectangle

    virtual void Paint();

    // Something looks different now: each invalidates what shows it.
    virtual void ButtonStateChanged(TcxPCNavigatorButton) {}
    virtual void NavigatorChanged() {}
    virtual void InvalidateTabAreas();
    virtual void TabChanged(int, TcxTabChange) {}

protected:
    virtual void BeforePaintTabs() {}
    virtual void PaintButtons() = 0;
    virtual void PaintTabs() = 0;
    virtual void PaintFrame() = 0;

    // The content of a tab, where its painter has placed it.
    struct TTabContent {
        int Tab = -1;
        int ImageIndex = -1; // from GetImageIndex, whose event may free everything too
        TPoint ImagePlace;
        TRect TextRect; // as large as the text
        QString Text;   // with its accelerator
    };
    // On the tab's background, which is there already.
    void DrawTabContent(const TTabContent& content, const TFont& font);

    const TcxPCPainterParentInfo& ParentInfo() const { return ParentInfo_; }
    TcxCustomTabControl& ParentControl() const { return Control_; }
    const TcxPCImageList& Images() const { return Control_.TabImages(); }
    TcxCanvas& Canvas() const { return ParentInfo_.Canvas(); }

    // Owner drawing. Afterwards the control may have gone, and tabs may have changed.
    bool Gone() const { return Gone_.Fired(); }
    bool IsOwnerDrawing() const;
    bool DoCustomDraw(int visibleIndex);           // true: the tab has been drawn
    Owned<TFont> PrepareTabFont(int visibleIndex); // for its text; the handler may change all of it

    virtual TColor HighlightColor(int) const { return clHighlightText; }

    void InvalidateRect(const TRect& rect) { Control_.InvalidateArea(rect); }

private:
    void DrawTabText(const TTabContent& content, const TFont& font);

    const TcxPCPainterClass& Class_;
    TcxCustomTabControl& Control_;
    DestroyGuard Gone_;
    TcxPCPainterParentInfo ParentInfo_;
};

// For TcxPCPainterClass::Create.
template <class T>
std::unique_ptr<TcxPCCustomPainter> MakePCPainter(TcxCustomTabControl& control,
                                                  const TcxPCPainterClass& type) {
    return std::make_unique<T>(control, type);
}
