#include "cxPictureValues.h"

#include "FormText.h"
#include "Icons.h"
#include "Jpeg.h"
#include "Metafile.h"
#include "ResourceStrings.h"

// Classes

static ClassOf<TGraphic> KnownGraphicClass(const QString& name) {
    for (const auto known : {ClassOf<TGraphic>::Of<TBitmap>(), ClassOf<TGraphic>::Of<TIcon>(),
                             ClassOf<TGraphic>::Of<TMetafile>(), ClassOf<TGraphic>::Of<TJPEGImage>()})
        if (name.compare(known.Name(), Qt::CaseInsensitive) == 0)
            return known;
    return {};
}

bool TcxGraphicClassSetting::SetName(const QString& name) {
    const ClassOf<TGraphic> named = KnownGraphicClass(name);
    if (!named && !name.isEmpty())
        return false;
    return std::exchange(Class, named) != named;
}

void TcxGraphicClassSetting::DefineEmptyName(TFormFiler& filer, const QString& name,
                                             const std::function<void()>& empty) const {
    filer.DefineProperty(
        name,
        [&](const TFormValue& value) {
            if (value.Text == "True")
                empty();
        },
        [] { return TFormValue{.Kind = TFormValue::TKind::Name, .Text = QStringLiteral("True")}; }, !Class);
}

// Values

// Some databases put the length of the picture before it.
static QByteArray WithoutHeader(const QByteArray& bytes) {
    constexpr int headerSize = 8;
    TMemoryStream stream(bytes);
    const bool hasHeader = stream.ReadValue<quint16>() == 1 && stream.ReadValue<quint16>() == 0x100 &&
                           stream.ReadValue<quint32>() == bytes.size() - headerSize;
    return hasHeader ? bytes.mid(headerSize) : bytes;
}

void LoadPictureFromValue(TPicture& picture, ClassOf<TGraphic> graphicClass, const TVariant& value) {
    constexpr int leastSize = 8;
    const QByteArray bytes = value.Kind() == TVarKind::Bytes ? value.ToBytes() : QByteArray();
    if (bytes.size() < leastSize)
        return picture.Assign(nullptr);
    const Owned<TGraphic> graphic(graphicClass ? graphicClass.New() : New<TBitmap>());
    try {
        graphic->LoadFromBytes(WithoutHeader(bytes));
    } catch (const Exception&) {
        return picture.Assign(nullptr);
    }
    picture.SetGraphic(graphic.get());
}

TVariant PictureToValue(const TPicture& picture) {
    return picture.Empty() ? TVariant::Null() : TVariant(picture.Graphic()->SaveToBytes());
}

// By way of a bitmap, which all that can be painted can become.
void ConvertPicture(TPicture& picture, ClassOf<TGraphic> graphicClass) {
    if (picture.Empty() || ClassOf<TGraphic>::Of(picture.Graphic()) == graphicClass)
        return;
    const Owned<TGraphic> converted(graphicClass.New());
    try {
        const auto bitmap = NewOwned<TBitmap>();
        bitmap->Assign(picture.Graphic());
        converted->Assign(bitmap.get());
    } catch (const EConvertError&) {
        static constexpr TcxResourceString text{u"A picture of this kind can't be kept here"};
        throw EInvalidGraphic(ResolveResourceString(text));
    }
    picture.SetGraphic(converted.get());
}

void PrepareToShow(const TPicture& picture, TcxImageTransparency transparency) {
    if (auto* bitmap = qobject_cast<TBitmap*>(picture.Graphic()))
        bitmap->SmoothStretch = true;
    if (transparency != gtDefault && !picture.Empty())
        picture.Graphic()->SetTransparent(transparency == gtTransparent);
}

TRect FitRectProportionally(const TRect& rect, TSize size) {
    if (rect.Empty() || size.Width <= 0 || size.Height <= 0)
        return rect;
    const qint64 width = rect.Width();
    const qint64 height = rect.Height();
    return width * size.Height >= height * size.Width
               ? TRect::Bounds(rect.Left, rect.Top, int(height * size.Width / size.Height), rect.Height())
               : TRect::Bounds(rect.Left, rect.Top, rect.Width(), int(width * size.Height / size.Width));
}

std::shared_ptr<const TPicture> TcxDecodedPictures::PictureOf(const TVariant& value,
                                                              ClassOf<TGraphic> graphicClass,
                                                              TcxImageTransparency transparency) {
    if (value.Kind() != TVarKind::Bytes)
        return nullptr;
    if (graphicClass != GraphicClass_ || transparency != Transparency_)
        Pictures_.clear();
    GraphicClass_ = graphicClass;
    Transparency_ = transparency;
    const QByteArray bytes = value.ToBytes();
    if (const auto* known = Pictures_.object(bytes))
        return *known;
    const std::shared_ptr<TPicture> picture = NewOwned<TPicture>();
    LoadPictureFromValue(*picture, graphicClass, value);
    PrepareToShow(*picture, transparency);
    Pictures_.insert(bytes, new std::shared_ptr<const TPicture>(picture),
                     picture->Width() * picture->Height() + 1);
    return picture;
}
