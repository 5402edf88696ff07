#pragma once

#include "cxPCMetrics.h"
#include "cxPCPainters.h"

// What all painters share: a metrics table gives the sizes, and each painter draws the shape of its tabs and
// whatever lies between them.
class TcxPCStandardPainter : public TcxPCCustomPainter {
public:
    using TcxPCCustomPainter::TcxPCCustomPainter;

    int CalculateTabNormalHeight() const override;
    int CalculateTabNormalWidth(const TcxTab& tab) const override;
    int GetMinRotatedTabWidth() const override;
    TPoint GetTabsSpacing() const override { return Metrics().Spacing; }
    TPoint GetTabMinVisibleExtent() const override { return {4, 4}; }
    TcxPCTabsLayoutData CalculateLayoutData(TcxPCNavigatorButtons buttons) const override;

    TRect GetPageClientRect() const override { return GetPageFrameRect(); }
    TRect GetPageFrameRect() const override;
    TRect GetGoDialogButtonBounds() const override;
    TcxPCNavigatorButton GetButtonAt(TPoint point) const override;

    void ButtonStateChanged(TcxPCNavigatorButton button) override;
    void NavigatorChanged() override;
    void TabChanged(int visibleIndex, TcxTabChange change) override;

protected:
    virtual const TcxPCPainterMetrics& Metrics() const = 0;
    virtual TcxPCNavigatorMetrics NavigatorMetrics() const { return Metrics().Navigator; }
    virtual TColor GetTabColor(const TcxTab& tab) const = 0;
    virtual bool IsTabDown(const TcxTab& tab) const { return tab.IsMainTab(); }
    virtual TRect GetTabDrawRect(const TcxTab& tab) const { return tab.GetVisibleRect(); }
    virtual bool HasFrame() const = 0; // around the page

    void PaintFrame() override;
    void PaintButtons() override;
    void PaintTabs() override;
    virtual void DrawNavigatorButton(TcxPCNavigatorButton button, const TRect& rect);
    virtual void DrawTabFrame(const TcxTab& tab) = 0; // its shape and background

    // Where the glyph of a button begins.
    struct TGlyphPlaces {
        TPoint Up, Down, Left, Right;
        TPoint Go, VerticalGo;
        TPoint ArrowShift, GoShift; // of a pressed button
    };
    enum class TGlyphLook { Plain, Engraved };
    void DrawNavigatorGlyph(TcxPCNavigatorButton button, const TRect& rect, const TGlyphPlaces& places,
                            TColor color, TGlyphLook look);
    enum class TGlyphWay { Up, Down, Left, Right };
    TGlyphWay GlyphWay(TcxPCNavigatorButton button) const;

    // Dots around the current tab of a control that has the focus.
    void DrawFocus(const TcxTab& tab, const TRect& rect);
    // Two rings, each light at the left and the top.
    void DrawRaisedFrame(const TRect& rect);

private:
    void DrawTab(int visibleIndex);
    const TcxPCTabMargins& TabMargins(const TcxTab& tab) const;
    TTabContent PlaceContent(int visibleIndex, int imageIndex, const TFont& font) const;
    int ImageRoom() const;
    TcxPCNavigatorInput NavigatorInput(TcxPCNavigatorButtons buttons) const;
    TRect ButtonRect(TcxPCNavigatorButton button) const;
};

// Whether the desktop's visual styles draw the tabs of such a control. The Tabs painter knows how.
bool DrawsNativeTabs(const TcxLookAndFeel& lookAndFeel);

// Cuts a caption to the width, with "..." at its end if that fits, too. What is left keeps its accelerator.
QString ShortenCaption(TCanvas& canvas, const QString& caption, int width);
