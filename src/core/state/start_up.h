#pragma once

/// After the saved game has been replaced in a running launch: does for it what `GameData::InitGame` has done for the
/// old one, and forgets what the books held of that.
void settleReplacedSave();

void forgetRememberedDates();  ///< those of `GameSettings`, which stand in for a key that is missing
