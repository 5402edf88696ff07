#pragma once

#include "cxSpinEditProperties.h"
#include "cxSpinPainting.h"

#include <array>

// What decides about the places of spin buttons.
struct TcxSpinButtonsLayout {
    TcxSpinEditButtonsPosition Position = sbpVert;
    bool HasFastButtons = false;
    bool IsThemed = false;      // a line of background between the two
    bool HasLineToText = false; // which belongs to the innermost button
    int ColumnWidth = 0;        // one above the other
    int ButtonWidth = 0;        // one beside the other
    int FastWidth() const { return (3 * ButtonWidth + 1) / 2; }
};

struct TcxSpinButtonsPlaces {
    std::array<TRect, SpinButtonCount> Buttons;
    TRect Separator;
};
TcxSpinButtonsPlaces PlaceSpinButtons(const TcxSpinButtonsLayout& layout, TRect room);

class TcxSpinEditViewData : public TcxCustomTextEditViewData {
public:
    TcxSpinEditViewData(const TcxCustomSpinEditProperties& properties, const TcxCustomEditStyle& style,
                        bool isInplace)
        : TcxCustomTextEditViewData(properties, style, isInplace), SpinButtons_(*properties.SpinButtons()) {}

    int PressedByKey = -1; // a button

protected:
    bool ButtonAcceptsHotTrack(int) const override { return PressedByKey < 0; }
    bool IsButtonPressed(int index) const override { return index == PressedByKey; }
    void PlaceButtons(TcxCanvas& canvas, TcxCustomEditViewInfo& info, TRect room) const override;

private:
    int ThemedButtonWidth(TcxCanvas& canvas, const TcxCustomEditViewInfo& info) const;

    const TcxSpinEditButtons& SpinButtons_;
};
