#pragma once

#include "Geometry.h"

#include <vector>

// What the user can point at in the filter builder, with the mouse or by the focus.
enum TcxFilterHitPart {
    fhpNone,
    fhpRowButton,
    fhpBoolOperator, // of a group
    fhpItem,         // these three: of a condition
    fhpOperator,
    fhpValue,
    fhpAddCondition, // the button below all rows
    fhpAddValue,     // of a condition that takes a list
};

// The measured texts of a row. A group has its operator and its caption, a condition its item and operator.
struct TcxFilterRowSizes {
    int Level = 0;
    int ButtonWidth = 0;
    TSize First;
    TSize Second;
    std::vector<TSize> Values;
    int BeforeValues = 0;  // the bracket of a list
    int BetweenValues = 0; // word or comma, with the room around it
    int BeforeAddValue = 0;
    int AddValueWidth = 0; // 0: there is no such button
};

// Where the parts of a row lie, centred in its height.
struct TcxFilterRowPlaces {
    TRect Row;
    TRect Button;
    TRect First;
    TRect Second;
    std::vector<TRect> Values;
    TRect AddValue;
    int Width = 0; // that the row needs
};
TcxFilterRowPlaces PlaceFilterRow(const TRect& row, const TcxFilterRowSizes& sizes);

inline constexpr int FilterButtonIndent = 4; // left of a row's button
TRect CenterRectVert(const TRect& bounds, int left, TSize size);
