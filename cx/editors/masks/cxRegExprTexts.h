#pragma once

#include "cxClasses.h"

// Messages about errors in an expression.
inline constexpr TcxResourceString scxRegExprEmptySource{u"The source stream is empty"};
inline constexpr TcxResourceString scxRegExprMissing{u"Missing '%s'"};
inline constexpr TcxResourceString scxRegExprUnnecessary{u"Unnecessary '%s'"};
inline constexpr TcxResourceString scxRegExprIllegal{u"Illegal '%s'"};
inline constexpr TcxResourceString scxRegExprIllegalQuantifier{u"Illegal quantifier '%s'"};
inline constexpr TcxResourceString scxRegExprIllegalInteger{u"Illegal integer value"};
inline constexpr TcxResourceString scxRegExprTooBigReference{u"Too big reference number"};
inline constexpr TcxResourceString scxRegExprEmptyEnumeration{u"Can't create empty enumeration"};
inline constexpr TcxResourceString scxRegExprSubrangeOrder{
    u"The starting character of the subrange must be less than the finishing one"};
inline constexpr TcxResourceString scxRegExprHexExpected{u"Hexadecimal number expected"};
inline constexpr TcxResourceString scxRegExprHexExpectedButFound{
    u"Hexadecimal number expected but '%s' found"};
inline constexpr TcxResourceString scxRegExprSpaceEscape{u"The space character is not allowed after '\\'"};
inline constexpr TcxResourceString scxRegExprIncorrectCount{u"Incorrect parameter quantifier"};
inline constexpr TcxResourceString scxRegExprCountRefused{u"The parameter quantifier cannot be applied here"};
inline constexpr TcxResourceString scxRegExprPlusRefused{u"The '+' quantifier cannot be applied here"};
inline constexpr TcxResourceString scxRegExprStarRefused{u"The '*' quantifier cannot be applied here"};
inline constexpr TcxResourceString scxRegExprEmptyAlternative{u"The alternative should not be empty"};
inline constexpr TcxResourceString scxRegExprEmptyBlock{u"The block should not be empty"};
inline constexpr TcxResourceString scxRegExprNotCompiled{u"Regular expression is not compiled"};
