/*
 * Fills the entries of the seat strip and keeps a count of the cars. Init gives an entry its seat
 * and state, picks its colours and leaves the words of a locked one to showLock; later frames
 * touch just the timer of an empty seat. Since an entry keeps its own copy of the state, a new
 * state or another chosen seat shows after the next Init. Taps leave through a static event of
 * GameSelectCarManager.
 */
#include "market/seats/seat_widgets.h"
#include "core/money.h"
#include "core/popularity.h"
#include "core/refill_grid.h"
#include "core/zub_keys.h"
#include "market/seats/seat_market.h"

COMPONENT(GameCarSpaceListItem);

namespace {
/// Makes its text count the cars of the seat market.
class GameCarMarketNum : public Component {
public:
    void onFrame() override {
        constexpr float everySeconds = 2;
        // Starting from 0, the first frame that takes any time already counts; after that it is
        // every two seconds.
        if ((Timer -= world().clocks.frame) >= 0) return;
        Timer = everySeconds;
        node().find<Text>()->text = formatText("{0}/{1}", MarketSeats::CarNum(), GameData::AllCarSpaceGldList.size());
    }

private:
    float Timer = 0;
};
COMPONENT(GameCarMarketNum);
}

void GameCarSpaceListItem::Init(const CarMarketItem& carMarketItem, CarSpaceState carSpaceState) {
    SelfCarSpace = carMarketItem;
    SelfCarSpaceState = carSpaceState;
    bool locked = carSpaceState == CarSpaceState::UnLock;
    // Being chosen goes before being locked: a chosen seat that is locked gets 0, not 2.
    int shade = carMarketItem.index == GameSelectCarManager::SelectIndex ? 0 : locked ? 2 : 1;
    BgImage->look = BGColors.at(shade);
    nameText->colour = Timertxt->colour = LockNumtxt->colour = titleColors.at(shade);
    Seattxt->colour = SeatColors.at(shade);
    Seattxt->text = formatText("#{0}", carMarketItem.index + 1);

    const CarPtr& car = carMarketItem.carData;
    TimerBG->show(carSpaceState == CarSpaceState::Empty);
    LockBG->show(locked);
    nameText->text = car ? car->configuration().NameKey() : "";
    CarIcon->sprite = car ? "cars/ico_" + car->Type : "";
    if (locked) showLock();
    // Sets the timer at once instead of a frame later; it needs the seat and state stored above.
    onFrame();
}

void GameCarSpaceListItem::showLock() {
    const CarSpaceGld& row = MarketSeats::rowOf(SelfCarSpace.index);
    // Popularity is asked for before money: at level 3, a seat that needs 5 shows "≥ 5" even when
    // the gold is short too.
    bool unknown = Popularity::CarPopularityLevel() < row.Popularity;
    bool poor = !Money::covers(ZubKeys::GoldKey, row.Money);
    locktypeIcon->node().show(unknown || poor);
    locktypeIcon->sprite = ZubKeys::GetCurrencyIcon(unknown ? ZubKeys::PopKey : ZubKeys::GoldKey, "s");
    LockNumtxt->text =
        unknown || poor ? formatText("≥ {0}", unknown ? row.Popularity : row.Money) : "txt_tip_can_unlock";
}

void GameCarSpaceListItem::onFrame() {
    if (SelfCarSpaceState == CarSpaceState::Empty) Timertxt->text = minutesUntil(SelfCarSpace.Timer());
}

void GameCarSpaceListItem::ChlikChild(std::string pName) {
    if (pName == "SelectCarSpaceBtn") GameSelectCarManager::CameraToCarSapceAc(SelfCarSpace.index);
}
