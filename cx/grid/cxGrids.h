#pragma once

// Start-up, after InitExtendedEditors: makes grids, their levels and their styles known to forms.
// Registers how their filters are entered, too.
void InitGrids();
void DoneGrids();
