#pragma once
#include "core/tables/task_tables.h"
#include <string>

/// The rows of the sheet of activities: which of them run, and what they say of their dates.
struct Activities {
    // The names by which the code finds its rows.
    static constexpr const char* race = "2022赛车测试";
    static constexpr const char* theme = "20220222主题活动";
    static constexpr const char* refuel = "加油站活动";
    static constexpr const char* trophy = "20220501车神劳模";
    static constexpr const char* fireworks = "2022烟花路虎";
    static constexpr const char* mayDay = "20220501为打工人打call";

    static const ComActivity* find(const std::string& name);  ///< null also before the main screen has read the sheet
    static bool isRunning(const ComActivity& row);            ///< by the player's level and the game's clock
    static bool isRunning(const std::string& name);

    /// Dates are shown without a year, so those of a window longer than that would only mislead.
    static bool showsDates(const ComActivity& row);
    static std::string dateLine(const std::string& name);  ///< first and last day; empty unless it shows its dates
};
