#pragma once
#include "engine/test/driver.h"

/// Plays lines of the script language (`docs/scripts.md`) on a test's game. Returns what went wrong, or nothing:
///     EXPECT_EQ(playScript(game, "tap BuyBtn \n wait gone GameStorePopup"), "");
/// Pictures are skipped; `kill` and `restart` need the real program.
std::string playScript(TestGame& game, const std::string& lines);
