#include "cxImage.h"

#include "cxControlRoutines.h"
#include "cxControlScrollBar.h"
#include "cxImageViews.h"

void TcxCustomImage::Create(TComponent* owner) {
    Picture_ = NewOwned<TPicture>(); // shown while the rest is made
    TcxCustomEdit::Create(owner);
    Picture_->OnChange = [this](QObject*) { PictureChanged(); };
    SetAutoSize(false);
    SetBounds(Left(), Top(), 140, 100);
}

void TcxCustomImage::Destroy() {
    Menu_.reset();
    TcxCustomEdit::Destroy();
    Picture_.reset();
}

// Picture and value

TVariant TcxCustomImage::EditValue() const {
    return PictureToValue(*Picture_);
}

void TcxCustomImage::DoSetEditValue(const TVariant& value) {
    const ClassOf<TGraphic> graphicClass =
        VariantsIdentical(value, EnterValue()) ? EnterClass_ : Properties()->GraphicClass();
    if (IsUserEditing()) {
        KeepDrawingForEscape();
        return LoadPictureFromValue(*Picture_, graphicClass, value);
    }
    const TcxHeldValue<bool> loading(this, LoadingValue_, true);
    LoadPictureFromValue(*Picture_, graphicClass, value);
}

// Called before the user changes the picture: since the focus came, a program may have drawn on it.
void TcxCustomImage::KeepDrawingForEscape() {
    if (!Modified())
        KeepValueForEscape();
}

// A program may have given a picture of another class than values have here.
void TcxCustomImage::KeepValueForEscape() {
    TcxCustomEdit::KeepValueForEscape();
    EnterClass_ = Picture_->Empty() ? ClassOf<TGraphic>() : ClassOf<TGraphic>::Of(Picture_->Graphic());
}

void TcxCustomImage::PictureChanged() {
    if (!IsContainerDestroying())
        WithEventsHeld([this] {
            WhileAlive(
                this, [this] { ShowPicture(); }, [this] { TellOfPicture(); });
        });
}

void TcxCustomImage::ShowPicture() {
    {
        const TcxHeldValue<TNotifyEvent> silent(this, Picture_->OnChange, nullptr);
        PrepareToShow(*Picture_, Properties()->GraphicTransparency());
    }
    EditValue_ = EditValue();
    ScrollOffset_ = {};
    WhileAlive(
        this, [this] { AdjustSize(); }, [this] { RefreshScrollBars(); }, [this] { Invalidate(); });
}

void TcxCustomImage::TellOfPicture() {
    if (LoadingValue_)
        return;
    const DestroyGuard guard(this);
    if (IsUserEditing())
        SetModified(true);
    NotifyContentChange();
    if (!guard.Fired() && Properties()->ImmediatePost && !Confirming_)
        PostValidValue();
}

// A handler may still change the picture, but not set another value.
void TcxCustomImage::ConfirmPicture() {
    const TcxHeldValue<bool> confirming(this, Confirming_, true);
    ConfirmNewValue([this] { Properties()->OnAssignPicture(Properties(), Picture()); });
}

void TcxCustomImage::PostEditValue() {
    EditValue_ = EditValue();
    TcxCustomEdit::PostEditValue();
}

void TcxCustomImage::HandlePropertiesChange() {
    WhileAlive(
        this, [this] { PictureChanged(); }, [this] { TcxCustomEdit::HandlePropertiesChange(); });
}

// Size and scrolling

void TcxCustomImage::PrepareViewData(TcxCustomEditViewData& data) const {
    TcxCustomEdit::PrepareViewData(data);
    auto& image = static_cast<TcxImageViewData&>(data);
    image.Picture = Picture();
    image.ScrollOffset = ScrollOffset_;
}

bool TcxCustomImage::CanAutoSize(int& width, int& height) {
    if (IsCreating() || (InDesignMode() && Picture()->Empty()))
        return false;
    const TSize size = NewEditViewData()->MeasureEdit(DrawingCanvas(), EditValue_);
    width = size.Width;
    height = size.Height;
    return true;
}

// The room that the scroll bars leave, also while the control tries which ones it needs.
TRect TcxCustomImage::GetInnerArea() const {
    TcxImageViewInfo info;
    NewEditViewData()->ComputeViewInfo(DrawingCanvas(), GetControlLocalRect(this), info);
    return info.InnerRect;
}

void TcxCustomImage::FillScrollBarData() {
    const TRect inner = GetInnerArea();
    const bool scrolls =
        !IsInplace() && !AutoSize() && !Properties()->Center() && !Properties()->Stretch() && !inner.Empty();
    const auto fill = [&](TScrollBarKind kind, int pictureSize, int room, int& offset) {
        offset = scrolls ? std::clamp(offset, 0, std::max(pictureSize - room, 0)) : 0;
        if (scrolls && pictureSize > 0)
            LoadScrollBarRange(kind, {.Max = pictureSize - 1, .Step = 8, .Page = room, .Position = offset});
    };
    fill(sbHorizontal, Picture()->Width(), inner.Width(), ScrollOffset_.X);
    fill(sbVertical, Picture()->Height(), inner.Height(), ScrollOffset_.Y);
}

void TcxCustomImage::RefreshScrollBars() {
    WhileAlive(
        this, [this] { TcxCustomEdit::RefreshScrollBars(); }, [this] { RefreshState(); });
}

// Also moves the scroll bar, which the wheel doesn't move by itself.
void TcxCustomImage::ScrollContent(TScrollBarKind kind, TScrollCode code, int& position) {
    const bool across = kind == sbHorizontal;
    TcxControlScrollBar& bar = across ? *HScrollBar() : *VScrollBar();
    if (code == scLineUp || code == scLineDown)
        position = bar.Position() + (code == scLineUp ? -bar.SmallChange : bar.SmallChange);
    position = std::clamp(position, 0, std::max(bar.Max() + 1 - bar.PageSize(), 0));
    (across ? ScrollOffset_.X : ScrollOffset_.Y) = position;
    const DestroyGuard guard(this);
    if (code != scTrack)
        bar.SetPosition(position);
    if (!guard.Fired())
        RefreshState();
}
