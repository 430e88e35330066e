// The word with which scripts hand out a reward.
#include "engine/script/player.h"
#include "rewards/reward_sequence.h"

namespace {
/// give reward TYPE AMOUNT [ID [VARIANT]]
const ScriptWord giveReward("give reward", [](ScriptLine& line, ScriptPlayer& player) {
    RewardData reward{.AssetType = line.word(), .Order = -1};
    reward.AssetAmount = line.whole();
    if (!line.atEnd()) reward.AssetId = line.word();
    if (!line.atEnd()) reward.Order = line.whole();
    RewardSequence::Grant({reward});
    player.frames();
});
}
