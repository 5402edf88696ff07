#pragma once

#include "ResourceStrings.h"

// The texts of errors.
inline constexpr TcxResourceString BaseImagesNotAssignedText{u"BaseImages is not assigned"};
inline constexpr TcxResourceString ImageIndexText{u"Index (%1) must be between 0 and %2"};
inline constexpr TcxResourceString NoStylesText{u"There are no styles registered"};
inline constexpr TcxResourceString NoVisibleTabsText{u"There are no visible tabs"};
inline constexpr TcxResourceString PageIndexText{
    u"%1 is an invalid PageIndex value.  PageIndex must be between 0 and %2"};
inline constexpr TcxResourceString TabIndexText{u"Tab's index (%1) out of bounds"};
inline constexpr TcxResourceString TabVisibleIndexText{u"TabVisibleIndex (%1) must be between 0 and %2"};
