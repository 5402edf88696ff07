#pragma once

#include "FileGraphic.h"

// A photograph. Assigning a bitmap compresses it.
class TJPEGImage : public TFileGraphic {
    Q_OBJECT

public:
    Q_INVOKABLE TJPEGImage() = default;
    void Assign(const TPersistent* source) override;

protected:
    TContent Decode(const QByteArray& file) const override;
};
