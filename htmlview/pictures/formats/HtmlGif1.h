#pragma once

#include "Exceptions.h"
#include "Geometry.h"

#include <QImage>

#include <memory>
#include <optional>

// Reads all pictures of a GIF. Raises EInvalidGraphicOperation with "TGif: " and what is wrong.
class TGif {
public:
    TGif();
    ~TGif();

    void LoadGif(const QByteArray& bytes);

    int ImageCount() const;
    TSize ScreenSize() const;
    TRect ImageBounds(int index) const;
    int ImageDelay(int index) const;       // in hundredths of a second, at least 1
    int ImageDisposal(int index) const;    // 0 to 3
    int TransparentIndex(int index) const; // -1: none
    bool AnyTransparent() const;
    int LoopCount() const; // -1: not told

    // All pictures side by side, each upon the one before it. Transparent where nothing is.
    QImage ComposeStrip() const;

private:
    struct TData;
    std::unique_ptr<TData> Data_;
};
