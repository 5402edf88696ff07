#include "cxCommandGlyphs.h"

#include "cxDrawnImages.h"

static constexpr const char* Drawings[][16] = {
    {
        "................", // cut
        "...##.....##....", //
        "...#s#...#s#....", //
        "....#s#.#s#.....", //
        "....#s###s#.....", //
        ".....#s#s#......", //
        "......#s#.......", //
        "......#s#.......", //
        ".....##s##......", //
        "...rrr#.#rrr....", //
        "..rr.rr.rr.rr...", //
        "..r...r.r...r...", //
        "..r...r.r...r...", //
        "..rr.rr.rr.rr...", //
        "...rrr...rrr....", //
        "................", //
    },
    {
        "................", // copy
        ".######.........", //
        ".#wwww##........", //
        ".#wwww#w#.......", //
        ".#wbbb######....", //
        ".#wwww#wwww##...", //
        ".#wbbb#wwww#w#..", //
        ".#wwww#wbbb####.", //
        ".#wbbb#wwwwwww#.", //
        ".#wwww#wbbbbbw#.", //
        ".#wwww#wwwwwww#.", //
        ".######wbbbbbw#.", //
        "......#wwwwwww#.", //
        "......#wwwwwww#.", //
        "......#########.", //
        "................", //
    },
    {
        "................", // paste
        "....#####.......", //
        ".####yyy####....", //
        ".#nn#####nn#....", //
        ".#nnnnnnnnn#....", //
        ".#nnnnnnnnn#....", //
        ".#nnnn######....", //
        ".#nnnn#wwww##...", //
        ".#nnnn#wwww#w#..", //
        ".#nnnn#wbbb####.", //
        ".#nnnn#wwwwwww#.", //
        ".#nnnn#wbbbbbw#.", //
        ".#nnnn#wwwwwww#.", //
        ".#nnnn#wbbbbbw#.", //
        ".######wwwwwww#.", //
        "......#########.", //
    },
    {
        "................", // delete
        "................", //
        "..rrr......rrr..", //
        "..rrrr....rrrr..", //
        "...rrrr..rrrr...", //
        "....rrrrrrrr....", //
        ".....rrrrrr.....", //
        "......rrrr......", //
        "......rrrr......", //
        ".....rrrrrr.....", //
        "....rrrrrrrr....", //
        "...rrrr..rrrr...", //
        "..rrrr....rrrr..", //
        "..rrr......rrr..", //
        "................", //
        "................", //
    },
    {
        "................", // load
        "................", //
        "..........###...", //
        ".............#.#", //
        "..###.........##", //
        ".#yyy#.......###", //
        ".#ywywyyyyy#....", //
        ".#yyyyyyyyy#....", //
        ".#yyy###########", //
        ".#yy#wwwwwwwww#.", //
        ".#y#yyyyyyyyy#..", //
        ".##yyyyyyyyyy#..", //
        ".#yyyyyyyyyy#...", //
        ".#############..", //
        "................", //
        "................", //
    },
    {
        "................", // save
        ".#############..", //
        ".#bb#wwwwww#bb#.", //
        ".#bb#wssssw#bb#.", //
        ".#bb#wwwwww#bb#.", //
        ".#bb#wssssw#bb#.", //
        ".#bb#wwwwww#bb#.", //
        ".#bb########bb#.", //
        ".#bbbbbbbbbbbb#.", //
        ".#bbbbbbbbbbbb#.", //
        ".#bb########bb#.", //
        ".#bb###ll#l#bb#.", //
        ".#bb###ll#l#bb#.", //
        ".#bb###ll#l#bb#.", //
        "..#############.", //
        "................", //
    },
};

TCustomImageList& CommandGlyphs() {
    static TcxDrawnImageList images;
    if (images.Count() == 0)
        for (const auto& drawing : Drawings)
            images.AddDrawing(drawing);
    return images;
}
