#pragma once

#include "Blocks.h"
#include "Tables.h"

class THorzLine;
class TImageObj;

// The body of the document. Its background is the document's.
class TBodyBlock final : public TBlock {
public:
    TBodyBlock(TBuildContext& context, TCellBasic& owner, const TAttributeList& attributes);

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    void Paint(const TPaintSpace& space) override { PaintContent(space); }
};

// Holds a table and turns what its tag says into a box.
class TTableBlock final : public TBlock {
public:
    // `align` is how the text around is aligned: acMiddle, acRight or anything else.
    TTableBlock(TBuildContext& context, TCellBasic& owner, std::unique_ptr<ThtmlTable> table,
                const TAttributeList& attributes, TAlignCode align);

    ThtmlTable& Table() const { return Table_; }

protected:
    TWidthRange ShownWidthRange() override;
    int ResolveWidth(int availWidth, int autoCount) override;
    void PaintBorder(TCanvas& canvas, const TRect& borderBox, const TRect& paddingBox) override;
    bool IsTable() const override { return true; }
    bool StandsBesideFloats() const override { return !HasCaption_; }

private:
    friend class TTableAndCaptionBlock;

    void ReadAttributes(const TAttributeList& attributes);
    void TakeSpaceBeside();                            // HSPACE, where no style gives a margin
    int RequestedWidth(int base, int around) const;    // 0 when there is none
    void ChooseWidth(int room, int requested);         // which counts only if there is a width
    int OuterWidth(int availWidth, int marginsAround); // with borders and paddings; for TTableAndCaptionBlock

    ThtmlTable& Table_;
    TSpecWidth Width_;
    int ChosenWidth_ = 0; // of the table in this layout
    TAlignCode Align_ = acNone;
    bool HasCaption_ = false;
    bool HtmlBorder_ = false; // the border comes from BORDER, not from a style
    int HSpace_ = 0;
    int VSpace_ = 0;
};

// A table with its caption above or below.
class TTableAndCaptionBlock final : public TBlock {
public:
    TTableAndCaptionBlock(std::unique_ptr<TTableBlock> table, std::unique_ptr<TBlock> caption,
                          bool captionOnTop, const TAttributeList& attributes);

protected:
    TWidthRange ShownWidthRange() override;
    int ResolveWidth(int availWidth, int autoCount) override;
    bool IsTable() const override { return true; }
    bool StandsBesideFloats() const override { return true; }

private:
    TTableBlock& Table_;
    TBlock& Caption_;
    TAlignCode Align_;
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

    bool GiveUpBottomMargin() override { return Content().DropLastBottomMargin(); }
    TListStyle Marker() const { return Marker_; }
    QString MarkerText() const; // empty for pictures and bullets

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    void Paint(const TPaintSpace& space) override;

private:
    void PaintBullet(TCanvas& canvas, TPoint baseline) const;

    int Number_;
    TListStyle Marker_;
    TFontRef MarkerFont_;
    std::unique_ptr<TImageObj> MarkerImage_;
    int FirstBaseline_ = 0; // of its first line; 0: there is none
};
