#include "cxFilterRowPlaces.h"

TRect CenterRectVert(const TRect& bounds, int left, TSize size) {
    return TRect::Bounds(left, bounds.Top + (bounds.Height() - size.Height) / 2, size.Width, size.Height);
}

TcxFilterRowPlaces PlaceFilterRow(const TRect& row, const TcxFilterRowSizes& sizes) {
    constexpr int gap = 8;
    const int buttonHeight = row.Height() - 4;
    const int indent = row.Height() * sizes.Level;
    const auto placeText = [&](int left, TSize text) {
        return CenterRectVert(row, left, {text.Width + 2, text.Height + 2});
    };

    TcxFilterRowPlaces places;
    places.Row = row;
    places.Button =
        CenterRectVert(row, row.Left + indent + FilterButtonIndent, {sizes.ButtonWidth, buttonHeight});
    places.First = placeText(places.Button.Right + gap, sizes.First);
    places.Second = placeText(places.First.Right + gap, sizes.Second);
    int end = places.Second.Right;
    int left = end + gap + sizes.BeforeValues;
    for (const TSize value : sizes.Values) {
        places.Values.push_back(CenterRectVert(row, left, value));
        end = places.Values.back().Right;
        left = end + sizes.BetweenValues;
    }
    if (sizes.AddValueWidth > 0) {
        places.AddValue =
            CenterRectVert(row, end + sizes.BeforeAddValue, {sizes.AddValueWidth, buttonHeight});
        end = places.AddValue.Right;
    }
    places.Width = end - row.Left + 1;
    return places;
}
