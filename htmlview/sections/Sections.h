#pragma once

#include "Canvas.h"
#include "IDObjects.h"
#include "IndentManager.h"
#include "StyleValues.h"

#include <climits>
#include <functional>
#include <memory>
#include <vector>

class TBlock;
class TSection;

// Layout, painting and hit tests count in the pixels of the cell that a section lies in: x from the cell's
// left edge, y from the top of the document. A table cell is such a cell, and so is the document.

// The room that a section gets.
struct TLayoutSpace {
    IndentManager& Indents;
    int X = 0;
    int Y = 0;
    int Width = 0;
    int Height = 0;        // 0: as high as it likes
    int BlockHeight = 0;   // what heights in percent refer to when Height is 0
    TPoint Reference = {}; // where the innermost positioned block around begins
    int Shift = 0;         // by which positioned blocks show their content right of where it is laid out
};

// The room that it took.
struct TExtent {
    int Height = 0; // down to where the next section begins
    int Width = 0;  // how far it reaches to the right
};

// The narrowest and the widest that a section can use.
struct TWidthRange {
    int Min = 0;
    int Max = 0;
};

struct TPaintSpace {
    TCanvas& Canvas;
    TRect Clip;    // on the canvas
    TPoint Origin; // of the cell on the canvas
};

// Asks the texts under a point, the topmost first, until one answers.
struct TPointQuery {
    std::function<bool(TSection& text, TPoint point)> Ask;
    QString Title = {}; // of the innermost block there
};

// One of the things that follow each other from top to bottom: a paragraph's text, a block, a table, a rule.
class TSectionBase : public TIDObject {
public:
    explicit TSectionBase(TSectionList& document) : Document(document) {}

    TSectionList& Document;
    int ZOrder = 0; // 0: in the flow; lower ones are painted before it, higher ones after it

    // What the last layout found.
    int Height = 0;
    int OuterTop = 0;    // the y it was given
    int ContentTop = 0;  // where links jump to
    int OuterBottom = 0; // with its bottom margin
    int HitTop = 0;      // it paints and is hit between these
    int HitBottom = 0;
    int FirstPos = 0; // of its characters in the whole document
    int CharCount = 0;

    int TargetY() const override { return ContentTop; }

    // `charPos` is the number of characters before it, then after it.
    virtual TExtent Layout(const TLayoutSpace& space, int& charPos);
    // Only before Layout, which works out anew the sizes that this leaves in the section.
    virtual TWidthRange WidthRange() { return {}; }
    virtual bool HasPercentHeight() const { return false; } // or something in it has
    virtual void Paint(const TPaintSpace& space) { Q_UNUSED(space) }

    // True when one has answered.
    virtual bool VisitAt(TPoint point, TPointQuery& query);

    virtual void VisitTexts(const std::function<void(TSection&)>& visit) { Q_UNUSED(visit) }

    virtual void CopySelection(QString& buffer) const { Q_UNUSED(buffer) }

    virtual TBlock* AsBlock() { return nullptr; }
    virtual bool Finish() { return true; } // by the reader; false when there is nothing in it
};

// Sections from top to bottom.
class TCellBasic {
public:
    explicit TCellBasic(TSectionList& document, TBlock* ownerBlock = nullptr)
        : Document(document), OwnerBlock(ownerBlock) {}
    virtual ~TCellBasic() = default;
    TCellBasic(const TCellBasic&) = delete;
    TCellBasic& operator=(const TCellBasic&) = delete;

    TSectionList& Document;
    TBlock* const OwnerBlock; // whose content this is; null for the document and table cells
    QString ClassName;        // the element of that block

    // A text is finished here, and thrown away when nothing is in it.
    void AddSection(std::unique_ptr<TSectionBase> section);
    const std::vector<std::unique_ptr<TSectionBase>>& Sections() const { return Sections_; }
    bool Empty() const { return Sections_.empty(); }
    void Clear();

    // The last block gives up its bottom margin if that is the default one.
    bool DropLastBottomMargin();

    TWidthRange WidthRange(); // worked out once for each pass
    bool HasPercentHeight() const;
    void CopySelection(QString& buffer) const;
    void VisitTexts(const std::function<void(TSection&)>& visit) const;

protected:
    std::vector<std::unique_ptr<TSectionBase>> Sections_;

private:
    TWidthRange Range_;
    int RangePass_ = -1;
};

// The content of a block, in the coordinates of the cell around.
class TBlockCell final : public TCellBasic {
public:
    using TCellBasic::TCellBasic;

    struct TContentExtent {
        int Width = 0;
        int MaxBottom = 0; // with the margins
        int MinHitTop = INT_MAX;
        int MaxHitBottom = 0; // with floats and positioned blocks that reach out of the content
    };
    TContentExtent LayoutContent(const TLayoutSpace& space, int& charPos);
};

// A cell with floats of its own: the document, or a cell of a table.
class TCell : public TCellBasic {
public:
    using TCellBasic::TCellBasic;

    // The height includes the floats.
    TExtent Layout(int y, int width, int height, int blockHeight, int& charPos);
    void Paint(const TPaintSpace& space) const;
    bool VisitAt(TPoint point, TPointQuery& query) const;

    TColor BackgroundColor = TransparentColor; // of a table's cell

private:
    IndentManager Indents_;
};
