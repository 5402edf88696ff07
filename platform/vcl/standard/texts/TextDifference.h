#pragma once

#include <QStringView>

// What lies between the equal beginnings and the equal ends of two texts.
struct TTextDifference {
    TTextDifference(QStringView old, QStringView text);

    int Start;
    int OldEnd;
    int End;
};
