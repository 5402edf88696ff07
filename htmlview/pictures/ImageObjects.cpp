#include "ImageObjects.h"

#include "BorderDrawing.h"
#include "DocumentImages.h"
#include "DocumentRoot.h"
#include "FormControls.h"
#include "HTMLGif2.h"

namespace {

constexpr int MostPixels = 32767;   // in each direction
constexpr int PlaceholderSize = 24; // for the sign of a missing picture
constexpr int PlaceholderInset = 4;

// A sheet of paper, torn when the picture is broken and blank while it is to come.
void DrawSign(TCanvas& canvas, TPoint corner, bool isBroken) {
    constexpr int width = 13, height = 16, fold = 4;
    const auto at = [&](int x, int y) { return corner + TPoint{x, y}; };
    canvas.Pen = {.Color = clGray};
    canvas.Brush.SetColor(clWhite);
    canvas.Polygon({at(0, 0), at(width - fold, 0), at(width, fold), at(width, height), at(0, height)});
    canvas.Polyline({at(width - fold, 0), at(width - fold, fold), at(width, fold)});
    if (!isBroken)
        return;
    canvas.Pen = {.Color = clRed, .Width = 2};
    canvas.Polyline({at(3, 6), at(10, 13)});
    canvas.Polyline({at(10, 6), at(3, 13)});
}

int Proportional(int size, int natural, int naturalOther) {
    return int(std::clamp<qint64>(qint64(size) * naturalOther / natural, 1, MostPixels));
}

int PartOf(int whole, int percent) {
    return int(std::clamp<qint64>(qint64(whole) * percent / 100, 0, MostPixels));
}

TFontRef TextFont(TColor color) {
    ThtFontInfo info;
    info.Name = QStringLiteral("Arial");
    info.Size = 8;
    info.Color = color;
    return FontFor(info);
}

} // namespace

struct TImageObj::TData {
    explicit TData(TSectionList& document) : Document(document) {}

    TSectionList& Document;
    QString Url;
    QString MapName;
    TPictureRef Picture; // null: broken, delayed or never asked for
    std::unique_ptr<TGIFImage> Animation;
    TTranspMode Mode = tpNone;
    THover Hover = THover::None;
    TRect Shown; // in the document, by the last painting
    bool Fetched = false;
    bool Delayed = false;
    bool IsActive = false; // it moves only under the mouse
    bool IsMap = false;
    bool NoBorder = false;
    bool HasBorder = false;

    bool Missing() const { return !Picture || !Document.Images().ShowImages; }
};

TImageObj::TImageObj(TSectionList& document, int position, const TAttributeList& attributes)
    : TFloatingObj(position), Data_(std::make_unique<TData>(document)) {
    std::optional<int> horizontalSpace;
    const auto spaceFrom = [](const TAttribute& attribute) {
        return int(std::min<qint64>(40, std::abs(qint64(attribute.Number))));
    };
    const auto readSize = [](const TAttribute& attribute, int least, int& size, bool& isPercent) {
        const int most = attribute.IsPercent() ? 100 : MostPixels;
        if (!attribute.HasNumber ||
            (attribute.IsPercent() && (attribute.Number < 1 || attribute.Number > most)))
            return;
        isPercent = attribute.IsPercent();
        size = std::clamp(attribute.Number, least, most);
    };
    for (const TAttribute& attribute : attributes) {
        switch (attribute.Symbol) {
        case SymName:
        case SymId:
            document.IDNames.AddObject(attribute.Value, *this);
            break;
        case SymSrc:
            Data_->Url = attribute.Value.trimmed();
            break;
        case SymAlt:
            AltText = attribute.Value;
            break;
        case SymAlign:
            TakeAlign(attribute.Value);
            break;
        case SymBorder:
            Data_->NoBorder = attribute.Number == 0;
            break;
        case SymWidth:
            readSize(attribute, 0, SpecWidth, WidthIsPercent);
            break;
        case SymHeight:
            readSize(attribute, 1, SpecHeight, HeightIsPercent);
            break;
        case SymHSpace:
            horizontalSpace = spaceFrom(attribute);
            break;
        case SymVSpace:
            VSpaceTop = VSpaceBottom = spaceFrom(attribute);
            break;
        case SymTransp:
            Data_->Mode = tpCorner;
            break;
        case SymIsMap:
            Data_->IsMap = true;
            break;
        case SymUseMap:
            Data_->MapName = attribute.Value.trimmed();
            if (Data_->MapName.size() > 1 && Data_->MapName.startsWith(QLatin1Char('#')))
                Data_->MapName.remove(0, 1);
            break;
        case SymActive:
            Data_->IsActive = true;
            break;
        default:
            break;
        }
    }
    ObjTitle = attributes.Find(SymTitle) ? attributes.TitleValue() : AltText;
    HSpaceLeft = HSpaceRight = horizontalSpace.value_or(Floats() ? 3 : 0);
}

TImageObj::TImageObj(TSectionList& document, const QString& url)
    : TFloatingObj(0), Data_(std::make_unique<TData>(document)) {
    Data_->Url = url;
    Data_->NoBorder = true;
}

TImageObj::~TImageObj() {
    TDocumentImages& images = Data_->Document.Images();
    images.RemoveAnimated(*this);
    if (Data_->Picture && images.Cache)
        images.Cache->Release(Data_->Url);
}

void TImageObj::ApplyStyle(const TProperties& style) {
    if (const TAlignCode side = style.GetFloat(); side != acNone) {
        ObjAlign = side;
        if (HSpaceRight == 0)
            HSpaceLeft = HSpaceRight = 3;
    } else if (const TAlignCode align = style.GetVertAlign();
               !Floats() && align != acNone && align < acLeft) {
        ObjAlign = align;
    }
    if (ObjTitle.isEmpty())
        ObjTitle = style.Element().Title;

    const TBoxValues values = style.GetBoxVariants();
    TBoxPixels box;
    ConvertMarginsAndSize(values, 100, style.Units(), box);
    const std::pair<TSide, int*> spaces[] = {
        {sdLeft, &HSpaceLeft}, {sdRight, &HSpaceRight}, {sdTop, &VSpaceTop}, {sdBottom, &VSpaceBottom}};
    for (const auto& [side, space] : spaces)
        if (box.Margin(side) != NotSet)
            *space = box.Margin(side);
    const auto take = [&](TStyleProperty property, int& size, bool& isPercent) {
        if (box[property] == NotSet)
            return;
        isPercent = IsPercentText(values[property]);
        size = box[property] == AutoLength ? 0 : std::clamp(box[property], 0, MostPixels);
    };
    take(spWidth, SpecWidth, WidthIsPercent);
    take(spHeight, SpecHeight, HeightIsPercent);
    for (const TStyleProperty border :
         {spBorderTopStyle, spBorderRightStyle, spBorderBottomStyle, spBorderLeftStyle, spBorderTopWidth,
          spBorderRightWidth, spBorderBottomWidth, spBorderLeftWidth})
        if (style.IsSet(border)) // "none" and 0 take it away, too
            Data_->NoBorder = true;
}

const QString& TImageObj::Url() const {
    return Data_->Url;
}

bool TImageObj::Load() {
    TDocumentImages& images = Data_->Document.Images();
    if (!images.ShowImages || Data_->Fetched || Data_->Url.isEmpty())
        return Data_->Picture != nullptr;
    Data_->Fetched = true;
    Data_->Url = Data_->Document.Host.ExpandPictureName(Data_->Url);
    Data_->Delayed = images.IsMissing(Data_->Url);
    if (Data_->Delayed)
        return false;
    const TDocumentImages::TFetched fetched = images.FetchImage(Data_->Url, Data_->Mode);
    Data_->Picture = fetched.Picture;
    Data_->Delayed = fetched.Delayed;
    if (fetched.Delayed)
        images.AddMissing(Data_->Url);
    if (fetched.Picture && fetched.Picture->Animation) {
        Data_->Animation = std::make_unique<TGIFImage>(*fetched.Picture->Animation);
        if (!Data_->IsActive)
            images.AddAnimated(*this);
    }
    return Data_->Picture != nullptr;
}

bool TImageObj::Broken() const {
    return !Data_->Picture && !Data_->Delayed && Data_->Document.Images().ShowImages;
}

TSize TImageObj::PictureSize() const {
    return Data_->Picture ? TSize{Data_->Picture->Image.width(), Data_->Picture->Image.height()} : TSize();
}

QImage TImageObj::Picture() const {
    return Data_->Picture ? Data_->Picture->Image : QImage();
}

bool TImageObj::IsMap() const {
    return Data_->IsMap;
}

const TMapItem* TImageObj::Map() const {
    return Data_->MapName.isEmpty() ? nullptr : Data_->Document.Images().FindMap(Data_->MapName);
}

int TImageObj::BorderWidth() const {
    return Data_->HasBorder ? 1 : 0;
}

void TImageObj::SizeObject(const TFontObj& run, int availWidth, int availHeight) {
    Load();
    const TSize natural = PictureSize();
    int width = WidthIsPercent ? PartOf(availWidth, SpecWidth) : SpecWidth;
    int height = HeightIsPercent ? PartOf(availHeight, SpecHeight) : SpecHeight;
    if (!Data_->Picture) {
        const TFontRef font = TextFont(clBlack);
        if (SpecWidth == 0 || SpecHeight == 0) {
            width = TCharWidths(font->Face(), AltText).Sum() + 2 + PlaceholderSize;
            height = std::max(PlaceholderSize, font->TextHeight);
        }
    } else if (width == 0 && height == 0) {
        width = natural.Width;
        height = natural.Height;
    } else if (width == 0) {
        width = Proportional(height, natural.Height, natural.Width);
    } else if (height == 0) {
        height = Proportional(width, natural.Width, natural.Height);
    }
    Data_->HasBorder = !Data_->NoBorder && run.IsLink();
    ObjWidth = width + 2 * BorderWidth();
    ObjHeight = height + 2 * BorderWidth();
}

void TImageObj::NotePlace(int docPos) {
    if (FormControl)
        FormControl->NotePlace(docPos, DrawnY);
}

void TImageObj::Draw(const TPaintSpace& space, const TFontObj& run) {
    TCanvas& canvas = space.Canvas;
    const TRect box =
        TRect::Bounds(DrawnX, DrawnY, ObjWidth, ObjHeight).Moved(space.Origin.X, space.Origin.Y);
    const TRect picture = box.Inflated(-BorderWidth(), -BorderWidth());
    const TColor color = run.RunFont().Color();
    Data_->Shown = box.Moved(Data_->Document.Host.Scroll().X, Data_->Document.Host.Scroll().Y);

    if (Data_->Missing()) {
        if (std::min(picture.Width(), picture.Height()) >= PlaceholderSize)
            DrawSign(canvas, picture.TopLeft() + TPoint{PlaceholderInset, PlaceholderInset}, Broken());
        TextFont(color)->ApplyTo(canvas);
        DrawWrappedText(canvas,
                        {picture.Left + PlaceholderSize, picture.Top + PlaceholderInset, picture.Right - 2,
                         picture.Bottom - 1},
                        AltText);
        if (!Data_->HasBorder)
            DrawBevel(Data_->Document, canvas, picture, 1, false);
    } else if (Data_->Animation) {
        Data_->Animation->DrawFrame(canvas, picture);
    } else {
        const QImage& image = Data_->Picture->Image;
        canvas.DrawImage(picture, image, image.rect(), TRasterOp::Copy);
    }
    if (Data_->HasBorder) {
        canvas.Brush.SetColor(color);
        canvas.FrameRect(box);
    }
    if (run.Active() || (FormControl && FormControl->HasFocus())) {
        canvas.Font().SetColor(clBlack);
        canvas.Brush.SetColor(clWhite);
        canvas.DrawFocusRect(box);
    }
}

// GIFs that move. One with ACTIVE moves only under the mouse. If it has no more than three frames, they are
// its looks without the mouse, under the mouse and pressed.

void TImageObj::SetHover(THover hover) {
    if (hover == Data_->Hover || !Data_->IsActive || !Data_->Animation)
        return;
    TGIFImage& gif = *Data_->Animation;
    TDocumentImages& images = Data_->Document.Images();
    Data_->Hover = hover;
    if (gif.FrameCount() <= 3) {
        gif.SetCurrentFrame(hover == THover::None ? 1 : hover == THover::Pressed ? gif.FrameCount() : 2);
    } else if (hover == THover::None) {
        gif.SetAnimating(false);
        images.RemoveAnimated(*this);
    } else {
        gif.SetAnimating(true);
        images.AddAnimated(*this);
    }
    Data_->Document.Host.InvalidateDocument();
}

void TImageObj::ForgetPlaceIn(const TRect& area) {
    if (IsSeenIn(area))
        Data_->Shown = {};
}

bool TImageObj::IsSeenIn(const TRect& area) const {
    return !Data_->Shown.Intersected(area).Empty();
}

void TImageObj::RestartAnimation() {
    Data_->Shown = {};
    Data_->Animation->SetAnimating(false);
    Data_->Animation->SetAnimating(true);
}

void TImageObj::StepAnimation() {
    if (Data_->Animation->StepAnimation())
        Data_->Document.Host.InvalidateArea(Data_->Shown);
}
