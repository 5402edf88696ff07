#pragma once

// Start-up, after InitGrids: makes the kinds of views known to forms, with their columns and style sheets.
void InitGridViews();
