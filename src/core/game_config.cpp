/*
 * Holds the one GameConfig, which ShippedRecord supplies from its named file.
 */
#include "core/game_config.h"
#include "config/shipped_record.h"

static ShippedRecord<GameConfig> shipped("GameConfig.json");

GameConfig& GameConfig::Instance() { return shipped.get(); }
float GameConfig::ScreenRatio = afresh(ScreenRatio);
