#include "Pictures.h"

#include "Exceptions.h"
#include "FileNames.h"
#include "Icons.h"
#include "Jpeg.h"
#include "Metafile.h"

#include <algorithm>

namespace {

struct TPictureKind {
    QString Extension; // empty: unknown bytes
    ClassOf<TGraphic> GraphicClass;
};

// The kind of picture that begins with these bytes.
TPictureKind KindOf(const QByteArray& bytes) {
    if (bytes.startsWith(QByteArrayView("\0\0\1\0", 4)))
        return {QStringLiteral("ico"), ClassOf<TGraphic>::Of<TIcon>()};
    if (bytes.startsWith("\xFF\xD8"))
        return {QStringLiteral("jpg"), ClassOf<TGraphic>::Of<TJPEGImage>()};
    if (bytes.startsWith("\xD7\xCD\xC6\x9A") || bytes.mid(40, 4) == " EMF")
        return {QStringLiteral("emf"), ClassOf<TGraphic>::Of<TMetafile>()};
    if (bytes.startsWith("\x89PNG"))
        return {QStringLiteral("png"), ClassOf<TGraphic>::Of<TBitmap>()};
    if (bytes.startsWith("BM"))
        return {QStringLiteral("bmp"), ClassOf<TGraphic>::Of<TBitmap>()};
    return {{}, ClassOf<TGraphic>::Of<TBitmap>()};
}

} // namespace

void TPicture::Assign(const TPersistent* source) {
    if (const auto* picture = dynamic_cast<const TPicture*>(source))
        SetGraphic(picture->Graphic());
    else if (const auto* graphic = dynamic_cast<const TGraphic*>(source); graphic || !source)
        SetGraphic(graphic);
    else
        TPersistent::Assign(source);
}

void TPicture::AssignTo(TPersistent* target) const {
    if (Graphic_ && dynamic_cast<TGraphic*>(target))
        target->Assign(Graphic_.get());
    else
        TPersistent::AssignTo(target);
}

void TPicture::SetGraphic(const TGraphic* graphic) {
    Owned<TGraphic> copy;
    if (graphic) {
        copy.reset(ClassOf<TGraphic>::Of(graphic).New());
        copy->Assign(graphic);
    }
    TakeOver(std::move(copy));
}

TBitmap* TPicture::Bitmap() {
    if (!dynamic_cast<TBitmap*>(Graphic()))
        TakeOver(NewOwned<TBitmap>());
    return static_cast<TBitmap*>(Graphic());
}

void TPicture::LoadFromFile(const QString& fileName) {
    const QString extension = ExtractFileExt(fileName).mid(1);
    const ClassOf<TGraphic> named = GraphicClassFor(extension);
    if (!named)
        throw EInvalidGraphic(QStringLiteral("Unknown picture file extension (.%1)").arg(extension));
    const QByteArray bytes = ReadWholeFile(fileName);
    const ClassOf<TGraphic> held = GraphicClassFor(KindOf(bytes).Extension);
    LoadAs(held ? held : named, bytes);
}

void TPicture::SaveToFile(const QString& fileName) const {
    if (Graphic_)
        Graphic_->SaveToFile(fileName);
}

void TPicture::LoadFromBytes(const QByteArray& bytes) {
    LoadAs(KindOf(bytes).GraphicClass, bytes);
}

void TPicture::LoadAs(ClassOf<TGraphic> graphicClass, const QByteArray& bytes) {
    Owned<TGraphic> graphic(graphicClass.New());
    graphic->LoadFromBytes(bytes);
    TakeOver(std::move(graphic));
}

void TPicture::TakeOver(Owned<TGraphic> graphic) {
    Graphic_ = std::move(graphic);
    if (Graphic_)
        Graphic_->OnChange = [this](QObject*) { OnChange(this); };
    OnChange(this);
}

namespace {

struct TFileFormat {
    QString Extension;
    QString Description;
    ClassOf<TGraphic> GraphicClass;
};

std::vector<TFileFormat>& FileFormats() {
    static std::vector<TFileFormat> formats;
    return formats;
}

} // namespace

void RegisterFileFormat(const QString& extension, const QString& description,
                        ClassOf<TGraphic> graphicClass) {
    auto& formats = FileFormats();
    const TFileFormat added{extension.toLower(), description, graphicClass};
    const auto old = std::ranges::find(formats, added.Extension, &TFileFormat::Extension);
    if (old == formats.end())
        formats.push_back(added);
    else
        *old = added;
}

ClassOf<TGraphic> GraphicClassFor(const QString& extension) {
    const auto found = std::ranges::find(FileFormats(), extension.toLower(), &TFileFormat::Extension);
    return found == FileFormats().end() ? ClassOf<TGraphic>() : found->GraphicClass;
}

ClassOf<TGraphic> GraphicClassNamed(const QString& name) {
    for (const TFileFormat& format : FileFormats())
        if (format.GraphicClass.Name() == name)
            return format.GraphicClass;
    return {};
}

void RegisterStandardPictures() {
    const auto bitmap = ClassOf<TGraphic>::Of<TBitmap>(), jpeg = ClassOf<TGraphic>::Of<TJPEGImage>(),
               metafile = ClassOf<TGraphic>::Of<TMetafile>();
    RegisterFileFormat(QStringLiteral("bmp"), QStringLiteral("Bitmaps"), bitmap);
    RegisterFileFormat(QStringLiteral("png"), QStringLiteral("Portable Network Graphics"), bitmap);
    RegisterFileFormat(QStringLiteral("ico"), QStringLiteral("Icons"), ClassOf<TGraphic>::Of<TIcon>());
    RegisterFileFormat(QStringLiteral("jpg"), QStringLiteral("JPEG images"), jpeg);
    RegisterFileFormat(QStringLiteral("jpeg"), QStringLiteral("JPEG images"), jpeg);
    RegisterFileFormat(QStringLiteral("emf"), QStringLiteral("Enhanced metafiles"), metafile);
    RegisterFileFormat(QStringLiteral("wmf"), QStringLiteral("Metafiles"), metafile);
}

QString GraphicFilter(ClassOf<TGraphic> graphicClass) {
    QStringList patterns, filters;
    for (const TFileFormat& format : FileFormats()) {
        if (!format.GraphicClass.MetaObject()->inherits(graphicClass.MetaObject()))
            continue;
        const QString pattern = QStringLiteral("*.") + format.Extension;
        patterns += pattern;
        filters += QStringLiteral("%1 (%2)|%2").arg(format.Description, pattern);
    }
    if (filters.size() > 1)
        filters.prepend(QStringLiteral("All (%1)|%1").arg(patterns.join(';')));
    return filters.join('|');
}

QString GraphicExtension(ClassOf<TGraphic> graphicClass) {
    const auto found = std::ranges::find(FileFormats(), graphicClass, &TFileFormat::GraphicClass);
    return found == FileFormats().end() ? QString() : found->Extension;
}
