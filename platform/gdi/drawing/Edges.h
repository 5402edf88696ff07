#pragma once

#include "Canvas.h"

// Raised and sunken borders in system colours.
enum TEdge : quint32 {
    BDR_RAISEDOUTER = 1,
    BDR_SUNKENOUTER = 2,
    BDR_RAISEDINNER = 4,
    BDR_SUNKENINNER = 8,
    EDGE_RAISED = BDR_RAISEDOUTER | BDR_RAISEDINNER,
    EDGE_SUNKEN = BDR_SUNKENOUTER | BDR_SUNKENINNER,
    EDGE_ETCHED = BDR_SUNKENOUTER | BDR_RAISEDINNER,
    EDGE_BUMP = BDR_RAISEDOUTER | BDR_SUNKENINNER,
};
enum TEdgeFlag : quint32 {
    BF_LEFT = 1,
    BF_TOP = 2,
    BF_RIGHT = 4,
    BF_BOTTOM = 8,
    BF_RECT = 15,
    BF_MIDDLE = 0x800, // fills the inside
    BF_SOFT = 0x1000,
    BF_ADJUST = 0x2000, // the rectangle becomes the inside
    BF_FLAT = 0x4000,
    BF_MONO = 0x8000,
};
void DrawEdge(TCanvas& canvas, TRect& rect, quint32 edge, quint32 flags);

enum class TFrameControl {
    CheckBox,
    Radio,
    PushButton,
    SizeGrip,
    ScrollUp,
    ScrollDown,
    ScrollLeft,
    ScrollRight,
    ComboBox
};
struct TFrameState {
    bool Checked = false;
    bool Grayed = false; // the third state of a check box; its tick needs Checked too
    bool Pushed = false;
    bool Inactive = false;
    bool Flat = false;
};
void DrawFrameControl(TCanvas& canvas, const TRect& rect, TFrameControl control, const TFrameState& state);

// Check boxes and radio buttons fill cells of one size and are centred in a larger rectangle.
inline constexpr int CheckCellSize = 13;
inline constexpr TRect RadioDisc{0, 0, 12, 12}; // within its cell
inline constexpr TRect RadioDot{4, 4, 8, 8};

// All their pictures in 4 x 3 cells: check box, radio button and third state, each unchecked, checked, and
// both again pushed.
QImage CheckCells();
