/*
 * Fills star slots from the rolled race rewards and opens a preview of a single one. `fillAll`
 * stores each slot's reward, which `preview` later shows.
 */
#include "racing/screens/star_slots.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "core/tables/race_tables.h"
#include "core/zub_keys.h"
#include "rewards/reward_look.h"
#include "rewards/reward_popups.h"

COMPONENT(StarSlot);

RefList<StarSlot> StarSlot::fillAll(Node* root, const RaceLevel* level) {
    if (GameData::RaceRewards.size() != Races::mostStars) return {};
    RefList<StarSlot> slots = root->findAll<StarSlot>();
    for (size_t star = 0; auto& slot : slots) {
        // The index is raised here, so below `star` is the slot's number from 1, and the tip goes
        // to the last one only.
        const RewardData& line = slot->reward = GameData::RaceRewards.at(star++);
        slot->Amount->text = (RewardLook::isMoney(line) ? "+" : "X") + ZubKeys::GetStringStr(float(line.AssetAmount));
        slot->IconImage->sprite = RewardLook::Icon(line);
        if (slot->Tips && level && star == Races::mostStars)
            slot->Tips->text =
                formatText(texts::of(level->WinTime % 60 ? "txt_car_race_star_3_tips" : "ui_race_star_minutes"),
                           level->WinTime / 60, level->WinTime % 60);
    }
    return slots;
}

void StarSlot::preview() {
    constexpr int goalOfRaces = 22;
    GameMixShowRewardPopup::Create(MixRewardGld{.Type = goalOfRaces}, reward);
}
