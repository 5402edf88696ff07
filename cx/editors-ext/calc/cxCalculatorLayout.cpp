#include "cxCalculatorLayout.h"

#include "Numbers.h"

#include <array>
#include <cstdlib>

static constexpr int LeastButtonHeight = 22;
static constexpr int KeypadGap = 4; // more than between buttons
static constexpr int MemoryColumn = -1;

static int Scaled(int buttonHeight, int sizeAtLeastHeight) {
    return MulDiv(buttonHeight, sizeAtLeastHeight, LeastButtonHeight);
}

TcxCalculatorLayout TcxCalculatorLayout::Fitting(TSize room) {
    const int wanted = std::min(room.Height, MulDiv(room.Width, 131, 198));
    const auto distance = [&](int height) {
        return std::abs(TcxCalculatorLayout{height}.Size().Height - wanted);
    };
    int height = LeastButtonHeight;
    while (distance(height + 1) < distance(height))
        ++height;
    return {height};
}

int TcxCalculatorLayout::ButtonWidth() const {
    return Scaled(ButtonHeight, 28);
}

int TcxCalculatorLayout::Gap() const {
    return Scaled(ButtonHeight, 3);
}

int TcxCalculatorLayout::FontSize() const {
    return Scaled(ButtonHeight, 8);
}

TSize TcxCalculatorLayout::Size() const {
    return {6 * ButtonWidth() + 8 * Gap() + KeypadGap, 5 * ButtonHeight + 6 * Gap()};
}

TRect TcxCalculatorLayout::ButtonRect(TcxCalcButton button) const {
    struct TPlace {
        int Row;
        int Column;
    };
    static constexpr std::array<TPlace, cbNone> places = {{
        {0, 2},
        {0, 1},
        {0, 0}, // the wide ones, from the right
        {1, MemoryColumn},
        {2, MemoryColumn},
        {3, MemoryColumn},
        {4, MemoryColumn},
        {4, 0},
        {3, 0},
        {3, 1},
        {3, 2},
        {2, 0},
        {2, 1},
        {2, 2},
        {1, 0},
        {1, 1},
        {1, 2}, // digits
        {4, 1},
        {4, 2},
        {1, 3},
        {2, 3},
        {3, 3},
        {4, 3},
        {1, 4},
        {2, 4},
        {3, 4},
        {4, 4},
    }};
    const auto [row, column] = places[button];
    const int gap = Gap();
    const int top = gap + row * (ButtonHeight + gap);
    if (row == 0) {
        const int width = MulDiv(ButtonWidth(), 17, 10);
        const int right = Size().Width - gap - column * (width + gap);
        return {right - width, top, right, top + ButtonHeight};
    }
    const int keypad = ButtonWidth() + 3 * gap + KeypadGap;
    const int left = column == MemoryColumn ? gap : keypad + column * (ButtonWidth() + gap);
    return TRect::Bounds(left, top, ButtonWidth(), ButtonHeight);
}

TcxCalcButton TcxCalculatorLayout::ButtonAt(TPoint point) const {
    int button = 0;
    while (button < cbNone && !ButtonRect(TcxCalcButton(button)).Contains(point))
        ++button;
    return TcxCalcButton(button);
}
