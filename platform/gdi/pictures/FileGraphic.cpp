#include "FileGraphic.h"

#include "Exceptions.h"

void TFileGraphic::Assign(const TPersistent* source) {
    if (source && source->metaObject() != metaObject()) {
        TGraphic::Assign(source);
        return;
    }
    const auto* graphic = static_cast<const TFileGraphic*>(source);
    File_ = graphic ? graphic->File_ : QByteArray();
    Content_ = graphic ? graphic->Content_ : TContent();
    Drawing_.reset();
    Transparent_ = graphic ? graphic->Transparent_ : Transparent_;
    Changed();
}

void TFileGraphic::DrawOn(TCanvas& canvas, const TRect& rect) const {
    if (Content_.Image.isNull())
        return;
    if (!Drawing_) {
        Drawing_ = NewOwned<TBitmap>();
        Drawing_->SetImage(Content_.Image);
        Drawing_->SmoothStretch = true; // a photograph is seldom shown in its own size
    }
    Drawing_->DrawOn(canvas, rect);
}

void TFileGraphic::LoadFromBytes(const QByteArray& bytes) {
    Content_ = Decode(bytes);
    Drawing_.reset();
    File_ = bytes;
    Changed();
}

QByteArray TFileGraphic::SaveToBytes() const {
    if (Empty())
        throw EInvalidGraphicOperation(QStringLiteral("There is no picture to save"));
    return File_;
}

void TFileGraphic::AssignTo(TPersistent* target) const {
    auto* bitmap = dynamic_cast<TBitmap*>(target);
    if (bitmap && (Empty() || !Content_.Image.isNull()))
        bitmap->SetImage(Content_.Image);
    else
        TGraphic::AssignTo(target);
}
