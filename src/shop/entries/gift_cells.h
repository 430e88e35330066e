#pragma once
#include "core/tables/shop_tables.h"
#include "rewards/reward_cells.h"

/// What the preview of a line says about where the line comes from: values of `MixRewardGld::Type`.
enum class PackOrigin { none = 0, refitPack = 21, carPack, kingPack, starterPack, freePack };

Ref<GameMixRewardHandler> addLineCell(Node* row, const RewardData& line, PackOrigin origin);
void addCarCell(Node* row, const RewardData& line, PackOrigin origin);

/// Fills a row with a cell for each line of the pack's gift. A tap on a cell opens the preview of its line.
void listGift(Node* row, const GameStoreGLD& pack);
