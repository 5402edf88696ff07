#include "PictureClipboard.h"

#include "Desktop.h"

// A graphic is stored as the name of its class, a zero, and what it would write into a file.

static Owned<TGraphic> ReadGraphic(const TClipboardContent& content) {
    const qsizetype end = content.Picture.indexOf('\0');
    const ClassOf<TGraphic> stored = GraphicClassNamed(QString::fromLatin1(content.Picture.left(end)));
    if (end > 0 && stored) {
        Owned<TGraphic> graphic(stored.New());
        graphic->LoadFromBytes(content.Picture.mid(end + 1));
        return graphic;
    }
    if (content.Image.isNull())
        return nullptr;
    Owned<TBitmap> bitmap = NewOwned<TBitmap>();
    bitmap->SetImage(content.Image);
    return bitmap;
}

// Null for a graphic that can't be turned into pixels.
static QImage ImageOf(const TGraphic& graphic) {
    const auto bitmap = NewOwned<TBitmap>();
    try {
        bitmap->Assign(&graphic);
    } catch (const EConvertError&) {
        return {};
    }
    return bitmap->Image();
}

void CopyPicture(const TPicture& picture) {
    if (picture.Empty())
        return;
    const TGraphic& graphic = *picture.Graphic();
    TClipboardContent content;
    content.Image = ImageOf(graphic);
    content.Picture = ClassOf<TGraphic>::Of(&graphic).Name().toLatin1() + '\0' + graphic.SaveToBytes();
    Desktop().SetClipboard(content);
}

bool PastePicture(TPicture& picture) {
    const Owned<TGraphic> graphic = ReadGraphic(Desktop().Clipboard());
    if (graphic)
        picture.SetGraphic(graphic.get());
    return graphic != nullptr;
}
