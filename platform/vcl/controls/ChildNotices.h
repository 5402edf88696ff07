#pragma once

// What a control tells its parent when its text or visibility has changed: Object is the control, Value
// CM_TEXTCHANGED or CM_VISIBLECHANGED.
inline constexpr int CM_CHILDCHANGED = 0xB100;
