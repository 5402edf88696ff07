#include "cxPCPainters.h"

#include "Captions.h"

// From back to front. The handlers that draw tabs come last, since they may free everything.
void TcxPCCustomPainter::Paint() {
    PaintFrame();
    if (ParentInfo_.HideTabs())
        return;
    BeforePaintTabs();
    PaintButtons();
    PaintTabs();
}

void TcxPCCustomPainter::InvalidateTabAreas() {
    if (ParentInfo_.NearSideRowCount() > 0)
        InvalidateRect(ParentInfo_.TopLeftTabsArea());
    if (ParentInfo_.NearSideRowCount() < ParentInfo_.RowCount())
        InvalidateRect(ParentInfo_.BottomRightTabsArea());
}

TPoint TcxPCCustomPainter::GetGoDialogPosition(TSize size) const {
    const TRect button = GetGoDialogButtonBounds();
    const TcxPCGoDialogWay way = GoDialogWay(ParentInfo_.TabPosition(), ParentInfo_.NavigatorPosition());
    return {way.ToLeft ? button.Right - size.Width : button.Left,
            way.Upwards ? button.Bottom - size.Height : button.Bottom};
}

// Owner drawing

bool TcxPCCustomPainter::IsOwnerDrawing() const {
    return Control_.OwnerDraw() && Control_.OnDrawTab;
}

bool TcxPCCustomPainter::DoCustomDraw(int visibleIndex) {
    if (!IsOwnerDrawing())
        return false;
    bool defaultDraw = true;
    Control_.OnDrawTab(&Control_, &ParentInfo_.VisibleTab(visibleIndex), defaultDraw);
    return Gone() || !defaultDraw;
}

Owned<TFont> TcxPCCustomPainter::PrepareTabFont(int visibleIndex) {
    TcxTab& tab = ParentInfo_.VisibleTab(visibleIndex);
    const bool enabled = tab.IsEffectivelyEnabled();
    auto font = NewOwned<TFont>();
    font->Assign(&Control_.CurrentFont());
    if (!enabled)
        font->SetColor(clGrayText);
    else if (tab.Highlighted())
        font->SetColor(HighlightColor(visibleIndex)); // the only colour that can be read on the highlight
    else if (tab.IsHot() && (!IsNativePainting() || ParentInfo_.HotTrack()))
        font->SetColor(ParentInfo_.HotTrackColor());
    Control_.OnDrawTabEx(&Control_, &tab, font.get());
    return font;
}

// Content

void TcxPCCustomPainter::DrawTabContent(const TTabContent& content, const TFont& font) {
    if (content.ImageIndex >= 0) {
        const bool enabled = ParentInfo_.VisibleTab(content.Tab).IsEffectivelyEnabled();
        Images().Draw(Canvas(), content.ImagePlace, content.ImageIndex, enabled);
    }
    if (!content.Text.isEmpty())
        DrawTabText(content, font);
}

void TcxPCCustomPainter::DrawTabText(const TTabContent& content, const TFont& font) {
    const TcxPCRotation rotation = ParentInfo_.Arrangement().TextRotation();
    TSize size = content.TextRect.Size();
    if (rotation != TcxPCRotation::None)
        std::swap(size.Width, size.Height);
    const auto picture = NewTransparentBitmap(size);
    picture->Canvas().Font().Assign(&font);
    DrawCaption(picture->Canvas(), content.Text, {0, 0, size.Width, size.Height},
                Control_.TextDirection().Flags(), ParentInfo_.VisibleTab(content.Tab).IsEffectivelyEnabled(),
                /*disabledColor*/ font.Color());
    RotateBitmap(*picture, rotation);
    Canvas().PlaceGraphic(content.TextRect.Left, content.TextRect.Top, *picture);
}
