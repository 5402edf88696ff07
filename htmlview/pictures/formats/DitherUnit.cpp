#include "DitherUnit.h"

#include "Colors.h"

#include <array>
#include <functional>
#include <memory>

namespace {

int Distance(QRgb a, QRgb b) {
    return std::abs(qRed(a) - qRed(b)) + std::abs(qGreen(a) - qGreen(b)) + std::abs(qBlue(a) - qBlue(b));
}

class TColorLookup {
public:
    virtual ~TColorLookup() = default;
    virtual int Lookup(QRgb color) = 0; // the index of its colour in the palette
};

// Colours that agree in the upper 5 bits of each part share an answer.
class TFastColorLookup final : public TColorLookup {
public:
    explicit TFastColorLookup(const std::vector<QRgb>& palette) : Palette_(palette), Inverse_(1 << 15, -1) {
        for (size_t i = 0; i < palette.size(); ++i)
            if (int& known = Inverse_[KeyOf(palette[i])]; known < 0)
                known = int(i);
    }

    int Lookup(QRgb color) override {
        int& known = Inverse_[KeyOf(color)];
        if (known < 0) {
            const auto nearest = std::min_element(Palette_.begin(), Palette_.end(), [&](QRgb a, QRgb b) {
                return Distance(a, color) < Distance(b, color);
            });
            known = int(nearest - Palette_.begin());
        }
        return known;
    }

private:
    static size_t KeyOf(QRgb color) {
        return size_t(qRed(color) / 8 + qGreen(color) / 8 * 32 + qBlue(color) / 8 * 1024);
    }

    const std::vector<QRgb>& Palette_;
    std::vector<int> Inverse_;
};

// The levels of the cube lie 51 apart. A value goes down to the next level, unless the one above is at most 3
// away: 47 becomes 0, 48 becomes 51.
class TCubeColorLookup final : public TColorLookup {
public:
    int Lookup(QRgb color) override {
        const auto level = [](int part) { return (part + 3) / 51; };
        return level(qRed(color)) * 36 + level(qGreen(color)) * 6 + level(qBlue(color));
    }
};

// Spreads the error of each pixel's colour over the next pixels: 7, 3, 5 and 1 of 16 parts. Every other row
// is read from right to left.
class TFloydSteinbergEngine {
public:
    TFloydSteinbergEngine(const std::vector<QRgb>& palette, TColorLookup& lookup, int width)
        : Palette_(palette), Lookup_(lookup), Here_(size_t(width) + 2), Below_(size_t(width) + 2) {}

    void Dither(const QRgb* from, uchar* to, int width) {
        const int step = Forward_ ? 1 : -1;
        for (int i = 0, x = Forward_ ? 0 : width - 1; i < width; ++i, x += step) {
            const std::array<int, 3> color{qRed(from[x]), qGreen(from[x]), qBlue(from[x])};
            std::array<int, 3> wanted;
            for (size_t part = 0; part < 3; ++part)
                wanted[part] = std::clamp(color[part] + (Here_[size_t(x) + 1][part] + 8) / 16, 0, 255);
            const int index = Lookup_.Lookup(qRgb(wanted[0], wanted[1], wanted[2]));
            const QRgb chosen = Palette_[size_t(index)];
            const std::array<int, 3> found{qRed(chosen), qGreen(chosen), qBlue(chosen)};
            for (size_t part = 0; part < 3; ++part) {
                const int error = wanted[part] - found[part];
                Here_[size_t(x + 1 + step)][part] += 7 * error;
                Below_[size_t(x + 1 - step)][part] += 3 * error;
                Below_[size_t(x + 1)][part] += 5 * error;
                Below_[size_t(x + 1 + step)][part] += error;
            }
            to[x] = uchar(index);
        }
        Forward_ = !Forward_;
        std::swap(Here_, Below_);
        std::fill(Below_.begin(), Below_.end(), std::array<int, 3>{});
    }

private:
    const std::vector<QRgb>& Palette_;
    TColorLookup& Lookup_;
    std::vector<std::array<int, 3>> Here_; // errors, in 16 parts
    std::vector<std::array<int, 3>> Below_;
    bool Forward_ = true;
};

// A tree of colours by their bits, from the highest down. When there are too many colours, the rarest
// branches are merged.
class TColorQuantizer {
public:
    TColorQuantizer(int maxColors, int colorBits)
        : MaxColors_(maxColors), Bits_(std::clamp(colorBits, 1, 8)) {
        Reducible_[0].push_back(&Root_);
    }

    void Add(QRgb color) {
        Add(Root_, color, 0);
        while (Leaves_ > MaxColors_ && Reduce()) {
        }
    }
    std::vector<QRgb> Colors() const {
        std::vector<QRgb> colors;
        Collect(Root_, colors);
        return colors;
    }

private:
    struct TNode {
        bool IsLeaf = false;
        qint64 Count = 0;
        std::array<qint64, 3> Sums{};
        std::array<std::unique_ptr<TNode>, 8> Children;
    };

    void Add(TNode& node, QRgb color, int level) {
        if (node.IsLeaf) {
            ++node.Count;
            node.Sums[0] += qRed(color);
            node.Sums[1] += qGreen(color);
            node.Sums[2] += qBlue(color);
            return;
        }
        const int shift = 7 - level;
        const size_t index = size_t((qRed(color) >> shift & 1) * 4 + (qGreen(color) >> shift & 1) * 2 +
                                    (qBlue(color) >> shift & 1));
        std::unique_ptr<TNode>& child = node.Children[index];
        if (!child) {
            child = std::make_unique<TNode>();
            child->IsLeaf = level + 1 == Bits_;
            if (child->IsLeaf)
                ++Leaves_;
            else
                Reducible_[size_t(level) + 1].push_back(child.get());
        }
        Add(*child, color, level + 1);
    }

    bool Reduce() {
        for (size_t level = size_t(Bits_); level-- > 0;) {
            if (Reducible_[level].empty())
                continue;
            TNode& node = *Reducible_[level].back();
            Reducible_[level].pop_back();
            for (std::unique_ptr<TNode>& child : node.Children) {
                if (!child)
                    continue;
                node.Count += child->Count;
                for (size_t part = 0; part < 3; ++part)
                    node.Sums[part] += child->Sums[part];
                child.reset();
                --Leaves_;
            }
            node.IsLeaf = true;
            ++Leaves_;
            return true;
        }
        return false;
    }

    void Collect(const TNode& node, std::vector<QRgb>& colors) const {
        if (node.IsLeaf) {
            const qint64 count = std::max<qint64>(1, node.Count);
            colors.push_back(
                qRgb(int(node.Sums[0] / count), int(node.Sums[1] / count), int(node.Sums[2] / count)));
            return;
        }
        for (const std::unique_ptr<TNode>& child : node.Children)
            if (child)
                Collect(*child, colors);
    }

    TNode Root_;
    int MaxColors_;
    int Bits_;
    int Leaves_ = 0;
    std::array<std::vector<TNode*>, 9> Reducible_;
};

// The 20 fixed colours of the system palette.
const std::vector<QRgb>& StockColors() {
    static const std::vector<QRgb> colors = [] {
        std::vector<QRgb> result;
        for (const TColor color : {clBlack,  clMaroon,     clGreen,   clOlive,   clNavy,    clPurple, clTeal,
                                   clSilver, clMoneyGreen, clSkyBlue, clCream,   clMedGray, clGray,   clRed,
                                   clLime,   clYellow,     clBlue,    clFuchsia, clAqua,    clWhite})
            result.push_back(ToQColor(color).rgb());
        return result;
    }();
    return colors;
}

std::vector<QRgb> PaletteOf(const QImage& image, TColorReduction reduction) {
    switch (reduction) {
    case rmStock:
        return StockColors();
    case rmCube:
        return CubePalette();
    case rmViewer:
        return MakeViewerPalette();
    case rmOptimized:
        return OptimizedPalette(image, 256, 8, true);
    default:
        return {};
    }
}

} // namespace

QImage ReduceColors(const QImage& image, TColorReduction reduction, TDitherMode mode) {
    if (image.isNull())
        throw GIFException(QStringLiteral("Bitmap image is not valid"));
    if (reduction == rmNone)
        return image.convertToFormat(QImage::Format_RGB888);
    QImage result(image.size(), QImage::Format_Indexed8);
    const std::vector<QRgb> palette = PaletteOf(image, reduction);
    if (palette.empty()) {
        result.setColorTable({qRgb(255, 255, 255)});
        result.fill(0);
        return result;
    }
    result.setColorTable(QList<QRgb>(palette.begin(), palette.end()));

    TFastColorLookup fast(palette);
    TCubeColorLookup cube;
    TColorLookup& lookup = reduction == rmCube ? static_cast<TColorLookup&>(cube) : fast;
    TFloydSteinbergEngine engine(palette, lookup, image.width());
    const QImage source = image.convertToFormat(QImage::Format_RGB32);
    for (int y = 0; y < image.height(); ++y) {
        const auto* from = reinterpret_cast<const QRgb*>(source.constScanLine(y));
        uchar* to = result.scanLine(y);
        if (mode == TDitherMode::FloydSteinberg)
            engine.Dither(from, to, image.width());
        else
            std::transform(from, from + image.width(), to,
                           [&](QRgb color) { return uchar(lookup.Lookup(color)); });
    }
    return result;
}

QImage ReduceToScreenPalette(const QImage& image, int screenBits) {
    return image.isNull()
               ? QImage()
               : ReduceColors(image, screenBits < 8 ? rmStock : rmViewer, TDitherMode::FloydSteinberg);
}

std::vector<QRgb> CubePalette() {
    std::vector<QRgb> palette;
    for (int i = 0; i < 216; ++i)
        palette.push_back(qRgb(i / 36 * 51, i / 6 % 6 * 51, i % 6 * 51));
    return palette;
}

std::vector<QRgb> MakeViewerPalette() {
    const std::vector<QRgb>& stock = StockColors();
    std::vector<QRgb> palette(stock.begin(), stock.begin() + 10);
    constexpr int levels[] = {55, 115, 165, 205, 235, 255};
    for (const int blue : levels)
        for (const int green : levels)
            for (const int red : levels)
                if (red + green + blue < 3 * 255)
                    palette.push_back(qRgb(red, green, blue));
    for (int i = 1; i <= 24; ++i)
        if (i != 7 && i != 15 && i != 21) // the cube has these greys
            palette.push_back(qRgb(5 * i + 130, 5 * i + 130, 5 * i + 130));
    palette[245] = qRgb(255, 255, 254);
    palette.insert(palette.end(), stock.begin() + 10, stock.end());
    return palette;
}

std::vector<QRgb> OptimizedPalette(const QImage& image, int colorCount, int colorBits,
                                   bool withSystemColors) {
    TColorQuantizer quantizer(withSystemColors ? 236 : colorCount, colorBits);
    const QImage source = image.convertToFormat(QImage::Format_RGB32);
    for (int y = 0; y < source.height(); ++y)
        for (int x = 0; x < source.width(); ++x)
            quantizer.Add(source.pixel(x, y));
    std::vector<QRgb> palette = quantizer.Colors();
    if (!withSystemColors) {
        palette.resize(size_t(colorCount), qRgb(0, 0, 0));
        return palette;
    }
    const std::vector<QRgb>& stock = StockColors();
    palette.resize(236, qRgb(0, 0, 0));
    palette.insert(palette.begin(), stock.begin(), stock.begin() + 10);
    palette.insert(palette.end(), stock.begin() + 10, stock.end());
    return palette;
}
