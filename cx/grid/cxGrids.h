#pragma once

// Start-up, after InitExtendedEditors: makes grids, their levels and their styles known to forms.
void InitGrids();
