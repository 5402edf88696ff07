#pragma once

#include "BuildContext.h"
#include "Sections.h"
#include "StyleProperties.h"

class BackgroundPicture;
class TAttributeList;
struct TTextBaseline;

// The box of an element: margins, border and padding around sections of its own. It can float, keep clear of
// floats, and be put anywhere.
class TBlock : public TSectionBase {
public:
    // The style is that of the innermost open element. The block joins the owner with AddSection.
    TBlock(TBuildContext& context, TCellBasic& owner, const TAttributeList& attributes);
    ~TBlock() override;

    TBlockCell& Content() { return *Content_; }
    TCellBasic& OwnerCell() const { return OwnerCell_; }

    // A list keeps room for its markers.
    void SetListIndent() { ListIndent_ = true; }

    // The margin of the last block inside has moved out to here.
    void TakeBottomMargin();
    bool GiveUpBottomMargin(); // false when somebody asked for it

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    TWidthRange WidthRange() override;
    void Paint(const TPaintSpace& space) override;
    bool VisitAt(TPoint point, TPointQuery& query) override;
    void VisitLeaves(const TVisitor& visit) override;
    void VisitTexts(const std::function<void(TSection&)>& visit) override;
    void CopySelection(QString& buffer) const override;
    TBlock* AsBlock() override { return this; }

    bool Absolute() const { return Positioning_ == poAbsolute; }
    bool Floats() const { return FloatSide_ != acNone; }

protected:
    struct TLateMargins {}; // for those that call CollapseTopMargin themselves
    TBlock(TBuildContext& context, TCellBasic& owner, const TAttributeList& attributes, TLateMargins);

    // The width of the content. Both may change the margins.
    virtual int ResolveWidth(int availWidth, int autoCount);
    virtual void PaintBorder(TCanvas& canvas, const TRect& borderBox, const TRect& paddingBox);

    void CollapseTopMargin();
    void PaintContent(const TPaintSpace& space);

    int Sides() const; // borders and paddings, left and right
    int HorizontalMargins() const { return Box_.Margin(sdLeft) + Box_.Margin(sdRight); }

    TBoxValues Source_; // as the style has them
    TBoxPixels Box_;    // in pixels, for the last layout
    TFontUnits Units_;
    bool HasBorder_ = false;
    TAlignCode FloatSide_ = acNone;
    TClearSide ClearSide_ = csNone;
    TPositioning Positioning_ = poStatic;
    bool DisplayNone_ = false;
    bool BottomMarginIsDefault_ = false;
    int ContentWidth_ = 0;
    int ContentX_ = 0; // in the cell, as it is shown
    TRect BorderBox_;  // likewise
    std::unique_ptr<BackgroundPicture> Background_;

private:
    void PaintBox(const TPaintSpace& space);
    void OrderContent();

    std::unique_ptr<TBlockCell> Content_;
    TCellBasic& OwnerCell_;
    QString TagClass_; // "p.", "ul.menu"
    QString Title_;
    bool ListIndent_ = false;
    bool Invisible_ = false;
    std::vector<TSectionBase*> PaintOrder_; // the content by ZOrder
};
