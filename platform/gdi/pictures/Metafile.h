#pragma once

#include "FileGraphic.h"

// A picture of recorded drawing calls. It keeps its bytes and knows its size, but paints nothing.
class TMetafile : public TFileGraphic {
    Q_OBJECT

public:
    Q_INVOKABLE TMetafile() = default;

protected:
    TContent Decode(const QByteArray& file) const override;
};
