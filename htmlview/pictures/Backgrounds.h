#pragma once

#include "Canvas.h"
#include "StyleValues.h"

#include <QRegion>
#include <QTransform>

#include <memory>

class TAttributeList;
class TImageObj;
class TProperties;
class TSectionList;

// Fills the part of the area that lies in the clip rectangle with a picture, repeated as its position says.
// The position counts in `frame`: the whole page, or the box of an element.
void TileImage(TCanvas& canvas, const QImage& image, const TBackgroundPosition& position, const TRect& frame,
               const TRect& clip);

// All pixels that have another colour. Empty when there are none.
QRegion RegionFromBitmap(const QImage& image, const QTransform& transform, TColor color);

// The attribute BACKGROUND; empty when a style names a picture or "none".
QString BackgroundAttribute(const TProperties& style, const TAttributeList& attributes);

// The picture behind a block or a table's cell.
class TBackgroundPicture {
public:
    TBackgroundPicture(TSectionList& document, const QString& url, const TBackgroundPosition& position);
    ~TBackgroundPicture();

    void Load(); // by layout; a broken picture is never drawn
    void Draw(TCanvas& canvas, const TRect& box, const TRect& clip) const;

private:
    TSectionList& Document_;
    std::unique_ptr<TImageObj> Image_;
    TBackgroundPosition Position_;
};
