#pragma once

#include "tests/drive/Settings.h"

// The driver's own online service: the program that lies beside this one, with its data in the game's data folder. It
// ends with the driver, however that ends.
void StartLocalService(Settings& settings, const std::string& port = "0");
void EndLocalService(Settings& settings);
// Its clock follows the game's, so that a day has the same offers in every run.
void SetServiceClock(const Settings& settings, std::int64_t utc);
