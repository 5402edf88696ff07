#pragma once

// Called at start-up, after TcxCore is made: registers the classes of page controls and their painters.
void InitPageControls();
void DonePageControls();
