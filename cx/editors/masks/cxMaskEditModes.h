#pragma once

#include "cxRegExpr.h"
#include "cxStandardMask.h"
#include "cxTyping.h"

inline bool SeparatesParts(QChar character) {
    return !character.isLetterOrNumber() && !character.isMark() && !character.isSurrogate();
}

// Masks know only the digits 0 to 9, so those of other scripts are converted.
inline QChar PlainDigit(QChar character) {
    return character.isDigit() ? QChar('0' + character.digitValue()) : character;
}

enum class TcxCaretMove { Left, Right, Home, End };

// A mask at work: what it makes of a text, and of each key that the user presses. It knows of no edit, only
// of the text that one shows.
class TcxMaskEditCustomMode {
public:
    virtual ~TcxMaskEditCustomMode() = default;

    virtual QString EmptyValueText() = 0;                     // the value of an edit where nothing was typed
    virtual QString MaskedText(const QString& text) = 0;      // as an edit shows it
    virtual QString ValueText(const QString& maskedText) = 0; // as it is stored
    virtual bool AcceptsText(const QString& text, bool ignoreBlank) = 0; // whether the edit may be left so
    virtual bool Holds(const QString& text) = 0; // whether it can stand there while the user types

    virtual void AdoptText(TcxShownText& shown) = 0;    // puts the caret where typing begins
    virtual void RefreshCaret(TcxShownText& shown) = 0; // puts it where the mask lets it stand
    virtual void HandleClick(TcxShownText& shown) { RefreshCaret(shown); }
    virtual void MoveCaret(TcxShownText& shown, TcxCaretMove move) = 0;
    virtual void GrowGap(TcxShownText& gap, bool isBack) = 0; // by the next character, if there is one
    virtual void HandleDelete(TcxShownText& shown) = 0;       // the selection

    // The text that comes of what the user writes. Nothing: the mask refuses it. Of a pasted text it may
    // leave out all but digits.
    virtual std::optional<TcxShownText> Write(const TcxWriting& writing) = 0;
};

// Fixed positions. The character at the caret is selected, and the next key replaces it.
class TcxMaskEditStandardMode : public TcxMaskEditCustomMode {
public:
    explicit TcxMaskEditStandardMode(const QString& mask, bool isMoment = false) : IsMoment_(isMoment) {
        Mask_.SetMask(mask);
    }

    QString EmptyValueText() override { return Mask_.EmptyValueText(); }
    QString MaskedText(const QString& text) override { return Mask_.SpreadText(text, /*useConverted*/ true); }
    QString ValueText(const QString& maskedText) override;
    bool AcceptsText(const QString& text, bool ignoreBlank) override;
    bool Holds(const QString& text) override { return Mask_.Holds(text); }

    void AdoptText(TcxShownText& shown) override { MoveTo(shown, PlaceFrom(0)); }
    void RefreshCaret(TcxShownText& shown) override;
    void HandleClick(TcxShownText& shown) override;
    void MoveCaret(TcxShownText& shown, TcxCaretMove move) override;
    void GrowGap(TcxShownText& gap, bool isBack) override;
    void HandleDelete(TcxShownText& shown) override;
    std::optional<TcxShownText> Write(const TcxWriting& writing) override;

private:
    std::optional<TcxShownText> PlaceByPlace(const TcxShownText& found, const QString& text);
    std::optional<TcxShownText> WriteFrom(int position, const TcxShownText& found, const QString& keys,
                                          bool leavesOut);
    void FillMask(TcxShownText& shown) const;
    void MoveTo(TcxShownText& shown, int position);
    int PlaceFrom(int position) const;   // the first one there or behind it, else the end
    int PlaceBefore(int position) const; // -1: there is none

    TcxStandardMask Mask_;
    bool IsMoment_; // a date or time
};

// Any text that follows the expression. What stands behind the caret stays there, also while it doesn't fit.
class TcxMaskEditRegExprMode : public TcxMaskEditCustomMode {
public:
    TcxMaskEditRegExprMode(const QString& mask, bool caseInsensitive); // raises EcxRegExprError

    QString EmptyValueText() override { return MaskedText({}); }
    QString MaskedText(const QString& text) override;
    QString ValueText(const QString& maskedText) override { return maskedText; }
    bool AcceptsText(const QString& text, bool ignoreBlank) override;
    bool Holds(const QString& text) override { return Begin(text).size() == text.size(); }

    void AdoptText(TcxShownText& shown) override { RefreshCaret(shown); }
    void RefreshCaret(TcxShownText& shown) override;
    void MoveCaret(TcxShownText& shown, TcxCaretMove move) override;
    void GrowGap(TcxShownText& gap, bool isBack) override;
    void HandleDelete(TcxShownText& shown) override;
    std::optional<TcxShownText> Write(const TcxWriting& writing) override;

protected:
    virtual QString ForcedHere() const { return {}; } // text that comes by itself, as no other can follow
    const TcxRegExpr& Expression() const { return Expression_; }

private:
    // The places where the caret can stand: not among characters that come by themselves.
    class TStops;
    TStops StopsOf(const QString& text);

    QString Behind(const QString& text, int end); // empty: only what comes by itself is there

    // What Insert may drop if there is no room for all: nothing, characters of the added text that are no
    // digits, or parts of the rest.
    enum class TYielding { None, Added, Rest };
    bool Insert(TcxShownText& shown, const QString& added, TYielding yielding); // false: there is no room
    bool Overwrite(TcxShownText& shown, const QString& added);
    bool Rejoin(TcxShownText& shown, const QString& text, const QStringList& rests);

    QString Begin(const QString& text);
    bool Take(QString& text, QChar character);
    bool TakeAll(QString& text, const QString& more);
    QString StepOverForced();

    TcxRegExpr Expression_;
};

// The same, but each character that is the only one possible comes by itself, and goes with the one before
// it.
class TcxMaskEditRegExprExMode : public TcxMaskEditRegExprMode {
public:
    using TcxMaskEditRegExprMode::TcxMaskEditRegExprMode;

protected:
    QString ForcedHere() const override { return Expression().ForcedText(); }
};

// The same for parts between separators, as a date has them. Each part keeps its characters while the user
// changes another one, even if the text doesn't follow the expression meanwhile.
class TcxMaskEditPartsMode : public TcxMaskEditRegExprExMode {
public:
    using TcxMaskEditRegExprExMode::TcxMaskEditRegExprExMode;

    void HandleClick(TcxShownText&) override {} // a click behind a part is meant for that part
    void GrowGap(TcxShownText& gap, bool isBack) override;
    void HandleDelete(TcxShownText& shown) override;
};
