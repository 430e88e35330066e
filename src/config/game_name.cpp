/*
 * Defines the single text that all users of the name share.
 */
#include "config/game_name.h"

const char* const gameName = "Lower Gasket Motors";
