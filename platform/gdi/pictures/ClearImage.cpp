#include "ClearImage.h"

#include "Surface.h"

QImage ClearImage(int width, int height) {
    const int density = ScreenDensity();
    QImage image(width * density, height * density, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    image.setDevicePixelRatio(density);
    return image;
}
