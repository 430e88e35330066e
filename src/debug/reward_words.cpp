// The words with which scripts hand out rewards.
#include "core/zub_keys.h"
#include "debug/script_names.h"
#include "engine/script/player.h"
#include "rewards/card_use_popup.h"
#include "rewards/reward_sequence.h"

namespace {
/// What a reward of each kind names beside its amount.
enum class Named { nothing, part, car, carOrKing };
// Serves twice: its keys are the reward types that a script may name, and its values tell which
// word follows the amount.
const OrderedMap<std::string, Named> rewards{
    {ZubKeys::GoldKey, Named::nothing},       {ZubKeys::GemKey, Named::nothing},
    {ZubKeys::DriveOilKey, Named::nothing},   {ZubKeys::RvTicketKey, Named::nothing},
    {ZubKeys::CardBrokenKey, Named::nothing}, {ZubKeys::CardRepairKey, Named::nothing},
    {ZubKeys::Card5StarCarKey, Named::car},   {ZubKeys::RefitKey, Named::part},
    {ZubKeys::CarKey, Named::carOrKing}};

/// give reward TYPE AMOUNT [ID [VARIANT]]
const ScriptWord giveReward("give reward", [](ScriptLine& line, ScriptPlayer& player) {
    // Order -1 means no king variant; only a car reward with a further word replaces it.
    RewardData reward{.AssetType = line.keyOf(rewards, "a reward"), .Order = -1};
    reward.AssetAmount = line.whole(1);
    const Named named = rewards.at(reward.AssetType);
    if (named == Named::part) reward.AssetId = readPart(line)->Id;
    if (named == Named::car || named == Named::carOrKing) reward.AssetId = readCarType(line);
    // The variant is optional and is sought among the kings of the car just read, so the id has to
    // come first.
    if (named == Named::carOrKing && !line.atEnd()) reward.Order = readKing(line, reward.AssetId).TypeId;
    // Stands before the grant, so that a line with a word too many hands out nothing.
    line.expectEnd();
    RewardSequence::grant({reward});
    player.frames();
});

/// show card CARD SUM
const ScriptWord showCard("show card", [](ScriptLine& line, ScriptPlayer& player) {
    const std::string card =
        line.oneOf({ZubKeys::CardBrokenKey, ZubKeys::CardRepairKey, ZubKeys::Card5StarCarKey}, "a card");
    const int sum = line.whole(0);
    line.expectEnd();
    // Opens only the popup, with the given sum; no card is granted here.
    GameMixCardUsePopup::Create(card, float(sum));
    player.frames();
});
}
