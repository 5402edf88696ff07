#pragma once

#include "TableCells.h"

#include <span>

// What COL says about a column.
struct TColSpec {
    TSpecWidth Width;
    QString Align;
    TAlignCode VAlign = acNone;
};

class ThtmlTable final : public TSectionBase {
public:
    ThtmlTable(TBuildContext& context, const TAttributeList& attributes);
    ~ThtmlTable() override;

    // Reading
    void AddRow(std::unique_ptr<TCellList> row) { Rows_.push_back(std::move(row)); }
    const std::vector<std::unique_ptr<TCellList>>& Rows() const { return Rows_; }
    void AddColSpec(const TColSpec& spec) { ColSpecs_.push_back(spec); }
    const std::vector<TColSpec>& ColSpecs() const { return ColSpecs_; }

    const TTableLook& Look() const { return Look_; }
    int BorderWidth() const { return BorderWidth_; }

    // By the block around
    int RequestedWidth = 0;
    TColor BgColor = TransparentColor;

    TExtent Layout(const TLayoutSpace& space, int& charPos) override;
    TWidthRange WidthRange() override;
    void Paint(const TPaintSpace& space) override;
    bool VisitAt(TPoint point, TPointQuery& query) override;
    void VisitTexts(const std::function<void(TSection&)>& visit) override;
    void CopySelection(QString& buffer) const override;

private:
    struct TGrid;

    std::vector<std::unique_ptr<TCellList>> Rows_;
    std::vector<TColSpec> ColSpecs_;
    TTableLook Look_;
    int BorderWidth_ = 0;
    std::unique_ptr<TGrid> Grid_; // made before the first layout
};
