#pragma once

#include "Bitmap.h"
#include "ScriptDesktop.h"
#include "cxCore.h"
#include "cxGraphics.h"

#include <gtest/gtest.h>

// Each test has a library of its own that nobody has used yet.
class CoreTest : public testing::Test {
protected:
    TcxCore Core;
};

// A picture to paint on. Its pixels are white at first.
class TPaper {
public:
    explicit TPaper(int width = 100, int height = 100) { Bitmap->SetSize(width, height); }

    Owned<TBitmap> Bitmap = NewOwned<TBitmap>();
    TcxCanvas Canvas{Bitmap->Canvas()};

    // The part as text: the character that was given for a colour, "?" for others.
    QStringList Rows(const TRect& part, const std::map<quint32, char>& characters) const {
        const QImage image = Bitmap->Image();
        QStringList rows;
        for (int y = part.Top; y < part.Bottom; ++y) {
            QString row;
            for (int x = part.Left; x < part.Right; ++x) {
                const auto found = characters.find(ColorToRGB(FromQColor(image.pixel(x, y))));
                row += QChar(found == characters.end() ? '?' : found->second);
            }
            rows << row;
        }
        return rows;
    }
};
