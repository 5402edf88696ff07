#pragma once

#include "Colors.h"
#include "Events.h"
#include "JoinedText.h"
#include "Objects.h"
#include "PlacedLine.h"

#include <QPainterPath>

namespace Fonts {
Q_NAMESPACE

enum TFontStyle { fsBold = 1, fsItalic = 2, fsUnderline = 4, fsStrikeOut = 8 };
Q_DECLARE_FLAGS(TFontStyles, TFontStyle)
Q_FLAG_NS(TFontStyles)
Q_DECLARE_OPERATORS_FOR_FLAGS(TFontStyles)

enum TFontPitch { fpDefault, fpVariable, fpFixed };
Q_ENUM_NS(TFontPitch)
} // namespace Fonts
using namespace Fonts;

inline constexpr int DefaultCharset = 1;
inline constexpr int SymbolCharset = 2;

class TFontFace;

// The look of a text as the user chose it.
class TFont : public TPersistent {
    Q_OBJECT
    Q_PROPERTY(int Charset READ Charset WRITE SetCharset)
    Q_PROPERTY(Colors::TColor Color READ Color WRITE SetColor)
    Q_PROPERTY(int Height READ Height WRITE SetHeight)
    Q_PROPERTY(QString Name READ Name WRITE SetName)
    Q_PROPERTY(int Orientation READ Orientation WRITE SetOrientation)
    Q_PROPERTY(Fonts::TFontPitch Pitch READ Pitch WRITE SetPitch)
    Q_PROPERTY(int Size READ Size WRITE SetSize STORED false)
    Q_PROPERTY(Fonts::TFontStyles Style READ Style WRITE SetStyle)

public:
    Q_INVOKABLE TFont() = default;
    void Assign(const TPersistent* source) override;

    const QString& Name() const { return Data_.Name; }
    void SetName(const QString& name);
    int Height() const { return Data_.Height; } // in pixels, negative: without the internal leading
    void SetHeight(int height);
    int Size() const; // in points
    void SetSize(int size);
    TFontStyles Style() const { return Data_.Style; }
    void SetStyle(TFontStyles style);
    TColor Color() const { return Data_.Color; }
    void SetColor(TColor color);
    int Charset() const { return Data_.Charset; }
    void SetCharset(int charset);
    int Orientation() const { return Data_.Orientation; } // tenths of a degree, counter-clockwise
    void SetOrientation(int orientation);
    TFontPitch Pitch() const { return Data_.Pitch; }
    void SetPitch(TFontPitch pitch);

    bool SameAs(const TFont& other) const { return Data_ == other.Data_; }

    TNotifyEvent OnChange;

private:
    struct TData {
        QString Name = "MS Sans Serif";
        int Height = -11;
        TFontStyles Style;
        TColor Color = clWindowText;
        int Charset = DefaultCharset;
        int Orientation = 0;
        TFontPitch Pitch = fpDefault;
        bool operator==(const TData&) const = default;
    };

    template <class T>
    void Change(T& field, const T& value, const TFontFace* face = nullptr); // where the new one is known

    friend const TFontFace& FontFace(const TFont& font);

    TData Data_;
    mutable const TFontFace* Face_ = nullptr; // looked up at the first use after a change
};

struct TFontMetrics {
    int Height = 0; // ascent and descent
    int Ascent = 0;
    int Descent = 0;
    int InternalLeading = 0;
    int ExternalLeading = 0;
    int AverageCharWidth = 0;
    int MaxCharWidth = 0;
    int LineThickness = 1; // of an underline, which begins this far below the baseline
    int Charset = 0;       // SymbolCharset when the characters are pictures

    int TabWidth() const { return std::max(8 * AverageCharWidth, 1); } // a tab reaches to its next multiple
};

// A font as it can be measured and drawn: whole pixels, no kerning. Kept for the whole run and shared by all
// fonts that look alike. The canvas draws the lines under and through the text.
class TFontFace {
public:
    virtual ~TFontFace() = default;

    virtual const TFontMetrics& Metrics() const = 0;
    virtual int CharWidth(QChar character) const = 0; // of one that is drawn alone

    // Characters that are drawn as one. Null: they are drawn one by one.
    virtual std::shared_ptr<const TJoinedText> Join(QStringView part) const = 0;

    // Draws some characters of a line, without background. The places count from `origin`, the top left of
    // the line. The painter reckons in points, of which each has density x density pixels.
    virtual void Draw(class QPainter& painter, QPoint origin, const TPlacedLine& line,
                      TPlacedLine::TRange part, const QColor& color, int density) const = 0;
    virtual QPainterPath Outline(QPoint origin, const TPlacedLine& line) const = 0;
};

const TFontFace& FontFace(const TFont& font);

// The installed fonts, and those for which there is a substitute, such as "Tahoma".
QStringList InstalledFontNames();
bool IsTrueType(const TFont& font);
void SetTrueTypeAnswer(bool trueType); // for tests

// The font "Test" has characters of 10 x 20 pixels at every size. This makes every name resolve to it.
void UseTestFont(bool use);
