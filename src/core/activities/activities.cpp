/*
 * Finds event rows by name and tests them against the player's level, the game's clock and the
 * length of their window; for an unknown name the answer is "not running" or an empty text.
 */
#include "core/activities/activities.h"
#include "config/localization.h"
#include "core/game_data.h"
#include "core/selling/sell_yard.h"
#include "engine/data/text.h"

const ComActivity* Activities::find(const std::string& name) { return GameData::ActivityDic.find(name); }

bool Activities::isRunning(const ComActivity& row) {
    return SellYard::CurLevel >= row.MinLevel && row.isOpenAt(GameData::NowTime());
}

bool Activities::isRunning(const std::string& name) {
    const ComActivity* row = find(name);
    return row && isRunning(*row);
}

bool Activities::showsDates(const ComActivity& row) { return row.EndTime <= row.StartTime.plusYears(1); }

std::string Activities::dateLine(const std::string& name) {
    const ComActivity* row = find(name);
    if (!row || !showsDates(*row)) return "";
    // Stepping back from the end keeps the closing moment out: a window that ends at midnight on 8
    // May shows 7 May as its last day.
    auto first = row->StartTime.calendar(), last = (row->EndTime - 1).calendar();
    return formatText(GameLocalization::Get("txt_car_race_date_tips"), first.month, first.day, last.month, last.day);
}
