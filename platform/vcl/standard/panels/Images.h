#pragma once

#include "Pictures.h"
#include "WinControls.h"

namespace Images {
Q_NAMESPACE

enum TBevelShape { bsBox, bsFrame, bsTopLine, bsBottomLine, bsLeftLine, bsRightLine, bsSpacer };
Q_ENUM_NS(TBevelShape)
enum TBevelStyle { bsLowered, bsRaised };
Q_ENUM_NS(TBevelStyle)
} // namespace Images

// Shows its own copy of a picture.
class TImage : public TGraphicControl {
    Q_OBJECT
    Q_PROPERTY(bool Center READ Center WRITE SetCenter)
    Q_PROPERTY(TPicture* Picture READ Picture WRITE SetPicture)
    Q_PROPERTY(bool Stretch READ Stretch WRITE SetStretch)
    Q_PROPERTY(bool Transparent READ Transparent WRITE SetTransparent)

public:
    Q_INVOKABLE TImage() = default;
    void Create(TComponent* owner) override;

    TPicture* Picture() const { return Picture_.get(); }
    void SetPicture(const TPicture* picture);
    bool Center() const { return Center_; }
    void SetCenter(bool center);
    bool Stretch() const { return Stretch_; }
    void SetStretch(bool stretch);
    bool Transparent() const { return Transparent_; }
    void SetTransparent(bool transparent);

protected:
    bool CanAutoSize(int& width, int& height) override;
    void Paint() override;

private:
    void PictureChanged();
    TRect PictureRect() const;

    Owned<TPicture> Picture_;
    bool Center_ = false;
    bool Stretch_ = false;
    bool Transparent_ = false;
};

// A line or a frame that structures a form.
class TBevel : public TGraphicControl {
    Q_OBJECT
    Q_PROPERTY(Images::TBevelShape Shape READ Shape WRITE SetShape)
    Q_PROPERTY(Images::TBevelStyle Style READ Style WRITE SetStyle)

public:
    Q_INVOKABLE TBevel() = default;
    void Create(TComponent* owner) override;

    Images::TBevelShape Shape() const { return Shape_; }
    void SetShape(Images::TBevelShape shape);
    Images::TBevelStyle Style() const { return Style_; }
    void SetStyle(Images::TBevelStyle style);

protected:
    void Paint() override;

private:
    Images::TBevelShape Shape_ = Images::bsBox;
    Images::TBevelStyle Style_ = Images::bsLowered;
};
