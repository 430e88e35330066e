/*
 * Writes sample slots, events and rent terms straight into GameData: slots and events go in by
 * their Id, replacing one with the same Id and leaving others alone. The rent control is called
 * last, once the tables are full.
 */
#include "debug/rental_stock.h"
#include "core/game_data.h"
#include "core/garage/rent.h"
#include "core/tables/progress_tables.h"
#include "core/zub_keys.h"
#include "framework/game/rent_control.h"

void stockRental() {
    const RentSlotData slots[] = {
        {"1", 0},
        {"2", 1},
        {"3", 2},
        {"4", 3, Rent::byVideo},
        {"5", 4, Rent::byPopularity, 1550},
        {"6", 5, Rent::byPopularity, 6500},
    };
    // Only a video pays a reward, so every event has one.
    const RentEventData events[] = {
        {1, true, Rent::reward, ZubKeys::GoldKey, 500},          // a lost hen
        {2, true, Rent::penalty, ZubKeys::GoldKey, 300},         // a parking ticket
        {3, true, Rent::reward, ZubKeys::RefitKey, 1, "20001"},  // a wing in the boot
        {4, true, Rent::reward, ZubKeys::GemKey, 5},             // a wedding
    };
    for (const RentSlotData& slot : slots) GameData::AllRentSlotDic[slot.Id] = slot;
    for (const RentEventData& event : events) GameData::AllRentEventDic[event.Id] = event;

    // Times are the same for every level, while the bonus grows with it: level 3 gives 600 of
    // GoldKey and 30 of PopKey.
    auto addTimes = [](CarPopularityLevelGLD& level) {
        level.RentTimeMin = 2;
        level.RentTimeMax = 5;
        level.RentRewardDic = {{ZubKeys::GoldKey, 200 * level.Level}, {ZubKeys::PopKey, 10 * level.Level}};
    };
    // Levels are reached both through the list and by number, so both get the terms and agree.
    for (auto& level : GameData::AllCarPopularityLevelGLDList) addTimes(level);
    for (auto& [number, level] : GameData::AllPopularityLvDic) addTimes(level);
    if (GameCarRentControl::Instance) GameCarRentControl::Instance->InitRentTime();
}
