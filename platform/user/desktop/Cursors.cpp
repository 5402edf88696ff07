#include "Cursors.h"

#include "Desktop.h"

#include <map>

namespace {

struct TOwnCursor {
    QImage Image;
    TPoint HotSpot;
};

struct TPointer {
    std::map<int, TOwnCursor> Own;
    int Shown = crDefault;
};

TPointer& Pointer() {
    static TPointer pointer;
    return pointer;
}

} // namespace

void AddCursor(int cursor, const QImage& image, TPoint hotSpot) {
    Pointer().Own[cursor] = {image, hotSpot};
}

void ShowCursorShape(int cursor) {
    if (std::exchange(Pointer().Shown, cursor) == cursor)
        return;
    const auto own = Pointer().Own.find(cursor);
    const TOwnCursor look = own == Pointer().Own.end() ? TOwnCursor() : own->second;
    Desktop().SetPointer(cursor, look.Image, look.HotSpot);
}
