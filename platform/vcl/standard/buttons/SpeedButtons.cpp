#include "SpeedButtons.h"

#include "Captions.h"
#include "Edges.h"
#include "MeshFill.h"
#include "UsableSize.h"

TButtonContent PlaceButtonContent(const TRect& client, TSize glyph, TSize text, TButtonLayout layout,
                                  int margin, int spacing, const TTextDirection& direction) {
    const bool beside = layout == blGlyphLeft || layout == blGlyphRight;
    const bool glyphFirst = layout == blGlyphLeft || layout == blGlyphTop;
    const int room = beside ? client.Width() : client.Height();
    const int glyphLength = beside ? glyph.Width : glyph.Height;
    const int textLength = beside ? text.Width : text.Height;
    const int left = room - glyphLength - textLength;

    if (text.Width == 0 || glyph.Width == 0)
        spacing = 0;
    if (margin < 0 && spacing == -1)
        margin = spacing = left / 3;
    else if (margin < 0)
        margin = (left - spacing + 1) / 2;
    else if (spacing == -1)
        spacing = (left - margin) / 2;

    const int glyphAt = glyphFirst ? margin : room - margin - glyphLength;
    const int textAt = glyphFirst ? glyphAt + glyphLength + spacing : glyphAt - spacing - textLength;
    const auto place = [&](TSize size, int at) {
        const int x = beside ? at : (client.Width() - size.Width + 1) / 2;
        const int y = beside ? (client.Height() - size.Height + 1) / 2 : at;
        return direction.Placed(TRect::Bounds(client.Left + x, client.Top + y, size.Width, size.Height),
                                client);
    };
    return {place(glyph, glyphAt), place(text, textAt)};
}

TSpeedButton::TSpeedButton() {
    SetControlStyle(csCaptureMouse | csSetCaption);
}

void TSpeedButton::Create(TComponent* owner) {
    TGraphicControl::Create(owner);
    SetBounds(0, 0, 23, 22);
    Glyph_ = NewOwned<TBitmap>();
    Glyph_->OnChange = [this](QObject*) { Invalidate(); };
}

template <class T>
void TSpeedButton::Change(T& field, T value) {
    if (std::exchange(field, value) != value)
        Invalidate();
}

void TSpeedButton::SetFlat(bool flat) {
    Change(Flat_, flat);
}

void TSpeedButton::SetGlyph(const TBitmap* glyph) {
    Glyph_->Assign(glyph);
}

void TSpeedButton::SetNumGlyphs(int count) {
    Change(NumGlyphs_, std::clamp(count, 1, 4));
}

void TSpeedButton::SetLayout(TButtonLayout layout) {
    Change(Layout_, layout);
}

void TSpeedButton::SetMargin(int margin) {
    Change(Margin_, UsableSize(margin, -1));
}

void TSpeedButton::SetSpacing(int spacing) {
    Change(Spacing_, UsableSize(spacing, -1));
}

// Groups

void TSpeedButton::SetAllowAllUp(bool allow) {
    AllowAllUp_ = allow;
}

void TSpeedButton::SetGroupIndex(int index) {
    GroupIndex_ = index;
    if (index == 0)
        Change(Down_, false);
}

void TSpeedButton::SetDown(bool down) {
    if (GroupIndex_ == 0 || down == Down_ || (!down && !AllowAllUp_))
        return;
    Change(Down_, down);
    if (!down || !Parent())
        return;
    for (int i = 0; i < Parent()->ControlCount(); ++i) {
        auto* other = qobject_cast<TSpeedButton*>(Parent()->Controls(i));
        if (other && other != this && other->GroupIndex_ == GroupIndex_)
            other->Change(other->Down_, false);
    }
}

void TSpeedButton::Click() {
    SetDown(!Down_);
    TGraphicControl::Click();
}

// Pressing

void TSpeedButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    TGraphicControl::MouseDown(button, shift, x, y);
    if (!guard.Fired() && button == mbLeft) // unless the handler has ended the press
        Change(Pressed_, ControlState().testFlag(csLButtonDown) && Enabled());
}

void TSpeedButton::MouseMove(TShiftState shift, int x, int y) {
    Change(Pressed_, ControlState().testFlag(csLButtonDown) && Enabled() && ClientRect().Contains({x, y}));
    TGraphicControl::MouseMove(shift, x, y);
}

void TSpeedButton::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
    const DestroyGuard guard(this);
    if (button == mbLeft && Pressed_) {
        Change(Pressed_, false);
        if (ClientRect().Contains({x, y}))
            Click();
    }
    if (!guard.Fired())
        TGraphicControl::MouseUp(button, shift, x, y);
}

void TSpeedButton::WMCaptureChanged(TMessage& message) {
    if (ControlState().testFlag(csLButtonDown)) // the capture was taken away
        Change(Pressed_, false);
    TGraphicControl::WMCaptureChanged(message);
}

void TSpeedButton::CMMouseEnter(TMessage& message) {
    Change(MouseInside_, true);
    TGraphicControl::CMMouseEnter(message);
}

void TSpeedButton::CMMouseLeave(TMessage& message) {
    Change(MouseInside_, false);
    TGraphicControl::CMMouseLeave(message);
}

void TSpeedButton::CMTextChanged(TMessage& message) {
    TGraphicControl::CMTextChanged(message);
    Invalidate();
}

void TSpeedButton::CMDialogChar(TMessage& message) {
    if (!Enabled() || !Visible() || !Parent()->CanFocus() || !IsAccelerator(message.Char, Caption()))
        return;
    message.Result = 1;
    Click();
}

// Painting

static QImage Greyed(QImage image) {
    image = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < image.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < image.width(); ++x) {
            const int grey = qGray(line[x]) / 2;
            line[x] = qRgba(grey, grey, grey, qAlpha(line[x]) / 2);
        }
    }
    return image;
}

QImage TSpeedButton::GlyphImage() const {
    if (Glyph_->Empty())
        return {};
    const int wanted = !Enabled() ? 1 : Pressed_ ? 2 : Down_ ? 3 : 0;
    const int shown = wanted < NumGlyphs_ ? wanted : 0;
    const bool chosen = Glyph_->TransparentMode() == TTransparentMode::Fixed;
    const QImage images =
        WithTransparentColor(Glyph_->FineImage(), chosen ? Glyph_->TransparentColor() : clDefault);
    const int width = images.width() / NumGlyphs_;
    const QImage image = images.copy(shown * width, 0, width, images.height());
    return Enabled() || shown != 0 ? image : Greyed(image);
}

void TSpeedButton::PaintFace(bool sunken) {
    TRect rect = ClientRect();
    if (!Flat_)
        DrawEdge(Canvas(), rect, sunken ? EDGE_SUNKEN : EDGE_RAISED, BF_RECT | BF_MIDDLE | BF_ADJUST);
    else if (sunken || (MouseInside_ && Enabled()))
        DrawEdge(Canvas(), rect, sunken ? BDR_SUNKENOUTER : BDR_RAISEDINNER, BF_RECT | BF_ADJUST);
    if (Down_ && !Pressed_)
        FillWithMesh(Canvas(), rect);
}

void TSpeedButton::Paint() {
    const bool sunken = Pressed_ || Down_;
    PaintFace(sunken);

    const QImage glyph = GlyphImage();
    const int shift = sunken ? 1 : 0;
    const QSize glyphSize = glyph.deviceIndependentSize().toSize();
    const TButtonContent content =
        PlaceButtonContent(ClientRect().Moved(shift, shift), {glyphSize.width(), glyphSize.height()},
                           MeasureCaption(Canvas(), Caption()), Layout_, Margin_, Spacing_, TextDirection());
    if (!glyph.isNull())
        Canvas().DrawImage(content.Glyph, glyph, glyph.rect(), TRasterOp::Copy);
    DrawCaption(Canvas(), Caption(), content.Text, TextDirection().Flags(taCenter) | DT_NOCLIP, Enabled());
}
