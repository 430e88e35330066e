#include "car/pictures/car_icon.h"
#include "core/analytics.h"
#include "core/cars/car_save_data.h"
#include "core/cars/car_stock.h"
#include "core/cars/special_cars.h"
#include "core/game_data.h"
#include "core/racing/races.h"
#include "core/rewards/rewards.h"
#include "core/tables/car_tables.h"
#include "core/zub_keys.h"
#include "framework/currency/flying_icons.h"
#include "framework/popups/dialog_manager.h"
#include "racing/lobby/lobby.h"
#include "rewards/refill_bars.h"
#include "tutorial/guided_lesson.h"

namespace {
using Lines = std::vector<int>;  // the numbers of their texts; Pip and Granny take turns
const Lines withOwnCar{80000, 80010, 80020, 80030, 80040}, withGiftCar{80000, 80011, 80021, 80031, 80041},
    afterTheRace{80050, 80060, 80070};
constexpr int fuelGiven = 10, fuelPrice = 5, aboveLobby = 90;
const Saved<bool> carWasGiven{"RaceGiftCarGiven"}, introductionHeard{"RaceIntroductionHeard"};

bool ownsSuitableCar() {
    return std::ranges::any_of(GameData::SaveData->AllCarDic, [](auto& entry) {
        const CarData& car = *entry.second;
        return car.IsClear() && car.Stars() == 5 &&
               (car.Type == SpecialCar::first || car.Type == SpecialCar::second || car.Type == SpecialCar::pickUp);
    });
}

CarPtr giveCar() {
    carWasGiven = true;
    CarPtr car = CarStock::makeReward(SpecialCar::first);
    car->BuyPrice = int(car->configuration().Price);
    CarStock::keep(car);
    GameCarScreenImage::renew(car);
    return car;
}

void reportStage(const char* content) {
    Analytics::SendEventDicByAf("af_tutorial_completion", {{"af_tutorial_id", "3"}, {"af_content", content}});
}

/// On the lobby: Granny sends the player into his first race, and greets him when he comes back.
class RaceLesson : public GuidedLesson {
public:
    Routine StartFtue() override {
        co_await ZubDialogManager::uncovered(&lobby());
        // Who has given up the first race comes back by the yard's queue, and is not sent straight in again. Who has
        // sold Granny's car gets no other one: he finds the lobby as on any later day.
        const bool canRace = ownsSuitableCar() || !carWasGiven;
        if (GameData::Ftue_CarRace == Races::beforeFirstRace && !lobby().PopQue && canRace) co_await leadToFirstRace();
        else if (GameData::Ftue_CarRace == Races::afterFirstRace) co_await welcomeBack();
    }

private:
    GameDriveCarSelectPopup& lobby() const { return *node().find<GameDriveCarSelectPopup>(); }
    void letLobbyAnswer(bool answers) { lobby().handleBackEvent = lobby().scaleParent->takesInput = answers; }

    Routine talk(Lines lines, std::string place, size_t first = 0) {
        for (size_t index = first; index < lines.size(); ++index) {
            std::string key = formatText("txt_ftue_dialog_{0}", lines[index]);
            auto speech =
                GameDialogPopup::say({key}, place, index % 2 ? GameDialogPopup::granny : GameDialogPopup::pip, 0);
            standAt(speech, Stand::high);
            Analytics::SendEventByDic("Race_Guide_Dialog_Show", {{"dialog_id", key}});
            co_await gone(speech);
            Analytics::SendEventByDic("Race_Guide_Dialog_Click", {{"dialog_id", key}});
        }
    }

    /// The tank takes the place of the tabs until the last litre has flown into it.
    Routine fillTank(Ref<ZubPowerBarControl> fuel) {
        constexpr float fadeTime = 0.2f, flyTime = 1.9f;
        Ref<Widget> tabs = Widget::of(lobby().CompetitionToggle->node())->above();
        fadeTo(tabs, 0, fadeTime);
        co_await pause(fadeTime);
        fuel->ShowAtTopLayer(aboveLobby);
        ui::setPlace(&fuel->node(), ui::placeOf(&tabs->node()));
        ComFlyIconTool::FlyIcon(ZubKeys::DriveOilKey, vec2(0), ui::placeOf(fuel->IconTrans));
        Rewards::grant({.AssetType = ZubKeys::DriveOilKey, .AssetAmount = fuelGiven}, {.label = "比赛引导获得"});
        co_await pause(flyTime);
        fuel->HideAtLowLayer();
        fuel->node().position = {};
        fadeTo(tabs, 1, fadeTime);
    }

    void showOnlyStartKey() {
        for (Node* group : lobby().BtnGroup) group->show(group == lobby().BtnGroup[lobby().freeStart]);
    }

    Routine leadToFirstRace() {
        Ref<ZubPowerBarControl> fuel = ZubPowerBarControl::GetBar(ZubKeys::DriveOilKey);
        Ref<GameDriveCarLevelItem> firstLevel = lobby().AllLevelListItems[0];
        if (!fuel || firstLevel->m_State == Ladder::locked) co_return;
        letLobbyAnswer(false);
        firstLevel->OnClick();
        showOnlyStartKey();
        fuel->node().show();
        co_await pause(0.5f);

        bool hasCar = ownsSuitableCar();
        if (!hasCar) {
            lobby().RefreshSelectItemList(false, firstLevel->m_RaceLevel->SpecifyLevel, giveCar());
            showOnlyStartKey();
        }
        // Who has given up the race knows Granny. He only hears what to tap and, should she give it now, of her car.
        const size_t first = !introductionHeard ? 0 : hasCar ? 4 : 3;
        co_await talk(hasCar ? withOwnCar : withGiftCar, "FTUE_比赛选车", first);
        introductionHeard = true;

        if (ZubKeys::GetPower(ZubKeys::DriveOilKey) < fuelGiven) co_await fillTank(fuel);
        co_await handOn(lobby().BtnGroup[lobby().freeStart], 60, 180);

        letLobbyAnswer(true);
        lobby().StartClick(fuelPrice);
        Analytics::SendEvent("Race_Guide_Race_Start");
        ZubKeys::SetPowerDateTime(ZubKeys::DriveOilKey, GameData::NowTime());
        reportStage("比赛引导开始_1");
    }

    Routine welcomeBack() {
        reportStage("比赛引导完成_2");
        Analytics::SendEvent("Race_Guide_Race_Complete");
        letLobbyAnswer(false);
        co_await talk(afterTheRace, "FTUE_比赛结束回到挑战界面");
        letLobbyAnswer(true);
        GameData::Ftue_CarRace = Races::lessonOver;
    }
};
COMPONENT(RaceLesson);
}
