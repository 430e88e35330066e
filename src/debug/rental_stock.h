#pragma once

/// Fills what no sheet does, until the game ends: the rental's slots "1" to "6", its events, their times and the bonus.
void stockRental();
