#pragma once

#include "Blocks.h"

class THorzLine;
class ThtmlTable;

// The body of the document. Its background is the document's.
class TBodyBlock final : public TBlock {
public:
    TBodyBlock(TBuildContext& context, TCellBasic& owner, const TAttributeList& attributes);

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    void Paint(const TPaintSpace& space) override;
};

// Holds a table and turns what its tag says into a box.
class TTableBlock final : public TBlock {
public:
    TTableBlock(TBuildContext& context, TCellBasic& owner, std::unique_ptr<ThtmlTable> table,
                const TAttributeList& attributes);

    ThtmlTable& Table() const { return Table_; }
    TAlignCode TableAlign = acNone; // or acMiddle, acRight
    void SetAlignUnlessGiven(TAlignCode align);

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    TWidthRange WidthRange() override;

protected:
    int ResolveWidth(int availWidth, int autoCount) override;
    void PaintBorder(TCanvas& canvas, const TRect& borderBox, const TRect& paddingBox) override;

private:
    friend class TTableAndCaptionBlock;

    int WidthFor(int availWidth, int wrapperSides); // within a wrapper with a caption

    ThtmlTable& Table_;
    int WidthAttr_ = 0; // pixels, or tenths of a percent
    bool WidthIsPercent_ = false;
    bool InCaptionBlock_ = false;
    bool HtmlBorder_ = false; // drawn as BORDER asks, not by a style
    TColor BgColorAttr_ = TransparentColor;
    int HSpace_ = 0;
    int VSpace_ = 0;
};

// A table with its caption above or below.
class TTableAndCaptionBlock final : public TBlock {
public:
    // Made before the table's rows are read. Join takes both blocks in; without a caption it is thrown away.
    TTableAndCaptionBlock(TBuildContext& context, TCellBasic& owner, TTableBlock& table,
                          const TAttributeList& attributes);

    void Join(std::unique_ptr<TTableBlock> table, std::unique_ptr<TBlock> caption, bool captionOnTop);

    TWidthRange WidthRange() override;

protected:
    int ResolveWidth(int availWidth, int autoCount) override;

private:
    TTableBlock* Table_;
    TBlock* Caption_ = nullptr;
    TAlignCode TableAlign_ = acNone;
};

// Holds the line of an HR.
class THRBlock final : public TBlock {
public:
    THRBlock(TBuildContext& context, TCellBasic& owner, std::unique_ptr<THorzLine> line,
             const TAttributeList& attributes);

protected:
    int ResolveWidth(int availWidth, int autoCount) override;

private:
    THorzLine& Line_;
};

enum class TListKind { Ordered, Unordered, Definitions, None };

struct TListItem {
    TListKind Kind = TListKind::None;
    bool Plain = false;           // without markers
    QChar Numbering = QChar('1'); // or "A", "a", "I", "i"
    int Number = 1;
    int Level = 1; // how many lists are open
};

// An item of a list with its marker.
class TBlockLI final : public TBlock {
public:
    TBlockLI(TBuildContext& context, TCellBasic& owner, const TListItem& item,
             const TAttributeList& attributes);
    ~TBlockLI() override;

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    void Paint(const TPaintSpace& space) override;

private:
    QString MarkerText() const;

    TListItem Item_;
    TListStyle Marker_ = lsBlank;
    TFontRef MarkerFont_;
    std::unique_ptr<class TImageObj> MarkerImage_;
    int FirstBaseline_ = 0; // of its first line; 0: there is none
};
