#pragma once

#include "ResourceStrings.h"

// What the user reads in grids.
namespace cxGridTexts {

inline constexpr TcxResourceString Bands{u"Bands"};
inline constexpr TcxResourceString DeletingConfirmationCaption{u"Confirm"};
inline constexpr TcxResourceString DeletingFocusedConfirmation{u"Delete record?"};
inline constexpr TcxResourceString DeletingSelectedConfirmation{u"Delete all selected records?"};
inline constexpr TcxResourceString NewItemRowInfo{u"Click here to add a new row"};
inline constexpr TcxResourceString FilterIsEmpty{u"<Filter is Empty>"};
inline constexpr TcxResourceString CustomizationForm{u"Customization"};
inline constexpr TcxResourceString Columns{u"Columns"};
inline constexpr TcxResourceString GroupByBoxCaption{u"Drag a column header here to group by that column"};
inline constexpr TcxResourceString FilterCustomizeButton{u"Customize..."};

} // namespace cxGridTexts
