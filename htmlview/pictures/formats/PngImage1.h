#pragma once

#include "Bitmap.h"
#include "Exceptions.h"

class EPNGImageException : public Exception {
public:
    explicit EPNGImageException(const QString& text);
};

class TChunkList;

// A bitmap that is read from and written to PNG files.
class TPNGImage : public TBitmap {
    Q_OBJECT

public:
    Q_INVOKABLE TPNGImage();
    ~TPNGImage() override;

    void Assign(const TPersistent* source) override;
    void LoadFromBytes(const QByteArray& bytes) override;
    QByteArray SaveToBytes() const override;

    // Bit n: filter n may be used for a row. 0 is always one of them.
    int EncodeFilter() const { return EncodeFilter_; }
    void SetEncodeFilter(int filters) { EncodeFilter_ = filters | 1; }

private:
    std::unique_ptr<TChunkList> Chunks_;
    int EncodeFilter_ = 27;
};
