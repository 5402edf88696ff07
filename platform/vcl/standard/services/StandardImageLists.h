#pragma once

#include "Components.h"
#include "ImageLists.h"

// An image list that stands on a form.
class TImageList : public TComponent, public TCustomImageList {
    Q_OBJECT
    Q_PROPERTY(int Height READ Height WRITE SetHeight)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)

public:
    Q_INVOKABLE TImageList() = default;

    void SetHeight(int height) { SetSize(Width(), height); }
    void SetWidth(int width) { SetSize(width, Height()); }
};
