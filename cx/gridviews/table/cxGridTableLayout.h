#pragma once

#include "cxGridLayout.h"
#include "cxGridTableItem.h"

// What the layout of a table follows from. What can only be asked is a function.
struct TcxGridTableSettings {
    TRect Room; // inside the frame, with the scroll bars
    TSize ScrollBars;

    struct TColumn {
        TcxCustomGridTableItem* Item = nullptr;
        int Width = 0;
    };
    std::vector<TColumn> Columns;

    int HeaderHeight = 0; // 0: none
    int RowHeight = 1;
    int LevelIndent = 0;
    int GroupLevels = 0;

    int RowCount = 0;
    std::function<TcxGridRowPlace(int rowIndex)> Row; // what it is; its places are worked out here
    int TopRow = 0;
    int LeftPos = 0;
};

std::shared_ptr<const TcxGridLayout> BuildTableLayout(const TcxGridTableSettings& settings);
