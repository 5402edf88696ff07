#pragma once

#include <QByteArray>

#include <cstddef>
#include <cstdint>
#include <vector>

// What each file here defines for the reader that it feeds. Whatever the bytes, the reader may refuse them
// but touches no memory that isn't its own, and comes to an end.
int TestOneInput(const uint8_t* data, size_t size);

// Sound input to begin with.
std::vector<QByteArray> Seeds();

// The contents of the source tree's files of this kind, as of "resources/forms/*.form".
std::vector<QByteArray> FilesLike(const QString& pattern);

// Ends the run with the text when the condition does not hold.
void Require(bool condition, const char* text);
