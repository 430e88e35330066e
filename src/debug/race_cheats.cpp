/*
 * Shows the race settings in text fields and, when a key is clicked, applies what was typed.
 * ClickChildBtn gets the key's name and picks one of three actions; other names do nothing.
 * Steering goes into the same GameConfig that filled the fields.
 */
#include "core/draws.h"
#include "core/events.h"
#include "core/game_config.h"
#include "core/game_data.h"
#include "core/tables/task_tables.h"
#include "core/tasks/tasks.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"

namespace {
// Text that is no number gives 0, and so do infinities and NaN.
float numberIn(const TextField* field) {
    float number = parseFloat(field->value).value_or(0);
    return std::isfinite(number) ? number : 0;
}

/// The page "Race" of the cheat panel.
class RaceCheats : public Component {
public:
    BIND(TextField, CarRaceLevel, RaceSteerCurveText, RaceSteerSpeedAddText, RaceSteerSpeedReduceText);
    BIND(TextField, RaceSteerMaxAngleText, RaceSteerLimitText);

    void onCreate() override {
        const GameConfig& config = GameConfig::Instance();
        RaceSteerCurveText->value = std::to_string(config.SteerCurveIndex);
        RaceSteerSpeedAddText->value = formatText("{0}", config.SteerAddSpeed);
        RaceSteerSpeedReduceText->value = formatText("{0}", config.SteerReduceSpeed);
        RaceSteerMaxAngleText->value = formatText("{0}", config.SteerMaxAngle);
        RaceSteerLimitText->value = formatText("{0}", config.SteerBrakeLimit.y);
    }

    void ClickChildBtn(std::string pName) {
        if (pName == "SetCarRaceLevel") setLevel();
        else if (pName == "AddWinNum") addWins();
        else if (pName == "RaceSteer") setSteering();
    }
    ACTIONS(ClickChildBtn);

private:
    void setLevel() {
        std::optional<int> level = parseInt(CarRaceLevel->value);
        int reached = GameData::GetLevelId();
        if (!level) return;
        // With level 4 reached, 4 and 5 are refused and 6 is taken. Text that is no whole number
        // has already ended the call without a message.
        if (*level % 2 != 0 || *level <= reached) logs::error(formatText("修改失败，输入大于{0}的偶数", reached));
        else GameData::UpdateLevelId(reached, *level);
    }

    static void addWins() {
        constexpr auto wins = GameAchievementType::CompetitionWinCount;
        Tasks::SetAchievementNum(wins, Tasks::GetAchievementNum(wins) + 10);
        // Sent once for all ten wins, after the new number is stored.
        ZubEvents::CarRaceEndAc(GameData::RaceCarType, drawBetween(1, 3));
    }

    // One click writes all five settings, so an emptied field sets its own to 0.
    void setSteering() {
        GameConfig& config = GameConfig::Instance();
        config.SteerCurveIndex = parseInt(RaceSteerCurveText->value).value_or(0);
        config.SteerAddSpeed = numberIn(RaceSteerSpeedAddText);
        config.SteerReduceSpeed = numberIn(RaceSteerSpeedReduceText);
        config.SteerMaxAngle = numberIn(RaceSteerMaxAngleText);
        // The limit lies evenly about zero: both 30 and -30 give -30 to 30, whose upper end is the
        // one the field shows.
        config.SteerBrakeLimit = vec2(-1, 1) * std::abs(numberIn(RaceSteerLimitText));
    }
};
COMPONENT(RaceCheats);
}
