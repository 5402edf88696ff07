#pragma once

#include "Bitmap.h"
#include "ClassOf.h"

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

    // The content decides about the kind of picture. LoadFromFile() refuses unregistered extensions.
    void LoadFromFile(const QString& fileName);
    void LoadFromBytes(const QByteArray& bytes);
    void SaveToFile(const QString& fileName) const;

    TNotifyEvent OnChange;

protected:
    void AssignTo(TPersistent* target) const override;

private:
    void LoadAs(ClassOf<TGraphic> graphicClass, const QByteArray& bytes);
    void TakeOver(Owned<TGraphic> graphic);

    Owned<TGraphic> Graphic_;
};

// The kinds of pictures by file name extension, without its dot. A later class for an extension takes the
// place of an earlier one.
void RegisterFileFormat(const QString& extension, const QString& description, ClassOf<TGraphic> graphicClass);
ClassOf<TGraphic> GraphicClassFor(const QString& extension); // empty when there is none
ClassOf<TGraphic> GraphicClassNamed(const QString& name);    // of the registered ones
void RegisterStandardPictures();                             // bitmaps, icons, JPEG, metafiles and PNG

// For file dialogs: "All (*.bmp;*.jpg)|*.bmp;*.jpg|Bitmaps (*.bmp)|*.bmp". For one class and its descendants,
// or for all.
QString GraphicFilter(ClassOf<TGraphic> graphicClass = ClassOf<TGraphic>::Of<TGraphic>());
QString GraphicExtension(ClassOf<TGraphic> graphicClass); // the first that was registered for it
