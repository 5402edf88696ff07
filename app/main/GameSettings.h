#pragma once

#include "IniFile.h"
#include "u_tovrin.h"

// The settings file next to the program: the player's own settings and the game that he has put together.
TIniFile SettingsFile();
// What the file holds now. A file that can't be read counts as empty, and `problem` says why.
TIniFile ReadSettings(QString* problem = nullptr);

TGameSetup ReadGameSetup(const TIniFile& settings);

// The human and nine opponents, as player definition lines. With fewer players the seats behind them stay
// empty.
std::vector<std::string> DefaultRoster(int players = SeatCount);
std::vector<std::string> ReadRoster(const TIniFile& settings); // of the file, or the default one
