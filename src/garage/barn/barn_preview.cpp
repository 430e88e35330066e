/*
 * Shows one car and leads on to the workshop. The opener sets `SelfCarData` before `ProcessStart`,
 * which dereferences it. A king car gets its description, any other car its price on rolling
 * wheels. A key that leads away reports its own action, and `ClosePopup` then reports the closing
 * as well.
 */
#include "garage/barn/barn_preview.h"
#include "car/car_card.h"
#include "core/analytics.h"
#include "core/game_data.h"
#include "framework/widgets/numbers.h"
#include "garage/barn/barn_list.h"
#include <ranges>

COMPONENT(GameCarBarnShowCarPopup);

namespace {
void report(const char* action) { Analytics::SendEventByDic("Garage_car_preview", {{"action", action}}); }
}

void GameCarBarnShowCarPopup::ProcessStart() {
    ZubPopupBase::ProcessStart();
    Analytics::SendEventByDic("CarRefit_show", {{"Position", "车库"}});
    InitUI();
    Showcase->InitShowCarItem(SelfCarData);
}

void GameCarBarnShowCarPopup::InitUI() {
    const CarData& car = *SelfCarData;
    const CarKingGld* king = CarKingGld::find(car.Type, car.TrumpIndex);
    CarNameText->text = shownName(car);
    LevelIcon->sprite = car.configuration().GetLevelSpritePath();
    // A car that is no king and has no `CarStar` gets an empty tag.
    TagText->text = king ? "ui_tag_king" : car.CarStar ? ageAndMileage(*car.CarStar) : "";
    GotoRefitBtn->show(Barn::offersRefit(car));
    CarKingUI->show(king);
    CarMsgUI->show(!king);
    StarImages->lit = car.Stars();
    if (king) KingDesText->text = king->GetDes();
    else rollPrice(GameData::CarReallyPrice(car));
}

/// The units come to rest first. Wheels and commas before the first digit stay dim.
void GameCarBarnShowCarPopup::rollPrice(int price) {
    constexpr float firstRest = 0.7f, nextRest = 0.1f;
    float time = firstRest;
    // Goes from the last part to the first, taking a digit per wheel. A price of 5300 sets 0, 0, 3
    // and 5, which rest after 0.7, 0.8, 0.9 and 1 second; the parts before them find the price
    // used up and are dimmed. A price of 0 dims them all.
    for (auto& part : ScrollNumberRoot->children() | std::views::reverse) {
        auto wheel = part->find<ComNumberScroll>();
        if (wheel) wheel->InitNumber(0);
        if (price <= 0) (wheel ? wheel->GroupRoot : part)->find<Widget>()->tint = UnusedDigitTint;
        else if (wheel) {
            wheel->SetFinalNumber(price % 10, time);
            price /= 10;
            time += nextRest;
        }
    }
}

void GameCarBarnShowCarPopup::ClickChildBtn(std::string pName) {
    bool looks = pName == "GotoShowBtn";
    if (!looks && pName != "GotoRefitBtn") return;
    looks ? lookAtBarnCar(SelfCarData) : refitBarnCar(SelfCarData);
    report(looks ? "查看" : "改装");
    ClosePopup();
}

void GameCarBarnShowCarPopup::ClosePopup() {
    if (!handleBackEvent) return;
    ZubPopupBase::ClosePopup();
    report("关闭");
}
