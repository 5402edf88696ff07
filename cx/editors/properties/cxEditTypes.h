#pragma once

#include "cxContainerStyle.h"

namespace cxEditTypes {
Q_NAMESPACE

enum TcxEditVertAlignment { taTopJustify, taBottomJustify, taVCenter };
Q_ENUM_NS(TcxEditVertAlignment)

enum TcxEditButtonKind { bkEllipsis, bkDown, bkGlyph };
Q_ENUM_NS(TcxEditButtonKind)

enum TcxEditButtonStyle { btsDefault, bts3D, btsFlat, btsSimple, btsHotFlat, btsUltraFlat };
Q_ENUM_NS(TcxEditButtonStyle)

enum TcxEditButtonTransparency { ebtNone, ebtInactive, ebtAlways, ebtHideInactive, ebtHideUnselected };
Q_ENUM_NS(TcxEditButtonTransparency)

enum TcxEditPopupBorderStyle { epbsDefault, epbsSingle, epbsFrame3D, epbsFlat };
Q_ENUM_NS(TcxEditPopupBorderStyle)
} // namespace cxEditTypes
using namespace cxEditTypes;

using TcxEditBorderStyle = TcxContainerBorderStyle;
