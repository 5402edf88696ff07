#pragma once

#include "Bitmap.h"
#include "ClassOf.h"

class TIcon;

// A place for a picture of any registered kind. It keeps its own copy.
class TPicture : public TPersistent {
    Q_OBJECT

public:
    Q_INVOKABLE TPicture() = default;
    void Assign(const TPersistent* source) override; // a picture, a graphic, or null for none

    TGraphic* Graphic() const { return Graphic_.get(); }
    void SetGraphic(const TGraphic* graphic);
    TBitmap* Bitmap(); // becomes an empty bitmap when it holds something else
    int Width() const { return Graphic_ ? Graphic_->Width() : 0; }
    int Height() const { return Graphic_ ? Graphic_->Height() : 0; }
    bool Empty() const { return !Graphic_ || Graphic_->Empty(); }

    void LoadFromFile(const QString& fileName);
    void SaveToFile(const QString& fileName) const;
    void LoadFromBytes(const QByteArray& bytes); // the kind is told by the content

    TNotifyEvent OnChange;

private:
    void TakeOver(Owned<TGraphic> graphic);

    Owned<TGraphic> Graphic_;
};

// The kinds of pictures by file name extension.
void RegisterFileFormat(const QString& extension, const QString& description, ClassOf<TGraphic> graphicClass);
ClassOf<TGraphic> GraphicClassFor(const QString& extension);
QString GraphicFilter();         // for file dialogs: "All (*.bmp;*.jpg)|*.bmp;*.jpg|Bitmaps (*.bmp)|*.bmp"
void RegisterStandardPictures(); // bitmaps, icons, JPEG, metafiles and PNG
