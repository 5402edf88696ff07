#pragma once

#include "TextSection.h"

// A page break. It is not seen.
class TPage final : public TSectionBase {
public:
    using TSectionBase::TSectionBase;
};

// A line of preformatted text: its blanks stay and it never wraps.
class TPreFormated final : public TSection {
public:
    using TSection::TSection;

protected:
    bool IsPreformatted() const override { return true; }
};

// The line that an HR draws, within a block of its own.
class THorzLine final : public TSectionBase {
public:
    // Width, height and colour go into the innermost element's style, which its block reads after this.
    THorzLine(TBuildContext& context, const TAttributeList& attributes);

    TAlignCode Alignment() const { return Alignment_; } // acLeft, acMiddle or acRight
    void SetThickness(int thickness) { Thickness_ = thickness; }

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    void Paint(const TPaintSpace& space) override;
    void CopySelection(QString& buffer) const override;

private:
    int Thickness_ = 2;
    TColor Color_ = TransparentColor; // a solid line, else a groove
    bool NoShade_ = false;
    TAlignCode Alignment_ = acMiddle;
    int Left_ = 0;
    int Width_ = 0;
};
