#pragma once

#include "Pictures.h"

void CopyPicture(const TPicture& picture); // in its own format, and as an image for other programs
bool PastePicture(TPicture& picture);      // false: the clipboard holds none, and the old one stays
