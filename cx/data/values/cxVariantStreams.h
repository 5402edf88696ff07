#pragma once

#include "Streams.h"
#include "Variant.h"

// As deep as lists may lie in each other: a damaged file must not exhaust the stack.
constexpr int MaxStreamDepth = 200;

// A value with its kind in front, as filters are stored. Whole numbers take the narrowest form that holds
// them and come back in it. Anything unreadable, longer than what is left or nested too deeply is an
// EReadError.
TVariant ReadTaggedVariant(TStream& stream);
void WriteTaggedVariant(TStream& stream, const TVariant& value);

// Texts with their length in front: UTF-8 with the number of bytes, or UTF-16 with the number of units.
QString ReadStreamString(TStream& stream);
void WriteStreamString(TStream& stream, const QString& text);
QString ReadStreamWideString(TStream& stream);
void WriteStreamWideString(TStream& stream, const QString& text);
