#pragma once

#include <QImage>

// What combo boxes and popup edits drop down, a row for each look.
QImage PaintDropDowns();
