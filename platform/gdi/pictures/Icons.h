#pragma once

#include "FileGraphic.h"

// An icon, read from an ICO file, of which it shows the largest picture, or from a PNG file.
class TIcon : public TFileGraphic {
    Q_OBJECT

public:
    Q_INVOKABLE TIcon() = default;

protected:
    TContent Decode(const QByteArray& file) const override;
};
