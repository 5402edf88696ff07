#pragma once

// The desktop asks a top-level window how large the user may make it. Position: Bounds, whose corners are the
// least and the greatest width and height, with the frame; 0 is no limit.
inline constexpr int WM_GETMINMAXINFO = 0x24;
