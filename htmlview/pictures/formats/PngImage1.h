#pragma once

#include "Bitmap.h"
#include "Exceptions.h"

class EPNGImageException : public Exception {
public:
    explicit EPNGImageException(const QString& text);
};

struct TPngChunk {
    QByteArray Type; // four letters
    QByteArray Data;
};

// The percentage read, the part of the picture that was added, and a text for the user
using TPictureProgressEvent = TEvent<QObject*, int, const TRect&, const QString&>;

// A bitmap that is read from and written to PNG files. It keeps what else the file holds.
class TPNGImage : public TBitmap {
    Q_OBJECT

public:
    Q_INVOKABLE TPNGImage() = default;

    void Assign(const TPersistent* source) override;
    void LoadFromBytes(const QByteArray& bytes) override;
    QByteArray SaveToBytes() const override;

    TPictureProgressEvent OnProgress; // while loading; the image is the old one until that has ended

private:
    std::vector<TPngChunk> Chunks_;
};

void RegisterPngPictures(); // pictures of files named .png are a TPNGImage from now on

// For the viewer: the picture with its transparency, if it has any. Raises the same exceptions as loading.
QImage ReadPng(const QByteArray& bytes);
