#include "Images.h"

#include "Edges.h"

void TImage::Create(TComponent* owner) {
    TGraphicControl::Create(owner);
    SetBounds(0, 0, 105, 105);
    Picture_ = NewOwned<TPicture>();
    Picture_->OnChange = [this](QObject*) { PictureChanged(); };
}

void TImage::SetPicture(const TPicture* picture) {
    Picture_->Assign(picture);
}

void TImage::PictureChanged() {
    if (TGraphic* graphic = Picture_->Graphic())
        graphic->SetTransparent(Transparent_);
    AdjustSize();
    Invalidate();
}

void TImage::SetCenter(bool center) {
    Center_ = center;
    Invalidate();
}

void TImage::SetStretch(bool stretch) {
    Stretch_ = stretch;
    Invalidate();
}

void TImage::SetTransparent(bool transparent) {
    Transparent_ = transparent;
    PictureChanged();
}

bool TImage::CanAutoSize(int& width, int& height) {
    if (Picture_->Empty())
        return false;
    width = Picture_->Width();
    height = Picture_->Height();
    return true;
}

TRect TImage::PictureRect() const {
    if (Stretch_)
        return ClientRect();
    const int width = Picture_->Width();
    const int height = Picture_->Height();
    return Center_ ? TRect::Bounds((ClientWidth() - width) / 2, (ClientHeight() - height) / 2, width, height)
                   : TRect::Bounds(0, 0, width, height);
}

void TImage::Paint() {
    if (!Picture_->Empty())
        Canvas().StretchDraw(PictureRect(), *Picture_->Graphic());
}

void TBevel::Create(TComponent* owner) {
    TGraphicControl::Create(owner);
    SetBounds(0, 0, 50, 50);
}

void TBevel::SetShape(Images::TBevelShape shape) {
    Shape_ = shape;
    Invalidate();
}

void TBevel::SetStyle(Images::TBevelStyle style) {
    Style_ = style;
    Invalidate();
}

void TBevel::Paint() {
    constexpr quint32 sides[] = {BF_RECT, BF_RECT, BF_TOP, BF_BOTTOM, BF_LEFT, BF_RIGHT, 0};
    const quint32 lowered = BDR_SUNKENOUTER;
    const quint32 raised = BDR_RAISEDINNER;
    TRect rect = ClientRect();
    const bool isLowered = Style_ == Images::bsLowered;
    DrawEdge(Canvas(), rect, isLowered ? lowered : raised, sides[Shape_] | BF_ADJUST);
    if (Shape_ != Images::bsBox)
        DrawEdge(Canvas(), rect, isLowered ? raised : lowered, sides[Shape_]);
}
