// The barn's list in one page, whose places cost Gold on the spot. No key of the game opens it.
#include "core/analytics.h"
#include "core/game_data.h"
#include "core/zub_keys.h"
#include "framework/ads/video_button.h"
#include "garage/barn/barn_list.h"

namespace {
class GameCarBarnListItem : public BarnPlaceCell {
    std::string currency() const override { return ZubKeys::GoldKey; }
    void buy() override { payAndOpen(); }
};
COMPONENT(GameCarBarnListItem);

class GameCarBarnListPopup : public BarnList {
public:
    void ProcessStart() override {
        Analytics::SendEvent("Garage_button_show");
        BarnList::ProcessStart();
    }

private:
    void fill() override {
        listing = listCells("_Popup/GameCarBarnListSpecialItem", true, "_Popup/GameCarBarnListItem");
    }
};
COMPONENT(GameCarBarnListPopup);

/// Raises the barn's level for a video. No list makes this cell.
class GameCarBarnListRVItem : public Component {
public:
    BIND(ZubAdsBtnRv, BtnRv);
    BIND(Text, SeatsTxt);

    void onFirstFrame() override {
        showSeats();
        BtnRv->offer("CarBarn_rv", "内容_RV扩展车位i", this, [this] {
            GameData::CarBarnLevel = GameData::CarBarnLevel + 1;
            showSeats();
            Barn::UpdateCarBarnUIAc();
        });
    }

private:
    void showSeats() { SeatsTxt->text = std::to_string(GameData::CarBarnCount()); }
};
COMPONENT(GameCarBarnListRVItem);
}
