// The words with which scripts hand out rewards.
#include "engine/script/player.h"
#include "rewards/card_use_popup.h"
#include "rewards/reward_sequence.h"

namespace {
/// give reward TYPE AMOUNT [ID [VARIANT]]
const ScriptWord giveReward("give reward", [](ScriptLine& line, ScriptPlayer& player) {
    RewardData reward{.AssetType = line.word(), .Order = -1};
    reward.AssetAmount = line.whole();
    if (!line.atEnd()) reward.AssetId = line.word();
    if (!line.atEnd()) reward.Order = line.whole();
    RewardSequence::grant({reward});
    player.frames();
});

/// show card CARD SUM
const ScriptWord showCard("show card", [](ScriptLine& line, ScriptPlayer& player) {
    std::string card = line.word();
    GameMixCardUsePopup::Create(card, line.number());
    player.frames();
});
}
