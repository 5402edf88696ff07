#include "cxGridCardLayout.h"

#include "cxGridTableItem.h"

#include <numeric>

namespace {

constexpr int Gap = 7; // around cards and beside separators

class TCardBuilder {
public:
    explicit TCardBuilder(const TcxGridCardViewSettings& settings) : From_(settings) {
        Layout_->GridLines = glNone;
        Layout_->HasCardColumns = From_.HasColumns;
        Layout_->HasHorizontalBar = From_.NavigatorWidth > 0 && From_.ScrollBars.Height > 0;
        PlaceArea();
        bool& bar = From_.HasColumns ? Layout_->HasHorizontalBar : Layout_->HasVerticalBar;
        const int barSize = From_.HasColumns ? From_.ScrollBars.Height : From_.ScrollBars.Width;
        if (bar || barSize == 0 || CountUpwards(From_.CardCount - 1) >= From_.CardCount)
            return;
        bar = true;
        PlaceArea();
    }

    std::shared_ptr<const TcxGridLayout> Build() {
        for (const auto& item : From_.Items)
            Layout_->Items.emplace_back().Item = item;
        Layout_->RowCount = From_.CardCount;
        if (From_.CardCount > 0) {
            Layout_->MaxTopRow = std::max(From_.CardCount - CountUpwards(From_.CardCount - 1), 0);
            Layout_->TopRow = std::clamp(From_.TopCard, 0, Layout_->MaxTopRow);
            const TFlow flow = Flow(Layout_->TopRow, From_.CardCount - Layout_->TopRow);
            Layout_->VisibleRowCount = std::max(flow.Whole, 1);
            for (size_t i = 0; i < flow.Cards.size(); ++i)
                PlaceCard(Layout_->TopRow + int(i), flow.Cards[i], flow.Strips[i]);
            PlaceSeparators(flow);
        }
        return Layout_;
    }

    int CountUpwards(int rowIndex) {
        if (From_.CardHeight > 0)
            return std::max(Flow(0, rowIndex + 1).Whole, 1);
        int count = 1;
        while (count <= rowIndex && Flow(rowIndex - count, count + 1).Whole > count)
            ++count;
        return count;
    }

private:
    void PlaceArea() {
        TRect room = From_.Room;
        room.Bottom -= Layout_->HasHorizontalBar ? From_.ScrollBars.Height : 0;
        room.Right -= Layout_->HasVerticalBar ? From_.ScrollBars.Width : 0;
        Layout_->Bounds = Layout_->Scrollable = Layout_->RowsArea = room;
        if (Layout_->HasHorizontalBar && From_.NavigatorWidth > 0)
            Layout_->Navigator = {room.Left, room.Bottom,
                                  std::min(room.Left + From_.NavigatorWidth, room.Right),
                                  room.Bottom + From_.ScrollBars.Height};
    }

    const TcxGridCardSettings& Card(int rowIndex) {
        const auto known = Cards_.find(rowIndex);
        return known != Cards_.end() ? known->second : Cards_[rowIndex] = From_.Card(rowIndex);
    }
    int CardHeight(int rowIndex) {
        return From_.CardHeight > 0 ? From_.CardHeight
                                    : 2 * From_.CardBorderWidth + Card(rowIndex).LinesHeight();
    }

    // The way of the cards through the area
    struct TFlow {
        std::vector<TRect> Cards;
        std::vector<int> Strips; // in which column or row each stands
        int Whole = 0;
    };
    TFlow Flow(int first, int count) {
        return From_.HasColumns ? FlowDown(first, count) : FlowRight(first, count);
    }

    TFlow FlowDown(int first, int count) {
        const TRect area = Layout_->Bounds.Inflated(-Gap, -Gap);
        TFlow flow;
        TPoint corner = area.TopLeft();
        int strip = 0;
        for (int i = 0; i < count; ++i) {
            const int height = CardHeight(first + i);
            if (i > 0 && corner.Y + height > area.Bottom) {
                ++strip;
                corner = {corner.X + From_.CardWidth + From_.SeparatorWidth + 2 * Gap, area.Top};
                if (corner.X >= Layout_->Bounds.Right)
                    break;
            }
            flow.Cards.push_back(TRect::Bounds(corner.X, corner.Y, From_.CardWidth, height));
            flow.Strips.push_back(strip);
            flow.Whole += strip == 0 || corner.X + From_.CardWidth <= Layout_->Bounds.Right;
            corner.Y += height + Gap;
        }
        return flow;
    }

    // Only rows that are seen whole are shown, but for the first.
    TFlow FlowRight(int first, int count) {
        const TRect area = Layout_->Bounds.Inflated(-Gap, -Gap);
        TFlow flow;
        TPoint corner = area.TopLeft();
        int strip = 0, highest = 0;
        for (int i = 0; i < count; ++i) {
            const int height = CardHeight(first + i);
            if (i > 0 && corner.X + From_.CardWidth > area.Right) {
                ++strip;
                corner = {area.Left, corner.Y + highest + From_.SeparatorWidth + 2 * Gap};
                highest = 0;
            }
            if (strip > 0 && corner.Y + height > Layout_->Bounds.Bottom) {
                while (!flow.Strips.empty() && flow.Strips.back() == strip) {
                    flow.Strips.pop_back();
                    flow.Cards.pop_back();
                }
                break;
            }
            flow.Cards.push_back(TRect::Bounds(corner.X, corner.Y, From_.CardWidth, height));
            flow.Strips.push_back(strip);
            highest = std::max(highest, height);
            corner.X += From_.CardWidth + Gap;
        }
        flow.Whole = int(flow.Cards.size());
        return flow;
    }

    void PlaceCard(int rowIndex, const TRect& bounds, int strip) {
        const TcxGridCardSettings& card = Card(rowIndex);
        TcxGridRowPlace& place = Layout_->Rows.emplace_back();
        place.Record = card.Record;
        place.Bounds = bounds;
        place.Content = place.Cells = bounds.Inflated(-From_.CardBorderWidth, -From_.CardBorderWidth);
        place.Cells.Right = place.Content.Right = place.Content.Left + From_.ContentWidth();
        place.CardStrip = strip;
        int top = place.Cells.Top;
        for (const TcxGridCardLineSettings& line : card.Lines) {
            const int middle = place.Cells.Left + (line.HasCaption ? card.CaptionWidth : 0);
            const int bottom = top + line.Height;
            place.Lines.push_back({line.Item,
                                   {place.Cells.Left, top, middle, bottom},
                                   {middle, top, place.Cells.Right, bottom}});
            top = bottom;
        }
    }

    // The edges of the first cards size all.
    void PlaceSeparators(const TFlow& flow) {
        const TRect& room = Layout_->Bounds;
        const int strips = flow.Strips.back() + 1;
        std::vector<TRect> firstCards(strips); // of each strip
        std::vector<int> bottoms(strips, room.Top);
        for (size_t i = flow.Cards.size(); i-- > 0;) {
            firstCards[flow.Strips[i]] = flow.Cards[i];
            bottoms[flow.Strips[i]] = std::max(bottoms[flow.Strips[i]], flow.Cards[i].Bottom);
        }
        const int lowest = std::max(room.Bottom - Gap, *std::ranges::max_element(bottoms));
        for (int strip = 0; strip < strips; ++strip) {
            const TRect& card = firstCards[strip];
            if (From_.HasColumns) {
                const TRect separator{card.Right + Gap, room.Top + Gap,
                                      card.Right + Gap + From_.SeparatorWidth, lowest};
                Layout_->CardSeparators.push_back(separator);
                Layout_->CardSizingEdges.push_back(separator.Inflated(3, 0));
            } else {
                const int top = bottoms[strip] + Gap;
                Layout_->CardSeparators.push_back({room.Left + Gap, top,
                                                   std::max(room.Right - Gap, card.Right),
                                                   top + From_.SeparatorWidth});
            }
        }
        if (From_.HasColumns)
            return;
        for (size_t i = 0; i < flow.Cards.size() && flow.Strips[i] == 0; ++i) {
            const TRect& card = flow.Cards[i];
            Layout_->CardSizingEdges.push_back({card.Right, card.Top, card.Right + Gap, room.Bottom - Gap});
        }
    }

    const TcxGridCardViewSettings& From_;
    std::shared_ptr<TcxGridLayout> Layout_ = std::make_shared<TcxGridLayout>();
    std::unordered_map<int, TcxGridCardSettings> Cards_;
};

} // namespace

int TcxGridCardSettings::LinesHeight() const {
    return std::accumulate(Lines.begin(), Lines.end(), 0,
                           [](int sum, const TcxGridCardLineSettings& line) { return sum + line.Height; });
}

std::shared_ptr<const TcxGridLayout> BuildCardLayout(const TcxGridCardViewSettings& settings) {
    return TCardBuilder(settings).Build();
}

int CardsFittingUpTo(const TcxGridCardViewSettings& settings, int rowIndex) {
    return TCardBuilder(settings).CountUpwards(rowIndex);
}
