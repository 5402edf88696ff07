#include "IndentManager.h"

#include <gtest/gtest.h>

TEST(Indents, FloatsNarrowTheLinesBesideThem) {
    IndentManager indents;
    indents.Reset(300);
    EXPECT_EQ(0, indents.LeftEdgeAt(50));
    EXPECT_EQ(300, indents.RightEdgeAt(50));
    EXPECT_EQ(50, indents.NextWiderAt(50)) << "nothing ends below";

    const IndentManager::TOpening block(indents, 20, 250, 10);
    indents.AddFloat(TMargin::Left, 80, 10, 40);
    indents.AddFloat(TMargin::Right, 200, 30, 100);
    const struct {
        int Y, Left, Right, Next;
    } cases[] = {
        {9, 0, 300, 9}, {10, 80, 250, 50}, {49, 80, 200, 50}, {50, 20, 200, 130}, {130, 20, 250, 130}};
    for (const auto& c : cases) {
        EXPECT_EQ(c.Left, indents.LeftEdgeAt(c.Y)) << c.Y;
        EXPECT_EQ(c.Right, indents.RightEdgeAt(c.Y)) << c.Y;
        EXPECT_EQ(c.Next, indents.NextWiderAt(c.Y)) << c.Y;
    }
    EXPECT_EQ(50, indents.FloatBottom(TMargin::Left));
    EXPECT_EQ(130, indents.FloatBottom());
}

TEST(Indents, WhatIsHighHasTheRoomBesideAllOfIt) {
    IndentManager indents;
    indents.Reset(300);
    indents.AddFloat(TMargin::Left, 50, 0, 30);
    indents.AddFloat(TMargin::Left, 160, 30, 40);
    indents.AddFloat(TMargin::Right, 280, 90, 10);
    const struct {
        int Y, Height, Left, Right, Next;
    } cases[] = {{0, 30, 50, 300, 70},
                 {0, 31, 160, 300, 70},
                 {20, 20, 160, 300, 70},
                 {60, 40, 160, 280, 70},
                 {75, 20, 0, 280, 100}};
    for (const auto& c : cases) {
        EXPECT_EQ(c.Left, indents.LeftEdgeAt(c.Y, c.Height)) << c.Y;
        EXPECT_EQ(c.Right, indents.RightEdgeAt(c.Y, c.Height)) << c.Y;
        EXPECT_EQ(c.Next, indents.NextWiderAt(c.Y, c.Height)) << c.Y;
    }
}

TEST(Indents, ABlockWithinAnotherHasItsOwnEdges) {
    IndentManager indents;
    indents.Reset(300);
    const IndentManager::TOpening outer(indents, 20, 250, 0);
    {
        const IndentManager::TOpening inner(indents, 10, 290, 0); // by negative margins
        EXPECT_EQ(10, indents.LeftEdgeAt(0));
        EXPECT_EQ(290, indents.RightEdgeAt(0));
    }
    EXPECT_EQ(20, indents.LeftEdgeAt(0));
}
