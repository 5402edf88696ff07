#include "MeshFill.h"

void FillWithMesh(TCanvas& canvas, const TRect& rect) {
    QImage mesh(2, 2, QImage::Format_RGB32);
    mesh.fill(ToQColor(clBtnFace));
    mesh.setPixelColor(0, 0, ToQColor(clBtnHighlight));
    mesh.setPixelColor(1, 1, ToQColor(clBtnHighlight));
    canvas.Brush.SetPattern(mesh);
    canvas.FillRect(rect);
    canvas.Brush.SetPattern({});
}
