#pragma once

#include "BuildContext.h"
#include "Sections.h"
#include "StyleProperties.h"

class TBackgroundPicture;
class TAttributeList;

// The box of an element: margins, border and padding around sections of its own. It can float, keep clear of
// floats, and be put anywhere.
class TBlock : public TSectionBase {
public:
    // Takes its looks from the innermost open element. It still has to be added to the owner with AddSection.
    TBlock(TBuildContext& context, TCellBasic& owner, const TAttributeList& attributes);
    ~TBlock() override;

    TBlockCell& Content() { return *Content_; }
    TCellBasic& OwnerCell() const { return OwnerCell_; }

    void KeepListIndent() { ListIndent_ = true; } // room for the markers of a list

    // The default bottom margin moves from the last block inside to this one.
    void TakeBottomMargin();
    virtual bool GiveUpBottomMargin(); // false when the margin isn't the default one

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    TWidthRange WidthRange() final;
    void Paint(const TPaintSpace& space) override;
    bool VisitAt(TPoint point, TPointQuery& query) override;
    void VisitTexts(const std::function<void(TSection&)>& visit) override;
    void CopySelection(QString& buffer) const override;
    TBlock* AsBlock() override { return this; }

    bool HasPercentHeight() const override;
    bool Absolute() const { return Positioning_ == poAbsolute; }
    bool Floats() const { return FloatSide_ != acNone; }
    const TRect& BorderBox() const { return BorderBox_; }

protected:
    struct TByHand {}; // the descendant calls Settle
    TBlock(TBuildContext& context, TCellBasic& owner, TByHand);
    void Settle(const TAttributeList& attributes); // joins margins with its neighbours and registers its ID

    // Takes the place of a settled block, which it will hold: its margins, its side and whether it is seen,
    // but neither its size nor its looks.
    struct TInsteadOf {
        TBlock& Inner;
    };
    explicit TBlock(TInsteadOf place);

    // Returns the width of the content and may change the margins. `autoCount` tells how many of the width
    // and the margins beside it are "auto".
    virtual int ResolveWidth(int availWidth, int autoCount);
    virtual TWidthRange ShownWidthRange(); // of a block that takes part in the flow
    virtual void PaintBorder(TCanvas& canvas, const TRect& borderBox, const TRect& paddingBox);
    virtual bool IsTable() const { return false; }
    virtual bool StandsBesideFloats() const { return false; } // as a whole; other blocks let each line do so

    void OrderContent();
    void PaintContent(const TPaintSpace& space);

    TWidthRange WithSpaceBeside(TWidthRange content) const;
    int BordersAndPaddings() const; // left and right
    int MarginsBeside() const;
    int SpaceAbove() const { return Box_.Padding(sdTop) + Box_.BorderWidth(sdTop); }
    int SpaceBelow() const { return Box_.Padding(sdBottom) + Box_.BorderWidth(sdBottom); }
    int SpaceLeft() const { return Box_.Padding(sdLeft) + Box_.BorderWidth(sdLeft); }
    int SpaceRight() const { return Box_.Padding(sdRight) + Box_.BorderWidth(sdRight); }

    TBoxValues Source_; // as the style has them
    TBoxPixels Box_;    // of the last layout; the vertical margins as Settle has left them
    TFontUnits Units_;
    bool HasBorder_ = false;
    TAlignCode FloatSide_ = acNone;
    TClearSide ClearSide_ = csNone;
    TPositioning Positioning_ = poStatic;
    bool DisplayNone_ = false; // it has no height, so it is neither painted nor hit
    bool Invisible_ = false;
    bool BottomMarginIsDefault_ = false;
    int ContentWidth_ = 0;
    int OwnWidth_ = INT_MAX; // without what its content adds: a long line of code widens the block, but not
                             // the text beside it
    int ContentX_ = 0;       // in the cell, as it is shown
    TRect BorderBox_;        // likewise
    std::unique_ptr<TBackgroundPicture> Background_;

private:
    class TLayouter;

    void CollapseTopMargin(bool topIsDefault);
    int MissingMarkerRoom() const; // MarkerRoom less the space that the boxes around leave already
    void PaintBox(const TPaintSpace& space);

    std::unique_ptr<TBlockCell> Content_;
    TCellBasic& OwnerCell_;
    QString TagClass_; // "p.", "ul.menu"
    QString Title_;
    bool ListIndent_ = false;
    std::vector<TSectionBase*> PaintOrder_; // the content by ZOrder
};
