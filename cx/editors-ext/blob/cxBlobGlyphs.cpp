#include "cxBlobGlyphs.h"

#include "cxDrawnImages.h"

static constexpr const char* Drawings[][16] = {
    {
        "...#########......", // BLOB
        "...#wwwwwww##.....", //
        "...#wwwwwww#w#....", //
        "...#wwbwwww####...", //
        "...#wbbwwwwwww#...", //
        "...#wwbwwwwwww#...", //
        "...#wwbwwwwwww#...", //
        "...#wbbbwwwwww#...", //
        "...#wwwwwwwwww#...", //
        "...#wbbbwwwbww#...", //
        "...#wbwbwwbbww#...", //
        "...#wbwbwwwbww#...", //
        "...#wbwbwwwbww#...", //
        "...#wbbbwwbbbw#...", //
        "...#wwwwwwwwww#...", //
        "...############...", //
    },
    {
        "...#########......", // memo
        "...#wwwwwww##.....", //
        "...#wwwwwww#w#....", //
        "...#wbbbbbw####...", //
        "...#wwwwwwwwww#...", //
        "...#wbbbbbbbbw#...", //
        "...#wwwwwwwwww#...", //
        "...#wbbbbbbbww#...", //
        "...#wwwwwwwwww#...", //
        "...#wbbbbbbbbw#...", //
        "...#wwwwwwwwww#...", //
        "...#wbbbbbbwww#...", //
        "...#wwwwwwwwww#...", //
        "...#wbbbbbbbbw#...", //
        "...#wwwwwwwwww#...", //
        "...############...", //
    },
    {
        "..................", // picture
        "..................", //
        ".################.", //
        ".#ccccccccccyycc#.", //
        ".#cccccccccyyyyc#.", //
        ".#cccccccccyyyyc#.", //
        ".#cccwccccccyycc#.", //
        ".#ccwwwccccccccc#.", //
        ".#cgwgggcccccccc#.", //
        ".#gggggggcccggcc#.", //
        ".#ggggggggcggggc#.", //
        ".#gggggggggggggg#.", //
        ".#gggggggggggggg#.", //
        ".#gggggggggggggg#.", //
        ".################.", //
        "..................", //
    },
    {
        "..................", // OLE object
        ".###########......", //
        ".#bbbbbbbbb#......", //
        ".#bbbbbbbbb#......", //
        ".#wwwwwwwww#......", //
        ".#wwww###########.", //
        ".#wwww#rrrrrrrrr#.", //
        ".#wwww#rrrrrrrrr#.", //
        ".#wwww#wwwwwwwww#.", //
        ".######wssssssww#.", //
        "......#wwwwwwwww#.", //
        "......#wsssswwww#.", //
        "......#wwwwwwwww#.", //
        "......#wwwwwwwww#.", //
        "......###########.", //
        "..................", //
    },
};

const TCustomImageList& BlobGlyphs() {
    static TcxDrawnImageList images(18, 16);
    if (images.Count() == 0)
        for (const auto& drawing : Drawings) {
            images.AddDrawing(drawing, /*faded*/ true);
            images.AddDrawing(drawing);
        }
    return images;
}
